#pragma once
#include "records/permissions.h"
#include <QObject>
#include <QVariantList>
#include <qqmlintegration.h>

/// The rights for the role form.
class PermissionGroups : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    /// Objects with the translation key `title` and `rights`, which are names and translation keys, too.
    Q_PROPERTY(QVariant groups READ groups CONSTANT)
    Q_PROPERTY(QVariant rights READ rights CONSTANT) ///< all of them, in the same order
public:
    static QVariantList rights()
    {
        const auto &names = EnumTexts<PermissionKey>::texts;
        return QVariantList(names.begin(), names.end());
    }
    static QVariantList groups()
    {
        const QVariantList all = rights();
        QVariantList groups;
        for (size_t i = 0; i < permissionGroups.size(); ++i) {
            const qsizetype begin = qsizetype(permissionGroups[i].first);
            const qsizetype end = i + 1 < permissionGroups.size() ? qsizetype(permissionGroups[i + 1].first) : all.size();
            groups.append(QVariantMap{{QStringLiteral("title"), QLatin1String(permissionGroups[i].title)},
                                      {QStringLiteral("rights"), all.mid(begin, end - begin)}});
        }
        return groups;
    }
};
