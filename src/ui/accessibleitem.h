#pragma once
#include <QString>

/// Once, before there are items: what screen readers learn of them.
void setUpAccessibility();

/// Tells those who hear instead of seeing what has just changed elsewhere on the screen.
void announce(const QString &text);
