#pragma once
#include "records/documenttype.h"
#include "session/session.h"
#include <QObject>
#include <QVariantMap>
#include <qqmlintegration.h>

/// What screens need of the table of document types. They name a type as it is stored.
class DocumentTypes : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QString labelOf(const QString &type) { return qtTrId(rules(type).labelKey); }
    /// What forms call a document: its type, and its number once it has one.
    Q_INVOKABLE static QString titleOf(const QVariantMap &document)
    {
        const QString type = labelOf(document.value(QStringLiteral("type")).toString()),
                      number = document.value(QStringLiteral("number")).toString();
        return number.isEmpty() ? type : QStringLiteral("%1 (%2)").arg(type, number);
    }
    Q_INVOKABLE static QString iconOf(const QString &type) { return QString::fromLatin1(rules(type).icon); }
    Q_INVOKABLE static QString partyOf(const QString &type) { return qtTrId(rules(type).partyKey()); }
    Q_INVOKABLE static bool isBill(const QString &type) { return rules(type).isBill(); }
    Q_INVOKABLE static bool hasClient(const QString &type) { return rules(type).hasClient(); }

    /// Whether the user may know what documents of a type come to. Purchases, counts and losses tell what the shop pays, and payments
    /// that a form offers what it has spent.
    Q_INVOKABLE static bool canShowSum(const QString &type, bool isOffered = false)
    {
        if (isOffered && type == enumText(DocumentType::PaymentOut))
            return Session::instance()->hasPermission(PermissionKey::canShowExpensesValue);
        const DocumentRows rows = rules(type).rows;
        return rows == DocumentRows::SoldLines || rows == DocumentRows::Payments ||
               Session::instance()->hasPermission(PermissionKey::canShowCostPrices);
    }

    /// For starting a new document: objects with `title`, `icon`, `color` and `types`, which have `type`, `title`, `icon` and whether
    /// they are `available` yet.
    Q_INVOKABLE static QVariantList groups()
    {
        QVariantList groups;
        for (size_t group = 0; group < documentGroupLooks.size(); ++group) {
            QVariantList types;
            for (const DocumentType type :
                 documentTypesWhere([&](const DocumentRules &rules) { return rules.group == DocumentGroup(group); })) {
                const DocumentRules &rules = rulesOf(type);
                types.append(QVariantMap{
                    {"type", enumText(type)}, {"title", qtTrId(rules.kindKey)}, {"icon", rules.icon}, {"available", rules.canBeMade}});
            }
            const DocumentGroupLook &look = documentGroupLooks[group];
            groups.append(QVariantMap{{"title", qtTrId(look.labelKey)}, {"icon", look.icon}, {"color", look.color}, {"types", types}});
        }
        return groups;
    }

private:
    static const DocumentRules &rules(const QString &type)
    {
        return rulesOf(enumFromText<DocumentType>(type).value_or(DocumentType::Sale));
    }
};
