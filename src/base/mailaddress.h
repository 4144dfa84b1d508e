#pragma once
#include <QString>

/// Whether a mail can be sent there: the one rule for addresses, wherever they are typed. It says nothing of whether anybody reads it.
bool isMailAddress(const QString &text);
