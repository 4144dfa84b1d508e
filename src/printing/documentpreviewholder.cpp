#include "printing/documentpreviewholder.h"
#include "ledger/documentsrepository.h"
#include "records/recordjson.h"
#include "session/session.h"
#include <QPointer>

DocumentPreviewHolder::DocumentPreviewHolder(QObject *parent)
    : QObject(parent), m_format(Session::instance()->userPrefs().state().reportFormat)
{}

void DocumentPreviewHolder::setDocument(const QVariant &document)
{
    if (document.metaType() == QMetaType::fromType<QString>()) {
        launch(load(document.toString()));
        return;
    }
    if (document.metaType() == QMetaType::fromType<Report>())
        m_document = document.value<Report>();
    else
        m_document = document.metaType() == QMetaType::fromType<Document>() ? document.value<Document>()
                                                                            : fromJson<Document>(Json::fromVariant(document.toMap()));
    launch(start());
}

QVariant DocumentPreviewHolder::document() const
{
    return std::visit([](const auto &shown) { return QVariant::fromValue(shown); }, m_document);
}

QString DocumentPreviewHolder::title() const
{
    const auto report = std::get_if<Report>(&m_document);
    return report ? report->title : documentTitle(std::get<Document>(m_document));
}

bool DocumentPreviewHolder::isPrinted() const
{
    const auto report = std::get_if<Report>(&m_document);
    return !report || report->isPrinted;
}

QCoro::Task<> DocumentPreviewHolder::load(QString id)
{
    const QPointer self = this;
    const int request = ++m_request;
    const QFuture<QList<Document>> loading =
        Session::instance()->worker().readOnDatabaseWorker([id](DatabaseService &db) { return readDocuments(db, {id}); }, this);
    const QList<Document> documents = co_await loading;
    if (self && request == m_request && !documents.isEmpty())
        setDocument(QVariant::fromValue(documents.first()));
}

static bool hasSamePaper(const PrintStation &a, const PrintStation &b)
{
    return std::tie(a.pageSize, a.left, a.top, a.right, a.bottom) == std::tie(b.pageSize, b.left, b.top, b.right, b.bottom);
}

/// What a shop can print on without any station.
static PrintStation plainStation(PageSize size)
{
    constexpr double margin = 20 * 72 / 25.4;
    PrintStation station;
    station.id = station.name = enumText(size);
    station.pageSize = size;
    if (size == PageSize::A4Portrait)
        station.left = station.top = station.right = station.bottom = margin;
    return station;
}

QCoro::Task<> DocumentPreviewHolder::start()
{
    const QPointer self = this;
    const QFuture<QList<PrintStation>> reading = Session::instance()->repository<Repository<PrintStation>>().all();
    const QList<PrintStation> stations = co_await reading;
    if (!self)
        co_return;
    m_stations = {plainStation(PageSize::A4Portrait), plainStation(PageSize::Roll80)};
    for (const PrintStation &station : stations)
        if (std::none_of(m_stations.begin(), m_stations.end(), [&](const PrintStation &other) { return hasSamePaper(station, other); }))
            m_stations.append(station);
    if (station().id != m_format)
        m_format = station().id;
    emit changed();
    launch(render());
}

PrintStation DocumentPreviewHolder::station() const
{
    const auto chosen =
        std::find_if(m_stations.begin(), m_stations.end(), [this](const PrintStation &station) { return station.id == m_format; });
    return chosen == m_stations.end() ? m_stations.value(0) : *chosen;
}

QVariantList DocumentPreviewHolder::formats() const
{
    QVariantList formats;
    for (const PrintStation &station : m_stations)
        formats.append(
            QVariantMap{{QStringLiteral("text"), qtTrId(station.name.toUtf8().constData())}, {QStringLiteral("value"), station.id}});
    return formats;
}

void DocumentPreviewHolder::setFormat(const QString &format)
{
    if (m_format == format)
        return;
    m_format = format;
    emit changed();
    Session::instance()->userPrefs().updateUserPrefs([format](UserPrefsState &state) { state.reportFormat = format; });
    launch(render());
}

QCoro::Task<> DocumentPreviewHolder::render()
{
    const QPointer self = this;
    const int request = ++m_request;
    const QFuture<std::function<paper::Printout()>> reading = Printing::of(*Session::instance()).makerOf(m_document, station());
    const std::function<paper::Printout()> make = co_await reading;
    if (self && request == m_request)
        m_preview.show(make);
}

QCoro::Task<> DocumentPreviewHolder::doPrint()
{
    if (!isPrinted())
        co_return;
    const QPointer self = this;
    Printing &printing = Printing::of(*Session::instance());
    const QCoro::Task<std::optional<PrintStation>> picking = printing.pickStation();
    const std::optional<PrintStation> station = co_await picking;
    if (!self || !station)
        co_return;
    const QCoro::Task<bool> sending = printing.printDocument(m_document, *station);
    co_await sending;
}
