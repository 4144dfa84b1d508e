#pragma once
#include "base/flow.h"
#include "items/itemsimport.h"
#include <QObject>
#include <QPromise>
#include <QTimer>
#include <QUrl>
#include <QVariantMap>
#include <memory>
#include <qqmlintegration.h>

/// The export and the import of all items. It tells by messages how they end; an import that has stored something ends with
/// `imported`. A page that closes gives up what hasn't been stored.
class ItemsTransfer : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool running READ isRunning NOTIFY runningChanged)
    Q_PROPERTY(int progress READ progress NOTIFY progressChanged) ///< in percent
public:
    enum Choice { Skip, Duplicate, Replace };
    Q_ENUM(Choice)

    explicit ItemsTransfer(QObject *parent = nullptr);
    ~ItemsTransfer() override;

    bool isRunning() const { return bool(m_progress); }
    int progress() const { return m_progress ? m_progress->percent() : 0; }

    /// Ends with `exportReady`, unless there is nothing to export.
    Q_INVOKABLE void prepareExport() { launch(doPrepareExport()); }
    Q_INVOKABLE void exportItems(const QUrl &file) { launch(doExport(file.toLocalFile())); }
    Q_INVOKABLE void importItems(const QUrl &file) { launch(doImport(file.toLocalFile())); }
    /// Ends what is running as if it had never begun.
    Q_INVOKABLE void cancel();
    /// What becomes of the item that `conflictFound` told of, or of all such items from there on.
    Q_INVOKABLE void answer(ItemsTransfer::Choice choice, bool forAll = false);

signals:
    void runningChanged();
    void progressChanged();
    void exportReady(const QUrl &file);          ///< where it could go
    void conflictFound(const QString &itemName); ///< wants an `answer`
    /// How many items were `imported`, `duplicated`, `replaced` and `skipped`, and in `problems` each `item` that didn't come in,
    /// with the `reason`.
    void imported(const QVariantMap &report);

private:
    struct Answer
    {
        ImportChoice choice;
        bool forAll;
    };
    void setProgress(const std::shared_ptr<Progress> &progress);
    void tellFailure(const char *what, const std::exception &error);
    QCoro::Task<> doPrepareExport();
    QCoro::Task<> doExport(QString path);
    QCoro::Task<> doImport(QString path);
    QCoro::Task<> askAboutConflicts(std::shared_ptr<ItemsImport> import);

    std::shared_ptr<Progress> m_progress; ///< of what is running
    std::optional<QPromise<Answer>> m_question;
    QTimer m_timer;
};
