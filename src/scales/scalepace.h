#pragma once
#include <QtGlobal>
#include <algorithm>
#include <limits>
#include <optional>

/// Learns how often a scale speaks, to notice when it is switched off while its port stays open. Some speak only when the weight
/// changes: their silence means nothing.
class ScalePace
{
public:
    void hear(double weight, qint64 now) ///< in ms
    {
        const qint64 pause = now - m_last;
        m_last = now;
        const double lowest = std::min(m_lowest, weight), highest = std::max(m_highest, weight);
        const bool isAfterSilence = m_longestPause > 0 && pause > 3 * std::max<qint64>(m_longestPause, 200);
        if (!(highest - lowest < waver) || isAfterSilence) {
            m_lowest = m_highest = weight;
            m_longestPause = 0;
            m_repetitions = 0;
            m_since = now;
            return;
        }
        m_repetitions += lowest == m_lowest && highest == m_highest; // what is being poured is always more than before
        m_lowest = lowest;
        m_highest = highest;
        m_longestPause = std::max(m_longestPause, pause);
        const int longEnough = highest == lowest ? 1000 : 3000; // even where nothing is said twice a weight takes its time to settle
        if (m_repetitions >= 3 && now - m_since >= longEnough)
            m_patience = int(std::max<qint64>(3 * m_longestPause, 2000));
    }

    /// The silence after which it is off, in ms. None: nobody can tell.
    std::optional<int> patience() const { return m_patience; }

private:
    static constexpr double waver = 0.0055; ///< kg, between which a weight at rest goes up and down

    double m_lowest = std::numeric_limits<double>::quiet_NaN(), m_highest = m_lowest; ///< since the weight is at rest
    qint64 m_last = 0, m_since = 0, m_longestPause = 0;
    int m_repetitions = 0;
    std::optional<int> m_patience;
};
