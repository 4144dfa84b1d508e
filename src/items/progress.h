#pragma once
#include "base/failure.h"
#include <atomic>

/// How far a long work is, and whether it is still wanted. Any thread may ask.
struct Progress
{
    std::atomic_int done = 0, total = 0;
    std::atomic_bool isCancelled = false;

    void step() ///< throws when nobody wants the rest
    {
        if (isCancelled)
            throw GivenUp();
        ++done;
    }
    int percent() const { return total > 0 ? int(100LL * done / total) : 0; }
};
