#include "alerts/shortagewatch.h"
#include "alerts/shortageslist.h"
#include "base/outcome.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "session/recordlists.h"
#include "ui/forms.h"
#include "ui/messages.h"

ShortageWatch::ShortageWatch(RecordLists &lists, ShortagesList &shortages) : QObject(&lists), m_lists(lists), m_shortages(shortages)
{
    RecordList *items = lists.list(QStringLiteral("items")), *documents = lists.list(QStringLiteral("documents"));
    for (const auto change : {&RecordList::added, &RecordList::edited}) {
        connect(items, change, this, [this](const QString &id) {
            m_postponed.remove(id);
            look(m_savedItems, id);
        });
        connect(documents, change, this, [this](const QString &id) { look(m_savedDocuments, id); });
    }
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

/// Those of the items, and of the items in the documents, that are at their minimum or below it and not yet on the list.
static QList<LowStockEntry> readFallen(DatabaseService &db, const QStringList &items, const QStringList &documents)
{
    QList<LowStockEntry> watched;
    QStringList ids;
    for (
        Statement row = db.selectWithArguments(
            "SELECT id, name, minimumStock FROM Items WHERE minimumStock > 0 AND NOT isService AND deletedAt IS NULL AND"
            " (id IN (SELECT value FROM json_each(?1)) OR id IN (SELECT itemId FROM DocumentItems WHERE documentId IN (SELECT value FROM json_each(?2)))) ORDER BY name",
            items, documents);
        row.next();) {
        watched.append({row.text(0), row.text(1), 0, row.real(2)});
        ids.append(row.text(0));
    }
    if (watched.isEmpty())
        return {};
    const QHash<QString, double> stock = readTotalStock(db, ids);
    const QSet<QString> listed = readListedNames(db);
    for (LowStockEntry &item : watched)
        item.quantity = stock.value(item.itemId);
    watched.removeIf([&](const LowStockEntry &item) { return item.quantity > item.minimum || listed.contains(item.name); });
    return watched;
}

void ShortageWatch::look(QSet<QString> &saved, const QString &id)
{
    if (!m_shortages.canAdd())
        return;
    saved.insert(id);
    if (!m_isLooking)
        launch(doLook());
}

QCoro::Task<> ShortageWatch::doLook()
{
    m_isLooking = true;
    while (!m_savedItems.isEmpty() || !m_savedDocuments.isEmpty()) {
        const QSet<QString> savedItems = std::exchange(m_savedItems, {}), savedDocuments = std::exchange(m_savedDocuments, {});
        QStringList items = savedItems.values();
        const QStringList documents = savedDocuments.values();
        for (const LowStockEntry &item : std::as_const(m_low)) // there may be enough of it again
            items.append(item.itemId);
        const int answers = m_answers;
        const auto [low, error] =
            co_await whileAlive(this, outcomeOf(m_lists.session().worker().readOnDatabaseWorker(
                                          [items, documents](DatabaseService &db) { return readFallen(db, items, documents); }, this)));
        if (answers != m_answers) { // what was answered meanwhile must not be asked again
            m_savedItems.unite(savedItems);
            m_savedDocuments.unite(savedDocuments);
        } else if (error.isEmpty()) {
            show(low);
        } else {
            qWarning("Error in stock monitoring: %s", qUtf8Printable(error));
        }
    }
    m_isLooking = false;
}

void ShortageWatch::show(const QList<LowStockEntry> &low)
{
    const auto isShown = [this](const LowStockEntry &item) {
        return std::any_of(m_low.begin(), m_low.end(), [&](const LowStockEntry &shown) { return shown.itemId == item.itemId; });
    };
    QList<LowStockEntry> asked = low;
    asked.removeIf([this](const LowStockEntry &item) { return m_postponed.value(item.itemId) == QDate::currentDate(); });
    const bool hasNew = !std::all_of(asked.begin(), asked.end(), isShown);
    m_low = asked;
    m_shortages.setAsked(int(m_low.size()));
    emit itemsChanged();
    if (hasNew) {
        SoundCues::instance().play(SoundCues::Warning);
        emit fallen();
    }
    if (!m_low.isEmpty() && !m_isAsking)
        launch(ask());
}

/// In Arabic the minus would stand behind the number.
static QString figure(double quantity)
{
    const QString number = formatFixedDecimal(quantity, 2);
    return quantity < 0 ? Translator::isolated(number) : number;
}

QVariantList ShortageWatch::items() const
{
    const bool showsStock = m_lists.session().hasPermission(PermissionKey::canShowQuantities);
    QVariantList items;
    for (const LowStockEntry &item : m_low)
        items.append(QVariantMap{{QStringLiteral("id"), item.itemId},
                                 {QStringLiteral("name"), item.name},
                                 {QStringLiteral("figures"), !showsStock ? QString()
                                                                         : qtTrId("current stock: ") + figure(item.quantity) + u'\n' +
                                                                               qtTrId("minimum stock: ") + figure(item.minimum)}});
    return items;
}

QCoro::Task<> ShortageWatch::ask()
{
    m_isAsking = true;
    const QVariant answer = co_await whileAlive(
        this, Forms::instance()->show(QStringLiteral("Alerts/ShortageQuestion"), {{QStringLiteral("watch"), QVariant::fromValue(this)}}));
    m_isAsking = false;
    ++m_answers;
    m_shortages.setAsked(0);
    const QStringList chosen = answer.toStringList();
    QList<LowStockEntry> noted;
    for (const LowStockEntry &item : std::exchange(m_low, {})) {
        if (chosen.contains(item.itemId))
            noted.append(item);
        else
            m_postponed.insert(item.itemId, QDate::currentDate());
    }
    if (!noted.isEmpty())
        launch(note(noted));
}

QCoro::Task<> ShortageWatch::note(QList<LowStockEntry> items)
{
    const bool tellsStock = m_lists.session().hasPermission(PermissionKey::canShowQuantities); // else its author would read it there
    std::vector<QCoro::Task<QVariantMap>> saves; // all are on their way before the first is awaited
    for (const LowStockEntry &item : std::as_const(items)) {
        const QString stock = qtTrId("current stock:") + u' ' + figure(item.quantity) + QStringLiteral(" (") + qtTrId("minimum") +
                              QStringLiteral(": ") + figure(item.minimum) + u')';
        saves.push_back(m_shortages.save({{QStringLiteral("title"), qtTrId("low stock:") + u' ' + item.name},
                                          {QStringLiteral("description"), tellsStock ? stock : QString()}}));
    }
    bool isNoted = true;
    for (QCoro::Task<QVariantMap> &save : saves) {
        const auto [stored, error] = co_await outcomeOf(std::move(save));
        isNoted = isNoted && error.isEmpty();
    }
    if (isNoted)
        Messages::instance()->showSuccessToast(qtTrId("item added to shortages"), Messages::Footer());
    else
        Messages::instance()->showErrorToast(qtTrId("failed to add item to shortages"));
}
