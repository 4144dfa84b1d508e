#pragma once

/// Once, before there are items: what screen readers learn of them.
void setUpAccessibility();
