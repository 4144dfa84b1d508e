#pragma once
#include "session/session.h"
#include "ui/messages.h"

/// Whether the user has the right to what they have just started; says so when not.
inline bool isAllowed(PermissionKey right)
{
    const bool allowed = Session::instance()->hasPermission(right);
    if (!allowed)
        Messages::instance()->showErrorToast(qtTrId("no permission"));
    return allowed;
}
