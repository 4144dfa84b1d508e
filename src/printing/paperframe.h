#pragma once
#include "paper/pages.h"
#include "records/people.h"
#include "records/shop.h"

/// What stands on papers whatever they are about.
struct PaperFrame
{
    std::optional<Company> company;
    Settings settings;
    PrintStation station;
    QString userName; ///< who prints
    QString locale;
    QDateTime now = QDateTime::currentDateTime();
    bool showsCosts = true;    ///< else who prints may not know what the shop has paid
    bool showsPrices = true;   ///< nor, without this, what its goods sell for
    bool showsBalances = true; ///< nor what clients owe
    bool showsFunds = true;    ///< nor what lies in the fund accounts
    bool showsExpenses = true; ///< nor what was spent on expenses
    bool showsStock = true;    ///< nor how much was there before a count

    bool isRoll() const { return station.pageSize != PageSize::A4Portrait; }
    QString shopName() const;
    QString time(const QDateTime &time) const;
    /// An amount in the currency of the shop.
    QString money(double amount) const;

    /// The paper of the station. Reads its font file, so it belongs on a thread that may take its time.
    paper::Paper paper() const;

    /// The shop's logo, name and address: centred on a roll, side by side on a sheet.
    paper::Block companyBlock() const;
    /// Who printed and when, with the maker's line: what every page of a sheet ends with.
    paper::Block sheetFooter(int page, int pages) const;
    /// The same for the end of a roll.
    paper::Block rollFooter() const;
    /// What the station says above everything, and the line below it.
    paper::Block stationHeader(double bandHeight) const;
};

/// "Created by:"
QString labelled(const QString &text);
/// What somebody called an account, a method or an inventory. The names that a new shop starts with are keys.
QString ownName(const QString &name);
/// The maker's line.
paper::Block makerLine(double size);

/// What a report is about, in the words of its reader.
struct ReportHead
{
    struct Filter
    {
        QString label;      ///< "Customers:"
        QStringList chosen; ///< by name
    };

    QString title;
    std::optional<int> shift; ///< its number as people count them
    QString shiftNotes;
    QDateTime from, to;
    QList<Filter> filters; ///< those without a choice are left out
};

/// A report on the paper of its station: `body` begins below its title and runs over as many pages as it needs. Without one
/// the report says that there is nothing to show.
///
///     const auto sales = reportPrintout({.title = qtTrId("salesBills"), .from = from, .to = to}, frame,
///                                       table<Document>(documents, {{.title = qtTrId("client"), .cell = &clientName}, ...}, reportTable(frame)));
paper::Printout reportPrintout(const ReportHead &head, const PaperFrame &frame, const paper::Block &body);
/// How the tables of reports look on the station's paper.
paper::TableLook reportTable(const PaperFrame &frame);

/// The same for names with many figures: on a roll these stand below them, because beside each other neither would have room.
paper::TableLook wideTable(const PaperFrame &frame);

/// How a roll is cut, so that no page is longer than a person can handle.
struct RollCut
{
    int most = 50;       ///< rows on a page
    bool isEven = false; ///< all pages have about as many; else only the last has fewer
};
/// Rows that a roll has in slices, each on a page of its own. A sheet has them in one, which goes over its pages by itself.
paper::Block rollSlices(const PaperFrame &frame, int rows, std::function<paper::Block(int from, int count)> slice, const RollCut &cut = {});

/// A table that is cut on a roll. Its totals and its foot stand at its very end.
template <class Row>
paper::Block reportRows(const PaperFrame &frame, const QList<Row> &rows, const std::vector<paper::Column<Row>> &columns,
                        const paper::TableLook &look, const RollCut &cut = {})
{
    const auto slice = [=](int from, int count) {
        std::vector<paper::Column<Row>> shown = columns;
        paper::TableLook own = look;
        own.firstNumber += look.firstNumber > 0 ? from : 0;
        if (from + count < rows.size()) {
            for (paper::Column<Row> &column : shown)
                column.total = {};
            own.foot = {};
        }
        return paper::table<Row>(rows.mid(from, count), shown, own);
    };
    return rollSlices(frame, int(rows.size()), slice, cut);
}
