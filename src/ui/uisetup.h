#pragma once

class QQmlEngine;

/// What an engine needs to show the program's modules and pictures. Comes before the first file is loaded.
void setUpEngine(QQmlEngine *engine);

/// The program's font, before the first text is shown.
void setUpFonts();
