#include "ui/accessibleitem.h"
#include <QAccessible>
#include <QGuiApplication>
#include <QWindow>
#include <private/qaccessiblequickitem_p.h>
#include <private/qquickaccessibleattached_p.h>
#include <private/qquickitem_p.h>

namespace {

/// An item as screen readers know it. Qt 6.4 tells everybody on the accessibility bus what is typed into a password field, but
/// not what the field is called, and nobody that a control is disabled.
class AccessibleItem : public QAccessibleQuickItem
{
public:
    using QAccessibleQuickItem::QAccessibleQuickItem;

    QAccessible::State state() const override
    {
        QAccessible::State state = QAccessibleQuickItem::state();
        state.disabled = !item()->isEnabled();
        return state;
    }
    QString text(QAccessible::Text which) const override
    {
        if (isMasked() && which == QAccessible::Value)
            return shown();
        if (isMasked() && which == QAccessible::Name)
            return QQuickAccessibleAttached::attachedProperties(object())->name();
        return QAccessibleQuickItem::text(which);
    }
    QString text(int start, int end) const override
    {
        return isMasked() ? shown().mid(start, end - start) : QAccessibleQuickItem::text(start, end);
    }
    QString textBeforeOffset(int offset, QAccessible::TextBoundaryType type, int *start, int *end) const override
    {
        return isMasked() ? part(0, offset, start, end) : QAccessibleQuickItem::textBeforeOffset(offset, type, start, end);
    }
    QString textAfterOffset(int offset, QAccessible::TextBoundaryType type, int *start, int *end) const override
    {
        return isMasked() ? part(offset + 1, characterCount(), start, end)
                          : QAccessibleQuickItem::textAfterOffset(offset, type, start, end);
    }
    QString textAtOffset(int offset, QAccessible::TextBoundaryType type, int *start, int *end) const override
    {
        return isMasked() ? part(0, characterCount(), start, end) : QAccessibleQuickItem::textAtOffset(offset, type, start, end);
    }

private:
    bool isMasked() const { return object()->property("echoMode").toInt() != 0; }
    QString shown() const { return object()->property("displayText").toString(); }
    QString part(int from, int to, int *start, int *end) const
    {
        *start = from;
        *end = std::max(from, to);
        return shown().mid(*start, *end - *start);
    }
};

/// Asked for an object's own class first, before Qt Quick knows the item in it.
QAccessibleInterface *makeInterface(const QString &, QObject *object)
{
    const auto item = qobject_cast<QQuickItem *>(object);
    return item && QQuickItemPrivate::get(item)->isAccessible ? new AccessibleItem(item) : nullptr;
}

} // namespace

void setUpAccessibility() { QAccessible::installFactory(makeInterface); }

void announce(const QString &text)
{
    QWindow *window = QGuiApplication::focusWindow();
    if (!window || !QAccessible::isActive())
        return;
    QAccessibleValueChangeEvent event(window, text); // Qt 6.4 has no other one whose text Windows reads out
    QAccessible::updateAccessibility(&event);
}
