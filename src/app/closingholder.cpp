#include "base/flow.h"
#include "closingholder.h"
#include "platform/ending.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QGuiApplication>

ClosingHolder::ClosingHolder(QObject *parent) : QObject(parent)
{
    connect(&Session::instance()->backups(), &Backups::progressChanged, this, &ClosingHolder::progressChanged);
    connect(qGuiApp, &QGuiApplication::commitDataRequest, this, &ClosingHolder::closeForSystem, Qt::DirectConnection);
    onTermination(this, [this] {
        closeForSystem();
        QCoreApplication::quit();
    });
}

int ClosingHolder::progress() const { return std::max(0, Session::instance()->backups().progress()); }

void ClosingHolder::setStage(Stage stage)
{
    m_stage = stage;
    emit stageChanged();
}

void ClosingHolder::handleWindowClose()
{
    if (m_stage == Open)
        launch(confirmAndClose());
}

QCoro::Task<> ClosingHolder::confirmAndClose()
{
    const QPointer self = this;
    setStage(Asking);
    const bool loses = Forms::instance()->hasUnsaved();
    Messages::Question question{.text = qtTrId("Do you really want to quit?"), .icon = QStringLiteral("power"),
                                      .title = qtTrId("Close the Application"), .answers = {Messages::yes(qtTrId("Quit")), Messages::no(qtTrId("cancel"))}};
    if (loses) {
        question.detail = qtTrId("close without saving ?");
        question.answers.first().enter = false;
    }
    const bool confirmed = co_await Messages::instance()->ask(question);
    if (!self || m_stage != Asking)
        co_return;
    if (!confirmed) {
        setStage(Open);
        co_return;
    }
    setStage(BackingUp);
    co_await Session::instance()->backups().autoBackupOnClose();
    if (self)
        setStage(Done);
}

/// The system ends the program when this returns, so it waits for the backup.
void ClosingHolder::closeForSystem()
{
    if (m_stage != Done)
        Session::instance()->backups().autoBackupOnClose().waitForFinished();
    setStage(Done);
}
