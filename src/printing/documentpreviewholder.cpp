#include "printing/documentpreviewholder.h"
#include "base/outcome.h"
#include "base/translator.h"
#include "ledger/documentsrepository.h"
#include "mail/mailer.h"
#include "records/recordjson.h"
#include "session/session.h"
#include "ui/forms.h"
#include <QGuiApplication>

DocumentPreviewHolder::DocumentPreviewHolder(QObject *parent) : QObject(parent)
{
    connect(&m_formats, &PaperFormats::changed, this, &DocumentPreviewHolder::start);
    connect(&m_preview, &PaperPreview::changed, this, &DocumentPreviewHolder::changed);
}

void DocumentPreviewHolder::setDocument(const QVariant &document)
{
    if (document.metaType() == QMetaType::fromType<QString>()) {
        perform(load(document.toString()));
        return;
    }
    ++m_documents;
    if (document.metaType() == QMetaType::fromType<Report>())
        m_document = document.value<Report>();
    else
        m_document = document.metaType() == QMetaType::fromType<Document>() ? document.value<Document>()
                                                                            : fromJson<Document>(Json::fromVariant(document.toMap()));
    m_error.clear();
    m_isTooLarge = false;
    const auto report = std::get_if<Report>(&*m_document);
    if (report && !report->make)
        perform(read());
    start();
    emit changed();
}

QVariant DocumentPreviewHolder::document() const
{
    return m_document ? std::visit([](const auto &shown) { return QVariant::fromValue(shown); }, *m_document) : QVariant();
}

QString DocumentPreviewHolder::title() const
{
    if (!m_document)
        return {};
    const auto report = std::get_if<Report>(&*m_document);
    return report ? report->title : documentTitle(std::get<Document>(*m_document));
}

bool DocumentPreviewHolder::isPrinted() const
{
    const auto report = m_document ? std::get_if<Report>(&*m_document) : nullptr;
    return m_document && (!report || report->isPrinted);
}

QCoro::Task<> DocumentPreviewHolder::load(QString id)
{
    const auto read = [id](DatabaseService &db) { return readDocuments(db, {id}); };
    const QList<Document> documents =
        co_await whileLatest(this, &m_documents, Session::instance()->worker().readOnDatabaseWorker(read, this));
    if (!documents.isEmpty())
        setDocument(QVariant::fromValue(documents.first()));
}

/// Reads a report once: whatever the paper, it says the same.
QCoro::Task<> DocumentPreviewHolder::read()
{
    Report report = std::get<Report>(*m_document);
    m_steps = report.steps;
    std::exception_ptr failure;
    try {
        report.make = co_await whileLatest(this, &m_documents, report.read(true, this));
    } catch (const GivenUp &) {
        throw;
    } catch (const paper::PageLimitExceeded &) {
        m_isTooLarge = true;
    } catch (const std::exception &error) {
        reportError(error);
        m_error = messageOf(error);
    }
    m_steps.clear();
    if (report.make)
        m_document = report;
    start();
    emit changed();
}

/// Once there is something to show, and a paper to show it on.
void DocumentPreviewHolder::start()
{
    const auto report = m_document ? std::get_if<Report>(&*m_document) : nullptr;
    if (m_document && m_formats.isKnown() && (!report || report->make))
        perform(render());
}

QCoro::Task<> DocumentPreviewHolder::render()
{
    m_preview.show(co_await whileLatest(this, &m_renderings, Printing::of(*Session::instance()).makerOf(*m_document, station())));
}

QCoro::Task<> DocumentPreviewHolder::doPrint()
{
    if (!isPrinted())
        co_return;
    Printing &printing = Printing::of(*Session::instance());
    const std::optional<PrintStation> station = co_await whileAlive(this, printing.pickStation());
    if (station)
        co_await printing.printDocument(*m_document, *station);
}

void DocumentPreviewHolder::setBusy(bool isBusy)
{
    m_isBusy = isBusy;
    emit changed();
}

QCoro::Task<> DocumentPreviewHolder::doSave()
{
    if (!isPrinted())
        co_return;
    setBusy(true);
    co_await whileAlive(this, Printing::of(*Session::instance()).saveAsFile(*m_document, station()));
    setBusy(false);
}

QCoro::Task<> DocumentPreviewHolder::doOpen()
{
    if (!isPrinted())
        co_return;
    m_error.clear();
    setBusy(true);
    m_error = (co_await whileAlive(this, outcomeOf(Printing::of(*Session::instance()).openOutside(*m_document, station())))).error;
    setBusy(false);
    if (m_error.isEmpty())
        emit opened();
}

/// Where the one can be reached whom the document is about.
QStringList DocumentPreviewHolder::clientAddresses() const
{
    QStringList addresses;
    const auto document = m_document ? std::get_if<Document>(&*m_document) : nullptr;
    if (document && document->client)
        for (const Contact &contact : document->client->contacts)
            if (contact.type == ContactType::Email)
                addresses.append(contact.value);
    return addresses;
}

void DocumentPreviewHolder::setWriting(bool isWriting)
{
    m_isWriting = isWriting;
    emit changed();
}

/// Says what becomes of a mail, also when the preview has been closed meanwhile.
static QCoro::Task<> sent(QFuture<void> sending)
{
    const Outcome<void> outcome = co_await outcomeOf(sending);
    if (outcome.error.isEmpty())
        Messages::instance()->showSuccessToast(qtTrId("Email sent successfully!"));
    else
        Messages::instance()->showErrorToast(
            Translator::filled(qtTrId("Failed to send email"), {{QStringLiteral("error"), outcome.error}}));
}

QCoro::Task<> DocumentPreviewHolder::doSend()
{
    if (!isPrinted())
        co_return;
    const QVariant channel = co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Mail/SendChannelDialog")));
    if (!channel.isValid())
        co_return;
    const QVariant answer = co_await whileAlive(
        this, Forms::instance()->show(QStringLiteral("Mail/MailDialog"), {{QStringLiteral("addresses"), clientAddresses()}}));
    if (!answer.isValid())
        co_return;
    setWriting(true);
    const Outcome<QByteArray> pdf = co_await whileAlive(this, outcomeOf(Printing::of(*Session::instance()).pdfOf(*m_document, station())));
    setWriting(false);
    if (!pdf.error.isEmpty())
        throw Failure({Failure::fixed(pdf.error)});
    const QVariantMap mail = answer.toMap();
    launch(sent(Mailer::of(*Session::instance())
                    .send({.to = mail.value(QStringLiteral("address")).toString(),
                           .subject = title(),
                           .text = mail.value(QStringLiteral("body")).toString(),
                           .files = {{title() + QStringLiteral(".pdf"), pdf.value}},
                           .isRightToLeft = QGuiApplication::layoutDirection() == Qt::RightToLeft})));
}
