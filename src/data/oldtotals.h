#pragma once

class DatabaseService;

/// Lets the bills of older versions come to what they came to then, though each of their lines is rounded now.
void keepOldTotals(DatabaseService &db);
