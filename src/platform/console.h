#pragma once

/// Prints the program's messages where it was started. Windows gives that to programs with a console of their own only.
void useStartersConsole();
