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
    /// Where the first one stands, from the top of the window. What has its buttons there leaves them free.
    Q_PROPERTY(int top MEMBER m_top NOTIFY topChanged)
    /// How many places one above the other the messages take now.
    Q_PROPERTY(int places READ places NOTIFY placesChanged)
    /// There is a window, but it can't show messages and dialogs yet. Until it can, they wait.
    Q_PROPERTY(bool windowUnfinished MEMBER m_isWindowUnfinished WRITE setWindowUnfinished NOTIFY windowUnfinishedChanged)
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
        bool ends; ///< the message, which would cover what it opens
    };

    struct Answer
    {
        QString text;
        QString icon = {};
        QString colour = {};   ///< of the `Theme`, like "good", "bad" or "primary"
        bool harmless = false; ///< closing the question means this one; where none is marked, the last
        bool enter = false;    ///< Enter gives it, so it has the focus; where none is marked, the harmless one
    };
    static Answer yes(const QString &text = qtTrId("yes")) { return {text, QStringLiteral("check"), QStringLiteral("good"), false, true}; }
    static Answer no(const QString &text = qtTrId("no")) { return {text, QStringLiteral("x"), QStringLiteral("bad"), true}; }
    /// Where "no" goes on, too.
    static QList<Answer> yesNoOrCancel()
    {
        return {yes(), {qtTrId("no"), QStringLiteral("x"), QStringLiteral("bad")}, {.text = qtTrId("cancel"), .harmless = true}};
    }
    struct Question
    {
        QString text;
        QString icon = QStringLiteral("question");
        QString title = {}, detail = {};    ///< above and below the text
        QList<Answer> answers{yes(), no()}; ///< up to four
        /// A control to fill in beside the answer, with its properties: "Ui/CheckRow", "Ui/TextArea", or a feature's own, whose
        /// `value` is what it says. With `focus` it has the focus first.
        QString content = {};
        QVariantMap properties = {};
    };
    struct Reply
    {
        int answer;       ///< its place among the answers
        QVariant content; ///< what the control said
    };

    explicit Messages(QObject *parent); // without a default: else the engine makes a second one instead of calling `create`
    ~Messages() override;
    static Messages *instance();
    static Messages *create(QQmlEngine *, QJSEngine *);

    /// A message and its sound. A click on an error shows it in full, with `extra` below it.
    /// From QML `footer` is an object with `text`, `icon` and the function `action`.
    Q_INVOKABLE void showErrorToast(const QString &message, const QString &extra = {});
    Q_INVOKABLE void showInfoFlash(const QString &message) { showInfoFlash(message, Action()); }
    void showInfoFlash(const QString &message, const Action &onTap, const Footer &footer = {});
    Q_INVOKABLE void showSuccessToast(const QString &message) { showSuccessToast(message, Footer()); }
    Q_INVOKABLE void showSuccessToast(const QString &message, const QJSValue &footer);
    void showSuccessToast(const QString &message, const Footer &footer);
    /// Says how some work has ended: `success`, or why it failed. The result tells whether it went well.
    QCoro::Task<bool> showOutcome(QFuture<void> work, QString success);
    /// A message without a sound.
    void showFlashMessage(Kind kind, const QString &message, const Action &onTap = {}, const Footer &footer = {});

    Q_INVOKABLE void showMessageDialog(const QString &message, const QString &extra = {});

    /// Asks a question and always answers it: closing it means the harmless answer, and so does the end of the program.
    QFuture<Reply> choose(const Question &question);
    QFuture<bool> ask(const Question &question); ///< whether the answer was the first one
    static Question deletionOf(const QString &name);
    QFuture<bool> askForDeletion(const QString &name) { return ask(deletionOf(name)); }
    /// The same for QML, by the names of `Question`; an answer may be its text alone. The function gets what `Reply` has:
    ///
    ///     Messages.choose({ text: "round?", answers: ["Round Up", "Round Down"] }, answer => …)
    Q_INVOKABLE void choose(const QJSValue &question, const QJSValue &onAnswered = {});
    /// These call the function after a yes only. A question can have its own words for `yes` and `no`; one that is `careful`
    /// leaves Enter to the no.
    Q_INVOKABLE void ask(const QString &question, const QString &icon, const QJSValue &onConfirmed);
    Q_INVOKABLE void ask(const QVariantMap &question, const QJSValue &onConfirmed);
    void ask(const QVariantMap &question, const Action &onConfirmed);

    /// Does at once what needs the window, or as soon as an unfinished one can show it.
    static void whenShown(const Action &show);

    // for the window that shows all this
    void setWindowUnfinished(bool isUnfinished);
    Q_INVOKABLE void tap(int id);
    Q_INVOKABLE void useFooter(int id);
    Q_INVOKABLE void close(int id);
    void closeAll(Kind kind);
    Q_INVOKABLE void closeOffers(); ///< what has a button or leads somewhere, because its user has left
    Q_INVOKABLE void answer(int question, int answer, const QJSValue &content = {}); ///< only the first one counts
    Q_INVOKABLE void copy(const QString &text);                                      ///< to the clipboard, and says so

    int places() const;
    int duration() const { return m_duration; }
    void setDuration(int duration);
    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_flashes.size()); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void messageDialogRequested(const QString &message, const QString &extra);
    void questionAsked(int id, const QVariantMap &properties); ///< of `Question.qml`
    void durationChanged();
    void topChanged();
    void placesChanged();
    void windowUnfinishedChanged();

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
    struct Open
    {
        std::function<void(int answer, const QJSValue &content)> onAnswered;
        int harmless;
    };
    void put(const QVariantMap &question, const decltype(Open::onAnswered) &onAnswered);
    void askForYes(const QVariantMap &question, const std::function<void(const QJSValue &content)> &onConfirmed);
    std::map<int, Open> m_questions;
    int m_nextId = 1;
    int m_duration = 5000;
    int m_top = 4;
    bool m_isWindowUnfinished = false;
    QList<Action> m_waiting; ///< for the window
};

/// Starts what a user has asked for. Where it fails a message says why, behind the words of `introduction`.
void perform(QCoro::Task<> flow, const char *introduction = nullptr);
