#include "lists/recordlist.h"
#include "base/dateformat.h"
#include "base/translator.h"

QString RecordKind::shownTime(const QString &stored) { return formatDateTime(parseDateTimeText(stored), Translator::instance().locale()); }

RecordList::RecordList(const RecordKind &kind) : m_kind(kind)
{
    connect(this, &QAbstractItemModel::rowsInserted, this, &RecordList::countChanged);
    connect(this, &QAbstractItemModel::rowsRemoved, this, &RecordList::countChanged);
    connect(this, &QAbstractItemModel::modelReset, this, &RecordList::countChanged);
}

void RecordList::setLoading(bool loading, const QString &error)
{
    if (m_loading == loading && m_error == error)
        return;
    m_loading = loading;
    m_error = error;
    emit loadingChanged();
}

void RecordList::setViewType(const QString &viewType)
{
    if (m_kind.viewType == viewType)
        return;
    m_kind.viewType = viewType;
    emit viewTypeChanged();
}

void RecordList::setWhere(const QVariantMap &where)
{
    if (m_where == where)
        return;
    m_where = where;
    emit whereChanged();
}

void RecordList::setHiddenColumns(const QStringList &keys)
{
    if (m_kind.hiddenColumns == keys)
        return;
    m_kind.hiddenColumns = keys;
    emit hiddenColumnsChanged();
}

bool RecordList::provide(const QStringList &)
{
    if (!m_loaded && !m_loading)
        load();
    return m_loaded;
}

void RecordList::refresh(const QStringList &) { load(); }

void RecordList::demand(bool permission)
{
    if (!permission)
        throw Failure(QStringLiteral("no permission"));
}

QString RecordList::shownTitle(const QVariantMap &record) const
{
    const QString title = titleOf(record);
    if (!m_kind.calledText.isEmpty())
        return Translator::filled(qtTrId(m_kind.calledText.toUtf8().constData()), {{QStringLiteral("title"), title}});
    return m_kind.translated ? qtTrId(title.toUtf8().constData()) : title;
}

QVariantMap RecordList::removalQuestion(const QStringList &names)
{
    const QString icon = QStringLiteral("trash");
    if (names.size() == 1)
        return {{QStringLiteral("text"), Translator::filled(qtTrId("are_you_sure_delete"), {{QStringLiteral("item"), names.first()}})},
                {QStringLiteral("icon"), icon}};
    return {{QStringLiteral("text"), qtTrId("are you sure about the deletion ?")},
            {QStringLiteral("detail"), names.join(u'\n')},
            {QStringLiteral("icon"), icon}};
}
