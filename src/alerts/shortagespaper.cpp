#include "alerts/shortagespaper.h"

using namespace paper;

static constexpr int entriesOnRoll = 10; ///< of one page: rolls are cut between pages

static Block entry(const Shortage &shortage, const PaperFrame &frame)
{
    return box(
        column({row({text(shortage.title, {.align = Align::Start}).shared(), gap(8), text(frame.time(shortage.updatedAt), {.size = 7})}),
                shortage.description.isEmpty()
                    ? Block()
                    : text(labelled(qtTrId("description")) + u' ' + shortage.description, {.size = 7, .align = Align::Start}),
                gap(4)}),
        {.horizontalPadding = 8});
}

static Block entries(const QList<Shortage> &shortages, const PaperFrame &frame)
{
    std::vector<Block> blocks;
    for (int i = 0; i < shortages.size(); ++i) {
        if (i > 0)
            blocks.push_back(i % entriesOnRoll == 0 ? pageBreak() : divider({.height = 4, .thickness = 0.5, .colour = lineGrey}));
        blocks.push_back(entry(shortages[i], frame));
    }
    return column(std::move(blocks));
}

static Block sheetTable(const QList<Shortage> &shortages, const PaperFrame &frame)
{
    static const QColor darkGrey(97, 97, 97);
    return table<Shortage>(
        shortages,
        {{.title = qtTrId("title"), .cell = &Shortage::title, .share = 1.5, .align = Align::Start},
         {.title = qtTrId("date"),
          .cell = [frame](const Shortage &shortage) { return text(frame.time(shortage.updatedAt), {.size = 10, .colour = dividerGrey}); },
          .share = 1.2,
          .align = Align::Centre},
         {.title = qtTrId("description"),
          .cell = [](const Shortage &shortage) { return text(shortage.description, {.size = 10, .colour = darkGrey}); },
          .share = 2.5,
          .align = Align::Centre}},
        reportTable(frame));
}

Printout shortagesPrintout(const QList<Shortage> &shortages, const PaperFrame &frame)
{
    return reportPrintout({.title = qtTrId("Shortages List")}, frame,
                          frame.isRoll() ? entries(shortages, frame) : sheetTable(shortages, frame));
}
