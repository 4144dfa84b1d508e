/*
 * Checks what a screen reader is told about the controls. Three tests build a control from inline
 * QML, ask Qt for its accessible interface and compare names, values, widths or children with what
 * the control shows. The fourth listens to the events that Qt sends out when something is
 * announced.
 */
#include "testing/printing.h"
#include "testing/waiting.h"
#include "ui/accessibleitem.h"
#include "ui/uisetup.h"
#include <QAccessible>
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <gtest/gtest.h>
#include <private/qguiapplication_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

TEST(Accessibility, GivesOnlyTheDotsOfAPassword)
{
    QAccessible::setActive(true);
    QQmlEngine engine;
    setUpEngine(&engine);
    QQmlComponent component(&engine);
    component.setData("import Talvoro.Ui\nTextField { label: 'Password'; password: true; text: '12-AB/7' }", {});
    const std::unique_ptr<QObject> field(component.create());
    ASSERT_TRUE(field) << component.errorString().toStdString();

    // Qt keeps the interface in a cache of its own while the object lives. The same pointer
    // therefore serves after the properties have changed, and the test must not delete it.
    QAccessibleInterface *const known = QAccessible::queryAccessibleInterface(field.get());
    ASSERT_TRUE(known && known->textInterface());
    QAccessibleTextInterface &text = *known->textInterface();
    // One dot for each of the seven characters in 12-AB/7.
    const QString dots = QStringLiteral("•").repeated(7);
    int start = 0, end = 0;
    EXPECT_EQ(known->text(QAccessible::Name), "Password");
    EXPECT_EQ(known->text(QAccessible::Value), dots);
    EXPECT_EQ(text.text(0, 7), dots);
    // Where a boundary falls is left open: a part may be empty or have up to seven dots. A single
    // real character in it, such as the A at offset 3, fails the test.
    for (const auto boundary : {QAccessible::CharBoundary, QAccessible::WordBoundary, QAccessible::LineBoundary, QAccessible::NoBoundary})
        for (const QString &part : {text.textAtOffset(2, boundary, &start, &end), text.textBeforeOffset(2, boundary, &start, &end),
                                    text.textAfterOffset(2, boundary, &start, &end)})
            EXPECT_TRUE(dots.startsWith(part)) << part.toStdString();
    EXPECT_FALSE(known->state().disabled);

    // The dots depend on obscured, not on password alone: once it is off, the same interface gives
    // the plain text.
    field->setProperty("obscured", false);
    EXPECT_EQ(known->text(QAccessible::Value), "12-AB/7") << "it is on the screen as well";
    field->setProperty("enabled", false);
    EXPECT_TRUE(known->state().disabled);
}

TEST(Accessibility, SaysWhatChangesWhereNobodyIs)
{
    QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(true); // somebody listens
    QQuickWindow window;
    window.show();
    window.requestActivate();
    ASSERT_TRUE(comes([&] { return QGuiApplication::focusWindow() == &window; }));
    // The update handler is a plain function pointer, so its lambda cannot capture anything. What
    // it hears has to go into a static list.
    static QStringList said;
    const auto before = QAccessible::installUpdateHandler([](QAccessibleEvent *event) {
        if (event->type() == QAccessible::ValueChanged)
            said.append(static_cast<QAccessibleValueChangeEvent *>(event)->value().toString());
    });
    announce("Tea: 2. Total 20");
    // The former handler returns before the check, so that events of later tests do not end up in
    // this list.
    QAccessible::installUpdateHandler(before);
    EXPECT_EQ(said, QStringList("Tea: 2. Total 20"));
}

