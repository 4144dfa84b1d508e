#include "platform/ending.h"

void onTermination(QObject *, const std::function<void()> &) {} // Windows closes the window, or ends the session
