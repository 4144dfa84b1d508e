#pragma once

class DatabaseService;

/// Lets the bills of older versions come to what they came to then, though each of their lines is rounded now. Wants the lines to have
/// prices of their own.
void keepOldTotals(DatabaseService &db);
