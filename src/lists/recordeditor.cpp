/*
 * Holds the values of one record while a form changes them, and saves them into the list with the
 * pictures picked for it. start() fills three maps: the record as stored, the values the form
 * began with, and the current ones, which changes reach by their path. Whether something was
 * changed is the difference between the last two. A save copies pictures first, then hands the
 * list the current values beside the stored ones, and at the end deletes the files that nothing
 * uses. Files are handled in the thread pool, so the values may have changed after each wait.
 */
#include "lists/recordeditor.h"
#include "base/background.h"
#include "base/outcome.h"
#include "data/mediapath.h"

static bool isMap(const QVariant &value) { return value.typeId() == QMetaType::QVariantMap; }
static bool isList(const QVariant &value) { return value.typeId() == QMetaType::QVariantList; }

// A map is blank when all its values are, so an address of empty strings is blank. A list is blank
// only without rows; one row of empty fields counts as content, and so do 0 and false.
static bool isBlank(const QVariant &value)
{
    if (isMap(value)) {
        const QVariantMap map = value.toMap();
        return std::all_of(map.begin(), map.end(), isBlank);
    }
    if (isList(value))
        return value.toList().isEmpty();
    return value.isNull() || (value.typeId() == QMetaType::QString && value.toString().isEmpty());
}

/// Whether two values say the same. What is missing and what was emptied do.
static bool isSame(const QVariant &one, const QVariant &other)
{
    if (one == other || (isBlank(one) && isBlank(other)))
        return true;
    if (isList(one) && isList(other)) {
        const QVariantList values = one.toList(), others = other.toList();
        // With both ends given, lists of different length are never equal, so an added row is a
        // change even while its fields are empty.
        return std::equal(values.begin(), values.end(), others.begin(), others.end(), isSame);
    }
    if (!isMap(one) || !isMap(other))
        return false;
    const QVariantMap values = one.toMap(), others = other.toMap();
    for (auto value = values.begin(); value != values.end(); ++value)
        if (!isSame(value.value(), others.value(value.key())))
            return false;
    // The loop above saw only the keys of `one`. Here {a: 1} and {a: 1, b: ""} still say the same,
    // but b: "x" makes them differ.
    for (auto value = others.begin(); value != others.end(); ++value)
        if (!values.contains(value.key()) && !isBlank(value.value()))
            return false;
    return true;
}

// Splits "prices.2.value" into "prices" and "2.value"; without a dot the rest is empty, which ends
// the recursion. The rest is a view into `path`, which must outlive it.
static std::pair<QString, QStringView> firstOf(QStringView path)
{
    const qsizetype dot = path.indexOf(u'.');
    return dot < 0 ? std::pair(path.toString(), QStringView()) : std::pair(path.first(dot).toString(), path.sliced(dot + 1));
}

static QVariant valueAt(const QVariant &values, QStringView path)
{
    if (path.isEmpty())
        return values;
    const auto [first, rest] = firstOf(path);
    // A row out of range or a missing key gives an invalid value, and so does whatever lies below
    // it.
    return valueAt(isList(values) ? values.toList().value(first.toInt()) : values.toMap().value(first), rest);
}

