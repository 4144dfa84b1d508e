#pragma once
#include "lists/recordeditor.h"

/// The rows that a record has under a path, such as an item's prices, as places for the fields of a form. A row keeps its fields
/// while others come and go, and they read their values themselves.
class EditorRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(RecordEditor *editor READ editor WRITE setEditor NOTIFY editorChanged)
    Q_PROPERTY(QString path READ path WRITE setPath NOTIFY pathChanged)
public:
    using QAbstractListModel::QAbstractListModel;

    RecordEditor *editor() const { return m_editor; }
    void setEditor(RecordEditor *editor);
    QString path() const { return m_path; }
    void setPath(const QString &path);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : m_count; }
    QVariant data(const QModelIndex &, int) const override { return {}; }

signals:
    void editorChanged();
    void pathChanged();

private:
    void count();
    void take(int row);

    QPointer<RecordEditor> m_editor;
    QString m_path;
    int m_count = 0;
};
