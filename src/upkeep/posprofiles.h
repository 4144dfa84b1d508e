#pragma once
#include "base/failure.h"
#include "base/json.h"
#include <QFuture>
#include <QStringList>
#include <optional>

class DatabaseWorker;

/// The shops of this installation: a folder with a database and pictures for each, and "settings.json", which lists them and
/// names the current one.
class PosProfiles
{
public:
    explicit PosProfiles(const QString &dataFolder) : m_dataFolder(dataFolder) {}

    /// Adds shops that "settings.json" doesn't name, and rebuilds it when it is lost or damaged. Says that, for the user.
    std::optional<Failure> repairSettings() const;

    QStringList posList() const;
    QString currentPos() const; ///< empty before the first shop is set up

    /// Makes the folders of a new shop and returns its id. The shop counts once its database is there and `setCurrentPos` has
    /// named it.
    QString createPosProfile() const;
    /// Makes a shop the one that the next opening takes, and adds it to the list.
    void setCurrentPos(const QString &posId) const;

    /// The shops' names in the order of the ids; "---" for one without a name or with an unreadable database.
    QFuture<QStringList> loadPosNames(const QStringList &posIds, DatabaseWorker &worker) const;

private:
    Json readLocalSettings() const;
    void writeLocalSettings(const Json &settings) const;
    QStringList foldersWithDatabase() const;

    QString m_dataFolder;
};
