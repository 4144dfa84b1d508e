#pragma once
#include <QByteArray>
#include <cmath>
#include <limits>
#include <optional>

struct ScaleReading
{
    double weight = std::numeric_limits<double>::quiet_NaN(); ///< kg; not a number before the scale has said any
    double tare = std::numeric_limits<double>::quiet_NaN();
    bool isStable = false;
};

/// Reads what scales send: a line for each weight, such as "WGT:1 1.250  0.000 0 0 0", as the bytes come in. Behind the prefix stand
/// an odd sign for a stable weight, and weight and tare of six signs each with one between them.
class WeightFrames
{
public:
    /// The newest whole weight. The beginning of a line that is not there yet is kept for the next bytes.
    std::optional<ScaleReading> read(const QByteArray &bytes)
    {
        constexpr qsizetype longestLine = 1000;
        if (bytes.startsWith(prefix))
            m_rest.clear(); // it ended without a line feed
        const QList<QByteArray> lines = (m_rest + bytes).split('\n');
        m_rest = lines.last().right(longestLine);
        for (auto line = lines.rbegin(); line != lines.rend(); ++line)
            if (const std::optional<ScaleReading> reading = readLine(*line))
                return reading;
        return {};
    }
    static bool begins(const QByteArray &bytes) { return bytes.startsWith(prefix); }

private:
    static constexpr char prefix[] = "WGT:";

    static std::optional<ScaleReading> readLine(const QByteArray &line)
    {
        const qsizetype pieces = line.count(' ') + 1; // a line cut short has fewer
        if (!line.startsWith(prefix) || line.size() < 18 || pieces < 6 || pieces > 7)
            return {};
        const auto number = [&line](int from) {
            const double value = line.sliced(from, 6).trimmed().toDouble();
            return std::isfinite(value) ? value : 0;
        };
        return ScaleReading{number(5), number(12), bool(line[4] & 1)};
    }

    QByteArray m_rest;
};
