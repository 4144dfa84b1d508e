#pragma once
#include <QCoroTask>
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

    /// Looks for a longer text first, of which it may be the end.
    Q_INVOKABLE void submit(const QString &text, const QString &whole = {});

signals:
    void whereChanged();
    void begun(int scan);                          ///< a text is being looked up, by a number that no other has
    void ended(int scan);                          ///< whatever came of it
    void found(const QVariantMap &item, int scan); ///< with `quantity` or `totalPrice` from the label of a scale
    void several(const QString &text);             ///< a search finds more than one
    void unknown(const QString &text);

private:
    QCoro::Task<> doSubmit(QString text, QString whole, int scan);

    QVariantMap m_where;
    QFuture<void> m_last = QtFuture::makeReadyFuture(); ///< ends when the last text is answered
};
