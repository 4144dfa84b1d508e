#include "lists/editorrows.h"

void EditorRows::setEditor(RecordEditor *editor)
{
    if (m_editor == editor)
        return;
    if (m_editor)
        m_editor->disconnect(this);
    m_editor = editor;
    if (m_editor) {
        connect(m_editor, &RecordEditor::valuesChanged, this, &EditorRows::count);
        connect(m_editor, &RecordEditor::rowRemoved, this, [this](const QString &path, int row) {
            if (path == m_path)
                take(row);
        });
    }
    emit editorChanged();
    count();
}

void EditorRows::setPath(const QString &path)
{
    if (m_path == path)
        return;
    m_path = path;
    emit pathChanged();
    count();
}

void EditorRows::take(int row)
{
    beginRemoveRows({}, row, row);
    --m_count;
    endRemoveRows();
}

/// Follows what was changed otherwise than row by row: at the end.
void EditorRows::count()
{
    const int count = m_editor ? int(m_editor->value(m_path).toList().size()) : 0;
    if (count > m_count) {
        beginInsertRows({}, m_count, count - 1);
        m_count = count;
        endInsertRows();
    } else if (count < m_count) {
        beginRemoveRows({}, count, m_count - 1);
        m_count = count;
        endRemoveRows();
    }
}
