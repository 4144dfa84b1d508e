#include "platform/clock.h"

void followTimeZone() {} // they do
