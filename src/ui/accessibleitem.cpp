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

using Span = std::pair<qreal, qreal>; ///< where a text begins and ends

/// The texts by groups: what overlaps along one way stands together, and is read along the other.
QStringList readTexts(QList<ShownText> texts, const std::function<Span(const ShownText &)> &groups,
                      const std::function<Span(const ShownText &)> &within)
{
    std::stable_sort(texts.begin(), texts.end(), [&](const ShownText &a, const ShownText &b) { return groups(a).first < groups(b).first; });
    QStringList words;
    for (auto group = texts.begin(); group != texts.end();) {
        auto next = group;
        for (qreal reach = groups(*group).second; next != texts.end() && groups(*next).first < reach; ++next)
            reach = std::max(reach, groups(*next).second);
        std::stable_sort(group, next, [&](const ShownText &a, const ShownText &b) { return within(a).second <= within(b).first; });
        for (; group != next; ++group)
            words.append(group->text);
    }
    return words;
}

/// What a row or a page shows beside its name, in the order of the screen. In a row, what stands above each other is read from the top,
/// and the rest in the direction of reading; a page is read line by line. Behind that comes what only the colours of a row say.
QString describe(const QQuickItem &item, bool isRow, const QString &name, const QString &meaning)
{
    QList<ShownText> texts;
    findTexts(item, item, texts);
    texts.removeIf([&](const ShownText &shown) { return shown.text == name; });
    const auto across = [isMirrored = QQuickItemPrivate::get(&item)->effectiveLayoutMirror](const ShownText &shown) {
        return isMirrored ? Span(-shown.place.right(), -shown.place.left()) : Span(shown.place.left(), shown.place.right());
    };
    const auto down = [](const ShownText &shown) { return Span(shown.place.top(), shown.place.bottom()); };
    QStringList words = isRow ? readTexts(texts, across, down) : readTexts(texts, down, across);
    if (!meaning.isEmpty() && !words.contains(meaning))
        words.append(meaning);
    return words.join(QStringLiteral(", "));
}

/// An item as screen readers know it. Qt 6.4 tells everybody on the accessibility bus what is typed into a password field, but
/// not what the field is called, and nobody that a control is disabled, nor how large it is where everything is larger. The rows of a list
/// it tells in the order in which they were made.
class AccessibleItem : public QAccessibleQuickItem
{
public:
    using QAccessibleQuickItem::QAccessibleQuickItem;

    QAccessible::State state() const override
    {
        QAccessible::State state = QAccessibleQuickItem::state();
        state.disabled = !item()->isEnabled();
        if (state.focused && role() == QAccessible::List) // not while one of its rows is
            state.focused = item()->window()->activeFocusItem() == item();
        return state;
    }
    QRect rect() const override
    {
        const QRect unscaled = QAccessibleQuickItem::rect(); // at the right place
        // The bounding rectangle of a field holds only its text.
        const QSize size = item()->mapRectToScene(QRectF(QPointF(), item()->size())).size().toSize();
        return unscaled.isEmpty() || size.isEmpty() ? unscaled : QRect(unscaled.topLeft(), size);
    }
    int childCount() const override { return int(rows().size()); }
    QAccessibleInterface *child(int index) const override
    {
        QQuickItem *row = rows().value(index);
        return row ? QAccessible::queryAccessibleInterface(row) : nullptr;
    }
    int indexOfChild(const QAccessibleInterface *child) const override
    {
        return int(rows().indexOf(qobject_cast<QQuickItem *>(child->object())));
    }
    QString text(QAccessible::Text which) const override
    {
        if (isMasked() && which == QAccessible::Value)
            return shown();
        if (isMasked() && which == QAccessible::Name)
            return object()->property("name").toString(); // Qt keeps that of the attached ones back
        if (which == QAccessible::Description && (role() == QAccessible::ListItem || role() == QAccessible::Pane))
            return describe(*item(), role() == QAccessible::ListItem, QAccessibleQuickItem::text(QAccessible::Name),
                            QAccessibleQuickItem::text(which));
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
    /// What lies in the item. A list uses its rows again, so that they lie in any order in it, and keeps some hidden.
    QList<QQuickItem *> rows() const
    {
        QList<QQuickItem *> rows = childItems();
        if (role() != QAccessible::List)
            return rows;
        rows.removeIf([](const QQuickItem *row) { return !row->isVisible(); });
        const bool isMirrored = QQuickItemPrivate::get(item())->effectiveLayoutMirror;
        const auto place = [&](const QQuickItem *row) {
            const QPointF at = row->mapToItem(item(), {});
            return std::pair(at.y(), isMirrored ? -at.x() : at.x());
        };
        std::stable_sort(rows.begin(), rows.end(), [&](const QQuickItem *a, const QQuickItem *b) { return place(a) < place(b); });
        return rows;
    }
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