TEST(Accessibility, TellsWhatARowShowsAndWhereItIs)
{
    QAccessible::setActive(true);
    QQmlEngine engine;
    setUpEngine(&engine);
    QQmlComponent component(&engine);
    component.setData("import QtQuick\nimport Talvoro.Ui\n"
                      "ListRow { scale: 1.5; width: 400; text: 'Rice'; note: 'in bags'; warning: 'inactive'; "
                      "tail: [Label { text: '19.99' }, Button { text: 'Pay' }, Label { text: 'hidden'; visible: false }]\n"
                      "TextField { objectName: 'field'; width: 100; text: '1' } }",
                      {});
    // The window is declared before the row and so outlives it. setParentItem only places the row
    // in the window; the unique_ptr still owns it.
    QQuickWindow window;
    const std::unique_ptr<QObject> row(component.create());
    ASSERT_TRUE(row) << component.errorString().toStdString();
    const auto item = qobject_cast<QQuickItem *>(row.get());
    item->setParentItem(window.contentItem());
    item->ensurePolished();

    QAccessibleInterface *const known = QAccessible::queryAccessibleInterface(item);
    ASSERT_TRUE(known);
    EXPECT_EQ(known->text(QAccessible::Name), "Rice");
    // The note comes first, then the visible label of the tail, then the warning. The button, the
    // hidden label and the text of the field are left out.
    EXPECT_EQ(known->text(QAccessible::Description), "in bags, 19.99, inactive");
    // Widths are measured as they appear, with the scale applied: 400 * 1.5 = 600 for the row, and
    // 100 * 1.5 = 150 for the field inside it.
    EXPECT_EQ(known->rect().width(), 600);
    EXPECT_EQ(QAccessible::queryAccessibleInterface(item->findChild<QQuickItem *>("field"))->rect().width(), 150);
}

/// The names of the rows, as a screen reader meets them.
static QStringList rowsOf(QObject *list)
{
    QStringList names;
    const QAccessibleInterface *const known = QAccessible::queryAccessibleInterface(list);
    // A list without an accessible interface gives no names, so that the comparison fails instead
    // of the program crashing.
    for (int i = 0; known && i < known->childCount(); ++i)
        names.append(known->child(i)->text(QAccessible::Name));
    return names;
}

TEST(Accessibility, MeetsRowsInTheirOrder)
{
    QAccessible::setActive(true);
    QQmlEngine engine;
    setUpEngine(&engine);
    QQmlComponent component(&engine);
    component.setData("import QtQuick\nimport Talvoro.Ui\n"
                      "RowsView { width: 300; height: 240; currentIndex: -1; model: ListModel { id: rows; Component.onCompleted: { for (let i = 0; i < 60; ++i) append({ number: i }) } }\n"
                      "delegate: ListRow { required property int number; width: 300; text: number }\n"
                      "function change() { rows.move(41, 43, 1); rows.remove(40); rows.insert(41, { number: 99 }) } }",
                      {});
    QQuickWindow window;
    const std::unique_ptr<QObject> list(component.create());
    ASSERT_TRUE(list) << component.errorString().toStdString();
    const auto view = qobject_cast<QQuickItem *>(list.get());
    view->setParentItem(window.contentItem());
    const auto show = [&](double row) {
        // Rows lie 49 apart, so this puts the given row at the top. In a height of 240 five rows
        // are in sight: the fifth begins at 196, a sixth would begin at 245.
        view->setProperty("contentY", row * 49);
        QMetaObject::invokeMethod(view, "forceLayout");
    };
    show(0);
    EXPECT_EQ(rowsOf(view), QStringList({"0", "1", "2", "3", "4"}));
    for (const int row : {3, 50, 20, 42, 40}) // there and back: the view uses its rows again
        show(row);
    EXPECT_EQ(rowsOf(view), QStringList({"40", "41", "42", "43", "44"}));
    // From 40, 41, 42, 43, 44 the move makes 40, 42, 43, 41, 44. Removing index 40 leaves 42, 43,
    // 41, 44, and 99 goes in at index 41, behind 42.
    QMetaObject::invokeMethod(view, "change");
    show(40);
    EXPECT_EQ(rowsOf(view), QStringList({"42", "99", "43", "41", "44"}));
}
