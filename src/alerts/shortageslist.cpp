#include "alerts/shortageslist.h"
#include "alerts/shortagespaper.h"
#include "base/outcome.h"
#include "data/shorttask.h"
#include "data/writerecords.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QDeadlineTimer>
#include <QRegularExpression>

class ShortageRows : public PagedRowsOf<Shortage>
{
public:
    explicit ShortageRows(ShortagesList &list) : PagedRowsOf(list), m_list(list) {}

    QVariant data(const QModelIndex &index, int role) const override
    {
        const QVariant value = PagedRowsOf::data(index, role);
        return roleNames().value(role) == "description" ? m_list.knownPart(value.toString()) : value;
    }

private:
    const ShortagesList &m_list;
};

ShortagesList::ShortagesList(const RecordKind &kind, Session &session)
    : PagedList(session.repository<Repository<Shortage>>(), kind), m_session(session)
{}

RowsQuery ShortagesList::query(const QVariantMap &where, const QString &searchText) const
{
    return {PagedList::query(where, searchText).where, {"updatedAt", "rowid"}, true};
}

PagedRowsOf<Shortage> *ShortagesList::makeRows() { return new ShortageRows(*this); }

QString ShortagesList::knownPart(const QString &description) const
{
    // "Current stock: 3.00 (minimum: 5.00)" in any language: so it was always written, whoever reads it now.
    static const QRegularExpression figures(QStringLiteral(R"(: \S*\d\.\d\d\S* (\([^:]+): \S*\d\.\d\d\S*\))"));
    return m_session.hasPermission(PermissionKey::canShowQuantities) ? description
                                                                     : QString(description).replace(figures, QStringLiteral(": … \\1: …)"));
}

QVariantMap ShortagesList::record(const QString &id) const
{
    QVariantMap shortage = PagedList::record(id);
    if (!shortage.isEmpty())
        shortage.insert(QStringLiteral("description"), knownPart(shortage.value(QStringLiteral("description")).toString()));
    return shortage;
}

QCoro::Task<QVariantMap> ShortagesList::saveChanges(QVariantMap values, QVariantMap loaded)
{
    const QString id = values.value(QStringLiteral("id")).toString(), description = QStringLiteral("description");
    const auto isSame = [&](const QString &key) { return values.value(key).toString() == loaded.value(key).toString(); };
    if (!id.isEmpty() && isSame(QStringLiteral("title")) && isSame(description))
        co_return loaded;
    demand(m_session.user().has_value());
    if (isSame(description)) // its user may have seen only a part
        values.insert(description, PagedList::record(id).value(description, values.value(description)));
    values.insert({{QStringLiteral("updatedAt"), valueToJson(QDateTime::currentDateTime()).toVariant()},
                   {QStringLiteral("updatedBy"), m_session.userMap()}});
    co_return co_await PagedList::saveChanges(values, {}); // `loaded` may name a user who is gone, and can't be read then
}

QCoro::Task<> ShortagesList::addAll(QList<Shortage> shortages)
{
    demand(canAdd() && m_session.user());
    for (Shortage &shortage : shortages) {
        shortage.updatedAt = QDateTime::currentDateTime();
        shortage.updatedBy = *m_session.user();
    }
    for (qsizetype stored = 0; stored < shortages.size();) // another shop may be open behind each task
        stored = co_await whileAlive(this, m_session.worker().runOnDatabaseWorker([shortages, stored](DatabaseService &db) {
            const QDeadlineTimer end(shortTask);
            qsizetype next = stored;
            do
                insertRecord(db, shortages[next]);
            while (++next < shortages.size() && !end.hasExpired());
            return next;
        }));
    load();
}

void ShortagesList::setAsked(int items)
{
    if (std::exchange(m_asked, items) != items)
        emit askedChanged();
}

void ShortagesList::addItem(const QString &name) { perform(doAddItem(name)); }
void ShortagesList::checkNew(const QString &title, const QString &description, const QJSValue &onChecked)
{
    perform(doCheckNew(title, description, onChecked));
}
void ShortagesList::preview(const QStringList &ids) { perform(doPreview(ids)); }
void ShortagesList::print(const QStringList &ids) { perform(doPrint(ids)); }

/// A description that is null stands for any.
QCoro::Task<bool> ShortagesList::isWanted(QString title, QString description, Messages::Question question)
{
    const auto look = [title, description](DatabaseService &db) {
        return db
            .selectWithArguments("SELECT 1 FROM Shortages WHERE title = ?1 AND (?2 IS NULL OR ifnull(description, '') = ?2)", title,
                                 description)
            .next();
    };
    const bool isListed = co_await whileAlive(this, repository().worker().runOnDatabaseWorker(look));
    co_return !isListed || co_await whileAlive(this, Messages::instance()->ask(question));
}

QCoro::Task<> ShortagesList::doAddItem(QString name)
{
    Messages::Question question{.text = qtTrId("Item is already in shortages list, are you sure you want to continue?")};
    std::swap(question.answers[0].harmless, question.answers[1].harmless); // it was asked for, and one entry too many does no harm
    if (!co_await isWanted(name, {}, question))
        co_return;
    co_await save({{QStringLiteral("title"), name}, {QStringLiteral("description"), QStringLiteral("")}});
    Messages::instance()->showSuccessToast(qtTrId("item added to shortages"));
}

QCoro::Task<> ShortagesList::doCheckNew(QString title, QString description, QJSValue onChecked)
{
    const QPointer self = this;
    const auto [wanted, error] =
        co_await outcomeOf(isWanted(title, description.isNull() ? QStringLiteral("") : description,
                                    {.text = qtTrId("This shortage is already in shortages list, are you sure you want to continue?")}));
    if (self && !error.isEmpty())
        Messages::instance()->showErrorToast(error);
    if (const QJSValue result = onChecked.call({wanted}); result.isError())
        qWarning("%s", qUtf8Printable(result.toString()));
}

/// Of these shortages, in the order of the list.
QCoro::Task<Report> ShortagesList::report(QStringList ids)
{
    const auto read = [ids](DatabaseService &db) {
        return readRecords<Shortage>(db, "WHERE id IN (SELECT value FROM json_each(?)) ORDER BY updatedAt DESC, rowid DESC", ids);
    };
    QList<Shortage> shortages = co_await whileAlive(this, repository().worker().readOnDatabaseWorker(read));
    for (Shortage &shortage : shortages)
        shortage.description = knownPart(shortage.description);
    co_return Report{qtTrId("Shortages List"), [shortages](const PaperFrame &frame) { return shortagesPrintout(shortages, frame); },
                     isAllowed(QStringLiteral("canPrintShortages"))};
}

QCoro::Task<> ShortagesList::doPreview(QStringList ids)
{
    if (isAllowed(QStringLiteral("canPreviewShortages")))
        Printing::of(m_session).preview(co_await report(ids));
}

QCoro::Task<> ShortagesList::doPrint(QStringList ids)
{
    if (!isAllowed(QStringLiteral("canPrintShortages")))
        co_return;
    const Report printed = co_await report(ids);
    Printing &printing = Printing::of(m_session);
    if (const std::optional<PrintStation> station = co_await whileAlive(this, printing.pickStation()))
        co_await printing.printDocument(printed, *station);
}
