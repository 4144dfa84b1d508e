#include "testing/shopuitest.h"
#include <QtQuickTest>

QUICK_TEST_MAIN_WITH_SETUP(shop, ShopTestSetup)
