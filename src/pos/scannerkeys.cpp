#include "scannerkeys.h"
#include <QCoreApplication>
#include <QQuickWindow>

static constexpr int slowestScanner = 40; ///< ms between two keys. Fast typists need twice that
static constexpr int shortestCode = 4;

ScannerKeys::ScannerKeys(QQuickItem *parent) : QQuickItem(parent) {}

void ScannerKeys::itemChange(ItemChange change, const ItemChangeData &value)
{
    if (change == ItemSceneChange) {
        if (m_window)
            m_window->removeEventFilter(this);
        m_window = value.window;
        if (m_window)
            m_window->installEventFilter(this);
    }
    QQuickItem::itemChange(change, value);
}

ScannerKeys::Place ScannerKeys::placeOfFocus() const
{
    const QQuickItem *focus = m_window->activeFocusItem();
    if (!isVisible())
        return Place::Elsewhere;
    if (!focus || parentItem()->isAncestorOf(focus) || focus->isAncestorOf(parentItem()))
        return m_search && focus && (focus == m_search || m_search->isAncestorOf(focus)) ? Place::Search : Place::Page;
    return focus->flags() & ItemAcceptsInputMethod ? Place::Elsewhere : Place::Question;
}

bool ScannerKeys::eventFilter(QObject *, QEvent *event)
{
    if (m_isGivingBack || (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease))
        return false;
    return take(static_cast<QKeyEvent *>(event));
}

/// Whether the key waits here, or has been used up.
bool ScannerKeys::take(QKeyEvent *key)
{
    const Place place = placeOfFocus();
    if (place == Place::Elsewhere || place == Place::Search) {
        letGo();
        return false;
    }
    const bool isPress = key->type() == QEvent::KeyPress;
    const bool isEnd = key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter;
    if (isPress) {
        const bool isFast = key->timestamp() - m_lastTime <= slowestScanner;
        m_lastTime = key->timestamp();
        if (!isFast)
            letGo();
        if (isEnd && m_code.size() >= shortestCode) {
            const QString code = std::exchange(m_code, {});
            m_held.clear();
            m_patience.stop();
            place == Place::Page ? emit scanned(code) : emit missed();
            return true;
        }
        const bool isPartOfCode = !key->isAutoRepeat() && !isEnd && !key->text().isEmpty() && key->text().at(0).isPrint()
            && !(key->modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
        const bool isShift = key->key() == Qt::Key_Shift; // for capital letters
        if (!isPartOfCode && !isShift) {
            letGo();
            return false;
        }
        m_code += isShift ? QString() : key->text();
    } else if (m_held.empty()) {
        return false;
    }
    m_held.emplace_back(key->clone());
    m_patience.start(slowestScanner, Qt::PreciseTimer, this);
    return true;
}

void ScannerKeys::timerEvent(QTimerEvent *event)
{
    if (event->timerId() == m_patience.timerId())
        letGo();
}

void ScannerKeys::letGo()
{
    m_patience.stop();
    m_code.clear();
    const auto held = std::exchange(m_held, {});
    m_isGivingBack = true;
    for (const auto &key : held)
        if (m_window)
            QCoreApplication::sendEvent(m_window, key.get());
    m_isGivingBack = false;
}
