#pragma once
#include "base/flow.h"
#include <QJSValue>
#include <QObject>
#include <qqmlintegration.h>

/// Finds the texts that others have already and that hold what is typed into a field of tags or notes:
///
///     FormTags { key: "tags"; suggest: (typed, found) => suggestions.find(typed, found) }
class TextSuggestions : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Source source MEMBER m_source NOTIFY sourceChanged)
public:
    enum Source { Tags, ItemNotes };
    Q_ENUM(Source)
    using QObject::QObject;

    Q_INVOKABLE void find(const QString &typed, const QJSValue &found) { launch(doFind(typed, found)); }

signals:
    void sourceChanged();

private:
    QCoro::Task<> doFind(QString typed, QJSValue found);

    Source m_source = Tags;
};
