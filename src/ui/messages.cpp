#include "ui/messages.h"
#include "base/flow.h"
#include "base/outcome.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "lists/recordkind.h"
#include "ui/accessibleitem.h"
#include <QClipboard>
#include <QCoroFuture>
#include <QGuiApplication>
#include <QMetaMethod>
#include <QQmlEngine>
#include <QTimer>

static Messages *s_instance = nullptr;

enum Role { IdRole = Qt::UserRole, PlaceRole, KindRole, TextRole, FooterTextRole, FooterIconRole };

static void call(const QJSValue &function, const QJSValueList &arguments = {})
{
    if (!function.isCallable())
        return;
    const QJSValue result = function.call(arguments);
    if (result.isError())
        qWarning("%s", qUtf8Printable(result.toString()));
}

Messages::Messages(QObject *parent) : QAbstractListModel(parent) { s_instance = this; }

Messages::~Messages()
{
    while (!m_questions.empty())
        answer(m_questions.begin()->first, m_questions.begin()->second.harmless);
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

void Messages::whenShown(const Action &show)
{
    if (s_instance && s_instance->m_isWindowUnfinished)
        s_instance->m_waiting.append(show);
    else
        show();
}

void Messages::setWindowUnfinished(bool isUnfinished)
{
    if (m_isWindowUnfinished == isUnfinished)
        return;
    m_isWindowUnfinished = isUnfinished;
    emit windowUnfinishedChanged();
    if (!isUnfinished)
        for (const Action &show : std::exchange(m_waiting, {}))
            show();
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

void Messages::showSuccessToast(const QString &message, const QJSValue &footer)
{
    showSuccessToast(message, Footer{footer.property(QStringLiteral("text")).toString(), footer.property(QStringLiteral("icon")).toString(),
                                     [action = footer.property(QStringLiteral("action"))] { call(action); }});
}

QCoro::Task<bool> Messages::showOutcome(QFuture<void> work, QString success)
{
    const QString error = (co_await outcomeOf(work)).error;
    if (!s_instance)
        co_return error.isEmpty();
    if (error.isEmpty())
        s_instance->showSuccessToast(success);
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
    emit placesChanged();
    announce(message);
    whenShown([this, id] { QTimer::singleShot(m_duration, this, [this, id] { close(id); }); });
}

int Messages::freePlace() const
{
    int place = 0;
    while (std::any_of(m_flashes.begin(), m_flashes.end(), [&](const Flash &flash) { return flash.place == place; }))
        ++place;
    return place;
}

int Messages::places() const
{
    int places = 0;
    for (const Flash &flash : m_flashes)
        places = std::max(places, flash.place + 1);
    return places;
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
    if (row < 0 || !m_flashes[row].footer.action)
        return;
    const Footer footer = m_flashes[row].footer;
    if (footer.ends)
        close(id);
    footer.action();
}

void Messages::close(int id)
{
    const int row = find(id);
    if (row < 0)
        return;
    beginRemoveRows({}, row, row);
    m_flashes.removeAt(row);
    endRemoveRows();
    emit placesChanged();
}

void Messages::closeAll(Kind kind)
{
    for (const Flash &flash : QList(m_flashes))
        if (flash.kind == kind)
            close(flash.id);
}

void Messages::closeOffers()
{
    for (const Flash &flash : QList(m_flashes))
        if (flash.footer.action || (flash.onTap && flash.kind != Error)) // a tap on an error only shows it whole
            close(flash.id);
}

void Messages::showMessageDialog(const QString &message, const QString &extra)
{
    whenShown([this, message, extra] { emit messageDialogRequested(message, extra); });
}

/// `question` has the properties of `Question.qml`.
void Messages::put(const QVariantMap &question, const decltype(Open::onAnswered) &onAnswered)
{
    QVariantMap asked = question;
    const QVariantList answers = question[QStringLiteral("answers")].toList();
    const auto marked = [&](const char *mark, int otherwise) {
        const auto found = std::find_if(answers.begin(), answers.end(),
                                        [&](const QVariant &answer) { return answer.toMap().value(QLatin1String(mark)).toBool(); });
        return found == answers.end() ? otherwise : int(found - answers.begin());
    };
    const int harmless = marked("harmless", int(answers.size()) - 1);
    asked.insert({{QStringLiteral("harmless"), harmless}, {QStringLiteral("entered"), marked("enter", harmless)}});
    const int id = m_nextId++;
    m_questions[id] = {onAnswered, harmless};
    whenShown([this, id, asked, harmless] {
        if (isSignalConnected(QMetaMethod::fromSignal(&Messages::questionAsked)))
            emit questionAsked(id, asked);
        else
            answer(id, harmless); // no window that could ask
    });
}

static QVariantMap propertiesOf(const Messages::Question &question)
{
    QVariantList answers;
    for (const Messages::Answer &answer : question.answers)
        answers.append(QVariantMap{{QStringLiteral("text"), answer.text},
                                   {QStringLiteral("icon"), answer.icon},
                                   {QStringLiteral("colour"), answer.colour},
                                   {QStringLiteral("harmless"), answer.harmless},
                                   {QStringLiteral("enter"), answer.enter}});
    return {{QStringLiteral("text"), question.text},
            {QStringLiteral("iconName"), question.icon},
            {QStringLiteral("title"), question.title},
            {QStringLiteral("detail"), question.detail},
            {QStringLiteral("answers"), answers},
            {QStringLiteral("content"), question.content.isEmpty() ? QUrl() : pageUrl(question.content)},
            {QStringLiteral("contentProperties"), question.properties}};
}

QFuture<Messages::Reply> Messages::choose(const Question &question)
{
    const auto promise = std::make_shared<QPromise<Reply>>();
    promise->start();
    put(propertiesOf(question), [promise](int answer, const QJSValue &content) {
        promise->addResult(Reply{answer, content.isUndefined() ? QVariant() : content.toVariant()});
        promise->finish();
    });
    return promise->future();
}

QFuture<bool> Messages::ask(const Question &question)
{
    return choose(question).then([](const Reply &reply) { return reply.answer == 0; });
}

Messages::Question Messages::deletionOf(const QString &name)
{
    return {.text = Translator::filled(qtTrId("are_you_sure_delete"), {{QStringLiteral("item"), name}}), .icon = QStringLiteral("trash")};
}

static Messages::Question questionOf(const QVariantMap &given)
{
    Messages::Question question;
    for (const auto &[name, text] : {std::pair("text", &question.text),
                                     {"icon", &question.icon},
                                     {"title", &question.title},
                                     {"detail", &question.detail},
                                     {"content", &question.content}})
        *text = given.value(QLatin1String(name), *text).toString();
    question.properties = given.value(QStringLiteral("properties")).toMap();
    return question;
}

static Messages::Answer answerOf(const QVariant &given)
{
    const QVariantMap answer = given.toMap();
    if (answer.isEmpty())
        return {given.toString()};
    return {answer.value(QStringLiteral("text")).toString(), answer.value(QStringLiteral("icon")).toString(),
            answer.value(QStringLiteral("colour")).toString(), answer.value(QStringLiteral("harmless")).toBool(),
            answer.value(QStringLiteral("enter")).toBool()};
}

void Messages::choose(const QJSValue &question, const QJSValue &onAnswered)
{
    const QVariantMap given = question.toVariant().toMap();
    Question asked = questionOf(given);
    if (const QVariantList answers = given.value(QStringLiteral("answers")).toList(); !answers.isEmpty()) {
        asked.answers.clear();
        std::transform(answers.begin(), answers.end(), std::back_inserter(asked.answers), answerOf);
    }
    put(propertiesOf(asked), [onAnswered](int answer, const QJSValue &content) { call(onAnswered, {answer, content}); });
}

void Messages::askForYes(const QVariantMap &question, const std::function<void(const QJSValue &content)> &onConfirmed)
{
    Question asked = questionOf(question);
    asked.answers = {yes(question.value(QStringLiteral("yes"), qtTrId("yes")).toString()),
                     no(question.value(QStringLiteral("no"), qtTrId("no")).toString())};
    asked.answers.first().enter = !question.value(QStringLiteral("careful")).toBool();
    put(propertiesOf(asked), [onConfirmed](int answer, const QJSValue &content) {
        if (answer == 0)
            onConfirmed(content);
    });
}

void Messages::ask(const QVariantMap &question, const QJSValue &onConfirmed)
{
    askForYes(question, [onConfirmed](const QJSValue &content) { call(onConfirmed, {content}); });
}
void Messages::ask(const QVariantMap &question, const Action &onConfirmed)
{
    askForYes(question, [onConfirmed](const QJSValue &) { onConfirmed(); });
}

void Messages::ask(const QString &question, const QString &icon, const QJSValue &onConfirmed)
{
    ask({{QStringLiteral("text"), question}, {QStringLiteral("icon"), icon}}, onConfirmed);
}

void Messages::answer(int question, int answer, const QJSValue &content)
{
    if (const auto node = m_questions.extract(question))
        node.mapped().onAnswered(answer, content);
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
    return {{IdRole, "messageId"}, {PlaceRole, "place"},           {KindRole, "kind"},
            {TextRole, "message"}, {FooterTextRole, "footerText"}, {FooterIconRole, "footerIcon"}};
}

static QCoro::Task<> told(QCoro::Task<> flow, const char *introduction)
{
    try {
        co_await flow;
    } catch (const GivenUp &) {
    } catch (const std::exception &error) {
        reportError(error);
        if (s_instance)
            s_instance->showErrorToast((introduction ? qtTrId(introduction) : QString()) + messageOf(error));
    }
}

void perform(QCoro::Task<> flow, const char *introduction) { launch(told(std::move(flow), introduction)); }
