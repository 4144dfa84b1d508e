#pragma once
#include "ledger/payments.h"
#include <QCoroTask>

// What is asked before a document is stored. Whoever closes a question gives up.

/// Whether a voucher can be stored: it says where the money goes, and its user knows what is odd about it. Other documents always can.
QCoro::Task<bool> isVoucherSound(Document document, bool isFinal, QStringList replaced = {});

/// Everything before a document is confirmed in whose step others go. The answer is the document as it is to be stored then.
QCoro::Task<std::optional<Document>> askToConfirm(Document document, QStringList replaced);
