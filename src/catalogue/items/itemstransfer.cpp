#include "catalogue/items/itemstransfer.h"
#include "base/background.h"
#include "catalogue/items/itemslist.h"
#include "items/itemsexport.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QPointer>

ItemsTransfer::ItemsTransfer(QObject *parent) : QObject(parent)
{
    m_timer.setInterval(100);
    connect(&m_timer, &QTimer::timeout, this, &ItemsTransfer::progressChanged);
}

ItemsTransfer::~ItemsTransfer() { cancel(); }

void ItemsTransfer::setProgress(const std::shared_ptr<Progress> &progress)
{
    m_progress = progress;
    progress ? m_timer.start() : m_timer.stop();
    emit runningChanged();
    emit progressChanged();
}

void ItemsTransfer::cancel()
{
    if (m_progress)
        m_progress->isCancelled = true;
    answer(Skip);
}

void ItemsTransfer::answer(Choice choice, bool forAll)
{
    if (!m_question)
        return;
    QPromise<Answer> question = std::move(*m_question);
    m_question.reset();
    question.addResult(Answer{ImportChoice(choice), forAll});
    question.finish();
}

static void demandRight()
{
    if (!Session::instance()->hasPermission(PermissionKey::canImportAndExport))
        throw Failure(QStringLiteral("no permission"));
}

void ItemsTransfer::tellFailure(const char *what, const std::exception &error)
{
    if (dynamic_cast<const GivenUp *>(&error))
        return Messages::instance()->showInfoFlash(qtTrId("stopped, nothing changed"));
    reportError(error);
    Messages::instance()->showErrorToast(qtTrId(what) + messageOf(error));
}

QCoro::Task<> ItemsTransfer::doPrepareExport()
{
    const bool hasItems = co_await whileAlive(this, Session::instance()->worker().readOnDatabaseWorker([](DatabaseService &db) {
        return db.selectWithArguments("SELECT 1 FROM Items LIMIT 1").next();
    }));
    if (hasItems)
        emit exportReady(QUrl::fromLocalFile(QStringLiteral("%1/items_export_%2.json")
                                                 .arg(Session::instance()->folders().documents)
                                                 .arg(QDateTime::currentMSecsSinceEpoch())));
    else
        Messages::instance()->showErrorToast(qtTrId("No items found to export"));
}

QCoro::Task<> ItemsTransfer::doExport(QString path)
{
    if (isRunning())
        co_return;
    const QPointer self = this;
    const auto progress = std::make_shared<Progress>();
    setProgress(progress);
    std::exception_ptr failure;
    try {
        demandRight();
        if (!Session::instance()->hasPermission(PermissionKey::canShowSalePrices)) // without them a file would be of no use
            throw Failure(QStringLiteral("no permission"));
        const bool hasCosts = Session::instance()->hasPermission(PermissionKey::canShowCostPrices);
        co_await Session::instance()->worker().readOnDatabaseWorker(
            [=](DatabaseService &db) { ::exportItems(db, path, *progress, hasCosts); }, this);
    } catch (...) {
        failure = std::current_exception();
    }
    if (!self)
        co_return;
    setProgress({});
    try {
        if (failure)
            std::rethrow_exception(failure);
        Messages::instance()->showSuccessToast(qtTrId("Exported successfully"));
    } catch (const std::exception &error) {
        tellFailure("Export failed: ", error);
    }
}

QCoro::Task<> ItemsTransfer::askAboutConflicts(std::shared_ptr<ItemsImport> import)
{
    std::optional<ImportChoice> forAll;
    for (ItemsImport::Entry &entry : import->entries) {
        if (!entry.needsChoice())
            continue;
        if (!forAll) {
            m_question.emplace();
            m_question->start();
            const QFuture<Answer> asking = m_question->future();
            emit conflictFound(entry.name);
            const Answer given = co_await whileAlive(this, asking);
            if (import->progress.isCancelled)
                throw GivenUp();
            entry.choice = given.choice;
            if (given.forAll)
                forAll = given.choice;
        } else {
            entry.choice = *forAll;
        }
    }
}

static QVariantMap toMap(const ImportReport &report)
{
    QVariantList problems;
    for (const auto &[item, reason] : report.problems)
        problems.append(QVariantMap{{QStringLiteral("item"), item}, {QStringLiteral("reason"), reason}});
    return {{QStringLiteral("imported"), report.imported},
            {QStringLiteral("duplicated"), report.duplicated},
            {QStringLiteral("replaced"), report.replaced},
            {QStringLiteral("skipped"), report.skipped},
            {QStringLiteral("problems"), problems}};
}

QCoro::Task<> ItemsTransfer::doImport(QString path)
{
    if (isRunning())
        co_return;
    const QPointer self = this;
    Session &session = *Session::instance();
    const auto import = std::make_shared<ItemsImport>(path, session.picturesFolder());
    import->rights = {priceRights(session),
                      session.hasPermission(PermissionKey::canAddItems),
                      session.hasPermission(PermissionKey::canEditItems),
                      session.hasPermission(PermissionKey::canAddUnits),
                      session.hasPermission(PermissionKey::canAddPricesList),
                      session.hasPermission(PermissionKey::canAddPrintStations)};
    setProgress({import, &import->progress});
    std::exception_ptr failure;
    try {
        demandRight();
        if (!import->rights.addItems && !import->rights.editItems)
            throw Failure(QStringLiteral("no permission"));
        co_await whileAlive(this, runOn(*QThreadPool::globalInstance(), [import] { import->readEntries(); }));
        co_await whileAlive(this, session.worker().readOnDatabaseWorker([import](DatabaseService &db) { import->findConflicts(db); }));
        co_await askAboutConflicts(import);
        co_await storeItems(import, session.worker());
    } catch (...) {
        failure = std::current_exception();
    }
    co_await runOn(*QThreadPool::globalInstance(), [import, stored = !failure] { import->deleteUnusedPictures(stored); });
    if (!self)
        co_return;
    setProgress({});
    try {
        if (failure)
            std::rethrow_exception(failure);
        for (const char *name : {"items", "itemGroups", "units", "prices", "printStations"})
            if (RecordList *list = session.lists().list(QString::fromLatin1(name)); list && list->loaded())
                list->load();
        emit imported(toMap(import->report));
    } catch (const std::exception &error) {
        tellFailure("Import failed: ", error);
    }
}
