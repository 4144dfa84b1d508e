#pragma once
#include <QAbstractListModel>
#include <QCoroTask>
#include <QFuture>
#include <QJSValue>
#include <functional>
#include <map>
#include <qqmlintegration.h>

class QJSEngine;
class QQmlEngine;

/// What the program tells its user and asks: messages that leave by themselves, messages to read in full, questions.
/// The window shows them; everyone else calls this, from C++ through `instance()`.
///
/// The rows are the messages on the screen. `main()` makes the one object before the engine.
class Messages : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    /// How long a message stays, in ms.
    Q_PROPERTY(int duration READ duration WRITE setDuration NOTIFY durationChanged)
public:
    enum Kind { Error, Info, Success };
    Q_ENUM(Kind)
    using Action = std::function<void()>;
    /// A button below a message.
    struct Footer
    {
        QString text;
        QString icon;
        Action action;
    };

    struct Question
    {
        QString text;
        QString icon = QStringLiteral("question");
        QString title = {}, detail = {}; ///< above and below the text
        QString yes = qtTrId("yes"), no = qtTrId("no");
    };

    explicit Messages(QObject *parent); // without a default: else the engine makes a second one instead of calling `create`
    ~Messages() override;
    static Messages *instance();
    static Messages *create(QQmlEngine *, QJSEngine *);

    /// A message and its sound. A click on an error shows it in full, with `extra` below it.
    /// From QML `onTap` is a function, `footer` an object with `text`, `icon` and the function `action`.
    Q_INVOKABLE void showErrorToast(const QString &message, const QString &extra = {});
    Q_INVOKABLE void showInfoFlash(const QString &message, const QJSValue &onTap = {}, const QJSValue &footer = {});
    void showInfoFlash(const QString &message, const Action &onTap, const Footer &footer = {});
    Q_INVOKABLE void showSuccessToast(const QString &message, const QJSValue &footer = {});
    void showSuccessToast(const QString &message, const Footer &footer);
    /// Says how some work has ended: `success`, or why it failed. The result tells whether it went well.
    QCoro::Task<bool> showOutcome(QFuture<void> work, QString success);
    /// A message without a sound.
    void showFlashMessage(Kind kind, const QString &message, const Action &onTap = {}, const Footer &footer = {});

    Q_INVOKABLE void showMessageDialog(const QString &message, const QString &extra = {});

    /// Asks a question with two answers and always answers it; closing it means no.
    QFuture<bool> ask(const Question &question);
    QFuture<bool> askForDeletion();
    /// The same for QML, which gives a function to call after a yes.
    Q_INVOKABLE void ask(const QString &question, const QString &icon, const QJSValue &onConfirmed);
    Q_INVOKABLE void ask(const QVariantMap &question, const QJSValue &onConfirmed); ///< by the names of `Question`
    Q_INVOKABLE void askForDeletion(const QJSValue &onConfirmed);

    // for the window that shows all this
    Q_INVOKABLE void tap(int id);
    Q_INVOKABLE void useFooter(int id);
    Q_INVOKABLE void close(int id);
    Q_INVOKABLE void answer(int question, bool yes);
    Q_INVOKABLE void copy(const QString &text); ///< to the clipboard, and says so

    int duration() const { return m_duration; }
    void setDuration(int duration);
    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_flashes.size()); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void messageDialogRequested(const QString &message, const QString &extra);
    void questionAsked(int id, const QVariantMap &properties); ///< of `Question.qml`
    void durationChanged();

private:
    struct Flash
    {
        int id;
        int place; ///< from the top, 0 first
        Kind kind;
        QString text;
        Action onTap;
        Footer footer;
    };
    int freePlace() const;
    int find(int id) const; ///< -1: no longer shown

    QList<Flash> m_flashes;
    std::map<int, QPromise<bool>> m_questions;
    int m_nextId = 1;
    int m_duration = 5000;
};
