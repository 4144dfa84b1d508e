#pragma once
#include "base/flow.h"
#include "ledger/stock.h"
#include <QObject>
#include <QSet>
#include <QVariantList>
#include <qqmlintegration.h>

class RecordList;
class RecordLists;
class ShortagesList;

/// Sees what has fallen to its minimum stock when items and documents were saved, and asks whether it goes on the list of shortages.
///
/// A till must not notice: the stock is read after the sale and beside it, and the question, one for all such items, takes no key
/// and waits. What is left for later is asked again the next day, when the next user signs in, or when the item itself is saved.
class ShortageWatch : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made in C++")
    Q_PROPERTY(QVariantList items READ items NOTIFY itemsChanged) ///< about which it asks: objects with `id`, `name` and `figures`, a text
public:
    ShortageWatch(RecordLists &lists, ShortagesList &shortages);

    QVariantList items() const;

signals:
    void itemsChanged();
    void fallen(); ///< there are more of them

private:
    void look(QSet<QString> &saved, const QString &id);
    QCoro::Task<> doLook();
    void show(const QList<LowStockEntry> &low);
    QCoro::Task<> ask();
    QCoro::Task<> note(QList<LowStockEntry> items);

    RecordLists &m_lists;
    ShortagesList &m_shortages;
    QSet<QString> m_savedItems, m_savedDocuments; ///< at which it hasn't looked yet
    QList<LowStockEntry> m_low;
    QHash<QString, QDate> m_postponed; ///< items that were left for later, and when
    int m_answers = 0;
    bool m_isLooking = false, m_isAsking = false;
};
