#pragma once
#include <QObject>
#include <QSet>
#include <QStringList>
#include <qqmlintegration.h>

class RecordList;

/// The records that are selected in a list, by id, in the order of selecting. A record that is deleted leaves it, and one that is
/// edited, too, unless the selection `keepsEdited`. However many leave it together, that is told once.
class Selection : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(RecordList *list READ list WRITE setList NOTIFY listChanged)
    Q_PROPERTY(QStringList ids READ ids WRITE replaceSelection NOTIFY changed)
    Q_PROPERTY(int count READ count NOTIFY changed)
    Q_PROPERTY(bool keepsEdited MEMBER m_keepsEdited)
public:
    using QObject::QObject;
    explicit Selection(RecordList *list);

    RecordList *list() const { return m_list; }
    void setList(RecordList *list);

    QStringList ids() const;
    int count() const { return int(m_selected.size()); }
    void setKeepsEdited(bool keeps) { m_keepsEdited = keeps; }
    Q_INVOKABLE bool contains(const QString &id) const { return m_selected.contains(id); }
    void replaceSelection(const QStringList &ids);
    Q_INVOKABLE void clearSelection() { replaceSelection({}); }
    Q_INVOKABLE void toggleSelection(const QString &id);
    /// Selects one record alone, or none when it was the selected one.
    Q_INVOKABLE void toggleSingleSelection(const QString &id);
    /// Selects these, or nothing when they are what is selected.
    void toggleAll(const QStringList &all);

signals:
    void listChanged();
    void changed();

private:
    void drop(const QStringList &ids);

    RecordList *m_list = nullptr;
    bool m_keepsEdited = false, m_isLeft = false;
    mutable QStringList m_ids; ///< with some that have left it
    QSet<QString> m_selected;
};
