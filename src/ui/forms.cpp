#include "ui/forms.h"
#include "lists/recordlist.h"
#include "ui/messages.h"
#include <QMetaMethod>
#include <QPromise>
#include <QQmlEngine>

static Forms *s_instance = nullptr;

Forms::Forms(QObject *parent) : QObject(parent) { s_instance = this; }

Forms::~Forms()
{
    closeAll();
    s_instance = nullptr;
}

Forms *Forms::instance()
{
    Q_ASSERT_X(s_instance, "Forms", "made in main(), before the engine");
    return s_instance;
}

Forms *Forms::create(QQmlEngine *, QJSEngine *)
{
    QJSEngine::setObjectOwnership(instance(), QJSEngine::CppOwnership);
    return instance();
}

void Forms::request(const QUrl &file, const QVariant &properties, const Answered &answered)
{
    const int id = m_nextId++;
    m_open[id] = answered;
    Messages::whenShown([this, id, file, properties] {
        if (isSignalConnected(QMetaMethod::fromSignal(&Forms::requested)) && m_open.contains(id)) // nobody has left meanwhile
            emit requested(id, file, properties);
        else
            answer(id, {}); // no window that could show it
    });
}

QFuture<QVariant> Forms::show(const QString &dialog, const QVariantMap &properties)
{
    const auto promise = std::make_shared<QPromise<QVariant>>();
    promise->start();
    request(pageUrl(dialog), properties, [promise](const QJSValue &answer) {
        promise->addResult(answer.isUndefined() ? QVariant() : answer.toVariant());
        promise->finish();
    });
    return promise->future();
}

static auto calling(const QJSValue &function)
{
    return [function](const QJSValue &answer) {
        if (answer.isUndefined() || !function.isCallable())
            return;
        if (const QJSValue result = function.call({answer}); result.isError())
            qWarning("%s", qUtf8Printable(result.toString()));
    };
}

void Forms::show(const QString &dialog, const QJSValue &properties, const QJSValue &onAnswered)
{
    request(pageUrl(dialog), QVariant::fromValue(properties), calling(onAnswered));
}

void Forms::open(RecordList *list, const QString &id, const QJSValue &onSaved, const QVariantMap &preset)
{
    if (!list->canSave(id))
        return;
    QVariantMap properties{{QStringLiteral("list"), QVariant::fromValue(list)}, {QStringLiteral("recordId"), id}};
    if (!preset.isEmpty())
        properties.insert(QStringLiteral("preset"), preset);
    request(list->kind().form, properties, calling(onSaved));
}

void Forms::openFilters(RecordList *list, const QVariantMap &filters, const QJSValue &onAnswered)
{
    request(list->kind().filterForm, QVariantMap{{QStringLiteral("filters"), filters}}, calling(onAnswered));
}

void Forms::closeAll()
{
    emit closingAll();
    while (!m_open.empty())
        answer(m_open.begin()->first, {});
}

void Forms::setUnsaved(QObject *owner, bool unsaved)
{
    if (unsaved == m_unsaved.contains(owner))
        return;
    if (unsaved) {
        m_unsaved.insert(owner);
        connect(owner, &QObject::destroyed, this, [this](QObject *gone) { m_unsaved.remove(gone); });
    } else {
        m_unsaved.remove(owner);
        disconnect(owner, nullptr, this, nullptr);
    }
}

void Forms::leave(const QJSValue &go, const QString &losses)
{
    if (hasUnsaved() || !losses.isEmpty())
        Messages::instance()->ask({{QStringLiteral("text"), qtTrId("close without saving ?")},
                                   {QStringLiteral("icon"), QStringLiteral("warning")},
                                   {QStringLiteral("detail"), losses},
                                   {QStringLiteral("careful"), true}},
                                  go);
    else
        calling(go)(true);
}

void Forms::answer(int dialog, const QJSValue &answer)
{
    if (const auto node = m_open.extract(dialog))
        node.mapped()(answer);
}
