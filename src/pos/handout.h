#pragma once
#include "ledger/documentsrepository.h"

class Session;

// What follows when a bill is paid, or left unpaid, as the settings want it. None of it keeps the next bill waiting.

/// Its papers.
void handOut(Session &session, const PaidBill &paid);
/// A message with a button that prints the bill.
void tellBooked(Session &session, const PaidBill &paid);
/// Says that a bill isn't stored, and why: its user may be serving the next customer. It is open again, unless he has left.
void tellUnbooked(Session &session, const Document &bill, bool isOpen, const std::exception &reason);
