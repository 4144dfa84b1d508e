#pragma once
#include <QObject>
#include <functional>

/// Calls `end` when the system tells the program to end otherwise than by its window and its session, as long as `context`
/// lives.
void onTermination(QObject *context, const std::function<void()> &end);
