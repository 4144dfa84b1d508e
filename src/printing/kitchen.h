#pragma once
#include "records/document.h"

class DatabaseService;

// What the kitchens hear of the shop's sales.
//
// A ticket says how an order differs, as it is stored now, from what the kitchens were told last. That is remembered in the shop's file
// and changes in one transaction with the order and its tickets, which wait there until a printer has them. So all tickets of an order
// together say what it is, whoever has changed it, and printing only empties their queue.

/// More of an item as a positive line, less of it as a negative one. What a ticket says otherwise now, such as its notes, is cancelled and
/// then ordered anew.
QList<Line> kitchenChanges(const QList<Line> &told, const QList<Line> &wanted);

/// Tells the kitchens of orders, inside the task that stores them.
struct Waiter
{
    bool hasKitchens = false;
    Author user;         ///< who orders or cancels, whoever took the order first
    QString shopStation; ///< prepares what no item names a station for, if it takes kitchen tickets

    enum Answer { NothingNew, NobodyTakesIt, HasTickets };
    /// What a customer wants or has paid.
    Answer order(DatabaseService &db, const Document &sale) const;
    /// What else has changed in documents. A draft that no kitchen has waits until it is ordered.
    Answer follow(DatabaseService &db, const QStringList &ids) const { return tellAll(db, ids, false); }
    /// Takes back what nobody waits for any more. Belongs before its deletion.
    Answer cancel(DatabaseService &db, const QStringList &ids) const { return tellAll(db, ids, true); }
    /// What the kitchens have of some documents is for the one that takes their place. Belongs before it is told.
    static void passOn(DatabaseService &db, const QStringList &ids, const QString &successor);

private:
    Answer tellAll(DatabaseService &db, const QStringList &ids, bool isOver) const;
    Answer tell(DatabaseService &db, Document sale, QList<Line> told) const;
};

/// What a station still has to hear of a sale. Nothing, where all of it was cancelled meanwhile: then it has no lines.
struct WaitingOrder
{
    PrintStation station; ///< that prepares it now; without an id when none does any more
    Document sale;
    QStringList ids; ///< of its tickets
};
/// `taken` are orders that were printed, and that the file may not know of yet.
QList<WaitingOrder> readWaitingOrders(DatabaseService &db, const QString &shopStation, const QList<WaitingOrder> &taken = {});
/// Its station has printed it.
void markTaken(DatabaseService &db, const WaitingOrder &order);
/// Forgets the tickets that all their stations have: those that were taken, and belong to nothing that still waits. Those of sales that
/// were paid days ago go, too.
void deleteTaken(DatabaseService &db, const QList<WaitingOrder> &waiting);
