#pragma once
#include "ui/forms.h"
#include "ui/messages.h"
#include "ui/uisetup.h"
#include <QGuiApplication>
#include <QPointerEvent>
#include <QQmlEngine>
#include <QThread>
#include <memory>

/// What a test of QML pages starts from. A module whose pages need more derives from it, makes that in
/// `applicationAvailable` and ends it in `cleanupTestCase`.
class UiTestSetup : public QObject
{
    Q_OBJECT
public slots:
    virtual void applicationAvailable()
    {
        setUpFonts();
        qApp->installEventFilter(this);
        m_messages = std::make_unique<Messages>(nullptr);
        m_forms = std::make_unique<Forms>(nullptr);
        m_messages->setDuration(3'600'000); // they stay until a test has seen them, however slow the machine is
    }
    void qmlEngineAvailable(QQmlEngine *engine) { setUpEngine(engine); }
    virtual void cleanupTestCase()
    {
        m_forms.reset();
        m_messages.reset();
    }

public:
    /// Nobody presses a key again in the very millisecond in which he lets it go. Only one that is held down seems to. Qt's tests count the
    /// time of clicks from 0, so that some would seem to come just behind a key.
    bool eventFilter(QObject *, QEvent *event) override
    {
        constexpr quint64 timeOfClicks = 2'000'000'000;
        if (event->type() == QEvent::KeyRelease)
            QThread::msleep(1);
        else if (auto *click = dynamic_cast<QPointerEvent *>(event); click && click->timestamp() < timeOfClicks)
            click->setTimestamp(click->timestamp() + timeOfClicks);
        return false;
    }

private:
    std::unique_ptr<Messages> m_messages;
    std::unique_ptr<Forms> m_forms;
};
