#pragma once
#include "records/document.h"
#include <QCoroTask>

class Session;

/// Asks before payments that take more out of an account than lies in it. True when they may go on.
QCoro::Task<bool> confirmFundBalances(Session &session, QList<Payment> payments);
