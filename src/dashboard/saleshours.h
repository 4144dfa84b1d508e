#pragma once
#include "ledger/salesfigures.h"
#include <QAbstractListModel>

/// The bars of the sales over time: an hour each, with the quiet ones between the first and the last sale of a day.
class SalesHours : public QAbstractListModel
{
    Q_OBJECT
    Q_PROPERTY(double most MEMBER m_most NOTIFY changed) ///< at least 0, as `least` is at most 0
    Q_PROPERTY(double least MEMBER m_least NOTIFY changed)
    Q_PROPERTY(bool severalDays MEMBER m_severalDays NOTIFY changed)
public:
    enum Role { Time = Qt::UserRole, Value, StartsDay };

    void show(const QList<SalesChartPoint> &points)
    {
        beginResetModel();
        m_hours.clear();
        m_most = m_least = 0;
        for (const SalesChartPoint &point : points) {
            while (!m_hours.isEmpty() && m_hours.last().time.date() == point.time.date() && m_hours.last().time.addSecs(3600) < point.time)
                m_hours.append({m_hours.last().time.addSecs(3600), 0});
            m_hours.append(point);
            m_most = std::max(m_most, point.value);
            m_least = std::min(m_least, point.value);
        }
        m_severalDays = !m_hours.isEmpty() && m_hours.first().time.date() != m_hours.last().time.date();
        emit changed(); // before the bars, which are measured by these
        endResetModel();
    }

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_hours.size()); }
    QHash<int, QByteArray> roleNames() const override { return {{Time, "time"}, {Value, "value"}, {StartsDay, "startsDay"}}; }
    QVariant data(const QModelIndex &index, int role) const override
    {
        if (!checkIndex(index, CheckIndexOption::IndexIsValid))
            return {};
        const SalesChartPoint &hour = m_hours[index.row()];
        switch (role) {
        case Time: return hour.time;
        case Value: return hour.value;
        case StartsDay: return m_severalDays && (index.row() == 0 || m_hours[index.row() - 1].time.date() != hour.time.date());
        default: return {};
        }
    }

signals:
    void changed();

private:
    QList<SalesChartPoint> m_hours;
    double m_most = 0, m_least = 0;
    bool m_severalDays = false;
};
