#pragma once
#include <QObject>
#include <functional>

/// Calls `end` when the system tells the program to end otherwise than by its window and its session, as long as `context`
/// lives.
void onTermination(QObject *context, const std::function<void()> &end);

/// For the end of main, when all that the program made is gone: its status. Where the libraries can't be trusted to end, it
/// doesn't come back.
int endWith(int status);
