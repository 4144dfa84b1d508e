#pragma once
#include "base/flow.h"
#include "printing/paperpreview.h"
#include "printing/printing.h"
#include "ui/messages.h"

/// A document or report as it would be printed, on each paper that the shop has. The user's last choice is kept.
class DocumentPreviewHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariant document READ document WRITE setDocument NOTIFY
                   changed) ///< a `Document` or `Report`, from QML its record as a map, or the id of a stored one
    Q_PROPERTY(QString title READ title NOTIFY changed)
    Q_PROPERTY(bool printed READ isPrinted NOTIFY changed)       ///< the user may print it
    Q_PROPERTY(QVariantList formats READ formats NOTIFY changed) ///< objects with `text` and `value`
    Q_PROPERTY(QString format READ format WRITE setFormat NOTIFY changed)
    Q_PROPERTY(bool writing MEMBER m_isWriting NOTIFY changed) ///< the file that is to be sent
    Q_PROPERTY(PaperPreview *preview READ preview CONSTANT)
public:
    explicit DocumentPreviewHolder(QObject *parent = nullptr);

    QVariant document() const;
    void setDocument(const QVariant &document);
    QString title() const;
    bool isPrinted() const;
    QVariantList formats() const;
    QString format() const { return m_format; }
    void setFormat(const QString &format);
    PaperPreview *preview() { return &m_preview; }

    Q_INVOKABLE void startPrinting() { launch(doPrint()); } ///< on a station that the user picks
    Q_INVOKABLE void startSending() { perform(doSend()); }  ///< by a way that the user picks

signals:
    void changed();

private:
    QCoro::Task<> load(QString id);
    QCoro::Task<> start();
    QCoro::Task<> render();
    QCoro::Task<> doPrint();
    QCoro::Task<> doSend();
    QStringList clientAddresses() const;
    void setWriting(bool isWriting);
    PrintStation station() const;

    Printable m_document;
    QList<PrintStation> m_stations; ///< one for each paper
    QString m_format;               ///< the name of a page size, or the id of a station
    bool m_isWriting = false;
    int m_request = 0;
    PaperPreview m_preview;
};
