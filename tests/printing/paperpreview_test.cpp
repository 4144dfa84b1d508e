/*
 * Tests a PaperPreview from show() to the text and the pictures of its pages. Both tests wait
 * until isBusy() is false before they read pages(). The second then deletes the preview after it
 * has asked PaperPictures for a page.
 */
#include "printing/paperpreview.h"
#include "testing/papertexts.h"
#include "testing/waiting.h"
#include <private/qguiapplication_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

class PaperPreviews : public PaperTest
{};

TEST_F(PaperPreviews, SayWhatIsOnTheirPages)
{
    QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(true); // somebody listens
    PaperPreview preview;
    preview.show([] {
        return paper::Printout{.paper = paper::Paper::roll(), .body = paper::column({paper::text("Receipt", {}), paper::row({"Tea", "2.5"})})};
    });
    ASSERT_TRUE(comes([&] { return !preview.isBusy(); }));
    // Blocks of a column are divided by a line break, cells of a row by a comma.
    EXPECT_EQ(preview.pages().value(0).toMap().value("text").toString(), "Receipt\nTea, 2.5");
    QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(false);
}

TEST_F(PaperPreviews, CloseWhileTheirPagesArePainted)
{
    PaperPictures pictures;
    for (int time = 0; time < 3; ++time) {
        auto preview = std::make_unique<PaperPreview>();
        preview->show([] {
            return paper::Printout{.paper = paper::Paper::a4(), .body = paper::text(QStringLiteral("Tea, sugar. ").repeated(400), {})};
        });
        ASSERT_TRUE(comes([&] { return !preview->isBusy(); }));
        const QString page = preview->pages().value(0).toMap().value("source").toString().section(u'/', 3);
        const std::unique_ptr<QQuickImageResponse> picture(pictures.requestImageResponse(page, {2500, 0}));
        // Atomic, because the lambda has no context object and runs in whichever thread emits the
        // signal.
        std::atomic_bool isPainted = false;
        QObject::connect(picture.get(), &QQuickImageResponse::finished, [&] { isPainted = true; });
        QTest::qSleep(30); // it has begun
        preview.reset();
        ASSERT_TRUE(comes([&] { return isPainted.load(); }));
    }
}
