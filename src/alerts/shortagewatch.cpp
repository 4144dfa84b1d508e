#include "alerts/shortagewatch.h"
#include "alerts/shortageslist.h"
#include "base/outcome.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "ledger/stock.h"
#include "session/recordlists.h"
#include "ui/forms.h"
#include "ui/messages.h"

ShortageWatch::ShortageWatch(RecordLists &lists, ShortagesList &shortages)
    : QAbstractListModel(&lists), m_lists(lists), m_shortages(shortages)
{
    RecordList *items = lists.list(QStringLiteral("items")), *documents = lists.list(QStringLiteral("documents"));
    for (const auto change : {&RecordList::added, &RecordList::edited}) {
        connect(items, change, this, [this](const QStringList &ids) {
            for (const QString &id : ids)
                m_postponed.remove(id);
            look(ids);
        });
        connect(documents, change, this, [this, documents] { look(documents->touched().value_or(asked())); });
    }
    connect(&shortages, &RecordList::added, this, [this] { look(asked()); });
    connect(lists.list(QStringLiteral("itemGroups")), &RecordList::removed, this, [this] { look(asked()); }); // with its items
}

/// The names that are on the list, also those behind the words "low stock:".
static QSet<QString> readListedNames(DatabaseService &db)
{
    QSet<QString> names;
    for (Statement row = db.selectWithArguments("SELECT title FROM Shortages WHERE deletedAt IS NULL"); row.next();) {
        const QString title = row.text(0);
        names.insert(title);
        names.insert(title.sliced(title.indexOf(u':') + 1).trimmed());
    }
    return names;
}

/// Those of the items that are at their minimum or below it and not yet on the list.
static QList<FallenItem> readFallen(DatabaseService &db, const QStringList &items)
{
    QList<FallenItem> watched;
    QStringList ids;
    for (Statement row = db.selectWithArguments("SELECT id, name, minimumStock FROM Items WHERE minimumStock > 0 AND NOT isService AND"
                                                " deletedAt IS NULL AND id IN (SELECT value FROM json_each(?)) ORDER BY name",
                                                items);
         row.next();) {
        watched.append({row.text(0), row.text(1), 0, row.real(2)});
        ids.append(row.text(0));
    }
    if (watched.isEmpty())
        return {};
    const QHash<QString, double> stock = readTotalStock(db, ids);
    const QSet<QString> listed = readListedNames(db);
    for (FallenItem &item : watched)
        item.quantity = stock.value(item.id);
    watched.removeIf([&](const FallenItem &item) { return item.quantity > item.minimum || listed.contains(item.name); });
    return watched;
}

QStringList ShortageWatch::asked() const
{
    QStringList ids;
    for (qsizetype row = 0; m_isAsking && row < m_rows.size(); ++row)
        ids.append(m_rows[row].id);
    return ids;
}

void ShortageWatch::look(const QStringList &ids)
{
    if (!m_shortages.canAdd())
        return;
    for (const QString &id : ids)
        m_unseen.insert(id);
    if (!m_isLooking)
        launch(doLook());
}

QCoro::Task<> ShortageWatch::doLook()
{
    m_isLooking = true;
    while (!m_unseen.isEmpty()) {
        const QSet<QString> looked = std::exchange(m_unseen, {});
        const int notes = m_notes;
        const auto [low, error] = co_await whileAlive( // on the thread of reports: somebody may have brought back the whole catalogue
            this, outcomeOf(m_lists.session().worker().reportOnDatabaseWorker(
                      [ids = looked.values()](DatabaseService &db) { return readFallen(db, ids); }, this)));
        if (notes != m_notes)
            m_unseen.unite(looked);
        else if (error.isEmpty())
            show(looked, low);
        else
            qWarning("Error in stock monitoring: %s", qUtf8Printable(error));
    }
    m_isLooking = false;
}

void ShortageWatch::takeRows(int first, int count)
{
    beginRemoveRows({}, first, first + count - 1);
    m_rows.remove(first, count);
    endRemoveRows();
}

