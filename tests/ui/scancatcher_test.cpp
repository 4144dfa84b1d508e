/*
 * Runs the shared counter scenarios against a real window with a ScanCatcher attached. WindowDesk
 * turns each message into a key, mouse or touch event for the window, which passes through the
 * catcher and Qt Quick to whichever item has the focus. Codes arrive through the signal of the
 * ScanTarget, ordinary typing in the text of the items. takeArrivals collects both and empties
 * them, so that each call reports only what came since the last one.
 */
#include "counter.h"
#include "ui/scancatcher.h"
#include <QQmlComponent>
#include <QQmlEngine>
#include <QTest>
#include <qpa/qwindowsysteminterface.h>

/// A window with two fields and something that can't be written into.
class WindowDesk
{
public:
    WindowDesk()
    {
        QQmlComponent component(&m_engine);
        component.setData(
            "import QtQuick\n"
            "import QtQuick.Templates\n"
            "Item {\n"
            "    TextEdit {}\n"
            "    TextEdit {}\n"
            "    Item { property string text; Keys.onReturnPressed: text += '\\n' }\n"
            "    Repeater {\n"
            "        model: 3\n"
            "        AbstractButton {\n"
            "            y: 100 * index; width: 100; height: 100; focusPolicy: Qt.NoFocus\n"
            "            onClicked: parent.children[index].forceActiveFocus()\n"
            "        }\n"
            "    }\n"
            "}\n",
            {});
        m_content.reset(qobject_cast<QQuickItem *>(component.create()));
        m_content->setParentItem(m_window.contentItem());
        m_target.setProperty("view", QVariant::fromValue(m_content.get()));
        QObject::connect(&m_target, &ScanTarget::scanned, &m_target, [this](const QString &code) { m_codes += code; });
        m_catcher.setWindow(&m_window);
        m_window.resize(400, 400);
        m_window.show();
        m_window.requestActivate();
        // The first field starts with the focus; later a click on button 0, 1 or 2 moves it to the
        // child of that index. The buttons themselves take no focus, so they can't steal the keys.
        m_content->childItems().first()->forceActiveFocus();
    }
    void send(const Message &message)
    {
        // The index plus 10 is the native scan code: '1' at index 0 gives 10, 'q' at 14 gives 24.
        // The spaces keep the distance between the rows, so none may be dropped.
        static constexpr QStringView keys = u"1234567890-=  qwertyuiop[]  asdfghjkl;'` \\zxcvbnm,./"; // from the 10th of X11
        static const QMap<QString, int> others{{"\r", Qt::Key_Return}, {"\t", Qt::Key_Tab}};
        const QChar key = message.key;
        // The text must not be empty: text[0] is read even when the map knows the key. Several
        // characters in one event have no single key, hence 0.
        const int code = message.text.size() > 1 ? 0 : others.value(message.text, message.text[0].unicode());
        QKeyEvent event(message.type, code, key.isUpper() ? Qt::ShiftModifier : Qt::NoModifier, quint32(keys.indexOf(key.toLower())) + 10,
                        0, 0, message.text, message.isMarked);
        // The event carries the scenario's time instead of the clock's, so the pace of typing
        // doesn't depend on how fast the test runs.
        event.setTimestamp(quint64(message.time));
        QCoreApplication::sendEvent(&m_window, &event);
    }
    void touch(const Message &message)
    {
        const QPointF place(50, 100 * message.key.digitValue() + 50);
        const auto time = ulong(message.time);
        using Windows = QWindowSystemInterface;
        if (message.type == QEvent::MouseButtonPress || message.type == QEvent::MouseButtonRelease) {
            // Qt expects the buttons that are down after the event, so a release reports none.
            const Qt::MouseButtons held = message.type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton;
            Windows::handleMouseEvent<Windows::SynchronousDelivery>(&m_window, time, place, place, held, Qt::LeftButton, message.type);
            return;
        }
        Windows::TouchPoint finger;
        finger.state = message.type == QEvent::TouchBegin ? QEventPoint::Pressed : QEventPoint::Released;
        finger.area = QRectF(m_window.mapToGlobal(place), QSizeF());
        Windows::handleTouchEvent<Windows::SynchronousDelivery>(&m_window, time, m_screen, {finger});
    }
    Arrivals takeArrivals()
    {
        const auto take = [this](int place) {
            QQuickItem *const item = m_content->childItems().at(place);
            const QString text = item->property("text").toString();
            item->setProperty("text", QString());
            return text;
        };
        bool isHeld = false;
        // Items without a "pressed" property give an invalid variant, which counts as false.
        for (const QQuickItem *item : m_content->childItems())
            isHeld |= item->property("pressed").toBool();
        return {std::exchange(m_codes, {}), {take(0), take(1), take(2)}, isHeld};
    }

private:
    // Members are destroyed in reverse order: the content must go before the window that shows it
    // and the engine that made it.
    QQmlEngine m_engine;
    QQuickWindow m_window;
    std::unique_ptr<QQuickItem> m_content;
    ScanTarget m_target;
    ScanCatcher m_catcher;
    QPointingDevice *const m_screen = QTest::createTouchDevice();
    QStringList m_codes;
};

TEST(ScanCatcher, GivesEverybodyWhatIsHisWhoeverTypes)
{
#ifdef Q_OS_WIN
    GTEST_SKIP() << "the layout is that of the machine";
#endif
    workAtCounters<WindowDesk>();
}
