#pragma once
#include "base/flow.h"
#include <QAbstractListModel>
#include <QDate>
#include <QHash>
#include <QSet>
#include <qqmlintegration.h>

class RecordLists;
class ShortagesList;

/// An item that is at its minimum stock or below it.
struct FallenItem
{
    QString id, name;
    double quantity = 0, minimum = 0;
    bool isWanted = true; ///< on the list of shortages, as its user has ticked so far
    bool operator==(const FallenItem &) const = default;
};

/// Sees what has fallen to its minimum stock when items and documents were saved, and asks whether it goes on the list of shortages.
/// Its rows are what it asks about, the latest first.
///
/// A till must not notice, also where thousands are asked about: only what a sale has moved is looked at, behind it and beside it, and
/// the question, one for all such items, takes no key and waits. What is left for later is asked again the next day, when the next user
/// signs in, or when the item itself is saved.
class ShortageWatch : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made in C++")
    Q_PROPERTY(int count READ count NOTIFY changed)
    Q_PROPERTY(bool anyWanted READ anyWanted NOTIFY changed)
public:
    enum Role { Name = Qt::UserRole, Figures, Wanted };

    ShortageWatch(RecordLists &lists, ShortagesList &shortages);

    const QList<FallenItem> &rows() const { return m_rows; }
    int count() const { return int(m_rows.size()); }
    bool anyWanted() const
    {
        return std::any_of(m_rows.begin(), m_rows.end(), [this](const FallenItem &item) { return isWanted(item); });
    }
    Q_INVOKABLE void want(int row, bool isWanted);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QHash<int, QByteArray> roleNames() const override { return {{Name, "name"}, {Figures, "figures"}, {Wanted, "wanted"}}; }
    QVariant data(const QModelIndex &index, int role) const override;

signals:
    void changed();
    void fallen(); ///< there are more of them

private:
    bool isWanted(const FallenItem &item) const { return item.isWanted || m_rows.size() == 1; } ///< one alone has no box to tick
    QStringList asked() const;
    void look(const QStringList &ids);
    QCoro::Task<> doLook();
    void show(const QSet<QString> &looked, QList<FallenItem> low);
    void takeRows(int first, int count);
    QCoro::Task<> ask();
    QCoro::Task<> note(QList<FallenItem> items);

    RecordLists &m_lists;
    ShortagesList &m_shortages;
    QList<FallenItem> m_rows;
    QSet<QString> m_unseen;            ///< items at which it hasn't looked yet
    QHash<QString, QDate> m_postponed; ///< items that were left for later, and when; and what is being noted
    int m_notes = 0;                   ///< how often something was noted: what was read before doesn't know of it
    bool m_isLooking = false, m_isAsking = false;
};
