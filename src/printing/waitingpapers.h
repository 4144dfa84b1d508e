#pragma once
#include "base/background.h"
#include "paper/pages.h"
#include "records/shop.h"
#include <QCoroTask>
#include <QObject>
#include <deque>
#include <map>

/// A paper on its way into a printer's queue.
struct PrintJob
{
    std::function<paper::Printout()> make; ///< runs on a printing thread
    Printer printer;
    int copies = 1;
    QByteArray commands = {};           ///< of the printer, behind each copy
    std::function<bool()> isTaken = {}; ///< the copy that was sent last; see `Unanswered`
};

/// How many jobs the papers of one printer may have in its queue. The print server takes some hundred in all, whichever printer they
/// are for, and then no other prints any more.
constexpr int fullQueue = 10;

/// Puts a copy into the printer's queue, if there is room for it. Takes its time.
bool sendCopy(const PrintJob &job, int room);

/// The papers that find no room in their printer's queue wait here, in their order, until there is some, or until the print service
/// answers again. No printer waits for another, and no receipt for a long report. Somebody is told which printer has stopped. What still
/// waits when the program ends is lost.
class WaitingPapers : public QObject
{
    Q_OBJECT
public:
    ~WaitingPapers() override;

    /// Done when the printer's queue has all copies.
    QFuture<void> add(const PrintJob &job, bool isLong);
    /// For which printers how many: "Till printer (12), …". Empty when none wait.
    QString summary() const;

private:
    struct Waiting
    {
        PrintJob job;
        QPromise<void> done;
    };
    struct Line
    {
        std::deque<Waiting> papers;
        BackgroundThread thread;
        QString summary() const;
    };
    QCoro::Task<> workOff(Line &line);

    std::map<std::pair<QString, bool>, Line> m_lines; ///< of a printer's queue, short papers and long ones
};
