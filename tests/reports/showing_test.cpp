#include "printing/documentpreviewholder.h"
#include "reports/reports.h"
#include "testing/openshop.h"
#include "testing/papertexts.h"

struct ReportsTest : PaperTest
{
    OpenShop shop;
    Reports &reports = Reports::of(shop.session);

    void haveBills(int bills)
    {
        shop.session.worker()
            .runOnDatabaseWorker([bills](DatabaseService &db) {
                db.execute("DELETE FROM Documents");
                db.execute(
                    "WITH RECURSIVE bills(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM bills WHERE n < ?) INSERT INTO Documents (id, number, type,"
                    " date, submittedAt) SELECT printf('%024x', n), n, 'Sale', '2026-01-01T10:00:00.000', '2026-01-01T10:00:00.000' FROM bills",
                    bills);
            })
            .waitForFinished();
    }
};

TEST_F(ReportsTest, AreForThoseWhoMaySeeThem)
{
    shop.signInCashier({PermissionKey::canShowReports, PermissionKey::canShowQuantitiesReports});
    const QVariantList groups = reports.groups({});
    ASSERT_EQ(groups.size(), 1);
    EXPECT_EQ(groups[0].toMap().value("kinds").toList().size(), 2) << "without the one about the inventory";

    DocumentPreviewHolder preview;
    preview.setDocument(QVariant::fromValue(reports.report({.kind = ReportKind::NetProfit})));
    EXPECT_TRUE(comes([&] { return !preview.property("error").toString().isEmpty(); }));
    EXPECT_TRUE(preview.preview()->pages().isEmpty());

    const QFuture<QByteArray> mailed = reports.mailed(ReportKind::NetProfit); // whoever may be signed in at that hour
    EXPECT_TRUE(comes([&] { return mailed.isFinished(); }));
    EXPECT_TRUE(mailed.result().startsWith("%PDF"));
}

TEST_F(ReportsTest, ThatAreTooLargeToLookAtCanBeSaved)
{
    const Report report = reports.report({.kind = ReportKind::DocumentsReport});
    for (const int bills : {2000, 2001}) {
        haveBills(bills);
        DocumentPreviewHolder preview;
        preview.formats()->choose("roll80");
        preview.setDocument(QVariant::fromValue(report));
        EXPECT_TRUE(comes([&] { return preview.isTooLarge() || !preview.preview()->pages().isEmpty(); }));
        EXPECT_EQ(preview.isTooLarge(), bills > 2000);
    }
    std::optional<QByteArray> pdf;
    Printing::of(shop.session).pdfOf(report, plainStation(PageSize::A4Portrait)).then([&](const QByteArray &file) { pdf = file; });
    EXPECT_TRUE(comes([&] { return pdf.has_value(); }));
    EXPECT_TRUE(pdf->startsWith("%PDF"));
}

/// The till has its own way to the database, and whoever leaves waits for nothing.
TEST_F(ReportsTest, KeepNobodyWaiting)
{
    std::atomic_bool isReading = false;
    Report endless;
    endless.read = [&](bool, const QObject *page) {
        return shop.session.worker().reportOnDatabaseWorker(
            [&](DatabaseService &db) -> Report::Make {
                isReading = true;
                db.selectWithArguments("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT count(*) FROM n").next();
                return {};
            },
            page);
    };
    auto preview = std::make_unique<DocumentPreviewHolder>();
    preview->setDocument(QVariant::fromValue(endless));
    EXPECT_TRUE(comes([&] { return isReading.load(); }));
    EXPECT_EQ(shop.session.worker().readOnDatabaseWorker([](DatabaseService &) { return 1; }).result(), 1);
    preview.reset();
    EXPECT_EQ(shop.session.worker().reportOnDatabaseWorker([](DatabaseService &) { return 2; }).result(), 2);
}
