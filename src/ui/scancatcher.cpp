#include "ui/scancatcher.h"
#include "base/translator.h"
#include "platform/keytimes.h"
#include "ui/messages.h"
#include <QCoreApplication>
#include <QInputMethodEvent>

// In ms before a key.
static constexpr qint64 nextKey = 80;       ///< comes sooner from a scanner, also where times come in steps of 16
static constexpr qint64 longestStall = 400; ///< of one with a bad radio

static std::vector<ScanTarget *> s_targets; ///< of all windows, the newest last

ScanTarget::ScanTarget(QObject *parent) : QObject(parent) { s_targets.push_back(this); }
ScanTarget::~ScanTarget() { std::erase(s_targets, this); }

ScanCatcher::ScanCatcher(QObject *parent) : QObject(parent) { watchKeyTimes(); }

void ScanCatcher::setWindow(QQuickWindow *window)
{
    if (m_window == window)
        return;
    if (m_window) {
        m_window->removeEventFilter(this);
        m_window->disconnect(this);
    }
    m_window = window;
    if (window) {
        window->installEventFilter(this);
        connect(window, &QQuickWindow::activeFocusItemChanged, this, &ScanCatcher::tellWaiting, Qt::QueuedConnection);
    }
    emit windowChanged();
}

/// The popup in which an item lies, if it does.
static const QQuickItem *popupOf(const QQuickItem *item)
{
    while (item && !(item->parentItem() && item->parentItem()->inherits("QQuickOverlay")))
        item = item->parentItem();
    return item;
}

/// Whether the keyboard belongs to something above the target's view.
bool ScanCatcher::covers(const ScanTarget &target) const
{
    const QQuickItem *popup = popupOf(m_window->activeFocusItem());
    return popup && popup != popupOf(target.view());
}

/// Who gets a code now, or when what lies above it has gone.
ScanTarget *ScanCatcher::target(bool isEnter) const
{
    ScanTarget *found = nullptr;
    for (ScanTarget *target : s_targets)
        if (target->isEnter() == isEnter && target->isShown() && target->view()->window() == m_window &&
            (!found || !covers(*target) || covers(*found)))
            found = target;
    return found;
}

static bool isWritable(const QQuickItem *item) { return item && item->flags() & QQuickItem::ItemAcceptsInputMethod; }

static bool takesCodes(const QQuickItem *item)
{
    while (item && !item->property("takesCodes").toBool())
        item = item->parentItem();
    return item;
}

/// What a scanner means by a key: it presses those of an American keyboard, whichever layout is active.
static QString meantBy(const QKeyEvent &key)
{
    static constexpr QStringView plain = u"1234567890-=  qwertyuiop[]  asdfghjkl;'` \\zxcvbnm,./",
                                 shifted = u"!@#$%^&*()_+  QWERTYUIOP{}  ASDFGHJKL:\"~ |ZXCVBNM<>?";
    const qsizetype place = placeOf(key) - 2; // that of "1"
    const bool isKnown = place >= 0 && place < plain.size();
    return isKnown ? QString((key.modifiers() & Qt::ShiftModifier ? shifted : plain)[place]) : key.text();
}

static bool isEnter(const QKeyEvent &key) { return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter; }

/// Whether a key repeats itself and may not. Holding one moves on, or writes in a field; anything else would answer the question that
/// it has just opened, or pay the next bill.
bool ScanCatcher::isHeldInVain(const QKeyEvent &press) const
{
    if (!isRepetition(press))
        return false;
    const int key = press.key();
    const bool moves = (key >= Qt::Key_Home && key <= Qt::Key_PageDown) || key == Qt::Key_Tab || key == Qt::Key_Backtab;
    const bool writes = key == Qt::Key_Delete || !(press.text().isEmpty() || isEnter(press) || key == Qt::Key_Escape);
    return !moves && !(writes && isWritable(m_window->activeFocusItem()));
}

