#pragma once
#include <QObject>
#include <functional>

/// Calls `end` when the system tells the program to end otherwise than by its window and its session, as long as `context`
/// lives.
void onTermination(QObject *context, const std::function<void()> &end);

/// Says to whoever shuts the machine down why it still waits for the program. Windows would soon offer to end it by force.
void explainDelay(const QString &reason);
