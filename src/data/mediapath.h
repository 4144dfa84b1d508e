#pragma once
#include <QString>

/// Pictures inside the data folder are stored relative to it, so that a copied or restored folder keeps working elsewhere.
/// Web addresses and files outside it stay as they are.
QString toStoredMediaPath(const QString &path, const QString &dataFolder);
QString resolveMediaUri(const QString &stored, const QString &dataFolder);
