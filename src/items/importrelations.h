#pragma once
#include "data/longchange.h"
#include "items/fileitem.h"
#include "items/itemsimport.h"

/// Finds by their names what items of other shops refer to, and makes what this one lacks where that is allowed.
class ImportRelations
{
public:
    ImportRelations(DatabaseService &db, LongChange &change, const ImportRights &rights, const QString &picturesFolder, QStringList &newPictures)
        : m_db(db), m_change(change), m_rights(rights), m_picturesFolder(picturesFolder), m_newPictures(newPictures)
    {}

    /// Gives an item its price lists, group, unit, print stations and taxes.
    void complete(FileItem &read);

private:
    template <class Record> using ByName = std::optional<QHash<QString, Record>>;

    Price ownPriceList();
    Price priceList(const QList<Json> &lists, qsizetype at);
    template <class Record> Record find(const Json &map, const char *key = "name");
    Tax findTax(const Json &map);
    template <class Record> QHash<QString, Record> &knownRecords();
    template <class Record> bool isAddable() const;
    template <class Record> Record made(const Json &map);
    template <class Record> Record insert(Record record);
    QString copyOfOwn(const QString &picture);

    DatabaseService &m_db;
    LongChange &m_change;
    const ImportRights m_rights;
    const QString m_picturesFolder;
    QStringList &m_newPictures;
    std::tuple<ByName<ItemGroup>, ByName<Unit>, ByName<Price>, ByName<PrintStation>> m_known;
    std::optional<QList<Tax>> m_taxes;
    std::optional<Price> m_ownPriceList;
};
