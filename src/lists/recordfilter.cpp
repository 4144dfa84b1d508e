/*
 * Gives a view the rows of a list that fit its conditions and its search, and adds what the view
 * needs to show and choose them. setList() settles who does the filtering: rows read in pages get
 * the conditions and the text handed over and all pass here, while a list that holds its rows is
 * judged row by row in filterAcceptsRow(). Changes of conditions or text go through filterAnew(),
 * which serves both ways. Rows of the view and of the source are numbered differently, so public
 * methods take view rows and the private helpers on records take source rows.
 */
#include "lists/recordfilter.h"
#include "base/searchtext.h"
#include "base/translator.h"
#include "lists/recordwhere.h"

RecordFilter::RecordFilter(QObject *parent) : QSortFilterProxyModel(parent)
{
    // `count` is read from the rows themselves, so its signal is drawn from whatever changes their
    // number.
    connect(this, &QAbstractItemModel::rowsInserted, this, &RecordFilter::countChanged);
    connect(this, &QAbstractItemModel::rowsRemoved, this, &RecordFilter::countChanged);
    connect(this, &QAbstractItemModel::modelReset, this, &RecordFilter::countChanged);
    // Titles are searched as their translation, so another language can find other rows.
    connect(&Translator::instance(), &Translator::localeChanged, this, &RecordFilter::filterAnew);
}

RecordFilter::~RecordFilter()
{
    if (m_paged)
        m_paged->deleteLater(); // no view of a page that ends needs to hear of it
}

void RecordFilter::setList(RecordList *list)
{
    if (m_list == list)
        return;
    if (m_list)
        m_list->disconnect(this);
    // The proxy lets go of the old rows before they are deleted. Deleting also clears the
    // QPointer, so without a new list no pages are left over.
    setSourceModel(nullptr);
    delete m_paged;
    m_list = list;
    m_roles.clear();
    if (list) {
        const QHash<int, QByteArray> names = list->roleNames();
        // Turns the list's role names around, from field to role number, for field().
        for (auto name = names.begin(); name != names.end(); ++name)
            m_roles.insert(QString::fromLatin1(name.value()), name.key());
        m_paged = list->newRows();
        connect(list, &RecordList::loadingChanged, this, &RecordFilter::stateChanged);
    }
    if (m_paged) {
        connect(m_paged, &PagedRows::stateChanged, this, &RecordFilter::stateChanged);
        connect(m_paged, &PagedRows::reached, this, &RecordFilter::reach);
        // Conditions are set before the rows become the source, so the view doesn't first meet
        // unfiltered ones.
        m_paged->search(wanted(), m_searchText);
        setSourceModel(m_paged);
    } else {
        setSourceModel(list);
    }
    emit listChanged();
    // Until the user sets filters, they are those of the list's kind and change with the list.
    emit filtersChanged();
    emit stateChanged();
}

void RecordFilter::setSelection(Selection *selection)
{
    if (m_selection == selection)
        return;
    if (m_selection)
        m_selection->disconnect(this);
    m_selection = selection;
    const auto showSelection = [this] {
        // Without rows there is no valid index to report. Only the `selected` role is named, so
        // views needn't read the rest again.
        if (const int rows = rowCount())
            emit dataChanged(index(0, 0), index(rows - 1, 0), {Selected});
    };
    if (selection)
        connect(selection, &Selection::changed, this, showSelection);
    showSelection();
    emit selectionChanged();
    // For paged rows, `allChoosable` depends on which selection is set.
    emit stateChanged();
}

void RecordFilter::filterAnew()
{
    if (m_paged) {
        m_paged->search(wanted(), m_searchText);
        return;
    }
    // One reset instead of what `invalidateFilter` does, which reports every gap on its own, thousands in a long list.
    beginResetModel();
    {
        // Only the signals of invalidate() are blocked. Beginning and end of the reset lie
        // outside, so views and `count` still hear of it.
        const QSignalBlocker block(this);
        invalidate();
    }
    endResetModel();
}

void RecordFilter::setUnusedToo(bool unusedToo)
{
    if (m_unusedToo == unusedToo)
        return;
    m_unusedToo = unusedToo;
    // filterAcceptsRow() doesn't look at this flag; the reset makes views read `choosable` again.
    filterAnew();
    emit unusedTooChanged();
}

