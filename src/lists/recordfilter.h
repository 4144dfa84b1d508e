#pragma once
#include "base/searchtext.h"
#include "lists/pagedrows.h"
#include "lists/recordlist.h"
#include <QSortFilterProxyModel>

/// The rows of a view of a list: the records that the search finds and that `where` and the user's `filters` let through, in the
/// list's order. Where both say something of the same field, `where` holds. Of a table that is read in pages, these are the rows
/// that the view has come to see.
///
/// To the roles of the list it adds `displayText`, the title as it is shown, `selected`, `warning`: why a record is not in
/// use, or nothing, and `choosable`. Rows tell it what the user does with them, by `choose` and `open`.
class RecordFilter : public QSortFilterProxyModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(RecordList *list READ list WRITE setList NOTIFY listChanged)
    Q_PROPERTY(Selection *selection READ selection WRITE setSelection NOTIFY selectionChanged)
    Q_PROPERTY(bool several MEMBER m_several NOTIFY severalChanged)
    Q_PROPERTY(bool onlyFound MEMBER m_onlyFound NOTIFY onlyFoundChanged) ///< `chooseAll` leaves out what a search hides
    Q_PROPERTY(bool unusedToo READ unusedToo WRITE setUnusedToo NOTIFY unusedTooChanged) ///< can be chosen, whatever the kind says
    Q_PROPERTY(QString searchText READ searchText WRITE setSearchText NOTIFY searchTextChanged)
    Q_PROPERTY(QVariantMap where READ where WRITE setWhere NOTIFY whereChanged)
    Q_PROPERTY(QVariantMap filters READ filters WRITE setFilters NOTIFY filtersChanged)
    Q_PROPERTY(int count READ count NOTIFY countChanged)
    Q_PROPERTY(bool allChoosable READ isAllChoosable NOTIFY stateChanged)
    Q_PROPERTY(bool loaded READ loaded NOTIFY stateChanged)
    Q_PROPERTY(bool searching READ isSearching NOTIFY stateChanged) ///< other rows are on their way; to be asked, not bound to
    Q_PROPERTY(QString error READ error NOTIFY stateChanged)
public:
    explicit RecordFilter(QObject *parent = nullptr);
    ~RecordFilter() override;

    RecordList *list() const { return m_list; }
    void setList(RecordList *list);
    Selection *selection() const { return m_selection; }
    void setSelection(Selection *selection);
    bool unusedToo() const { return m_unusedToo; }
    void setUnusedToo(bool unusedToo);
    QString searchText() const { return m_searchText; }
    void setSearchText(const QString &text);
    /// What the fields of a record must have, such as `{isActive: true}`; see `recordwhere.h`.
    QVariantMap where() const { return m_where; }
    void setWhere(const QVariantMap &where);
    QVariantMap filters() const { return m_filters.value_or(m_list ? m_list->kind().where : QVariantMap()); }
    void setFilters(const QVariantMap &filters);
    int count() const { return rowCount(); }
    bool loaded() const { return m_paged ? m_paged->loaded() : m_list && m_list->loaded(); }
    bool isSearching() const { return m_paged && m_paged->isSearching(); }
    QString error() const { return m_paged ? m_paged->error() : m_list ? m_list->error() : QString(); }

    Q_INVOKABLE QString idAt(int row) const;        ///< empty when there is no such row
    Q_INVOKABLE int rowOf(const QString &id) const; ///< -1 when it is not shown

    /// These end with `reached`, unless the record isn't shown. Rows that aren't there yet are read first.
    Q_INVOKABLE void goTo(const QString &id);
    Q_INVOKABLE void goToFirst();
    Q_INVOKABLE void goToLast();

    /// Selects a row or ends that; where not `several` may be selected, the others are no longer.
    /// A row that has just left has the number -1, and nothing happens.
    Q_INVOKABLE void choose(int row);
    Q_INVOKABLE void open(int row);
    /// Whether `chooseAll` does something. A picker would have to read each record of a large table.
    bool isAllChoosable() const { return m_several && m_list && (!m_paged || m_selection == m_list->selection()); }
    /// Selects all that is shown without a search, or of it `onlyFound`; nothing when all of that is selected.
    Q_INVOKABLE void chooseAll() { launch(doChooseAll()); }

    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void listChanged();
    void selectionChanged();
    void severalChanged();
    void onlyFoundChanged();
    void unusedTooChanged();
    void searchTextChanged();
    void whereChanged();
    void filtersChanged();
    void countChanged();
    void stateChanged();
    void reached(int row);
    void chosen(const QString &id); ///< at every choice, also one that ends a selection
    void opened(const QString &id);

protected:
    bool filterAcceptsRow(int row, const QModelIndex &parent) const override;

private:
    void filterAnew();
    void reach(int row);
    QVariant field(int sourceRow, const QString &name) const;
    QString shown(const QString &text) const;
    QString title(int sourceRow) const;
    bool isActive(int sourceRow) const;
    bool isChoosable(int sourceRow) const;
    bool isWanted(int sourceRow) const;
    QVariantMap wanted() const;
    QCoro::Task<> doChooseAll();

    enum OwnRole { DisplayText = Qt::UserRole - 4, Selected, Warning, Choosable };

    QPointer<RecordList> m_list;
    QPointer<PagedRows> m_paged; ///< where the list doesn't hold the rows itself
    QPointer<Selection> m_selection;
    bool m_several = true, m_onlyFound = false, m_unusedToo = false;
    QString m_searchText;
    QVariantMap m_where;
    std::optional<QVariantMap> m_filters; ///< none while they are those that the kind begins with

    QHash<QString, int> m_roles; ///< of the list, by field
    SearchText m_typed{QString()};
};
