#pragma once
#include <QString>
#include <atomic>
#include <memory>

class DatabaseService;

// What has moved often has its sum up to some document kept in the shop's file (data/carriedsums.h), as bookkeepers carry it forward to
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

/// Lets the worker do this beside all other work: it adds up on the thread for reports, and writes in short tasks.
void carryForward(DatabaseService &db, const std::shared_ptr<Carrying> &sums, std::atomic_bool &isUnderWay);
/// Of each kind one is under way; who needs another one will ask again.
template <class Sums, class... Arguments> void carryForward(DatabaseService &db, const Arguments &...arguments)
{
    static std::atomic_bool isUnderWay;
    carryForward(db, std::make_shared<Sums>(arguments...), isUnderWay);
}
/// The same at once, for a connection of its own.
void carryForwardNow(DatabaseService &db, Carrying &sums);

/// Documents that are stored or confirmed just now are still being changed: sums end before them.
struct CarriedUpTo
{
    QString id, submittedAt;
};
CarriedUpTo readCarriedUpTo(DatabaseService &db);
