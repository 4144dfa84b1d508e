#include "foldercheck.h"
#include "base/files.h"

void FolderCheck::setPath(const QString &path)
{
    if (m_path == path)
        return;
    m_path = path;
    emit pathChanged();
    folderExists(path).then(this, [this, path](bool exists) {
        if (path != m_path || exists == m_exists)
            return;
        m_exists = exists;
        emit existsChanged();
    });
}
