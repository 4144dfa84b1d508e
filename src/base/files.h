#pragma once
#include "base/failure.h"
#include <QByteArray>
#include <QFuture>
#include <functional>

/// What could not be done with which file or folder, and for the log what the system says about it.
Failure pathFailure(const char *key, const QString &path, const QString &reason = {});

/// The whole content of a file; throws when it cannot be read.
QByteArray readFile(const QString &path);

/// Puts `content` in the place of the file. It is there whole or, whatever ends the program meanwhile, not at all: then the
/// old file stays. Every file that is written as one piece is written by this.
void replaceFile(const QString &path, const QByteArray &content);

/// Copies a file to a path where none is; whole or not at all.
void copyFile(const QString &source, const QString &target);

/// True when there is no such file afterwards.
bool removeFile(const QString &path);

/// A title as the name of a file, on every system: "../Bill: 5" is "_Bill_ 5". It never leads to another folder.
QString safeFileName(const QString &title);

/// False also for a blank path. A network drive that is gone can take a minute to answer, so the interface asks by
/// `folderExists`.
bool isExistingFolder(const QString &path);
QFuture<bool> folderExists(const QString &path);

/// Makes a folder, and those above it that are missing.
void makeFolder(const QString &path);

/// The milliseconds since 1970, or the next number that is free. For names that tell when a thing was made.
qint64 freeTimeNumber(const std::function<bool(qint64)> &isTaken);