bool ScanCatcher::eventFilter(QObject *, QEvent *event)
{
    switch (event->type()) {
    case QEvent::ShortcutOverride: { // comes before the press, which no shortcut gets once this is accepted
        const auto &key = *static_cast<QKeyEvent *>(event);
        if (!isHeldInVain(key) && !isAmidCode(key))
            return false;
        event->accept();
        return true;
    }
    case QEvent::KeyPress: {
        const auto &key = *static_cast<QKeyEvent *>(event);
        const bool isTaken = takeKey(key);
        m_silenced.remove(key.key());
        if (isTaken)
            m_silenced.insert(key.key());
        return isTaken;
    }
    case QEvent::KeyRelease: {
        const auto &key = *static_cast<QKeyEvent *>(event);
        if (!key.isAutoRepeat() && !isNextLetter(key))
            std::ignore = timeOf(key); // by which the next press may turn out to be a repetition
        return m_silenced.remove(key.key());
    }
    default: return event->isPointerEvent() && takeTouch(*static_cast<QPointerEvent *>(event));
    }
}

bool ScanCatcher::Run::goesOn(qint64 pause) const { return pause < nextKey || (pause <= longestStall && meant.size() >= 3 && !hasStalled); }

bool ScanCatcher::isAmidCode(const QInputEvent &event) const
{
    const auto pause = qint64(event.timestamp() - m_told);
    return !m_run.meant.isEmpty() && pause >= 0 && m_run.goesOn(pause);
}

/// Whether nobody else gets a touch or a click. Buttons act on its end.
bool ScanCatcher::takeTouch(QPointerEvent &touch)
{
    const bool acts = touch.isBeginEvent() || touch.isEndEvent() || touch.type() == QEvent::MouseButtonDblClick;
    if (!acts || !isAmidCode(touch))
        return false;
    for (const QEventPoint &point : touch.points()) { // else what was pressed before the code stays pressed
        touch.setExclusiveGrabber(point, nullptr);
        touch.clearPassiveGrabbers(point);
    }
    return !touch.isEndEvent(); // Qt has to know of the end, or the next tap does nothing; nobody is left to hear of it
}

void ScanCatcher::forget()
{
    m_run = {};
    m_before.clear();
}

/// Whether nobody else gets the key.
bool ScanCatcher::takeKey(const QKeyEvent &key)
{
    if (key.key() == Qt::Key_Shift || key.key() == Qt::Key_CapsLock || isNextLetter(key)) // scanners press them for capitals
        return false;
    if (isRepetition(key)) {
        forget();
        return isHeldInVain(key);
    }
    const QString text = key.text();
    const bool ends = isEnter(key) || key.key() == Qt::Key_Tab; // scanners send that when they are set up for tables
    const bool writes =
        !text.isEmpty() && text[0].isPrint() && !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
    const qint64 time = timeOf(key);
    if (!ends && !writes) {
        const bool pays = key.key() >= Qt::Key_F1 && key.key() <= Qt::Key_F35;
        if (!pays || !isAmidCode(key)) // whose shortcut did nothing
            forget();
        return false;
    }
    const qint64 last = std::exchange(m_last, time);
    const qint64 pause = time < last ? longestStall + 1 : time - last; // clocks can be put back
    m_told = key.timestamp();
    if (ends)
        return endRun(pause);
    const bool isStall = pause >= nextKey && pause <= longestStall;
    if (m_run.isOver || !m_run.goesOn(pause)) {
        m_before = isStall ? m_run.code() : QString();
        m_run = {};
    } else if (isStall) {
        m_run.hasStalled = true;
    }
    const bool isFirst = m_run.meant.isEmpty();
    if (isFirst && text == u" ") // no code begins with it, and it presses buttons
        return false;
    if (isFirst && text[0].isLetterOrNumber() && !isWritable(m_window->activeFocusItem())) {
        ScanTarget *const wanting = target(popupOf(m_window->activeFocusItem()) != nullptr);
        if (wanting && !covers(*wanting))
            emit wanting->typed();
    }
    QQuickItem *const place = m_window->activeFocusItem();
    const auto isPlace = [&](const Field &field) { return field.item == place; };
    if (isWritable(place) && std::none_of(m_run.fields.begin(), m_run.fields.end(), isPlace))
        m_run.fields.push_back({place, place->property("text").toString(), place->property("selectionStart").toInt(),
                                place->property("selectionEnd").toInt()});
    m_run.written += text;
    m_run.meant += text[0] >= u'0' && text[0] <= u'9' ? text : meantBy(key); // some Arabic keyboards need Shift for digits
    m_run.isLatin = writesLatin(key) && m_run.isLatin;
    return !isFirst && !isWritable(place);
}

