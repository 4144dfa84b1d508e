#pragma once
#include "data/databaseworker.h"
#include "records/people.h"
#include "records/shop.h"

/// Gives every kind of record that has no rows yet those that each installation begins with.
void seedDefaultRows(DatabaseService &db);

/// Names the roles of a new installation in the language in use. They are stored as texts, and they are there before the first
/// run has asked for a language.
void nameDefaultRoles(DatabaseService &db);

/// The first run works on a database in memory until the shop is set up. Opens it, fills it, and returns the settings that the
/// wizard goes on from. Repeating it changes nothing.
QFuture<Settings> initializeDataWorker(DatabaseWorker &worker, const QString &dataFolder);

/// Stores the first user and the settings, and moves the database to its file: all of it or nothing in the file. After a
/// failure it can be tried again, also with other values.
QFuture<void> completeFirstRunSetup(DatabaseWorker &worker, const User &firstUser, const QString &password, const Settings &settings,
                                    const QString &databasePath);
