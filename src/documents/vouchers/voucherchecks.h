#pragma once
#include "records/document.h"
#include <QCoroTask>

// What is asked before money is booked. Each gives whether to go on; closing the question means no.

/// Whose a document is. Without an answer the flow ends.
QCoro::Task<Client> askForClient(Document document);

/// About payments of nothing.
QCoro::Task<bool> askZeroPayments(QList<Payment> payments);

/// About payments that take more out of a fund account than lies in it without the documents that they replace. Each is compared alone.
QCoro::Task<bool> checkFundBalances(QList<Payment> payments, QStringList replaced);