/// Takes over what was found out about some items, and tells only of what differs.
void ShortageWatch::show(const QSet<QString> &looked, QList<FallenItem> low)
{
    low.removeIf([this](const FallenItem &item) { return m_postponed.value(item.id) == QDate::currentDate(); });
    if (!m_isAsking) {
        if (low.isEmpty())
            return;
        if (!m_rows.isEmpty()) // those of the question before, which have faded away with it
            takeRows(0, count());
    }
    QHash<QString, FallenItem> found;
    for (const FallenItem &item : std::as_const(low))
        found.insert(item.id, item);

    const int before = count();
    const auto isOver = [&](const FallenItem &item) { return looked.contains(item.id) && !found.contains(item.id); };
    for (int row = count(), over = 0; row >= 0; --row) { // neighbours at one go
        if (row > 0 && isOver(m_rows[row - 1]))
            ++over;
        else if (over > 0)
            takeRows(row, std::exchange(over, 0));
    }
    for (int row = 0; row < count(); ++row) {
        FallenItem now = found.take(m_rows[row].id);
        now.isWanted = m_rows[row].isWanted;
        if (now.id.isEmpty() || now == m_rows[row])
            continue;
        m_rows[row] = now;
        emit dataChanged(index(row), index(row));
    }
    low.removeIf([&](const FallenItem &item) { return !found.contains(item.id); });
    if (low.isEmpty() && count() == before)
        return;
    if (!low.isEmpty()) {
        beginInsertRows({}, 0, int(low.size()) - 1);
        m_rows = low + m_rows;
        endInsertRows();
    }
    m_shortages.setAsked(count());
    emit changed();
    if (low.isEmpty()) // there is enough of some again
        return;
    SoundCues::instance().play(SoundCues::Warning);
    emit fallen();
    if (!m_isAsking)
        launch(ask());
}

/// In Arabic the minus would stand behind the number.
static QString figure(double quantity)
{
    const QString number = formatFixedDecimal(quantity, 2);
    return quantity < 0 ? Translator::isolated(number) : number;
}

QVariant ShortageWatch::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const FallenItem &item = m_rows[index.row()];
    switch (role) {
    case Name: return item.name;
    case Figures:
        if (!m_lists.session().hasPermission(PermissionKey::canShowQuantities))
            return QString();
        return QString(qtTrId("current stock: ") + figure(item.quantity) + u'\n' + qtTrId("minimum stock: ") + figure(item.minimum));
    case Wanted: return item.isWanted;
    default: return {};
    }
}

void ShortageWatch::want(int row, bool isWanted)
{
    m_rows[row].isWanted = isWanted;
    emit dataChanged(index(row), index(row));
    emit changed();
}

QCoro::Task<> ShortageWatch::ask()
{
    m_isAsking = true;
    const QVariant answer = co_await whileAlive(
        this, Forms::instance()->show(QStringLiteral("Alerts/ShortageQuestion"), {{QStringLiteral("watch"), QVariant::fromValue(this)}}));
    m_isAsking = false;
    m_shortages.setAsked(0);
    QList<FallenItem> noted;
    for (const FallenItem &item : std::as_const(m_rows)) {
        m_postponed.insert(item.id, QDate::currentDate());
        if (answer.toBool() && isWanted(item))
            noted.append(item);
    }
    if (!noted.isEmpty())
        launch(note(noted));
}

QCoro::Task<> ShortageWatch::note(QList<FallenItem> items)
{
    QList<Shortage> shortages;
    for (const FallenItem &item : std::as_const(items)) {
        Shortage shortage;
        shortage.title = qtTrId("low stock:") + u' ' + item.name;
        shortage.description = qtTrId("current stock:") + u' ' + figure(item.quantity) + QStringLiteral(" (") + qtTrId("minimum") +
                               QStringLiteral(": ") + figure(item.minimum) + u')';
        shortages.append(shortage);
    }
    const auto [error] = co_await whileAlive(this, outcomeOf(m_shortages.addAll(shortages)));
    for (const FallenItem &item : std::as_const(items))
        m_postponed.remove(item.id);
    ++m_notes;
    if (error.isEmpty())
        Messages::instance()->showSuccessToast(qtTrId("item added to shortages"));
    else
        Messages::instance()->showErrorToast(qtTrId("failed to add item to shortages"));
}
