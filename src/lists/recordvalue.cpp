#include "lists/recordvalue.h"

void RecordValue::setEditor(RecordEditor *editor)
{
    if (m_editor == editor)
        return;
    if (m_editor) {
        m_editor->disconnect(this);
        if (!m_problem.isEmpty())
            m_editor->countProblem(-1);
    }
    m_editor = editor;
    if (m_editor) {
        connect(m_editor, &RecordEditor::valueChanged, this, &RecordValue::hear);
        if (!m_problem.isEmpty())
            m_editor->countProblem(1);
    }
    emit editorChanged();
    read();
}

void RecordValue::setPath(const QString &path)
{
    if (m_path == path)
        return;
    m_path = path;
    emit pathChanged();
    read();
}

void RecordValue::setProblem(const QString &problem)
{
    if (m_problem == problem)
        return;
    const int change = int(m_problem.isEmpty()) - int(problem.isEmpty());
    m_problem = problem;
    if (m_editor && change != 0)
        m_editor->countProblem(change);
    emit problemChanged();
}

static bool holds(const QString &outer, const QString &inner)
{
    return inner.startsWith(outer) && (outer.size() == inner.size() || outer.isEmpty() || inner[outer.size()] == u'.');
}

void RecordValue::hear(const QString &changed)
{
    if (changed.isEmpty())
        emit replaced();
    if (holds(changed, m_path) || holds(m_path, changed))
        read();
}

void RecordValue::read()
{
    const QVariant value = m_editor && !m_path.isEmpty() ? m_editor->value(m_path) : QVariant();
    if (value == m_value && value.isValid() == m_value.isValid())
        return;
    m_value = value;
    emit valueChanged();
}
