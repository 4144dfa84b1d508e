#pragma once
#include "lists/recordeditor.h"

/// One value of the record in an editor, for the field that shows it. It tells only of its own changes, so that a letter typed
/// into one field of a large form costs the others nothing.
class RecordValue : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(RecordEditor *editor READ editor WRITE setEditor NOTIFY editorChanged)
    Q_PROPERTY(QString path READ path WRITE setPath NOTIFY pathChanged)
    Q_PROPERTY(QVariant value READ value NOTIFY valueChanged)
    /// What is wrong with the value, or nothing. The record isn't valid before it is put right.
    Q_PROPERTY(QString problem READ problem WRITE setProblem NOTIFY problemChanged)
public:
    using QObject::QObject;
    ~RecordValue() override
    {
        if (m_editor && !m_problem.isEmpty())
            m_editor->countProblem(-1);
    }

    RecordEditor *editor() const { return m_editor; }
    void setEditor(RecordEditor *editor);
    QString path() const { return m_path; }
    void setPath(const QString &path);
    QVariant value() const { return m_value; }
    QString problem() const { return m_problem; }
    void setProblem(const QString &problem);

signals:
    void editorChanged();
    void pathChanged();
    void valueChanged();
    void problemChanged();
    void replaced(); ///< by that of another record, or by what was stored

private:
    void read();
    void hear(const QString &changed);

    QPointer<RecordEditor> m_editor;
    QString m_path;
    QVariant m_value;
    QString m_problem;
};
