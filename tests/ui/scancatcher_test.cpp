#include "counter.h"
#include "ui/scancatcher.h"
#include <QQmlComponent>
#include <QQmlEngine>
#include <QTest>
#include <array>

/// A window with two fields and something that can't be written into.
class WindowDesk
{
public:
    WindowDesk()
    {
        QQmlComponent component(&m_engine);
        component.setData("import QtQuick\n"
                          "Item {\n"
                          "    TextEdit {}\n"
                          "    TextEdit {}\n"
                          "    Item { property string text; Keys.onReturnPressed: text += '\\n' }\n"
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
        click(0);
    }
    void pass(qint64, bool) {} // keys tell their times
    void press(const Typing::Key &key) { send(QEvent::KeyPress, key, key.pressed); }
    void release(const Typing::Key &key, qint64 time) { send(QEvent::KeyRelease, key, time); }
    void finish(qint64 time, bool isEnter)
    {
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, isEnter ? Qt::Key_Return : Qt::Key_Tab, Qt::NoModifier,
                            isEnter ? QStringLiteral("\r") : QStringLiteral("\t"));
            event.setTimestamp(quint64(time));
            QCoreApplication::sendEvent(&m_window, &event);
        }
    }
    void click(int place)
    {
        QTest::mouseClick(&m_window, Qt::LeftButton, {}, {300, 300}); // where nothing lies
        m_content->childItems().at(place)->forceActiveFocus();
    }
    Arrivals takeArrivals(const Arrivals &expected)
    {
        const auto text = [this](int place) { return m_content->childItems().at(place)->property("text").toString(); };
        const auto hasCome = [&] {
            return m_codes == expected.codes && std::ranges::equal(std::array{text(0), text(1), text(2)}, expected.places);
        };
        std::ignore = QTest::qWaitFor(hasCome, 10000);
        const Arrivals arrived{std::exchange(m_codes, {}), {text(0), text(1), text(2)}};
        for (QQuickItem *item : m_content->childItems())
            item->setProperty("text", QString());
        return arrived;
    }

private:
    void send(QEvent::Type type, const Typing::Key &key, qint64 time)
    {
        static constexpr QStringView keys = u"1234567890-=  qwertyuiop[]  asdfghjkl;'` \\zxcvbnm,./"; // from the 10th of X11
        const QChar letter = key.meant[0];
        QKeyEvent event(type, key.text.size() > 1 ? 0 : key.text[0].unicode(), letter.isUpper() ? Qt::ShiftModifier : Qt::NoModifier,
                        quint32(keys.indexOf(letter.toLower())) + 10, 0, 0, key.text);
        event.setTimestamp(quint64(time));
        QCoreApplication::sendEvent(&m_window, &event);
    }

    QQmlEngine m_engine;
    QQuickWindow m_window;
    std::unique_ptr<QQuickItem> m_content;
    ScanTarget m_target;
    ScanCatcher m_catcher;
    QStringList m_codes;
};

TEST(ScanCatcher, GivesEverybodyWhatIsHisWhoeverTypes)
{
#ifdef Q_OS_WIN
    GTEST_SKIP() << "the layout is that of the machine";
#endif
    workAtCounters<WindowDesk>();
}
