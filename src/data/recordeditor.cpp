/*
 * Holds the values of one record while a form edits them and stores them through a RecordList. A
 * new list, id or preset runs start(), which refills m_stored and m_values and so drops edits.
 * setValue() then changes only m_values, and isChanged() compares the two. doSave() is a coroutine
 * that copies the picked pictures first, saves the values with the new paths and ends in saved or
 * failed.
 */
#include "data/recordeditor.h"
#include "data/mediapath.h"

static bool isBlank(const QVariant &value)
{
    return value.isNull() || (value.typeId() == QMetaType::QString && value.toString().isEmpty());
}

void RecordEditor::setList(RecordList *list)
{
    if (m_list == list)
        return;
    if (m_list)
        m_list->disconnect(this);
    m_list = list;
    if (list)
        connect(list, &RecordList::loadingChanged, this, [this] {
            // Once the record was found, a reload must not call start() again, as that would
            // overwrite the user's edits.
            if (!m_ready && m_list->loaded())
                start();
        });
    emit listChanged();
    start();
}

void RecordEditor::setRecordId(const QString &id)
{
    if (m_recordId == id)
        return;
    m_recordId = id;
    emit recordIdChanged();
    start();
}

void RecordEditor::setPreset(const QVariantMap &preset)
{
    if (m_preset == preset)
        return;
    m_preset = preset;
    emit presetChanged();
    start();
}

void RecordEditor::start()
{
    m_stored = m_list ? m_list->record(m_recordId) : QVariantMap();
    m_ready = !m_list || !m_stored.isEmpty();
    // Not being ready implies that there is a list, so m_list needs no check here.
    if (!m_ready && !m_list->loaded() && !m_list->loading())
        m_list->load();
    // The preset goes into the stored side too, so an untouched new record does not count as
    // changed.
    if (m_recordId.isEmpty())
        m_stored.insert(m_preset);
    m_values = m_stored;
    m_pictures.clear();
    emit valuesChanged();
}

bool RecordEditor::isChanged() const
{
    const QVariantMap &before = m_stored;
    // A missing key equals an empty text, but differs from 0 or false.
    const auto differs = [](const QVariant &one, const QVariant &other) { return one != other && !(isBlank(one) && isBlank(other)); };
    for (auto value = m_values.begin(); value != m_values.end(); ++value)
        if (differs(value.value(), before.value(value.key())))
            return true;
    return false;
}

void RecordEditor::setValue(const QString &key, const QVariant &value)
{
    if (value.isValid() ? m_values.contains(key) && m_values[key] == value : !m_values.contains(key))
        return;
    if (value.isValid())
        m_values.insert(key, value);
    else
        m_values.remove(key);
    emit valuesChanged();
}

void RecordEditor::set(const QString &key, const QJSValue &value)
{
    setValue(key, value.isUndefined() ? QVariant() : value.toVariant());
}

void RecordEditor::setPicture(const QString &key, const QUrl &file)
{
    if (!m_pictures.contains(key))
        m_pictures.append(key);
    // A URL that is no local file gives an empty path, for which doSave() copies nothing.
    setValue(key, file.toLocalFile());
}

void RecordEditor::setProblem(const QString &key, const QString &problem)
{
    // removeOne() is true only if the key was listed, so the signal comes only when the list
    // changes.
    if (problem.isEmpty() ? m_problems.removeOne(key) : !m_problems.contains(key)) {
        if (!problem.isEmpty())
            m_problems.append(key);
        emit problemsChanged();
    }
}

void RecordEditor::setSaving(bool saving)
{
    m_saving = saving;
    emit savingChanged();
}

QCoro::Task<> RecordEditor::doSave()
{
    if (m_saving || !m_ready || !m_list)
        co_return;
    const QPointer self = this;
    const QPointer list = m_list; // the save goes on when the form is gone
    setSaving(true);

    const QString folder = list->picturesFolder();
    QVariantMap values = m_values;
    QStringList replacedPictures, copiedPictures;
    QVariantMap stored;
    QString error;
    try {
        // Loops over a copy, since setPicture() or start() may change m_pictures during a
        // co_await.
        for (const QString &key : QStringList(m_pictures)) {
            replacedPictures.append(m_stored.value(key).toString());
            const QString picked = values.value(key).toString();
            if (picked.isEmpty())
                continue;
            const QFuture<QString> copying = m_files.run([picked, folder] { return savePictureToPosFolder(picked, folder); });
            const QString copied = co_await copying;
            copiedPictures.append(copied);
            values.insert(key, copied);
        }
        stored = co_await list->save(values);
    } catch (const std::exception &e) {
        error = messageOf(e);
        if (!self)
            reportError(e);
    }
    // Where the copy b.jpg replaces a.jpg, success deletes a.jpg and an error deletes b.jpg.
    for (const QString &picture : error.isEmpty() ? replacedPictures : copiedPictures)
        deletePicture(picture, folder);
    if (!self)
        co_return;
    setSaving(false);
    if (error.isEmpty())
        emit saved(stored);
    else
        emit failed(error);
}
