#include "closingholder.h"
#include "base/flow.h"
#include "base/translator.h"
#include "documents/lists/documentslist.h"
#include "mail/automatedreports.h"
#include "platform/ending.h"
#include "printing/printing.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include "upkeep/backups.h"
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
    setStage(Asking);
    co_await whileAlive(this, DocumentsList::of(*Session::instance()).stored());
    QStringList losses;
    const QString documents = DocumentsList::of(*Session::instance()).losses();
    if (Forms::instance()->hasUnsaved() || !documents.isEmpty())
        losses.append((qtTrId("close without saving ?") + u'\n' + documents).trimmed());
    if (const QString papers = Printing::of(*Session::instance()).waitingPapers(); !papers.isEmpty())
        losses.append(Translator::filled(qtTrId("not printed yet: {printers}"), {{QStringLiteral("printers"), papers}}));
    Messages::Question question{.text = qtTrId("Do you really want to quit?"),
                                .icon = QStringLiteral("power"),
                                .title = qtTrId("Close the Application"),
                                .answers = {Messages::yes(qtTrId("Quit")), Messages::no(qtTrId("cancel"))}};
    if (!losses.isEmpty()) {
        question.detail = losses.join(u'\n');
        question.answers.first().enter = false;
    }
    const bool confirmed = co_await whileAlive(this, Messages::instance()->ask(question));
    if (m_stage != Asking)
        co_return;
    if (!confirmed) {
        setStage(Open);
        co_return;
    }
    launch(backUpAndClose());
}

void ClosingHolder::backUpAgain()
{
    if (m_stage == Failed)
        launch(backUpAndClose());
}

void ClosingHolder::closeWithoutBackup()
{
    if (m_stage == Failed)
        setStage(Done);
}

QCoro::Task<> ClosingHolder::backUpAndClose()
{
    const QPointer self = this;
    setStage(BackingUp);
    const QFuture<void> backup = m_backup = Session::instance()->backups().autoBackupOnClose();
    QString problem;
    try {
        co_await backup;
    } catch (const std::exception &error) {
        qWarning("Auto backup on close failed: %s", error.what());
        problem = messageOf(error);
    }
    if (!self || m_stage != BackingUp)
        co_return;
    m_problem = problem;
    if (!problem.isEmpty()) {
        setStage(Failed);
        co_return;
    }
    if (AutomatedReports &reports = AutomatedReports::of(*Session::instance()); reports.isSending()) {
        setStage(Sending);
        co_await whileAlive(this, reports.settle());
        if (m_stage != Sending)
            co_return;
    }
    setStage(Done);
}

/// The system ends the program when this returns, so it waits for the backup.
void ClosingHolder::closeForSystem()
{
    if (m_stage != Done)
        try {
            explainDelay(qtTrId("saving a backup"));
            if (m_stage != BackingUp && m_stage != Sending) // else the user had closed the program just before
                m_backup = Session::instance()->backups().autoBackupOnClose();
            m_backup.waitForFinished();
        } catch (const std::exception &error) {
            qWarning("Auto backup on close failed: %s", error.what());
        }
    setStage(Done);
}
