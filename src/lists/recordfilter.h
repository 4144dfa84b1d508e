#pragma once
#include "lists/recordlist.h"
#include <QSortFilterProxyModel>

/// The rows of a view of a list: the records that the search finds and that `where` and the list's own `where` let through, in
/// the list's order.
///
/// To the roles of the list it adds `displayText`, the title as it is shown, `selected`, and `warning`: why a record is not in
/// use, or nothing. Rows tell it what the user does with them, by `choose` and `open`.
class RecordFilter : public QSortFilterProxyModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(RecordList *list READ list WRITE setList NOTIFY listChanged)
    Q_PROPERTY(Selection *selection READ selection WRITE setSelection NOTIFY selectionChanged)
    Q_PROPERTY(bool several MEMBER m_several NOTIFY severalChanged)
    Q_PROPERTY(QString searchText READ searchText WRITE setSearchText NOTIFY searchTextChanged)
    Q_PROPERTY(QVariantMap where READ where WRITE setWhere NOTIFY whereChanged)
    Q_PROPERTY(int count READ count NOTIFY countChanged)
public:
    explicit RecordFilter(QObject *parent = nullptr);

    RecordList *list() const { return m_list; }
    void setList(RecordList *list);
    Selection *selection() const { return m_selection; }
    void setSelection(Selection *selection);
    QString searchText() const { return m_searchText; }
    void setSearchText(const QString &text);
    /// Values that the fields of a record must have, such as `{isActive: true}`.
    QVariantMap where() const { return m_where; }
    void setWhere(const QVariantMap &where);
    int count() const { return rowCount(); }

    Q_INVOKABLE QString idAt(int row) const;        ///< empty when there is no such row
    Q_INVOKABLE int rowOf(const QString &id) const; ///< -1 when it is not shown

    /// Selects a row or ends that; where not `several` may be selected, the others are no longer.
    /// A row that has just left has the number -1, and nothing happens.
    Q_INVOKABLE void choose(int row);
    Q_INVOKABLE void open(int row);

    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void listChanged();
    void selectionChanged();
    void severalChanged();
    void searchTextChanged();
    void whereChanged();
    void countChanged();
    void opened(const QString &id);

protected:
    bool filterAcceptsRow(int row, const QModelIndex &parent) const override;

private:
    void filterAnew();
    QVariant field(int sourceRow, const QString &name) const;
    QString shown(const QString &text) const;

    enum OwnRole { DisplayText = Qt::UserRole - 3, Selected, Warning };

    QPointer<RecordList> m_list;
    QPointer<Selection> m_selection;
    bool m_several = true;
    QString m_searchText;
    QVariantMap m_where;

    QHash<QString, int> m_roles; ///< of the list, by field
    QStringList m_searchFields;
};
