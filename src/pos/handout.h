#pragma once
#include "ledger/documentsrepository.h"

class Session;

/// Does what follows when a bill is paid, or left unpaid, as the settings want it: tickets for the kitchen, papers, messages. None of
/// it keeps the next bill waiting. `known` is the bill as the kitchen knows it.
void handOut(Session &session, const PaidBill &paid, const std::optional<Document> &known);
