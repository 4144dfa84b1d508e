#pragma once
#include "base/flow.h"
#include <QObject>
#include <QVariant>
#include <memory>
#include <qqmlintegration.h>

/// What lies in an inventory: altogether, or of one item.
class StockHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString inventoryId MEMBER m_inventoryId NOTIFY wishChanged)
    Q_PROPERTY(QString itemId MEMBER m_itemId NOTIFY wishChanged) ///< empty for all items
    /// `quantity`; of all items also `cost` and `sale`, what they have cost and what they sell for. Undefined until it was read.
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
    QVariant m_figures;
    QString m_error;
    std::unique_ptr<QObject> m_request; ///< what a newer one replaces is no longer read
};
