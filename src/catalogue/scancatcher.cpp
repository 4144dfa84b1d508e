#include "catalogue/scancatcher.h"
#include "base/soundcues.h"
#include <QCoreApplication>
#include <QInputMethodEvent>
#include <QKeyEvent>

// Slow scanners need 20 ms from key to key, fast fingers 80. A pause is counted in beats, not by the clock: while the program is busy
// there are none, and the keys that wait for it meanwhile still belong to one code.
static constexpr int beat = 15; ///< ms
static constexpr int beatsOfPause = 4;
static constexpr int shortestCode = 6; ///< that is no quick word or price

ScanCatcher::ScanCatcher(QObject *parent) : QObject(parent)
{
    m_beat.setTimerType(Qt::PreciseTimer);
    m_beat.setInterval(beat);
    m_beat.callOnTimeout(this, [this] {
        if (++m_beats >= beatsOfPause)
            m_beat.stop();
    });
}

void ScanCatcher::setView(QQuickItem *view)
{
    if (m_view == view)
        return;
    if (m_view)
        m_view->disconnect(this);
    m_view = view;
    if (view)
        connect(view, &QQuickItem::windowChanged, this, &ScanCatcher::watch);
    watch(view ? view->window() : nullptr);
    emit viewChanged();
}

void ScanCatcher::watch(QQuickWindow *window)
{
    if (m_window)
        m_window->removeEventFilter(this);
    m_window = window;
    if (window)
        window->installEventFilter(this);
}

static bool isInDialog(const QQuickItem *item)
{
    for (; item; item = item->parentItem())
        if (item->inherits("QQuickOverlay"))
            return true;
    return false;
}

/// No amount or quantity is a code.
static bool takesNumbers(QQuickItem *field)
{
    QInputMethodQueryEvent hints(Qt::ImHints);
    QCoreApplication::sendEvent(field, &hints);
    return hints.value(Qt::ImHints).toInt() & (Qt::ImhFormattedNumbersOnly | Qt::ImhDigitsOnly);
}

bool ScanCatcher::eventFilter(QObject *, QEvent *event)
{
    return event->type() == QEvent::KeyPress && takeKey(*static_cast<QKeyEvent *>(event));
}

/// Whether the key ends a scan, so that nobody else gets it.
bool ScanCatcher::takeKey(const QKeyEvent &key)
{
    QQuickItem *focus = m_window->activeFocusItem();
    const bool goesOn = !m_burst.isEmpty() && m_beat.isActive();
    const QString text = key.text();
    const bool isEnter = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    if (key.key() == Qt::Key_Shift) // scanners press it for capitals
        return false;
    const bool isWritten = focus && focus->flags() & QQuickItem::ItemAcceptsInputMethod;
    const bool isInDialog = ::isInDialog(focus); // its texts get what is scanned, but its buttons must not take the Enter for an answer
    const bool isHeard = m_view && m_view->isVisible() && m_view->isEnabled() && !(isInDialog && isWritten && !takesNumbers(focus));
    if (!isHeard || (!isEnter && (text.isEmpty() || !text[0].isPrint() ||
                                  key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier)))) {
        m_burst.clear();
        return false;
    }
    if (isEnter) {
        const QString code = std::exchange(m_burst, {});
        if (!goesOn || code.size() < shortestCode || std::none_of(code.begin(), code.end(), [](QChar letter) { return letter.isDigit(); }))
            return false;
        restore();
        if (isInDialog) {
            SoundCues::instance().play(SoundCues::Error);
            return true;
        }
        emit scanned(code);
        return true;
    }
    if (!goesOn) {
        m_burst.clear();
        if (text[0].isLetterOrNumber() && !isWritten && !isInDialog) {
            emit typed();
            focus = m_window->activeFocusItem();
        }
        m_field = focus;
        m_before = focus ? focus->property("text").toString() : QString();
        m_wasSelected = focus && !m_before.isEmpty() && focus->property("selectedText").toString() == m_before;
    }
    m_burst += text;
    m_beats = 0;
    m_beat.start();
    return false;
}

/// As if somebody had typed it, so that the field's owner hears of it.
void ScanCatcher::restore() const
{
    if (!m_field || !(m_field->flags() & QQuickItem::ItemAcceptsInputMethod))
        return;
    QInputMethodEvent input;
    input.setCommitString(m_before, -m_field->property("cursorPosition").toInt(), int(m_field->property("text").toString().size()));
    QCoreApplication::sendEvent(m_field, &input);
    if (m_wasSelected)
        QMetaObject::invokeMethod(m_field, "selectAll"); // what is typed next replaces it, as it would have
}
