#pragma once
#include <QFuture>
#include <QJSValue>
#include <QObject>
#include <QSet>
#include <QUrl>
#include <functional>
#include <map>
#include <qqmlintegration.h>

class QJSEngine;
class QQmlEngine;
class RecordList;

/// Opens dialogs above whatever is shown, also above another one, and hands back what they answer. The window shows them.
///
/// A dialog is a `DialogFrame` or another `Popup` in a file of its own, such as `SplitPayment.qml` in the module Talvoro.Pos, and
/// ends by `answer(payments)`:
///
///     const QFuture<QVariant> asking = Forms::instance()->show("Pos/SplitPayment", {{"total", total}});
///     const QVariant payments = co_await asking; // invalid when the user has closed it
///
///     Forms.show("Pos/SplitPayment", { total: root.total }, payments => root.pay(payments))
///
/// `main()` makes the one object before the engine.
class Forms : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_MOC_INCLUDE("lists/recordlist.h")
public:
    explicit Forms(QObject *parent);
    ~Forms() override;
    static Forms *instance();
    static Forms *create(QQmlEngine *, QJSEngine *);

    /// Always answers: without a value when the dialog is closed, when the user signs out and when the program ends.
    QFuture<QVariant> show(const QString &dialog, const QVariantMap &properties = {});
    /// Calls the function with an answer, and not at all when there is none.
    Q_INVOKABLE void show(const QString &dialog, const QJSValue &properties, const QJSValue &onAnswered = {});
    /// The form of the list's kind: for a record, or without an id for a new one. `onSaved` gets the record as stored.
    /// Nothing opens for a user who may not save it. A new one starts with the values of `preset`.
    Q_INVOKABLE void open(RecordList *list, const QString &id, const QJSValue &onSaved = {}, const QVariantMap &preset = {});
    /// The list's `filterForm`, which begins with these filters and answers others.
    Q_INVOKABLE void openFilters(RecordList *list, const QVariantMap &filters, const QJSValue &onAnswered);
    /// When the user to whom they belong leaves. What is being saved is saved.
    Q_INVOKABLE void closeAll();

    /// A page or dialog says whether something that was typed would be lost with it.
    Q_INVOKABLE void setUnsaved(QObject *owner, bool unsaved);
    bool hasUnsaved() const { return !m_unsaved.isEmpty(); }
    /// Calls the function, where something would be lost only after a yes. `losses` says what, beside that of pages and dialogs.
    Q_INVOKABLE void leave(const QJSValue &go, const QString &losses = {});

    Q_INVOKABLE void answer(int dialog, const QJSValue &answer); ///< by the window; only the first one counts

signals:
    void requested(int dialog, const QUrl &file, const QVariant &properties);
    void closingAll();

private:
    using Answered = std::function<void(const QJSValue &)>;
    void request(const QUrl &file, const QVariant &properties, const Answered &answered);

    std::map<int, Answered> m_open;
    QSet<QObject *> m_unsaved;
    int m_nextId = 1;
};
