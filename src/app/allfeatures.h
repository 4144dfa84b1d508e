#pragma once

/// Tells the session what every feature of the program adds to it. Call it before there is one.
void setUpFeatures();
