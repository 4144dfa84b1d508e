#pragma once
#include "lists/recordlist.h"
#include <QJSValue>
#include <QUrl>

/// The record that a form shows: its values as they were changed so far, until they are saved into the list.
class RecordEditor : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(RecordList *list READ list WRITE setList NOTIFY listChanged)
    Q_PROPERTY(QString recordId READ recordId WRITE setRecordId NOTIFY recordIdChanged)
    Q_PROPERTY(QVariantMap preset READ preset WRITE setPreset NOTIFY presetChanged)
    Q_PROPERTY(QVariantMap values READ values NOTIFY valuesChanged)
    Q_PROPERTY(bool ready READ isReady NOTIFY valuesChanged)
    Q_PROPERTY(bool changed READ isChanged NOTIFY valuesChanged)
    Q_PROPERTY(bool valid READ isValid NOTIFY problemsChanged)
    Q_PROPERTY(bool saving READ isSaving NOTIFY savingChanged)
public:
    using QObject::QObject;

    RecordList *list() const { return m_list; }
    void setList(RecordList *list);
    QString recordId() const { return m_recordId; } ///< empty for a new record
    void setRecordId(const QString &id);
    QVariantMap preset() const { return m_preset; } ///< what a new record starts with, beside the kind's own defaults
    void setPreset(const QVariantMap &preset);

    QVariantMap values() const { return m_values; }
    bool isReady() const { return m_ready; } ///< the record is there; a list that was never shown has to load first
    bool isChanged() const;
    bool isValid() const { return m_problems == 0; }
    bool isSaving() const { return m_saving; }

    /// A value by its path: "address.city" is the city in the address, "prices.2.value" the value of the third price.
    Q_INVOKABLE QVariant value(const QString &path) const;
    /// Changes a value by its path. Without a value the key is left out of what is saved.
    Q_INVOKABLE void set(const QString &path, const QJSValue &value);
    Q_INVOKABLE void addRow(const QString &path, const QVariantMap &row);
    Q_INVOKABLE void removeRow(const QString &path, int row);
    /// Shows a picture from anywhere. The save copies it to the shop's pictures and deletes the one that it replaces. A file that turns
    /// out to be no picture goes again, with `failed`.
    Q_INVOKABLE void setPicture(const QString &path, const QUrl &file);
    /// The same for a value that holds several, by their files.
    Q_INVOKABLE void setPictures(const QString &path, const QStringList &files);
    /// A field says that it has a problem (1), or that it has none any more (-1).
    void countProblem(int change);

    /// Begins again with the record as the list has it: after a new one was saved, with the next new one.
    Q_INVOKABLE void start();
    /// Ends with `saved`, from where the record can be changed further, or with `failed`, which keeps all values.
    Q_INVOKABLE void save() { launch(doSave()); }

signals:
    void listChanged();
    void recordIdChanged();
    void presetChanged();
    void valuesChanged();
    void valueChanged(const QString &path); ///< that, what it holds, and what holds it; without a path everything
    void rowRemoved(const QString &path, int row);
    void problemsChanged();
    void savingChanged();
    void saved(const QVariantMap &record, bool added);
    void failed(const QString &message);

private:
    void setValue(const QString &path, const QVariant &value);
    void choosePictures(const QString &path, const QVariant &chosen);
    QCoro::Task<> checkPicture(QString path, QString file, QVariant before);
    void tellChange(const QString &path = {});
    void setSaving(bool saving);
    void goOnFrom(const QVariantMap &stored, const QVariantMap &sent);
    QCoro::Task<> doSave();

    QPointer<RecordList> m_list;
    QString m_recordId;
    QVariantMap m_preset;
    QVariantMap m_stored; ///< the record as the list had it
    QVariantMap m_begun;  ///< the values that the form began with: those, and what the list proposed
    QVariantMap m_values;
    QStringList m_pictures; ///< paths of values whose pictures were chosen here
    int m_problems = 0;     ///< fields that have one
    bool m_ready = false;
    bool m_saving = false;
};
