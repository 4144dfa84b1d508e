#pragma once
#include "base/flow.h"
#include <QFuture>
#include <QObject>
#include <QVariantMap>
#include <qqmlintegration.h>

/// Finds what is scanned, or typed and submitted, in a view of items. Each text is answered, in their order, however fast one
/// follows the other.
class ItemScanner : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantMap where MEMBER m_where NOTIFY whereChanged) ///< as the view has it
public:
    using QObject::QObject;

    Q_INVOKABLE void submit(const QString &text) { launch(doSubmit(text)); }

signals:
    void whereChanged();
    void found(const QVariantMap &item); ///< with `quantity` or `totalPrice` from the label of a scale
    void several(const QString &text);   ///< a search finds more than one
    void unknown(const QString &text);

private:
    QCoro::Task<> doSubmit(QString text);

    QVariantMap m_where;
    QFuture<void> m_last = QtFuture::makeReadyFuture(); ///< ends when the last text is answered
};
