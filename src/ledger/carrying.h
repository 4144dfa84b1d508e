#pragma once
#include <QMap>
#include <QStringList>
#include <atomic>
#include <functional>
#include <memory>

class DatabaseService;

// What has moved has its sum up to some document kept in the shop's file (data/carriedsums.h), as bookkeepers carry it forward to
// the next page, and only what came since is added. Who reads stock or a balance and goes through many rows asks for that. What has no
// sum is added up whole.

/// After so many rows of its item, client or accounts a sum stays for ever. The last one is replaced by the next.
inline constexpr int rowsOfStep = 300;

/// Some sums on their way to the file.
class Carrying
{
public:
    virtual ~Carrying() = default;

    /// Puts an empty row where each sum will end. A change of what lies before takes it away.
    virtual void reserve(DatabaseService &db, const QString &run) = 0;
    virtual void addUp(DatabaseService &db, const QString &run) = 0; ///< only reads
    /// Stores some of what was added up, where the empty rows are still there. Called until it says that nothing is left.
    virtual bool store(DatabaseService &db, const QString &run) = 0;
    virtual bool goesOn() const { return false; } ///< all of this once more, for the next ones
};

/// Documents that are stored or confirmed just now are still being changed: sums end before them.
struct CarriedUpTo
{
    QString id, submittedAt;
};
CarriedUpTo readCarriedUpTo(DatabaseService &db);

/// Texts for `json_each`, as `key` and `value`.
QString toJsonObject(const QMap<QString, QString> &values);

/// Sums of some items or clients, each by itself: from step to step, and at last up to the documents of just now.
class CarryingEach : public Carrying
{
public:
    void reserve(DatabaseService &db, const QString &run) override;
    bool store(DatabaseService &db, const QString &run) override;
    bool goesOn() const override { return !m_left.isEmpty(); }

protected:
    /// What differs between their tables.
    struct Kind
    {
        const char *table, *rows, *place; ///< what moves ?1, and the column by which it is in order
        const char *inventories;          ///< there is a sum for each
        QString CarriedUpTo::*end;
    };
    struct Sum
    {
        QString owner, inventory;
        double value;
        QString counted, latest;
    };
    CarryingEach(const Kind &kind, const QStringList &owners, int rowsOfStep);

    QMap<QString, QString> m_ends; ///< of those under way, by their ids
    QList<Sum> m_sums;             ///< what they come to; missing where nothing has moved

private:
    const QByteArray m_findStep, m_reserve, m_store, m_storeUnmoved, m_removeLast;
    QString CarriedUpTo::*const m_end;
    const int m_rowsOfStep;
    QStringList m_left;
};

/// Lets the worker do this beside all other work: it adds up on the thread for reports, and writes in short tasks.
void carryForward(DatabaseService &db, const std::shared_ptr<Carrying> &sums, std::atomic_bool &isUnderWay);
/// Of each kind one is under way; who needs another one will ask again.
template <class Sums, class... Arguments> void carryForward(DatabaseService &db, const Arguments &...arguments)
{
    static std::atomic_bool isUnderWay;
    carryForward(db, std::make_shared<Sums>(arguments...), isUnderWay);
}
/// The same at once, for a connection of its own. What others do `meanwhile` comes before sums are stored.
using Meanwhile = std::function<void()>;
void carryForwardNow(DatabaseService &db, Carrying &sums, const Meanwhile &meanwhile = {});
