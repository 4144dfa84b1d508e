/*
 * Runs the QML tests named ui with UiTestSetup as their setup.
 */
#include "testing/uitest.h"
#include <QtQuickTest>

QUICK_TEST_MAIN_WITH_SETUP(ui, UiTestSetup)
