#pragma once
#include <QStringList>

// Fonts are stored by their files. All this may take a while and can run on any thread.

/// Stored in rows as the font of a new installation. It stands for the program's own font.
inline QString standardFont() { return QStringLiteral("assets/fonts/HacenTunisia.ttf"); }
inline QString ownFontFamily() { return QStringLiteral("Almarai"); }

/// The font files that can be chosen: those of the system by name, then the program's own.
QStringList fontFiles();

/// The family that a font file belongs to. Where nobody could read it (a file that is gone, a font of pictures) it is the
/// program's own.
QString fontFamily(const QString &file);
