#include "ui/messages.h"
#include "base/failure.h"
#include "base/soundcues.h"
#include <QClipboard>
#include <QCoroFuture>
#include <QGuiApplication>
#include <QMetaMethod>
#include <QQmlEngine>
#include <QTimer>

static Messages *s_instance = nullptr;

enum Role { IdRole = Qt::UserRole, PlaceRole, KindRole, TextRole, FooterTextRole, FooterIconRole };

static Messages::Action actionOf(const QJSValue &function)
{
    if (!function.isCallable())
        return {};
    return [function] {
        const QJSValue result = function.call();
        if (result.isError())
            qWarning("%s", qUtf8Printable(result.toString()));
    };
}

static Messages::Footer footerOf(const QJSValue &footer)
{
    if (!footer.isObject())
        return {};
    return {footer.property(QStringLiteral("text")).toString(), footer.property(QStringLiteral("icon")).toString(),
            actionOf(footer.property(QStringLiteral("action")))};
}

Messages::Messages(QObject *parent) : QAbstractListModel(parent) { s_instance = this; }

Messages::~Messages()
{
    while (!m_questions.empty())
        answer(m_questions.begin()->first, false);
    s_instance = nullptr;
}

Messages *Messages::instance()
{
    Q_ASSERT_X(s_instance, "Messages", "made in main(), before the engine");
    return s_instance;
}

Messages *Messages::create(QQmlEngine *, QJSEngine *)
{
    QJSEngine::setObjectOwnership(instance(), QJSEngine::CppOwnership);
    return instance();
}

void Messages::showErrorToast(const QString &message, const QString &extra)
{
    showFlashMessage(Error, message, [this, message, extra] { showMessageDialog(message, extra); });
    SoundCues::instance().play(SoundCues::Error);
    SoundCues::instance().play(SoundCues::Error); // two at once: an error has to be heard in a loud shop
}

void Messages::showInfoFlash(const QString &message, const Action &onTap, const Footer &footer)
{
    showFlashMessage(Info, message, onTap, footer);
    SoundCues::instance().play(SoundCues::Info);
}

void Messages::showSuccessToast(const QString &message, const Footer &footer)
{
    showFlashMessage(Success, message, {}, footer);
    SoundCues::instance().play(SoundCues::Success);
}

void Messages::showInfoFlash(const QString &message, const QJSValue &onTap, const QJSValue &footer)
{
    showInfoFlash(message, actionOf(onTap), footerOf(footer));
}

void Messages::showSuccessToast(const QString &message, const QJSValue &footer) { showSuccessToast(message, footerOf(footer)); }

QCoro::Task<bool> Messages::showOutcome(QFuture<void> work, QString success)
{
    QString error;
    try {
        co_await work;
    } catch (const std::exception &e) {
        error = messageOf(e);
    }
    if (!s_instance)
        co_return error.isEmpty();
    if (error.isEmpty())
        s_instance->showSuccessToast(success, Footer());
    else
        s_instance->showErrorToast(error);
    co_return error.isEmpty();
}

void Messages::showFlashMessage(Kind kind, const QString &message, const Action &onTap, const Footer &footer)
{
    const int id = m_nextId++;
    const int row = int(m_flashes.size());
    beginInsertRows({}, row, row);
    m_flashes.append({id, freePlace(), kind, message, onTap, footer});
    endInsertRows();
    QTimer::singleShot(m_duration, this, [this, id] { close(id); });
}

int Messages::freePlace() const
{
    int place = 0;
    while (std::any_of(m_flashes.begin(), m_flashes.end(), [&](const Flash &flash) { return flash.place == place; }))
        ++place;
    return place;
}

int Messages::find(int id) const
{
    const auto it = std::find_if(m_flashes.begin(), m_flashes.end(), [&](const Flash &flash) { return flash.id == id; });
    return it == m_flashes.end() ? -1 : int(it - m_flashes.begin());
}

void Messages::tap(int id)
{
    const int row = find(id);
    if (row >= 0 && m_flashes[row].onTap)
        Action(m_flashes[row].onTap)(); // a copy: the action may close its own message
}

void Messages::useFooter(int id)
{
    const int row = find(id);
    if (row >= 0 && m_flashes[row].footer.action)
        Action(m_flashes[row].footer.action)();
}

void Messages::close(int id)
{
    const int row = find(id);
    if (row < 0)
        return;
    beginRemoveRows({}, row, row);
    m_flashes.removeAt(row);
    endRemoveRows();
}

void Messages::showMessageDialog(const QString &message, const QString &extra) { emit messageDialogRequested(message, extra); }

QFuture<bool> Messages::ask(const Question &question)
{
    const int id = m_nextId++;
    QPromise<bool> &promise = m_questions[id];
    promise.start();
    const QFuture<bool> future = promise.future();
    if (isSignalConnected(QMetaMethod::fromSignal(&Messages::questionAsked)))
        emit questionAsked(id, {{QStringLiteral("text"), question.text}, {QStringLiteral("iconName"), question.icon}, {QStringLiteral("title"), question.title},
                                {QStringLiteral("detail"), question.detail},                                {QStringLiteral("yesText"), question.yes}, {QStringLiteral("noText"), question.no}});
    else
        answer(id, false); // no window that could ask
    return future;
}

QFuture<bool> Messages::askForDeletion() { return ask({qtTrId("are you sure about the deletion ?"), QStringLiteral("trash")}); }

static void callAfterYes(const QFuture<bool> &answer, Messages *messages, const QJSValue &onConfirmed)
{
    QFuture<bool>(answer).then(messages, [action = actionOf(onConfirmed)](bool yes) {
        if (yes && action)
            action();
    });
}

void Messages::ask(const QString &question, const QString &icon, const QJSValue &onConfirmed) { callAfterYes(ask(Question{question, icon}), this, onConfirmed); }
void Messages::ask(const QVariantMap &question, const QJSValue &onConfirmed)
{
    Question asked;
    for (const auto &[name, text] : {std::pair("text", &asked.text), {"icon", &asked.icon}, {"title", &asked.title}, {"yes", &asked.yes}, {"no", &asked.no}})
        *text = question.value(QLatin1String(name), *text).toString();
    callAfterYes(ask(asked), this, onConfirmed);
}
void Messages::askForDeletion(const QJSValue &onConfirmed) { callAfterYes(askForDeletion(), this, onConfirmed); }

void Messages::answer(int question, bool yes)
{
    const auto node = m_questions.extract(question);
    if (node.empty())
        return;
    node.mapped().addResult(yes);
    node.mapped().finish();
}

void Messages::copy(const QString &text)
{
    QGuiApplication::clipboard()->setText(text);
    showInfoFlash(qtTrId("copied"));
}

void Messages::setDuration(int duration)
{
    if (m_duration == duration)
        return;
    m_duration = duration;
    emit durationChanged();
}

QVariant Messages::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const Flash &flash = m_flashes[index.row()];
    switch (role) {
    case IdRole: return flash.id;
    case PlaceRole: return flash.place;
    case KindRole: return flash.kind;
    case TextRole: return flash.text;
    case FooterTextRole: return flash.footer.text;
    case FooterIconRole: return flash.footer.icon;
    }
    return {};
}

QHash<int, QByteArray> Messages::roleNames() const
{
    return {{IdRole, "messageId"}, {PlaceRole, "place"}, {KindRole, "kind"}, {TextRole, "message"}, {FooterTextRole, "footerText"}, {FooterIconRole, "footerIcon"}};
}
