#pragma once
#include <chrono>

/// How long each task takes of a work that has many of them on the database worker: a sale waits for one, not for the work.
inline constexpr std::chrono::milliseconds shortTask{5};
