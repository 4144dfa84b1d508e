#include "lists/selection.h"
#include "lists/recordlist.h"

Selection::Selection(RecordList *list) : QObject(list) { setList(list); }

void Selection::setList(RecordList *list)
{
    if (m_list == list)
        return;
    if (m_list)
        m_list->disconnect(this);
    m_list = list;
    if (m_list) {
        connect(m_list, &RecordList::edited, this, [this](const QStringList &ids) {
            if (!m_keepsEdited)
                drop(ids);
        });
        connect(m_list, &RecordList::removed, this, &Selection::drop);
        connect(m_list, &QObject::destroyed, this, [this] { m_list = nullptr; });
    }
    emit listChanged();
}

QStringList Selection::ids() const
{
    if (m_ids.size() > m_selected.size())
        m_ids.removeIf([this](const QString &id) { return !m_selected.contains(id); });
    return m_ids;
}

void Selection::replaceSelection(const QStringList &ids)
{
    if (this->ids() == ids)
        return;
    m_ids = ids;
    m_selected = QSet(ids.begin(), ids.end());
    emit changed();
}

void Selection::toggleSelection(const QString &id)
{
    QStringList chosen = ids();
    if (!chosen.removeOne(id))
        chosen.append(id);
    replaceSelection(chosen);
}

void Selection::toggleSingleSelection(const QString &id) { replaceSelection(contains(id) ? QStringList() : QStringList(id)); }

void Selection::toggleAll(const QStringList &all) { replaceSelection(m_selected == QSet(all.begin(), all.end()) ? QStringList() : all); }

void Selection::drop(const QStringList &ids)
{
    const int before = count();
    for (const QString &id : ids)
        m_selected.remove(id);
    if (count() < before && !std::exchange(m_isLeft, true))
        QMetaObject::invokeMethod(
            this,
            [this] {
                m_isLeft = false;
                emit changed();
            },
            Qt::QueuedConnection);
}
