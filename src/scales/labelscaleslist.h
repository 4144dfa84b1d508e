#pragma once
#include "lists/recordlist.h"
#include "records/scalelabel.h"

/// The scales that print labels. A form gets their pattern as its parts, in `layout`, and that is what it saves.
class LabelScalesList : public ListHolder<LabelScale>
{
    Q_OBJECT
public:
    using ListHolder::ListHolder;

    QVariantMap record(const QString &id) const override;

protected:
    QFuture<LabelScale> store(const LabelScale &scale, const std::optional<LabelScale> &loaded, const QVariantMap &values) override;
};

/// What a form shows of the pattern that its values make.
class LabelPatterns : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QString patternOf(const QVariantMap &values);
    Q_INVOKABLE static int lengthOf(const QString &pattern) { return labelLength(pattern); } ///< of a code, in digits
};
