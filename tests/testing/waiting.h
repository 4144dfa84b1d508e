#pragma once
#include <QTest>

/// Waits until the condition holds. QTest's own five seconds are too short on a busy machine.
template <class Condition> bool comes(Condition condition) { return QTest::qWaitFor(condition, 60'000); }
