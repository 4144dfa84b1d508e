#include "ui/scancatcher.h"
#include "base/translator.h"
#include "platform/keytimes.h"
#include "ui/messages.h"
#include <QCoreApplication>
#include <QInputMethodEvent>
#include <QScopedValueRollback>

// All in ms. Scanners need up to 20 from key to key, or 50 when their radio is slow; practised fingers 80, and less only when two of
// them fall nearly together.
static constexpr int scannersPause = 60;
static constexpr int fingersBest = 35;
static constexpr int stall = 400;     ///< of a radio in the middle of a code
static constexpr int patience = 1000; ///< for an Enter that comes late
static constexpr int longCode = 6;

// The time in which nothing comes is counted in beats: while the program is busy there are none, and the keys that wait for it
// meanwhile are still heard.
static constexpr int beat = 15;

static std::vector<ScanTarget *> s_targets; ///< of all windows, the newest last

ScanTarget::ScanTarget(QObject *parent) : QObject(parent) { s_targets.push_back(this); }
ScanTarget::~ScanTarget() { std::erase(s_targets, this); }

ScanCatcher::ScanCatcher(QObject *parent) : QObject(parent)
{
    watchKeyTimes();
    m_beat.setTimerType(Qt::PreciseTimer);
    m_beat.setInterval(beat);
    m_beat.callOnTimeout(this, [this] {
        if (++m_beats * beat >= longestPause())
            pause();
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
    if (key.key() == 0) // the second letter of the key before: Arabic keyboards have such
        return {};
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
    if (m_isLettingGo)
        return false;
    switch (event->type()) {
    case QEvent::ShortcutOverride: // comes before the press, which no shortcut gets once this is accepted
        if (!isHeldInVain(*static_cast<QKeyEvent *>(event)))
            return false;
        event->accept();
        return true;
    case QEvent::KeyPress: return takeKey(*static_cast<QKeyEvent *>(event));
    case QEvent::KeyRelease: {
        const auto &key = *static_cast<QKeyEvent *>(event);
        noteRelease(key);
        if (key.key() == m_silenced) {
            m_silenced = 0;
            return true;
        }
        if (m_held.empty())
            return m_enterUntil >= 0 && isEnter(key);
        m_held.emplace_back(key.clone());
        return true;
    }
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin: pause(); return false;
    default: return false;
    }
}

/// Whether nobody else gets the key, at least for now.
bool ScanCatcher::takeKey(const QKeyEvent &key)
{
    if (key.key() == Qt::Key_Shift || key.key() == Qt::Key_CapsLock) // scanners press them for capitals
        return false;
    if (isRepetition(key)) {
        pause();
        m_silenced = isHeldInVain(key) ? key.key() : 0;
        return m_silenced != 0;
    }
    const qint64 time = timePressed(key);
    if (isEnter(key) || key.key() == Qt::Key_Tab)
        return takeEnd(key, time);
    const QString text = key.text();
    const bool isLatin = writesLatin(key);
    const qint64 gap = time - m_last;
    const bool goesOn = !m_burst.isEmpty() && gap >= 0 && gap <= longestPause();
    if (!goesOn)
        pause();
    if (text.isEmpty() || !text[0].isPrint() || key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier) ||
        (!goesOn && text == u" ") || // no code begins with a space, which presses buttons
        (isLatin && takesCodes(m_window->activeFocusItem()))) {
        pause();
        forget();
        return false;
    }
    if (!goesOn)
        beginBurst(text, gap >= 0 && gap <= stall);
    else if (gap <= scannersPause)
        m_slowest = std::max(m_slowest, gap);
    m_burst += text;
    m_meant += meantBy(key);
    m_isLatin = m_isLatin && isLatin;
    m_last = time;
    m_beats = 0;
    m_beat.start();
    if (!goesOn && isWritable(m_field))
        return false;
    m_held.emplace_back(key.clone());
    return true;
}

/// Enter, or the Tab of scanners that are set up for tables.
bool ScanCatcher::takeEnd(const QKeyEvent &key, qint64 time)
{
    if (time >= m_last && time <= m_enterUntil) { // it comes late, or twice
        m_expectsEnter = true;
        m_enterUntil = time + scannersPause;
        return isEnter(key);
    }
    const qint64 gap = time - m_last;
    const bool isPrompt = gap >= 0 && gap <= (isEnter(key) ? patience : scannersPause);
    if (isPrompt && !m_burst.isEmpty() && isScan(gap)) {
        m_expectsEnter = true;
        if (!takeScan())
            return false;
        m_enterUntil = time + scannersPause;
        return true;
    }
    letGo();
    forget();
    return false;
}

/// Whether no fingers have typed the burst that ended with an Enter after this time, or without one.
bool ScanCatcher::isScan(qint64 untilEnter) const
{
    const auto length = m_meant.size();
    if (length < longCode && m_slowest > fingersBest)
        return false;
    const bool endsAtOnce = untilEnter <= fingersBest;
    if (!isWritable(m_field)) // nobody means to type there, and then to press something
        return length >= (endsAtOnce ? 1 : untilEnter <= patience ? 2 : 4);
    // Suggestions of a screen keyboard write whole words at once.
    const bool hasDigit = std::any_of(m_burst.begin(), m_burst.end(), [](QChar letter) { return letter.isDigit(); });
    return endsAtOnce ? length >= 3 : length >= (untilEnter <= patience ? 3 : 4) && hasDigit;
}

/// How long the next key may take. What looks like a code, but still lacks the Enter that others had, has only stalled.
int ScanCatcher::longestPause() const { return m_expectsEnter && isScan(std::numeric_limits<qint64>::max()) ? stall : scannersPause; }

/// What follows a few keys so soon may be the rest of their code. Fingers have been typing for longer.
void ScanCatcher::beginBurst(const QString &text, bool isSoon)
{
    const QString last = code();
    m_piece = isSoon && !last.isEmpty() ? m_piece + 1 : 1;
    forget();
    m_slowest = 0;
    m_lead.clear();
    if (m_piece == 2 && m_field == m_window->activeFocusItem()) {
        m_lead = last;
        return;
    }
    m_field = m_window->activeFocusItem();
    ScanTarget *const wanting = target();
    if (wanting && text[0].isLetterOrNumber() && !isWritable(m_field) && !popupOf(m_field)) {
        emit wanting->typed();
        m_field = m_window->activeFocusItem();
    }
    m_before = m_field ? m_field->property("text").toString() : QString();
    m_wasSelected = m_field && !m_before.isEmpty() && m_field->property("selectedText").toString() == m_before;
}

/// Instead of the last such message: several would cover what has to be answered first.
static void say(const QString &message, const QString &code)
{
    Messages::instance()->closeAll(Messages::Info);
    Messages::instance()->showInfoFlash(Translator::filled(message, {{QStringLiteral("text"), code}}));
}

/// Whether nobody needs its Enter any more.
bool ScanCatcher::takeScan()
{
    m_beat.stop();
    m_held.clear();
    restore();
    const QString whole = m_lead + code();
    m_burst.clear();
    if (takesCodes(m_field)) {
        QInputMethodEvent input;
        input.setCommitString(whole);
        QCoreApplication::sendEvent(m_field, &input);
        return false;
    }
    m_waiting.append({target(), whole});
    tellWaiting();
    if (!m_waiting.isEmpty())
        say(qtTrId("{text} was scanned and waits until this is closed"), whole);
    return true;
}

/// Nothing came any more: a scan without Enter, or somebody's fingers.
void ScanCatcher::pause()
{
    if (!m_beat.isActive())
        return;
    if (!isScan(std::numeric_limits<qint64>::max())) {
        letGo();
        return;
    }
    m_expectsEnter = false;
    if (takeScan())
        m_enterUntil = m_last + patience;
}

/// It was no scan: whoever has the focus gets what was held back. The burst is kept, because its Enter may still come.
void ScanCatcher::letGo()
{
    m_beat.stop();
    const auto held = std::exchange(m_held, {});
    const QScopedValueRollback going(m_isLettingGo, true);
    for (const auto &key : held)
        if (m_window)
            QCoreApplication::sendEvent(m_window, key.get());
}

void ScanCatcher::forget()
{
    m_burst.clear();
    m_meant.clear();
    m_isLatin = true;
    m_enterUntil = -1;
}

/// As if somebody had typed it, so that the field's owner hears of it.
void ScanCatcher::restore() const
{
    if (!isWritable(m_field) || m_field->property("text").toString() == m_before)
        return;
    QInputMethodEvent input;
    input.setCommitString(m_before, -m_field->property("cursorPosition").toInt(), int(m_field->property("text").toString().size()));
    QCoreApplication::sendEvent(m_field, &input);
    if (m_wasSelected)
        QMetaObject::invokeMethod(m_field, "selectAll"); // what is typed next replaces it, as it would have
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
