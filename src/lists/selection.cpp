#include "lists/selection.h"
#include "lists/recordlist.h"

Selection::Selection(RecordList *list) : QObject(list)
{
    setList(list);
}

void Selection::setList(RecordList *list)
{
    if (m_list == list)
        return;
    if (m_list)
        m_list->disconnect(this);
    m_list = list;
    if (m_list) {
        connect(m_list, &RecordList::edited, this, &Selection::drop);
        connect(m_list, &RecordList::removed, this, &Selection::drop);
        connect(m_list, &QObject::destroyed, this, [this] { m_list = nullptr; });
    }
    emit listChanged();
}

void Selection::replaceSelection(const QStringList &ids)
{
    if (m_ids == ids)
        return;
    m_ids = ids;
    emit changed();
}

void Selection::toggleSelection(const QString &id)
{
    QStringList ids = m_ids;
    if (!ids.removeOne(id))
        ids.append(id);
    replaceSelection(ids);
}

void Selection::toggleSingleSelection(const QString &id)
{
    replaceSelection(m_ids.contains(id) ? QStringList() : QStringList(id));
}

void Selection::toggleAll()
{
    const QStringList all = m_list ? m_list->ids() : QStringList();
    const bool isAll = QSet(m_ids.begin(), m_ids.end()) == QSet(all.begin(), all.end());
    replaceSelection(isAll ? QStringList() : all);
}

void Selection::drop(const QString &id)
{
    QStringList ids = m_ids;
    if (ids.removeOne(id))
        replaceSelection(ids);
}
