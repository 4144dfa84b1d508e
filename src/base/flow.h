#pragma once
#include <QCoroTask>
#include <exception>

/// Writes an exception that nobody awaited to the log.
void reportError(const std::exception &error);

/// Starts a flow that nobody awaits; its exception is reported instead of lost.
inline void launch(QCoro::Task<> flow)
{
    flow.then([] {}, [](const std::exception &e) { reportError(e); });
}
