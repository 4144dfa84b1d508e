#pragma once

/// Local times follow the machine's time zone, also when somebody sets it right while the program runs.
void followTimeZone();
