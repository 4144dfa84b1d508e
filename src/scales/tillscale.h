#pragma once
#include "scales/scalelink.h"
#include <QPointer>

class RecordList;

/// The link to the shop's own scale, which the settings name, while somebody is signed in.
class TillScale : public ScaleLink
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool missing READ missing NOTIFY missingChanged) ///< the settings name one that is not there any more
public:
    explicit TillScale(QObject *parent = nullptr);

    bool missing() const { return m_missing; }
    /// Serves another record of the same scale, which isn't saved yet, until it is called with none.
    Q_INVOKABLE void tryOut(const QVariantMap &scale);

signals:
    void missingChanged();

private:
    void follow();

    QPointer<RecordList> m_list;
    QVariantMap m_tried;
    bool m_missing = false;
};