/// As if somebody had typed the text, so that the field's owner hears of it. What was typed last is undone first: his own undo must not
/// bring a code back.
static void write(QQuickItem *field, const QString &text)
{
    const auto isWritten = [&] { return field->property("text").toString() == text; };
    if (!isWritten()) {
        QMetaObject::invokeMethod(field, "undo");
        QMetaObject::invokeMethod(field, "deselect"); // Qt 6.4 doesn't tell what that has selected
    }
    if (isWritten())
        return;
    QInputMethodEvent input;
    input.setCommitString(text, -field->property("cursorPosition").toInt(), int(field->property("text").toString().size()));
    QCoreApplication::sendEvent(field, &input);
}

/// Instead of the last such message: several would cover what has to be answered first.
static void say(const QString &message, const QString &code)
{
    Messages::instance()->closeAll(Messages::Info);
    Messages::instance()->showInfoFlash(Translator::filled(message, {{QStringLiteral("text"), code}}));
}

/// Whether the Enter that comes now is a scanner's, so that nobody gets it.
bool ScanCatcher::endRun(qint64 pause)
{
    const Run run = std::exchange(m_run, {});
    const QString code = run.code(), whole = std::exchange(m_before, {}) + code;
    const bool isFast = pause < nextKey, isLong = run.meant.size() >= 3;
    m_run.isOver = isFast && (run.isOver || !code.isEmpty());
    if (isFast && run.isOver) // some send two
        return true;
    const bool isCode =
        isWritable(m_window->activeFocusItem()) ? isLong && isFast : !code.isEmpty() && (isFast || (isLong && pause <= longestStall));
    if (!isCode)
        return false;
    for (const Field &field : run.fields) {
        if (!field.item)
            continue;
        if (takesCodes(field.item)) {
            if (!run.isLatin)
                write(field.item, QString(field.text).replace(field.selectionStart, field.selectionEnd - field.selectionStart, code));
            return false;
        }
        write(field.item, field.text);
        // It also puts the cursor where it was.
        QMetaObject::invokeMethod(field.item, "select", Q_ARG(int, field.selectionStart), Q_ARG(int, field.selectionEnd));
    }
    ScanTarget *const wanting = target(), *const entered = target(true);
    if (entered && wanting && covers(*wanting)) {
        if (!covers(*entered))
            emit entered->scanned(code, whole);
        if (covers(*wanting)) {
            Messages::instance()->showErrorToast(Translator::filled(qtTrId("scan {text} again"), {{QStringLiteral("text"), code}}));
            return true;
        }
    }
    m_waiting.append({wanting, code, whole});
    tellWaiting();
    if (!m_waiting.isEmpty())
        say(qtTrId("{text} was scanned and waits until this is closed"), code);
    return true;
}

void ScanCatcher::tellWaiting()
{
    while (m_window && !m_waiting.isEmpty()) {
        const QPointer<ScanTarget> target = m_waiting.first().target;
        const bool isShown = target && target->isShown();
        if (isShown && covers(*target))
            return;
        const Waiting waiting = m_waiting.takeFirst();
        if (isShown)
            emit target->scanned(waiting.code, waiting.whole);
        else
            say(qtTrId("{text} was scanned and is not used here"), waiting.code);
    }
}
