#pragma once
#include "base/flow.h"
#include <QJSValue>
#include <QObject>
#include <qqmlintegration.h>

/// Finds the tags of items and clients that hold what is typed into a field of tags:
///
///     FormTags { key: "tags"; suggest: (typed, found) => knownTags.find(typed, found) }
class TagSuggestions : public QObject
{
    Q_OBJECT
    QML_ELEMENT
public:
    using QObject::QObject;

    Q_INVOKABLE void find(const QString &typed, const QJSValue &found) { launch(doFind(typed, found)); }

private:
    QCoro::Task<> doFind(QString typed, QJSValue found);
};
