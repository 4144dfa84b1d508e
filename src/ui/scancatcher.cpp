#include "ui/scancatcher.h"
#include "base/translator.h"
#include "platform/keytimes.h"
#include "ui/messages.h"
#include <QCoreApplication>
#include <QInputMethodEvent>
#include <QScopedValueRollback>

// In ms. The time in which nothing comes is counted in beats: while the program is busy there are none, and the keys that wait for it
// meanwhile are still heard.
static constexpr int beat = 16;

static std::vector<ScanTarget *> s_targets; ///< of all windows, the newest last

ScanTarget::ScanTarget(QObject *parent) : QObject(parent) { s_targets.push_back(this); }
ScanTarget::~ScanTarget() { std::erase(s_targets, this); }

ScanCatcher::ScanCatcher(QObject *parent) : QObject(parent)
{
    watchKeyTimes();
    m_beat.setTimerType(Qt::PreciseTimer);
    m_beat.setInterval(beat);
    m_beat.callOnTimeout(this, [this] {
        m_quietUntil += beat;
        settle(m_typing.wait(m_quietUntil));
    });
}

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
ScanTarget *ScanCatcher::target() const
{
    ScanTarget *found = nullptr;
    for (ScanTarget *target : s_targets)
        if (target->isShown() && target->view()->window() == m_window && (!found || !covers(*target) || covers(*found)))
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
    if (m_isWriting)
        return false;
    switch (event->type()) {
    case QEvent::ShortcutOverride: // comes before the press, which no shortcut gets once this is accepted
        if (!isHeldInVain(*static_cast<QKeyEvent *>(event)))
            return false;
        event->accept();
        return true;
    case QEvent::KeyPress: return takeKey(*static_cast<QKeyEvent *>(event));
    case QEvent::KeyRelease: return takeRelease(*static_cast<QKeyEvent *>(event));
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin: settle(m_typing.stop()); return false;
    default: return false;
    }
}

/// Whether nobody else gets the key, at least for now.
bool ScanCatcher::takeKey(const QKeyEvent &key)
{
    if (key.key() == Qt::Key_Shift || key.key() == Qt::Key_CapsLock) // scanners press them for capitals
        return false;
    if (isNextLetter(key))
        return follow(key);
    if (isRepetition(key)) {
        settle(m_typing.stop());
        m_silenced = isHeldInVain(key) ? std::optional(key.key()) : std::nullopt;
        return m_silenced.has_value();
    }
    const qint64 time = timeOf(key);
    settle(m_typing.wait(time));
    if (isEnter(key) || key.key() == Qt::Key_Tab) { // which scanners send that are set up for tables
        settle(m_typing.finish(time, isEnter(key)));
        const bool isScanners = m_typing.typist() == Typing::Typist::Scanner;
        m_silenced = isScanners ? std::optional(key.key()) : std::nullopt;
        return isScanners;
    }
    const QString text = key.text();
    const bool isLatin = writesLatin(key), goesOn = m_typing.goesOn(time);
    if (text.isEmpty() || !text[0].isPrint() || key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier) ||
        (!goesOn && text == u" ") || // no code begins with a space, which presses buttons
        (isLatin && takesCodes(m_window->activeFocusItem()))) {
        settle(m_typing.stop());
        m_typing.expectNoEnter();
        return false;
    }
    if (!goesOn && text[0].isLetterOrNumber() && !isWritable(m_window->activeFocusItem()) && !popupOf(m_window->activeFocusItem()))
        if (ScanTarget *const wanting = target())
            emit wanting->typed();
    QQuickItem *const place = m_window->activeFocusItem();
    m_strokes.emplace_back().place = place;
    settle(m_typing.press({placeOf(key), time, text, meantBy(key), isLatin, isWritable(place)}));
    if (m_typing.typist() != Typing::Typist::Unknown)
        return false;
    m_strokes.back().held.emplace_back(key.clone());
    m_quietUntil = time - beat; // a beat can come before keys that wait already, the next can't
    m_beat.start();
    return true;
}