static void setAt(QVariant &values, QStringView path, const QVariant &value)
{
    if (path.isEmpty()) {
        values = value;
        return;
    }
    const auto [first, rest] = firstOf(path);
    if (isList(values)) {
        QVariantList list = values.toList();
        // A row that isn't there is ignored: a path changes rows but adds none.
        if (const int row = first.toInt(); row >= 0 && row < list.size())
            setAt(list[row], rest, value);
        values = list;
    } else {
        QVariantMap map = values.toMap();
        // Only the last step removes a key. Levels above it that are missing are created as maps,
        // so clearing "address.city" can leave an empty address, which isSame() takes for none.
        if (rest.isEmpty() && !value.isValid())
            map.remove(first);
        else
            setAt(map[first], rest, value);
        values = map;
    }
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
            // Once the record is there, later loading leaves the form alone.
            if (m_ready || !m_list->loaded())
                return;
            const QVariantMap before = m_begun, typed = m_values; // somebody may have begun
            start();
            // Only what differs from the beginning is put back over the loaded record: a typed
            // name stays, while an untouched price comes from the list.
            for (auto value = typed.begin(); value != typed.end(); ++value)
                if (value.value() != before.value(value.key()))
                    setValue(value.key(), value.value());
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
    // An empty record counts as not there yet. The list is then asked for it, and its
    // loadingChanged calls start() again.
    m_ready = !m_list || !m_stored.isEmpty();
    if (!m_ready)
        m_list->provide({m_recordId});
    // The preset replaces equal keys of the new record. It comes after m_ready is set, so a preset
    // alone makes no record ready.
    if (m_recordId.isEmpty())
        m_stored.insert(m_preset);
    m_begun = m_stored;
    // Proposals go into m_begun but not into m_stored: they don't count as a change by the user,
    // yet a save sends them as different from the stored record.
    if (!m_recordId.isEmpty() && m_ready && m_list)
        m_begun.insert(m_list->proposalsFor(m_stored));
    m_values = m_begun;
    m_pictures.clear();
    tellChange();
}

bool RecordEditor::isChanged() const { return !isSame(m_values, m_begun); }

void RecordEditor::tellChange(const QString &path)
{
    emit valueChanged(path);
    emit valuesChanged();
}

QVariant RecordEditor::value(const QString &path) const { return valueAt(m_values, path); }

void RecordEditor::setValue(const QString &path, const QVariant &value)
{
    QVariant values = m_values;
    setAt(values, path, value);
    // Writing back the value that was just read ends here, without signals.
    if (values == m_values)
        return;
    m_values = values.toMap();
    tellChange(path);
}

void RecordEditor::set(const QString &path, const QJSValue &value) { setValue(path, value.isUndefined() ? QVariant() : value.toVariant()); }

void RecordEditor::addRow(const QString &path, const QVariantMap &row) { setValue(path, value(path).toList() << row); }

void RecordEditor::removeRow(const QString &path, int row)
{
    QVariantList rows = value(path).toList();
    if (row < 0 || row >= rows.size())
        return;
    rows.removeAt(row);
    // setValue() would tell the change at once, but rowRemoved has to come between storing the
    // rows and valueChanged.
    QVariant values = m_values;
    setAt(values, path, rows);
    m_values = values.toMap();
    emit rowRemoved(path, row); // the fields of the rows below learn their new places before they read their values again
    tellChange(path);
}

// Brings one picture and several into the same form; no picture gives an empty list.
static QStringList picturesIn(const QVariant &value)
{
    QStringList pictures = isList(value) ? value.toStringList() : QStringList(value.toString());
    pictures.removeAll({});
    return pictures;
}

void RecordEditor::setPicture(const QString &path, const QUrl &file) { choosePictures(path, file.toLocalFile()); }
void RecordEditor::setPictures(const QString &path, const QStringList &files)
{
    choosePictures(path, QVariantList(files.begin(), files.end()));
}

void RecordEditor::choosePictures(const QString &path, const QVariant &chosen)
{
    // Read before the change, since checkPicture() returns to it when a single file proves to be
    // no picture.
    const QVariant before = value(path);
    if (!m_pictures.contains(path))
        m_pictures.append(path);
    setValue(path, chosen);
    for (const QString &file : picturesIn(chosen))
        if (!picturesIn(before).contains(file))
            launch(checkPicture(path, file, before));
}

/// Takes back a file that is none, while the user still knows which one it was.
QCoro::Task<> RecordEditor::checkPicture(QString path, QString file, QVariant before)
{
    const QFuture<void> checking = runOn(*QThreadPool::globalInstance(), [file] { demandPicture(file); });
    const QString problem = (co_await whileAlive(this, outcomeOf(checking))).error;
    // Read again after the wait: if the user has picked another file meanwhile, there is nothing
    // to take back.
    QVariant pictures = value(path);
    if (problem.isEmpty() || !picturesIn(pictures).contains(file))
        co_return;
    if (isList(pictures)) {
        QVariantList others = pictures.toList();
        others.removeAll(file);
        pictures = others;
    } else {
        pictures = before;
    }
    setValue(path, pictures);
    emit failed(problem);
}

