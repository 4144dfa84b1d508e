#pragma once
#include "base/flow.h"
#include <QObject>
#include <QStringList>
#include <qqmlintegration.h>

/// The texts that others have already and that hold what is being typed, for a field of tags or notes.
class TextSuggestions : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Source source MEMBER m_source NOTIFY sourceChanged)
    Q_PROPERTY(QString typed READ typed WRITE setTyped NOTIFY typedChanged)
    Q_PROPERTY(QStringList texts READ texts NOTIFY textsChanged)
public:
    enum Source { Tags, ItemNotes };
    Q_ENUM(Source)
    using QObject::QObject;

    QString typed() const { return m_typed; }
    void setTyped(const QString &typed);
    QStringList texts() const { return m_texts; }

signals:
    void sourceChanged();
    void typedChanged();
    void textsChanged();

private:
    QCoro::Task<> suggest();

    Source m_source = Tags;
    QString m_typed;
    QStringList m_texts;
};
