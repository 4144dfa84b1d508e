#pragma once
#include <QString>

/// Pictures inside the data folder are stored relative to it, so that a copied or restored folder keeps working elsewhere.
/// Web addresses and files outside it stay as they are.
QString toStoredMediaPath(const QString &path, const QString &dataFolder);
QString resolveMediaUri(const QString &stored, const QString &dataFolder);

/// Copies a picked picture into the shop's pictures and returns its path there. Refuses a file that can't be shown. A large
/// picture is stored scaled down, because every backup holds it again.
QString savePictureToPosFolder(const QString &pickedFile, const QString &picturesFolder);

/// The same refusal, before anything is saved.
void demandPicture(const QString &pickedFile);

/// Whether a file has one of the extensions that pictures of the shop have.
bool isPictureName(const QString &path);

/// Deletes a picture that no record names any more; to be called after the save. Only the shop's own copies go: a stored path
/// may as well lead to the user's files.
void deletePicture(const QString &path, const QString &picturesFolder);
