#include "catalogue/scancatcher.h"
#include "base/translator.h"
#include "ui/messages.h"
#include <QCoreApplication>
#include <QInputMethodEvent>
#include <QScopedValueRollback>

// Slow scanners need 20 ms from key to key, fast fingers 80. A pause is counted in beats, not by the clock: while the program is busy
// there are none, and the keys that wait for it meanwhile still belong to one code.
static constexpr int beat = 15; ///< ms
static constexpr int beatsOfPause = 4;
static constexpr int shortestCode = 6;     ///< that nobody types without a pause
static constexpr int beatsInShortCode = 2; ///< at most, between two keys: two fingers may be nearly as fast

static bool isLettingGo = false; ///< what one has held back is no news for the others either

ScanCatcher::ScanCatcher(QObject *parent) : QObject(parent)
{
    m_beat.setTimerType(Qt::PreciseTimer);
    m_beat.setInterval(beat);
    m_beat.callOnTimeout(this, [this] {
        if (++m_beats >= beatsOfPause)
            letGo();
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
    if (m_window) {
        m_window->removeEventFilter(this);
        m_window->disconnect(this);
    }
    m_window = window;
    if (!window)
        return;
    window->installEventFilter(this);
    connect(window, &QQuickWindow::activeFocusItemChanged, this, &ScanCatcher::tellWaiting, Qt::QueuedConnection);
}

/// The popup in which an item lies, if it does.
static const QQuickItem *popupOf(const QQuickItem *item)
{
    while (item && !(item->parentItem() && item->parentItem()->inherits("QQuickOverlay")))
        item = item->parentItem();
    return item;
}

bool ScanCatcher::isCovered() const
{
    const QQuickItem *popup = popupOf(m_window->activeFocusItem());
    return popup && popup != popupOf(m_view);
}

static bool isWritable(const QQuickItem *item) { return item && item->flags() & QQuickItem::ItemAcceptsInputMethod; }

static bool takesCodes(const QQuickItem *item)
{
    while (item && !item->property("takesCodes").toBool())
        item = item->parentItem();
    return item;
}

static bool isEnter(const QKeyEvent &key) { return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter; }

bool ScanCatcher::eventFilter(QObject *, QEvent *event)
{
    if (isLettingGo)
        return false;
    switch (event->type()) {
    case QEvent::KeyPress: return takeKey(*static_cast<QKeyEvent *>(event));
    case QEvent::KeyRelease: {
        const auto &key = *static_cast<QKeyEvent *>(event);
        return (m_hasScanned && isEnter(key)) || (!m_held.empty() && hold(key));
    }
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin: letGo(); return false;
    default: return false;
    }
}

/// Whether nobody else gets the key, at least for now.
bool ScanCatcher::takeKey(const QKeyEvent &key)
{
    if (key.key() == Qt::Key_Shift) // scanners press it for capitals
        return false;
    const bool isHeard = m_view && m_view->isVisible() && m_view->isEnabled() && !takesCodes(m_window->activeFocusItem());
    if (isHeard && isEnter(key))
        return takeEnter();
    const QString text = key.text();
    if (!isHeard || key.isAutoRepeat() || text.isEmpty() || !text[0].isPrint() ||
        key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier)) {
        letGo();
        return false;
    }
    const bool goesOn = !m_burst.isEmpty();
    if (!goesOn)
        beginBurst(text);
    m_slowest = goesOn ? std::max(m_slowest, m_beats) : 0;
    m_burst += text;
    m_beats = 0;
    m_beat.start();
    return (goesOn || !isWritable(m_field)) && hold(key);
}

bool ScanCatcher::takeEnter()
{
    if (m_hasScanned) // some scanners end with two
        return true;
    const bool isFast = std::max(m_slowest, m_beats) <= std::min(int(m_burst.size()), beatsInShortCode);
    const bool isScan = !m_burst.isEmpty() && (m_burst.size() >= shortestCode || isFast);
    if (!isScan) {
        letGo();
        return false;
    }
    m_held.clear();
    restore();
    m_waiting.append(std::exchange(m_burst, {}));
    m_hasScanned = true;
    m_beats = 0;
    m_beat.start();
    if (isCovered()) {
        Messages::instance()->closeAll(Messages::Info); // several in a row would cover what has to be answered first
        Messages::instance()->showInfoFlash(
            Translator::filled(qtTrId("{text} was scanned and waits until this is closed"), {{QStringLiteral("text"), m_waiting.last()}}));
    }
    tellWaiting();
    return true;
}

void ScanCatcher::beginBurst(const QString &text)
{
    m_hasScanned = false;
    m_field = m_window->activeFocusItem();
    if (text[0].isLetterOrNumber() && !isWritable(m_field) && !popupOf(m_field)) {
        emit typed();
        m_field = m_window->activeFocusItem();
    }
    m_before = m_field ? m_field->property("text").toString() : QString();
    m_wasSelected = m_field && !m_before.isEmpty() && m_field->property("selectedText").toString() == m_before;
}

bool ScanCatcher::hold(const QKeyEvent &key)
{
    m_held.emplace_back(key.clone());
    return true;
}

/// It was no scan: whoever has the focus gets what was held back.
void ScanCatcher::letGo()
{
    m_beat.stop();
    m_burst.clear();
    m_hasScanned = false;
    const auto held = std::exchange(m_held, {});
    const QScopedValueRollback going(isLettingGo, true);
    for (const auto &key : held)
        if (m_window)
            QCoreApplication::sendEvent(m_window, key.get());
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
    while (m_window && !m_waiting.isEmpty() && !isCovered())
        emit scanned(m_waiting.takeFirst());
}
