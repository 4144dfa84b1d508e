/*
 * Offers the paper formats for a preview: two plain ones, then the shop's stations whose paper
 * differs from those before. The list is filled by load(), which the constructor starts, while the
 * chosen id comes from the user's preferences at once. station() matches the two whenever it is
 * asked.
 */
#include "printing/paperformats.h"
#include "base/outcome.h"
#include "session/session.h"
#include "ui/messages.h"
#include "upkeep/userprefs.h"

static bool hasSamePaper(const PrintStation &a, const PrintStation &b)
{
    return std::tie(a.pageSize, a.left, a.top, a.right, a.bottom) == std::tie(b.pageSize, b.left, b.top, b.right, b.bottom);
}

PrintStation plainStation(PageSize size)
{
    // 20 mm in points, about 56.7.
    constexpr double margin = 20 * 72 / 25.4;
    PrintStation station;
    // The name of the size doubles as the id, by which a plain format can be chosen and found
    // again.
    station.id = station.name = enumText(size);
    station.pageSize = size;
    if (size == PageSize::A4Portrait)
        station.left = station.top = station.right = station.bottom = margin;
    return station;
}

PaperFormats::PaperFormats(QObject *parent) : QObject(parent), m_chosen(Session::instance()->userPrefs().state().reportFormat)
{
    perform(load());
}

QCoro::Task<> PaperFormats::load()
{
    const auto stations = co_await whileAlive(this, outcomeOf(Session::instance()->repository<Repository<PrintStation>>().all()));
    m_stations = {plainStation(PageSize::A4Portrait), plainStation(PageSize::Roll80)};
    for (const PrintStation &station : stations.value)
        if (std::none_of(m_stations.begin(), m_stations.end(), [&](const PrintStation &other) { return hasSamePaper(station, other); }))
            m_stations.append(station);
    // Comes before the failure is thrown, so that the plain formats can be used even if the
    // stations can't be read.
    emit changed();
    if (!stations.error.isEmpty())
        throw Failure({Failure::fixed(stations.error)});
}

PrintStation PaperFormats::station() const
{
    const auto chosen =
        std::find_if(m_stations.begin(), m_stations.end(), [this](const PrintStation &station) { return station.id == m_chosen; });
    // An id that isn't in the list gives the first format, and an empty list a default station.
    return chosen == m_stations.end() ? m_stations.value(0) : *chosen;
}

QVariant PaperFormats::choices() const
{
    QVariantList choices;
    for (const PrintStation &station : m_stations)
        choices.append(
            QVariantMap{{QStringLiteral("text"), qtTrId(station.name.toUtf8().constData())}, {QStringLiteral("value"), station.id}});
    return choices;
}

void PaperFormats::choose(const QString &format)
{
    // Choosing the same again neither signals a change nor stores the preference.
    if (chosen() == format)
        return;
    m_chosen = format;
    emit changed();
    Session::instance()->setPreference(QStringLiteral("reportFormat"), format);
}
