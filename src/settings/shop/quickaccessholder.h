#pragma once
#include "records/appsection.h"
#include <QCoroTask>
#include <QObject>
#include <qqmlintegration.h>

/// The sections in the signed-in user's side menu while they are being chosen.
class QuickAccessHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QStringList chosen READ chosen NOTIFY stateChanged)
    Q_PROPERTY(bool changed READ isChanged NOTIFY stateChanged) ///< others are chosen than are stored, in whatever order
    Q_PROPERTY(bool saving READ isSaving NOTIFY stateChanged)
public:
    explicit QuickAccessHolder(QObject *parent = nullptr);

    QStringList chosen() const { return namesOfSections(m_chosen); }
    bool isChanged() const;
    bool isSaving() const { return m_saving; }

    Q_INVOKABLE void toggle(const QString &section);
    Q_INVOKABLE void save();

signals:
    void stateChanged();

private:
    QCoro::Task<> doSave();

    QList<AppSection> m_stored, m_chosen;
    bool m_saving = false;
};
