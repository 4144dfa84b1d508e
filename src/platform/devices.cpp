#include "platform/devices.h"
#include "platform/plugin.h"

Devices &devices() { return loadPlugin<Devices>("talvoro-devices"); }
