#pragma once
#include "lists/recordrows.h"
#include "records/document.h"

/// The lines of an open document for its table: texts and numbers as they are shown. A line keeps its id, and so its row and
/// whatever is being typed there, through every change and every save.
class DocumentLines : public RecordRows<Line, QAbstractListModel>
{
public:
    /// `price` and `sum` stand before their own discount, `netPrice` and `netSum` after it.
    enum Role { Id = Qt::UserRole, Name, Notes, InventoryName, Quantity, Price, NetPrice, Sum, NetSum, Stock, Selected };

    using RecordRows::find;                         ///< the row of an id; -1 when it is gone
    double quantityOf(const QString &itemId) const; ///< of all its lines

    /// The quantities of an item in all other lines than this one, by inventory.
    QVariantMap othersOf(const Line &line) const;

    /// Adds to an equal line, or else at the end. Gives the row.
    int add(const Line &line);
    void put(int row, const Line &line);
    void remove(int row);
    void replace(const QList<Line> &lines) { replaceRows(lines); }
    void toggleSelected(int row);
    /// The items for whose lines a count doesn't show yet what the program believes to be there, by inventory, with those whose stock
    /// has `changed`. Nothing there means that any may have.
    QHash<QString, QStringList> withoutStock(const std::optional<QStringList> &changed) const;
    void showStock(const QString &inventoryId, const QStringList &itemIds, const QHash<QString, double> &stock);

    /// What tells a line from another one of the same item.
    static QString notesText(const Line &line);

    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    QSet<QString> m_selected;
    QHash<QPair<QString, QString>, double> m_stock; ///< by inventory and item
};