bool ScanCatcher::takeRelease(const QKeyEvent &key)
{
    if (isNextLetter(key))
        return follow(key);
    if (!key.isAutoRepeat())
        m_typing.release(placeOf(key), timeOf(key));
    if (m_silenced == key.key()) {
        m_silenced.reset();
        return true;
    }
    const auto stroke = std::find_if(m_strokes.rbegin(), m_strokes.rend(), [&](const Stroke &stroke) {
        return !stroke.held.empty() && placeOf(*stroke.held.front()) == placeOf(key);
    });
    if (stroke == m_strokes.rend())
        return false;
    stroke->held.emplace_back(key.clone());
    return true;
}

/// Whether the letter waits with the one that the same key has written before it.
bool ScanCatcher::follow(const QKeyEvent &letter)
{
    if (m_strokes.empty() || m_strokes.back().held.empty())
        return false;
    m_strokes.back().held.emplace_back(letter.clone());
    return true;
}

/// Does what follows from who has typed.
void ScanCatcher::settle(const QList<Typing::Part> &parts)
{
    for (const Typing::Part &part : parts) {
        const auto end = m_strokes.begin() + part.keys;
        std::vector<Stroke> strokes(std::make_move_iterator(m_strokes.begin()), std::make_move_iterator(end));
        m_strokes.erase(m_strokes.begin(), end);
        if (part.code.isEmpty()) {
            for (Stroke &stroke : strokes)
                write(stroke);
            continue;
        }
        std::for_each(strokes.rbegin(), strokes.rend(), takeBack);
        takeCode(part.code, strokes[0].place);
    }
    if (m_typing.typist() == Typing::Typist::Unknown)
        return;
    m_beat.stop();
    for (Stroke &stroke : m_strokes)
        write(stroke);
}

/// Gives the key to whoever has the focus.
void ScanCatcher::write(Stroke &stroke)
{
    if (std::exchange(stroke.isWritten, true) || !m_window)
        return;
    stroke.place = m_window->activeFocusItem();
    if (isWritable(stroke.place)) {
        stroke.before = stroke.place->property("text").toString();
        stroke.selectionStart = stroke.place->property("selectionStart").toInt();
        stroke.selectionEnd = stroke.place->property("selectionEnd").toInt();
    }
    const QScopedValueRollback writing(m_isWriting, true);
    for (const auto &key : std::exchange(stroke.held, {}))
        QCoreApplication::sendEvent(m_window, key.get());
}

/// As if somebody had typed it, so that the field's owner hears of it.
void ScanCatcher::takeBack(const Stroke &stroke)
{
    QQuickItem *const field = stroke.place;
    if (!stroke.isWritten || !isWritable(field) || field->property("text").toString() == stroke.before)
        return;
    QInputMethodEvent input;
    input.setCommitString(stroke.before, -field->property("cursorPosition").toInt(), int(field->property("text").toString().size()));
    QCoreApplication::sendEvent(field, &input);
    QMetaObject::invokeMethod(field, "select", Q_ARG(int, stroke.selectionStart), Q_ARG(int, stroke.selectionEnd)); // also the cursor
}

/// Instead of the last such message: several would cover what has to be answered first.
static void say(const QString &message, const QString &code)
{
    Messages::instance()->closeAll(Messages::Info);
    Messages::instance()->showInfoFlash(Translator::filled(message, {{QStringLiteral("text"), code}}));
}

void ScanCatcher::takeCode(const QString &code, QQuickItem *place)
{
    if (takesCodes(place)) {
        QInputMethodEvent input;
        input.setCommitString(code);
        QCoreApplication::sendEvent(place, &input);
        m_typing.expectNoEnter(); // it is the field's
        return;
    }
    m_waiting.append({target(), code});
    tellWaiting();
    if (!m_waiting.isEmpty())
        say(qtTrId("{text} was scanned and waits until this is closed"), code);
}

void ScanCatcher::tellWaiting()
{
    while (m_window && !m_waiting.isEmpty()) {
        const QPointer<ScanTarget> target = m_waiting.first().target;
        const bool isShown = target && target->isShown();
        if (isShown && covers(*target))
            return;
        const QString code = m_waiting.takeFirst().code;
        if (isShown)
            emit target->scanned(code);
        else
            say(qtTrId("{text} was scanned and is not used here"), code);
    }
}
