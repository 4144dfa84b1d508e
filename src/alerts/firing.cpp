#include "alerts/firing.h"
#include "alerts/knownfigures.h"
#include "base/numbers.h"
#include "base/translator.h"
#include "data/writerecords.h"
#include "ledger/balances.h"
#include "ledger/stock.h"

template <class... Arguments>
static QList<Alert> readArmed(DatabaseService &db, AlertType type, const QByteArray &more, const Arguments &...arguments)
{
    return readRecords<Alert>(db, "WHERE type = ? COLLATE NOCASE AND isActive AND NOT isEvaluated AND deletedAt IS NULL AND " + more,
                              enumText(type), arguments...);
}

QList<TrueAlert> findDueAlerts(DatabaseService &db, const QDateTime &now)
{
    QList<TrueAlert> due;
    for (const Alert &alert : readArmed(db, AlertType::TimeBased, "triggerDate <= ? ORDER BY triggerDate", now))
        due.append({alert});
    return due;
}

QDateTime findNextAlertTime(DatabaseService &db, const QDateTime &now)
{
    const QList<Alert> next = readArmed(db, AlertType::TimeBased, "triggerDate > ? ORDER BY triggerDate LIMIT 1", now);
    return next.isEmpty() ? QDateTime() : next.first().triggerDate;
}

/// A kind of records with a value that alerts watch.
struct Watched
{
    AlertReferenceType kind;
    AlertCategory category; ///< of alerts on that value
    const char *touchedSql; ///< the records that documents touch, with their names
    QHash<QString, double> (*values)(DatabaseService &db, const QStringList &ids);
    PermissionKey right; ///< of those who may know the value
    bool isDebt;         ///< a negative value, which people name without the sign
    const char *text, *namePlace, *valuePlace;
};

static const Watched watched[] = {
    {AlertReferenceType::Client, AlertCategory::DebitLevel,
     "SELECT DISTINCT c.id, c.name FROM Documents d JOIN Clients c ON c.id = d.client WHERE d.id IN (SELECT value FROM json_each(?))",
     [](DatabaseService &db, const QStringList &ids) { return readClientBalances(db, ids); }, PermissionKey::canShowClientsBalance, true,
     QT_TRID_NOOP("debit_limit_exceeded"), "clientName", "currentBalance"},
    {AlertReferenceType::Item, AlertCategory::StockLevel,
     "SELECT l.itemId, l.name FROM DocumentItems l JOIN Items i ON i.id = l.itemId"
     " WHERE l.documentId IN (SELECT value FROM json_each(?)) AND NOT i.isService GROUP BY l.itemId ORDER BY l.rowid",
     [](DatabaseService &db, const QStringList &ids) { return readTotalStock(db, ids); }, PermissionKey::canShowQuantities, false,
     QT_TRID_NOOP("low_stock_alert"), "itemName", "currentStock"},
};

/// One that is attached to records watches only those.
static bool watches(const Alert &alert, const Watched &watched, const QString &id)
{
    if (alert.referenceIds.isEmpty())
        return alert.category == watched.category;
    return alert.referenceType == watched.kind && (alert.category == watched.category || alert.category == AlertCategory::Custom) &&
           alert.referenceIds.contains(id);
}

QList<TrueAlert> findReachedAlerts(DatabaseService &db, const QStringList &documentIds)
{
    QList<TrueAlert> reached;
    const QList<Alert> alerts = readArmed(db, AlertType::ValueBased, "triggerValue IS NOT NULL");
    if (alerts.isEmpty())
        return reached;
    for (const Watched &kind : watched) {
        QList<std::pair<QString, QString>> touched;
        for (Statement row = db.selectWithArguments(kind.touchedSql, documentIds); row.next();)
            if (const QString id = row.text(0);
                std::any_of(alerts.begin(), alerts.end(), [&](const Alert &alert) { return watches(alert, kind, id); }))
                touched.append({id, row.text(1)});
        if (touched.isEmpty())
            continue;
        QStringList ids;
        for (const auto &[id, name] : touched)
            ids.append(id);
        const QHash<QString, double> values = kind.values(db, ids);
        for (const Alert &alert : alerts) {
            const double limit = kind.isDebt ? -std::abs(*alert.triggerValue) : *alert.triggerValue;
            const auto low = std::find_if(touched.begin(), touched.end(), [&](const auto &record) {
                return watches(alert, kind, record.first) && values.value(record.first) <= limit;
            });
            if (low == touched.end())
                continue;
            const QString value = formatTrimmedDecimal(values.value(low->first));
            reached.append({alert, Translator::filled(qtTrId(kind.text),
                                                      {{kind.namePlace, low->second}, {kind.valuePlace, figureFor(kind.right, value)}})});
        }
    }
    return reached;
}

/// The way to what an alert is attached to.
static QList<NotificationAction> actionsOf(const Alert &alert)
{
    if (alert.referenceIds.isEmpty() || !alert.referenceType)
        return {};
    Json::Array ids(alert.referenceIds.begin(), alert.referenceIds.end());
    NotificationAction action;
    switch (*alert.referenceType) {
    case AlertReferenceType::Item: action.title = qtTrId("move_to_items_page"); break;
    case AlertReferenceType::Client: action.title = qtTrId("move_to_clients_page"); break;
    case AlertReferenceType::Bill: action.title = qtTrId("move_to_documents_page"); break;
    }
    action.payload =
        Json::Object{{QStringLiteral("route"), u'/' + enumText(*alert.referenceType)}, {QStringLiteral("ids"), std::move(ids)}};
    return {action};
}

QList<Notification> fireAlerts(DatabaseService &db, const QList<TrueAlert> &found, const QDateTime &now)
{
    QList<Notification> notifications;
    for (const auto &[alert, text] : found) {
        if (readById<Alert>(db, alert.id) != alert)
            continue;
        Notification notification;
        notification.title = alert.title;
        notification.body = alert.description.isEmpty() ? text : alert.description;
        notification.createdAt = now;
        notification.actions = actionsOf(alert);
        notifications.append(insertRecord(db, notification));
        Alert fired = alert;
        fired.isEvaluated = true;
        updateRecord(db, fired);
    }
    return notifications;
}
