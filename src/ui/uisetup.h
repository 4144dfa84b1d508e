#pragma once

class QQmlEngine;

/// Fonts and style of the program, once there is a QGuiApplication and before the first engine.
void setUpInterface();

/// What an engine needs to show the program's modules and pictures.
void setUpEngine(QQmlEngine *engine);
