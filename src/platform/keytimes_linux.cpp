#include "platform/keytimes.h"

qint64 timePressed(const QKeyEvent &key) { return qint64(key.timestamp()); }

void watchKeyTimes() {}
