#include "documents/bills/documentlines.h"
#include "records/documentfigures.h"

double DocumentLines::quantityOf(const QString &itemId) const
{
    double quantity = 0;
    for (const Line &line : m_rows)
        if (line.itemId == itemId)
            quantity += line.quantity;
    return quantity;
}

QVariantMap DocumentLines::othersOf(const Line &line) const
{
    QVariantMap quantities;
    for (const Line &other : m_rows)
        if (other.itemId == line.itemId && other.id != line.id)
            quantities[other.inventory.id] = quantities.value(other.inventory.id).toDouble() + other.quantity;
    return quantities;
}

static bool areEqual(const Maybe<Discount> &one, const Maybe<Discount> &other)
{
    return one && other ? one->type == other->type && one->value == other->value : !one && !other;
}

static bool areEqual(const Maybe<ItemPrice> &one, const Maybe<ItemPrice> &other)
{
    return one && other ? one->value == other->value && one->price.id == other->price.id && areEqual(one->discount, other->discount)
                        : !one && !other;
}

static QSet<QString> notesOf(const Line &line)
{
    QSet<QString> texts; // new ones have no ids yet
    for (const KitchenNote &note : line.kitchenNotes)
        texts.insert(note.value);
    return texts;
}

/// Whether two lines say the same but for how much, so that one does for both.
static bool canMerge(const Line &one, const Line &other)
{
    return one.itemId == other.itemId && one.name == other.name && one.costPrice == other.costPrice &&
           one.inventory.id == other.inventory.id && areEqual(one.price, other.price) && areEqual(one.discount, other.discount) &&
           notesOf(one) == notesOf(other);
}

int DocumentLines::add(const Line &line)
{
    for (int row = 0; row < m_rows.size(); ++row) {
        if (canMerge(m_rows[row], line)) {
            Line sum = m_rows[row]; // the first part of a count stays as old as it is
            sum.quantity += line.quantity;
            put(row, sum);
            return row;
        }
    }
    insertRecords(int(m_rows.size()), {line});
    return int(m_rows.size()) - 1;
}

void DocumentLines::put(int row, const Line &line)
{
    if (m_rows.at(row) == line)
        return;
    m_selected.remove(line.id);
    m_rows[row] = line;
    emit dataChanged(index(row), index(row));
}

void DocumentLines::remove(int row)
{
    m_selected.remove(m_rows.at(row).id);
    takeRow(row);
}

void DocumentLines::toggleSelected(int row)
{
    const QString id = m_rows.value(row).id;
    if (!m_selected.remove(id))
        m_selected.insert(id);
    emit dataChanged(index(row), index(row), {Selected});
}

QHash<QString, QStringList> DocumentLines::withoutStock(const std::optional<QStringList> &changed) const
{
    QHash<QString, QStringList> items;
    for (const Line &line : m_rows)
        if (!changed || changed->contains(line.itemId) || !m_stock.contains({line.inventory.id, line.itemId}))
            items[line.inventory.id].append(line.itemId);
    return items;
}

void DocumentLines::showStock(const QString &inventoryId, const QStringList &itemIds, const QHash<QString, double> &stock)
{
    for (const QString &id : itemIds)
        m_stock[{inventoryId, id}] = stock.value(id);
    if (!m_rows.isEmpty())
        emit dataChanged(index(0), index(int(m_rows.size()) - 1), {Stock});
}

QString DocumentLines::notesText(const Line &line)
{
    QStringList notes;
    for (const KitchenNote &note : line.kitchenNotes)
        notes.append(QStringLiteral("* ") + note.value);
    return notes.join(u' ');
}

QHash<int, QByteArray> DocumentLines::roleNames() const
{
    return {{Id, "id"},
            {Name, "name"},
            {Notes, "notes"},
            {InventoryName, "inventory"},
            {Quantity, "quantity"},
            {Price, "price"},
            {NetPrice, "netPrice"},
            {Sum, "sum"},
            {NetSum, "netSum"},
            {Stock, "stock"},
            {Selected, "selected"}};
}

QVariant DocumentLines::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const Line &line = m_rows.at(index.row());
    switch (role) {
    case Id: return line.id;
    case Name: return line.name;
    case Notes: return notesText(line);
    case InventoryName: return line.inventory.name;
    case Quantity: return line.quantity;
    case Price: return line.price ? line.price->value : 0;
    case NetPrice: return unitPrice(line);
    case Sum: return lineSum(line).gross;
    case NetSum: return lineSum(line).net;
    case Stock: {
        const auto stock = m_stock.constFind({line.inventory.id, line.itemId});
        return stock == m_stock.constEnd() ? QVariant() : *stock;
    }
    case Selected: return m_selected.contains(line.id);
    }
    return {};
}
