#include "lists/recordfilter.h"
#include "base/translator.h"

RecordFilter::RecordFilter(QObject *parent) : QSortFilterProxyModel(parent)
{
    connect(this, &QAbstractItemModel::rowsInserted, this, &RecordFilter::countChanged);
    connect(this, &QAbstractItemModel::rowsRemoved, this, &RecordFilter::countChanged);
    connect(this, &QAbstractItemModel::modelReset, this, &RecordFilter::countChanged);
    connect(&Translator::instance(), &Translator::localeChanged, this, &RecordFilter::filterAnew);
}

void RecordFilter::setList(RecordList *list)
{
    if (m_list == list)
        return;
    if (m_list)
        m_list->disconnect(this);
    m_list = list;
    m_roles.clear();
    m_searchFields.clear();
    if (list) {
        const QHash<int, QByteArray> names = list->roleNames();
        for (auto name = names.begin(); name != names.end(); ++name)
            m_roles.insert(QString::fromLatin1(name.value()), name.key());
        const RecordKind &kind = list->kind();
        m_searchFields = kind.searchFields.isEmpty() ? QStringList(kind.titleField) : kind.searchFields;
    }
    setSourceModel(list);
    if (list)
        connect(list, &RecordList::whereChanged, this, &RecordFilter::filterAnew);
    emit listChanged();
}

void RecordFilter::setSelection(Selection *selection)
{
    if (m_selection == selection)
        return;
    if (m_selection)
        m_selection->disconnect(this);
    m_selection = selection;
    const auto showSelection = [this] {
        if (const int rows = rowCount())
            emit dataChanged(index(0, 0), index(rows - 1, 0), {Selected});
    };
    if (selection)
        connect(selection, &Selection::changed, this, showSelection);
    showSelection();
    emit selectionChanged();
}

void RecordFilter::filterAnew()
{
    // One reset instead of what `invalidateFilter` does, which reports every gap on its own, thousands in a long list.
    beginResetModel();
    {
        const QSignalBlocker block(this);
        invalidate();
    }
    endResetModel();
}

void RecordFilter::setSearchText(const QString &text)
{
    if (m_searchText == text)
        return;
    m_searchText = text;
    filterAnew();
    emit searchTextChanged();
}

void RecordFilter::setWhere(const QVariantMap &where)
{
    if (m_where == where)
        return;
    m_where = where;
    filterAnew();
    emit whereChanged();
}

QVariant RecordFilter::field(int sourceRow, const QString &name) const
{
    return m_list->data(m_list->index(sourceRow), m_roles.value(name, -1));
}

QString RecordFilter::shown(const QString &text) const
{
    return m_list->kind().translated ? qtTrId(text.toUtf8().constData()) : text;
}

bool RecordFilter::filterAcceptsRow(int row, const QModelIndex &) const
{
    for (const QVariantMap &where : {m_list->where(), m_where})
        for (auto condition = where.begin(); condition != where.end(); ++condition)
            if (field(row, condition.key()) != condition.value())
                return false;
    return m_searchText.isEmpty() || std::any_of(m_searchFields.begin(), m_searchFields.end(), [&](const QString &name) {
        const QString text = field(row, name).toString();
        return shown(text).contains(m_searchText, Qt::CaseInsensitive)
            || (m_list->kind().searchesStoredText && text.contains(m_searchText, Qt::CaseInsensitive));
    });
}

QString RecordFilter::idAt(int row) const
{
    const QModelIndex source = mapToSource(index(row, 0));
    return source.isValid() ? field(source.row(), QStringLiteral("id")).toString() : QString();
}

int RecordFilter::rowOf(const QString &id) const
{
    for (int row = rowCount(); row-- > 0;)
        if (idAt(row) == id)
            return row;
    return -1;
}

void RecordFilter::choose(int row)
{
    if (m_selection && row >= 0)
        m_several ? m_selection->toggleSelection(idAt(row)) : m_selection->toggleSingleSelection(idAt(row));
}

void RecordFilter::open(int row)
{
    if (row >= 0)
        emit opened(idAt(row));
}

QVariant RecordFilter::data(const QModelIndex &index, int role) const
{
    if (role == DisplayText)
        return shown(m_list->kind().titleOf([this, row = mapToSource(index).row()](const QString &name) { return field(row, name); }));
    if (role == Selected)
        return m_selection && m_selection->contains(idAt(index.row()));
    if (role == Warning) {
        const RecordKind &kind = m_list->kind();
        const bool active = kind.activeField.isEmpty() || field(mapToSource(index).row(), kind.activeField).toBool();
        return active ? QString() : qtTrId(kind.inactiveText.toUtf8().constData());
    }
    return QSortFilterProxyModel::data(index, role);
}

QHash<int, QByteArray> RecordFilter::roleNames() const
{
    QHash<int, QByteArray> names = QSortFilterProxyModel::roleNames();
    names.insert(DisplayText, QByteArrayLiteral("displayText"));
    names.insert(Selected, QByteArrayLiteral("selected"));
    names.insert(Warning, QByteArrayLiteral("warning"));
    return names;
}
