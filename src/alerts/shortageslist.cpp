#include "alerts/shortageslist.h"
#include "alerts/shortagespaper.h"
#include "base/outcome.h"
#include "session/session.h"
#include "ui/messages.h"

ShortagesList::ShortagesList(const RecordKind &kind, Session &session)
    : PagedList(session.repository<Repository<Shortage>>(), kind), m_session(session)
{}

RowsQuery ShortagesList::query(const QVariantMap &where, const QString &searchText) const
{
    return {PagedList::query(where, searchText).where, {"updatedAt", "rowid"}, true};
}

QCoro::Task<QVariantMap> ShortagesList::saveChanges(QVariantMap values, QVariantMap loaded)
{
    const auto isSame = [&](const QString &key) { return values.value(key).toString() == loaded.value(key).toString(); };
    if (!values.value(QStringLiteral("id")).toString().isEmpty() && isSame(QStringLiteral("title")) &&
        isSame(QStringLiteral("description")))
        co_return loaded;
    demand(m_session.user().has_value());
    values.insert({{QStringLiteral("updatedAt"), valueToJson(QDateTime::currentDateTime()).toVariant()},
                   {QStringLiteral("updatedBy"), m_session.userMap()}});
    const QCoro::Task<QVariantMap> saving =
        PagedList::saveChanges(values, {}); // `loaded` may name a user who is gone, and can't be read then
    co_return co_await saving;
}

/// A description that is null stands for any.
QCoro::Task<bool> ShortagesList::isWanted(QString title, QString description, const char *question)
{
    const QFuture<bool> looking = repository().worker().runOnDatabaseWorker([title, description](DatabaseService &db) {
        return db
            .selectWithArguments("SELECT 1 FROM Shortages WHERE title = ?1 AND (?2 IS NULL OR ifnull(description, '') = ?2)", title,
                                 description)
            .next();
    });
    const bool isListed = co_await looking;
    if (!isListed)
        co_return true;
    const QFuture<bool> asking = Messages::instance()->ask({.text = qtTrId(question)});
    co_return co_await asking;
}

QCoro::Task<> ShortagesList::doAddItem(QString name)
{
    const QPointer self = this;
    const auto [wanted, problem] =
        co_await outcomeOf(isWanted(name, {}, "Item is already in shortages list, are you sure you want to continue?"));
    if (!problem.isEmpty())
        co_return Messages::instance()->showErrorToast(problem);
    if (!self || !wanted)
        co_return;
    const auto [stored, error] =
        co_await outcomeOf(save({{QStringLiteral("title"), name}, {QStringLiteral("description"), QStringLiteral("")}}));
    if (error.isEmpty())
        Messages::instance()->showSuccessToast(qtTrId("item added to shortages"), Messages::Footer());
    else
        Messages::instance()->showErrorToast(error);
}

QCoro::Task<> ShortagesList::doCheckNew(QString title, QString description, QJSValue onChecked)
{
    const auto [wanted, error] =
        co_await outcomeOf(isWanted(title, description.isNull() ? QStringLiteral("") : description,
                                    "This shortage is already in shortages list, are you sure you want to continue?"));
    if (!error.isEmpty())
        Messages::instance()->showErrorToast(error);
    if (const QJSValue result = onChecked.call({wanted}); result.isError())
        qWarning("%s", qUtf8Printable(result.toString()));
}

QCoro::Task<std::optional<Report>> ShortagesList::report(QStringList ids, QString right)
{
    if (!isAllowed(right))
        co_return std::nullopt;
    const bool isPrinted = isAllowed(QStringLiteral("canPrintShortages"));
    const auto [shortages, error] = co_await outcomeOf(repository().byIds(ids));
    if (!error.isEmpty()) {
        Messages::instance()->showErrorToast(error);
        co_return std::nullopt;
    }
    co_return Report{qtTrId("Shortages List"),
                     [shortages = shortages](const PaperFrame &frame) { return shortagesPrintout(shortages, frame); }, isPrinted};
}

QCoro::Task<> ShortagesList::doPreview(QStringList ids)
{
    const QPointer self = this;
    const std::optional<Report> shown = co_await report(ids, QStringLiteral("canPreviewShortages"));
    if (self && shown)
        Printing::of(m_session).preview(*shown);
}

QCoro::Task<> ShortagesList::doPrint(QStringList ids)
{
    const QPointer self = this;
    const std::optional<Report> printed = co_await report(ids, QStringLiteral("canPrintShortages"));
    if (!self || !printed)
        co_return;
    Printing &printing = Printing::of(m_session);
    const std::optional<PrintStation> station = co_await printing.pickStation();
    if (self && station)
        co_await printing.printDocument(*printed, *station);
}
