#include "platform/console.h"

void useStartersConsole() {}
