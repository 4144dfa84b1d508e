#pragma once
#include "ui/messages.h"
#include <QObject>
#include <qqmlintegration.h>

/// Makes and checks codes for the item in a form.
class ItemCodes : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString itemId MEMBER m_itemId NOTIFY itemIdChanged) ///< whose own codes are free
public:
    using QObject::QObject;

    Q_INVOKABLE void make() { perform(doMake()); }
    Q_INVOKABLE void check(const QString &code) { launch(doCheck(code)); }

signals:
    void itemIdChanged();
    void made(const QString &code);
    void taken(const QString &code, const QString &owner); ///< which item has it; never before `check` has returned

private:
    QCoro::Task<> doMake();
    QCoro::Task<> doCheck(QString code);

    QString m_itemId;
};
