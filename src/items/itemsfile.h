#pragma once
#include "base/json.h"
#include <QFile>
#include <QStringList>

/// The items in a file that an export has written, or in the CSV export of another program. A file that cannot be read as a whole
/// is refused at once; a broken item only keeps itself out.
class ItemsFile
{
public:
    explicit ItemsFile(const QString &path);

    int count() const { return int(m_items.size() + m_rows.size()); }
    /// An item as the map of an export. Throws when there is none to be made out.
    Json item(int number);

private:
    struct Slice
    {
        qint64 start, length;
    };
    void findItems();
    void readRows();

    QFile m_file;
    QList<Slice> m_items; ///< pictures make a file too large to be held
    QStringList m_columns;
    QList<QStringList> m_rows;
};
