#include "ui/popups/popupwheel.h"
#include <QQuickItem>
#include <QQuickWindow>
#include <QWheelEvent>

static bool isPopupAt(const QQuickWindow &window, const QPointF &place)
{
    for (const QQuickItem *layer : window.contentItem()->childItems()) {
        if (!layer->inherits("QQuickOverlay"))
            continue;
        const QQuickItem *top = layer->childAt(place.x(), place.y()); // or the veil below a dialog
        return top && top->parent() && top->parent()->inherits("QQuickPopup");
    }
    return false;
}

bool PopupWheel::eventFilter(QObject *window, QEvent *event)
{
    if (event->type() != QEvent::Wheel)
        return false;
    const auto shown = qobject_cast<QQuickWindow *>(window);
    if (!shown || !isPopupAt(*shown, static_cast<QWheelEvent *>(event)->position()))
        return false;
    window->event(event); // past the filter of Qt's overlay
    return true;
}
