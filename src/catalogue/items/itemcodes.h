#pragma once
#include "ui/messages.h"
#include <QObject>
#include <qqmlintegration.h>

/// Makes codes for the item in a form, and finds out whether those that it is to have are free. Deleted items keep theirs: they may come
/// back.
class ItemCodes : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString itemId READ itemId WRITE setItemId NOTIFY itemIdChanged) ///< whose own codes are free
    Q_PROPERTY(QStringList wanted READ wanted WRITE setWanted NOTIFY wantedChanged)
    Q_PROPERTY(QString problem READ problem NOTIFY problemChanged) ///< names the code that isn't free, and whose it is
public:
    using QObject::QObject;

    QString itemId() const { return m_itemId; }
    void setItemId(const QString &id);
    QStringList wanted() const { return m_wanted; }
    void setWanted(const QStringList &codes);
    QString problem() const { return m_problem; }
    Q_INVOKABLE void make() { perform(doMake()); }

signals:
    void itemIdChanged();
    void wantedChanged();
    void problemChanged();
    void made(const QString &code);

private:
    QCoro::Task<> doMake();
    QCoro::Task<> doCheck();

    QString m_itemId, m_problem;
    QStringList m_wanted;
    int m_checks = 0;
};
