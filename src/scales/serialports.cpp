/*
 * Asks the platform for port names, reporting a failure and returning an empty list.
 */
#include "scales/serialports.h"
#include "base/flow.h"
#include "platform/devices.h"

QStringList SerialPorts::names()
{
    try {
        return devices().serialPorts();
    } catch (const std::exception &error) {
        reportError(error);
        return {};
    }
}