void RecordFilter::setSearchText(const QString &text)
{
    if (m_searchText == text)
        return;
    m_searchText = text;
    // Prepared once for each text instead of once for each row.
    m_typed = SearchText(text);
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

void RecordFilter::setFilters(const QVariantMap &filters)
{
    // While nothing was set, m_filters equals no map, not even an empty one. So setting {} the
    // first time does take effect and lifts the filters that the kind begins with.
    if (m_filters == filters)
        return;
    m_filters = filters;
    filterAnew();
    emit filtersChanged();
}

QVariant RecordFilter::field(int sourceRow, const QString &name) const
{
    return sourceModel()->data(sourceModel()->index(sourceRow, 0), m_roles.value(name, -1));
}

QString RecordFilter::shown(const QString &text) const { return m_list->kind().translated ? qtTrId(text.toUtf8().constData()) : text; }

QString RecordFilter::title(int sourceRow) const
{
    return shown(m_list->kind().titleOf([&](const QString &name) { return field(sourceRow, name); }));
}

bool RecordFilter::isActive(int sourceRow) const
{
    // A kind without such a field has only active records.
    const QString &active = m_list->kind().activeField;
    return active.isEmpty() || field(sourceRow, active).toBool();
}

/// On the kind's own page every record can be selected.
bool RecordFilter::isChoosable(int sourceRow) const
{
    // Any one of these is enough. The record's own flag decides only in a picker of a kind that
    // restricts picking, while `unusedToo` is off.
    return m_unusedToo || !m_list->kind().onlyActivePicked || m_selection == m_list->selection() || isActive(sourceRow);
}

bool RecordFilter::isWanted(int sourceRow) const
{
    const QVariantMap wanted = this->wanted();
    return std::all_of(wanted.keyValueBegin(), wanted.keyValueEnd(),
                       [&](const auto &condition) { return fits(field(sourceRow, condition.first), condition.second); });
}

QVariantMap RecordFilter::wanted() const
{
    QVariantMap wanted = filters();
    // insert() replaces equal keys: with isActive false in the filters and true in `where`, true
    // remains.
    wanted.insert(m_where);
    return wanted;
}

bool RecordFilter::filterAcceptsRow(int row, const QModelIndex &) const
{
    if (m_paged)
        return true;
    if (!isWanted(row))
        return false;
    if (m_searchText.isEmpty())
        return true;
    const auto isFoundIn = [&](const QString &text) {
        // Where the kind searches both ways, typing "green tea 500" also finds a record called
        // "tea". Empty fields are left out of that direction.
        return m_typed.isIn(text) || (m_list->kind().searchesBothWays && !text.isEmpty() && SearchText(text).isIn(m_searchText));
    };
    const QStringList &fields = m_list->kind().searchFields;
    return isFoundIn(title(row)) ||
           std::any_of(fields.begin(), fields.end(), [&](const QString &name) { return isFoundIn(shown(field(row, name).toString())); });
}

QString RecordFilter::idAt(int row) const
{
    // A row outside the view, such as -1, has no valid source index and ends with an empty id.
    const QModelIndex source = mapToSource(index(row, 0));
    if (source.isValid() && m_paged)
        return m_paged->idAt(source.row());
    return source.isValid() ? field(source.row(), QStringLiteral("id")).toString() : QString();
}

int RecordFilter::rowOf(const QString &id) const
{
    if (m_paged)
        return m_paged->rowOf(id);
    for (int row = rowCount(); row-- > 0;)
        if (idAt(row) == id)
            return row;
    return -1;
}

void RecordFilter::reach(int row)
{
    // Stops the -1 that rowOf() gives for an unknown id and that goToLast() gets from an empty
    // view.
    if (row >= 0 && row < rowCount())
        emit reached(row);
}

void RecordFilter::goTo(const QString &id) { m_paged ? m_paged->goTo(id) : reach(rowOf(id)); }
void RecordFilter::goToFirst() { m_paged ? m_paged->goToFirst() : reach(0); }
void RecordFilter::goToLast() { m_paged ? m_paged->goToLast() : reach(rowCount() - 1); }

void RecordFilter::choose(int row)
{
    if (row < 0 || !isChoosable(mapToSource(index(row, 0)).row()))
        return;
    // Read before the selection changes, so `chosen` names the picked record even if a listener
    // moves the rows.
    const QString id = idAt(row);
    if (m_selection)
        m_several ? m_selection->toggleSelection(id) : m_selection->toggleSingleSelection(id);
    emit chosen(id);
}

void RecordFilter::open(int row)
{
    if (row >= 0 && isChoosable(mapToSource(index(row, 0)).row()))
        emit opened(idAt(row));
}

QCoro::Task<> RecordFilter::doChooseAll()
{
    if (!isAllChoosable())
        co_return;
    QStringList ids;
    if (m_paged) {
        // The view may have read only some pages, so the rows are asked for all ids.
        ids = co_await whileAlive(this, m_paged->allIds(wanted(), m_onlyFound ? m_searchText : QString()));
    } else {
        // Goes through the list and not the view, because without `onlyFound` records that the
        // search hides are selected too.
        for (int row = 0; row < m_list->rowCount(); ++row)
            if ((m_onlyFound ? filterAcceptsRow(row, {}) : isWanted(row)) && isChoosable(row))
                ids.append(field(row, QStringLiteral("id")).toString());
    }
    if (m_selection)
        m_selection->toggleAll(ids);
}

QVariant RecordFilter::data(const QModelIndex &index, int role) const
{
    // This is the source row, for the helpers on records. idAt() below gets the view's row, since
    // it maps that itself.
    const int row = mapToSource(index).row();
    switch (role) {
    case DisplayText: return title(row);
    case Selected: return m_selection && m_selection->contains(idAt(index.row()));
    case Warning: return isActive(row) ? QString() : qtTrId(m_list->kind().inactiveText.toUtf8().constData());
    case Choosable: return isChoosable(row);
    default: return QSortFilterProxyModel::data(index, role);
    }
}

QHash<int, QByteArray> RecordFilter::roleNames() const
{
    QHash<int, QByteArray> names = QSortFilterProxyModel::roleNames();
    // The four own roles lie just below Qt::UserRole, at 252 to 255, so they can't meet roles
    // numbered from 256 on.
    names.insert(DisplayText, QByteArrayLiteral("displayText"));
    names.insert(Selected, QByteArrayLiteral("selected"));
    names.insert(Warning, QByteArrayLiteral("warning"));
    names.insert(Choosable, QByteArrayLiteral("choosable"));
    return names;
}
