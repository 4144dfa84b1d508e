#include "ui/accessibleitem.h"
#include <QAccessible>
#include <QGuiApplication>
#include <QWindow>
#include <private/qaccessiblequickitem_p.h>
#include <private/qquickaccessibleattached_p.h>
#include <private/qquickitem_p.h>

namespace {

struct ShownText
{
    QString text;
    QRectF place; ///< in its row
};

/// The texts that can be seen in an item. Controls in it speak for themselves.
void findTexts(const QQuickItem &row, const QQuickItem &item, QList<ShownText> &texts)
{
    for (const QQuickItem *child : item.childItems()) {
        if (!child->isVisible() || child->opacity() == 0)
            continue;
        const auto accessible = QQuickAccessibleAttached::attachedProperties(child);
        const QAccessible::Role role = accessible ? accessible->role() : QAccessible::NoRole;
        if (role == QAccessible::Button)
            continue;
        const QString name = accessible ? accessible->name() : QString();
        if (name.isEmpty())
            findTexts(row, *child, texts);
        else if (role == QAccessible::StaticText || role == QAccessible::Graphic)
            texts.append({name, row.mapRectFromItem(child, child->boundingRect())});
    }
}

/// What a row shows beside its name, in the order of the screen: what stands above each other from the top, the rest in the
/// direction of reading. Behind that comes what only its colours say.
QString describeRow(const QQuickItem &row, const QString &name, const QString &meaning)
{
    QList<ShownText> texts;
    findTexts(row, row, texts);
    texts.removeIf([&](const ShownText &shown) { return shown.text == name; });
    const bool isMirrored = QQuickItemPrivate::get(&row)->effectiveLayoutMirror;
    const auto start = [&](const ShownText &shown) { return isMirrored ? -shown.place.right() : shown.place.left(); };
    const auto end = [&](const ShownText &shown) { return isMirrored ? -shown.place.left() : shown.place.right(); };
    std::stable_sort(texts.begin(), texts.end(), [&](const ShownText &a, const ShownText &b) { return start(a) < start(b); });
    QStringList words;
    for (auto column = texts.begin(); column != texts.end();) {
        auto next = column;
        for (qreal reach = end(*column); next != texts.end() && start(*next) < reach; ++next)
            reach = std::max(reach, end(*next));
        std::stable_sort(column, next, [](const ShownText &a, const ShownText &b) { return a.place.bottom() <= b.place.top(); });
        for (; column != next; ++column)
            words.append(column->text);
    }
    if (!meaning.isEmpty() && !words.contains(meaning))
        words.append(meaning);
    return words.join(QStringLiteral(", "));
}

/// An item as screen readers know it. Qt 6.4 tells everybody on the accessibility bus what is typed into a password field, but
/// not what the field is called, and nobody that a control is disabled, nor how large it is where everything is larger.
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
    QRect rect() const override
    {
        const QRect unscaled = QAccessibleQuickItem::rect(); // at the right place
        // The bounding rectangle of a field holds only its text.
        const QSize size = item()->mapRectToScene(QRectF(QPointF(), item()->size())).size().toSize();
        return unscaled.isEmpty() || size.isEmpty() ? unscaled : QRect(unscaled.topLeft(), size);
    }
    QString text(QAccessible::Text which) const override
    {
        if (isMasked() && which == QAccessible::Value)
            return shown();
        if (isMasked() && which == QAccessible::Name)
            return object()->property("name").toString(); // Qt keeps that of the attached ones back
        if (which == QAccessible::Description && role() == QAccessible::ListItem)
            return describeRow(*item(), QAccessibleQuickItem::text(QAccessible::Name), QAccessibleQuickItem::text(which));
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
