#pragma once
#include "records/document.h"

// The rules of paying a bill.

/// Whether a bill is to name its client, who owes what these payments leave or is owed what they are too much.
bool needsClient(const Document &bill, const QList<Payment> &payments = {});

/// Whether the customer of a sale owes what these payments leave.
bool isOnCredit(const Document &sale, const QList<Payment> &payments = {});

/// Takes what payments are too much out of the drawer again, whatever was paid with. `payments` has every way to pay, also those by
/// which nothing came; `usualMethod` is the id of the one that the shop uses most.
void giveChange(QList<Payment> &payments, double total, const QString &usualMethod);

/// What leaves the shop's accounts when a bill is paid: the money of a return, or the change.
QList<Payment> leavingPayments(const Document &bill, const QList<Payment> &payments);
