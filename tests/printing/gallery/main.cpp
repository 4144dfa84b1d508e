/*
 * Builds printouts from sample data and saves their pages as numbered PNG files in one folder. The
 * locale and the fonts are set before the first printout is built, because titles are translated
 * while the printouts are put together. All printouts leave through the lambda write, which may
 * change the width of a roll and then paints page after page. Documents, tickets and a few
 * hand-made reports come from the samples, while the reports listed in reportRules are read from
 * the database of a TradeMonth, which SQL statements adjust first.
 */
#include "base/translator.h"
#include "printing/reportblocks.h"
#include "printing/samples.h"
#include "reports/readreport.h"
#include "reports/reportkinds.h"
#include "reports/trademonth.h"
#include "ui/uisetup.h"
#include <QCommandLineParser>
#include <QDir>
#include <QGuiApplication>

// Writes every paper as pictures, to look at them: build/tests/paper_gallery --help

int main(int argc, char **argv)
{
    QGuiApplication app(argc, argv);
    QCommandLineParser arguments;
    arguments.setApplicationDescription(QStringLiteral("Writes every paper that a shop prints as pictures, as the printer makes them."));
    arguments.addHelpOption();
    arguments.addPositionalArgument(QStringLiteral("folder"), QStringLiteral("where to; made when it is missing"));
    arguments.addOption({QStringLiteral("locale"), QStringLiteral("the language"), QStringLiteral("locale"), QStringLiteral("ar")});
    arguments.addOption({QStringLiteral("roll"), QStringLiteral("the width of the receipts' paper"), QStringLiteral("mm")});
    arguments.addOption({QStringLiteral("large"), QStringLiteral("amounts with 11 digits and more")});
    arguments.process(app);
    // showHelp() ends the process, here with exit code 1, so first() below never meets an empty
    // list.
    if (arguments.positionalArguments().size() != 1)
        arguments.showHelp(1);
    const QDir folder(arguments.positionalArguments().first());
    // A QDir only names a path. This creates the folder itself together with its missing parents.
    folder.mkpath(QStringLiteral("."));
    const QString locale = arguments.value(QStringLiteral("locale"));
    Translator::instance().setLocale(locale);
    setUpFonts();

    const double roll = arguments.value(QStringLiteral("roll")).toDouble() * 72 / 25.4;
    const auto write = [&](const QString &name, paper::Printout printout) {
        // The comma operator puts both assignments under the condition, so sheets such as A4 keep
        // their size and edges.
        if (printout.paper.isRoll() && roll > 0)
            printout.paper.size.setWidth(roll), printout.paper.edges = {14, 0, 14, 0};
        int number = 0;
        paper::forEachPage(printout, [&](const paper::Page &page) {
            page.picture(printout.paper.isThermal ? 203 : 110).save(folder.filePath(QStringLiteral("%1-%2.png").arg(name).arg(++number)));
        });
    };
    const bool isLarge = arguments.isSet(QStringLiteral("large"));
    // The discount is handed on unchanged while the price grows: 1.25 becomes 1250004.625 with
    // --large and stays 1.25 without it.
    const auto document = [isLarge](DocumentType type) {
        Document document = samples::document(type);
        for (Line &line : document.lines)
            line.price = samples::price(line.price->value * (isLarge ? 1000003.7 : 1), line.price->discount);
        return document;
    };
    for (const PageSize size : {PageSize::Roll80, PageSize::A4Portrait}) {
        const PaperFrame frame = samples::frame(size, locale);
        const QString suffix = enumText(size);
        for (const DocumentType type : documentTypesWhere([](const DocumentRules &rules) { return rules.rows != DocumentRows::None; }))
            write(enumText(type) + u'-' + suffix, documentPrintout(document(type), samples::facts(), frame));
        Document order = samples::document(DocumentType::Sale);
        order.lines[0].kitchenNotes = {KitchenNote{{}, QStringLiteral("بدون سكر")}, KitchenNote{{}, QStringLiteral("ساخن جداً")}};
        order.lines[2].quantity = -1;
        write(QStringLiteral("KitchenTicket-") + suffix, kitchenTicket(order, frame));
        write(QStringLiteral("Test-") + suffix, testPage(frame));
        // A report made by hand, to show a head with shift and filter above a table. The total is
        // a fixed text and isn't summed from the lines.
        write(QStringLiteral("Report-") + suffix,
              reportPrintout({.title = qtTrId("salesBills"),
                              .shift = 5,
                              .from = frame.now,
                              .filters = {{qtTrId("Customers : "), {QStringLiteral("محمد")}}}},
                             frame,
                             paper::table<Line>(order.lines,
                                                {{.title = qtTrId("name"), .cell = &Line::name, .share = 2.5, .align = paper::Align::Start},
                                                 {.title = qtTrId("qty"),
                                                  .cell = [](const Line &line) { return formatTrimmedDecimal(line.quantity); },
                                                  .total = QStringLiteral("14.5")}},
                                                reportTable(frame))));
        const Document sale = samples::document(DocumentType::Sale);
        write(QStringLiteral("NetProfits-") + suffix,
              reportPrintout({.title = qtTrId("netProfits")}, frame,
                             paper::column({profitRow(figuresOf(sale), figuresOf(sale).gross, frame), paper::gap(8),
                                            netProfits(figuresOf(sale), 12.5, frame)})));
        // Without a body the report has to say that there is no data.
        write(QStringLiteral("Empty-") + suffix, reportPrintout({.title = qtTrId("salesBills")}, frame, {}));
    }
    TradeMonth month(locale.startsWith(u"ar"));
    // Gives each item a sale price of 1.4 times its cost, so a cost of 10 sells at 14. The next
    // statement finds the new row by the same 'sale' || id, so both must build the id alike.
    month.db.execute("INSERT INTO ItemPrices (id, itemId, priceId, value) SELECT 'sale' || id, id, '', costPrice * 1.4 FROM Items");
    month.db.execute("UPDATE Items SET defaultSalePrice = 'sale' || id");
    // The last word of each entry is the column to multiply, as in UPDATE Items SET costPrice =
    // round(1000003.7 * costPrice, 3). This must follow the INSERT: sale prices derived from
    // enlarged costs would be enlarged twice.
    if (isLarge)
        for (const char *column : {"ItemPrices SET value", "DocumentItems SET costPrice", "Payments SET value", "Items SET costPrice"})
            month.db.execute(QByteArray("UPDATE ") + column + " = round(1000003.7 * " + QByteArray(column).split(' ').last() + ", 3)");
    Settings settings;
    settings.defaultInventory = month.store.id;
    // The index is cast to a ReportKind, so reportRules must stand in the order of that enum.
    for (size_t kind = 0; kind < reportRules.size(); ++kind) {
        const ReportRequest request{.kind = ReportKind(kind), .showsDescriptions = true};
        // The result is a function of the frame, so one reading serves both paper sizes.
        const auto report = readReport(month.db, request, settings);
        for (const PageSize size : {PageSize::Roll80, PageSize::A4Portrait})
            write(enumText(request.kind) + u'-' + enumText(size), report(samples::frame(size, locale)));
    }
    for (const auto &[width, height] : {std::pair{40, 25}, {58, 40}, {30, 12}}) {
        ItemLabelSettings settings;
        settings.paperWidth = width;
        settings.paperHeight = height;
        write(QStringLiteral("Label-%1x%2").arg(width).arg(height),
              itemLabel(samples::label(), settings, samples::frame(PageSize::Roll80, locale)));
    }
    ItemLabelSettings square;
    // The index is a barcode kind as a number, so it depends on the order of that enum.
    square.barcodeTypeIndex = 14;
    write(QStringLiteral("Label-QR"), itemLabel(samples::label(), square, samples::frame(PageSize::Roll80, locale)));
}
