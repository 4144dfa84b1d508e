#pragma once
#include "base/flow.h"
#include <QObject>
#include <QVariant>
#include <memory>
#include <qqmlintegration.h>

/// What lies in an inventory: altogether, or of one item with how that came about.
class StockHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString inventoryId MEMBER m_inventoryId NOTIFY wishChanged)
    Q_PROPERTY(QString itemId MEMBER m_itemId NOTIFY wishChanged) ///< empty for all items
    Q_PROPERTY(bool withHistory MEMBER m_withHistory NOTIFY wishChanged)
    Q_PROPERTY(QVariant from MEMBER m_from NOTIFY wishChanged) ///< of the history: a date, or null
    Q_PROPERTY(QVariant to MEMBER m_to NOTIFY wishChanged)
    /// `quantity`; of all items also `cost` and `sale`, what they have cost and what they sell for; with the history `initial`, the
    /// quantity at the start of the period, and its `movements`. Undefined until it was read.
    Q_PROPERTY(QVariant figures MEMBER m_figures NOTIFY changed)
    Q_PROPERTY(QString error MEMBER m_error NOTIFY changed)
public:
    explicit StockHolder(QObject *parent = nullptr) : QObject(parent)
    {
        connect(this, &StockHolder::wishChanged, this, &StockHolder::load);
    }

    Q_INVOKABLE void load() { launch(doLoad()); }

signals:
    void wishChanged();
    void changed();

private:
    QCoro::Task<> doLoad();

    QString m_inventoryId, m_itemId;
    bool m_withHistory = false;
    QVariant m_from, m_to;
    QVariant m_figures;
    QString m_error;
    std::unique_ptr<QObject> m_request; ///< what a newer one replaces is no longer read
};
