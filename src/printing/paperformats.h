#pragma once
#include "base/flow.h"
#include "records/printing.h"
#include <QObject>
#include <QVariantList>
#include <qqmlintegration.h>

/// What a shop can print on without any station: one that prints nowhere.
PrintStation plainStation(PageSize size);

/// The papers on which the shop can look at a document: a plain sheet, a plain roll, and what its stations have beside them. The
/// user's last choice is kept.
class PaperFormats : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariant choices READ choices NOTIFY changed) ///< objects with `text` and `value`; empty until they are known
    Q_PROPERTY(QString chosen READ chosen WRITE choose NOTIFY changed)
public:
    explicit PaperFormats(QObject *parent = nullptr);

    QVariant choices() const;
    QString chosen() const { return station().id; }
    void choose(const QString &format);
    /// The chosen one.
    PrintStation station() const;
    bool isKnown() const { return !m_stations.isEmpty(); }

signals:
    void changed();

private:
    QCoro::Task<> load();

    QList<PrintStation> m_stations; ///< one for each paper
    QString m_chosen;               ///< the name of a page size, or the id of a station
};