void RecordEditor::countProblem(int change)
{
    // Each field must take back just what it reported: after 1, 1 and -1 one problem is left and
    // the form stays invalid.
    m_problems += change;
    emit problemsChanged();
}

void RecordEditor::setSaving(bool saving)
{
    m_saving = saving;
    emit savingChanged();
}

/// Goes on from the record as it was stored. What was changed since `sent` stays changed.
void RecordEditor::goOnFrom(const QVariantMap &stored, const QVariantMap &sent)
{
    // If "Tea" was sent and the user typed "Green tea" during the save, the stored record is taken
    // over, with its new id, but the name stays "Green tea" and counts as changed.
    QVariantMap values = stored;
    for (auto value = m_values.begin(); value != m_values.end(); ++value)
        if (value.value() != sent.value(value.key()))
            values.insert(value.key(), value.value());
    // Only paths whose picture still differs from the stored one have to be copied by the next
    // save.
    m_pictures.removeIf([&](const QString &path) { return valueAt(values, path) == valueAt(stored, path); });
    m_stored = m_begun = stored;
    m_values = values;
    tellChange();
}

QCoro::Task<> RecordEditor::doSave()
{
    if (m_saving || !m_ready || !m_list)
        co_return;
    const QPointer self = this;
    const QPointer list = m_list; // the save goes on when the form is gone
    setSaving(true);

    const QString folder = list->picturesFolder();
    // Copies, because the members can change, or go with the form, during the waits below.
    const QVariantMap sent = m_values, before = m_stored;
    QVariant values = sent;
    QStringList replacedPictures, copiedPictures;
    QVariantMap stored;
    QString error;
    try {
        // Loops over a copy, as another picture may be chosen while one is being saved.
        for (const QString &path : QStringList(m_pictures)) {
            const QVariant chosen = valueAt(values, path);
            const QStringList earlier = picturesIn(valueAt(before, path));
            QStringList pictures = picturesIn(chosen);
            std::copy_if(earlier.begin(), earlier.end(), std::back_inserter(replacedPictures),
                         [&](const QString &picture) { return !pictures.contains(picture); });
            for (QString &picture : pictures) {
                // A picture that the stored record already names is not copied again.
                if (earlier.contains(picture))
                    continue;
                picture = co_await runOn(*QThreadPool::globalInstance(),
                                         [picked = picture, folder] { return savePictureToPosFolder(picked, folder); });
                copiedPictures.append(picture);
            }
            setAt(values, path, isList(chosen) ? QVariant(QVariantList(pictures.begin(), pictures.end())) : QVariant(pictures.value(0)));
        }
        if (!list) // the shop was left while a picture was copied
            throw Failure(QStringLiteral("Not initialized yet"));
        stored = co_await list->saveChanges(values.toMap(), before);
    } catch (const std::exception &e) {
        error = messageOf(e);
        if (!self)
            reportError(e);
    }
    // When b.png replaces a.png, success deletes the old a.png. Failure deletes the new copy of
    // b.png, as the stored record still names a.png.
    const QStringList unused = error.isEmpty() ? replacedPictures : copiedPictures;
    if (!unused.isEmpty()) {
        // Stands behind the catch block because C++ allows no co_await inside one.
        co_await runOn(*QThreadPool::globalInstance(), [folder, unused] {
            for (const QString &picture : unused)
                deletePicture(picture, folder);
        });
    }
    if (!self)
        co_return;
    // Comes before `saved` and `failed`, so that whoever hears those can save again at once.
    setSaving(false);
    if (error.isEmpty()) {
        goOnFrom(stored, sent);
        emit saved(stored, isBlank(sent.value(QStringLiteral("id"))));
    } else {
        emit failed(error);
    }
}
