#pragma once
#include "base/flow.h"
#include "printing/paperformats.h"
#include "printing/paperpreview.h"
#include "printing/printing.h"
#include "ui/messages.h"

/// A document or report as it would be printed, on each paper that the shop has. What has to be read first says how far that is, and
/// what is too much to look at can still be printed or saved.
class DocumentPreviewHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariant document READ document WRITE setDocument NOTIFY
                   changed) ///< a `Document` or `Report`, from QML its record as a map, or the id of a stored one
    Q_PROPERTY(QString title READ title NOTIFY changed)
    Q_PROPERTY(bool printed READ isPrinted NOTIFY changed) ///< the user may print it
    Q_PROPERTY(PaperFormats *formats READ formats CONSTANT)
    Q_PROPERTY(bool writing MEMBER m_isWriting NOTIFY changed) ///< the file that is to be sent
    Q_PROPERTY(PaperPreview *preview READ preview CONSTANT)
    Q_PROPERTY(QStringList steps MEMBER m_steps NOTIFY changed) ///< of what is being read; the last one is under way
    Q_PROPERTY(bool tooLarge READ isTooLarge NOTIFY changed)    ///< to be looked at
    Q_PROPERTY(QString error MEMBER m_error NOTIFY changed)     ///< why it can't be shown, or opened outside
    Q_PROPERTY(bool busy MEMBER m_isBusy NOTIFY changed)        ///< with a file
public:
    explicit DocumentPreviewHolder(QObject *parent = nullptr);

    QVariant document() const;
    void setDocument(const QVariant &document);
    QString title() const;
    bool isPrinted() const;
    PaperFormats *formats() { return &m_formats; }
    PaperPreview *preview() { return &m_preview; }
    bool isTooLarge() const { return m_isTooLarge || m_preview.isTooLarge(); }

    Q_INVOKABLE void startPrinting() { perform(doPrint()); } ///< on a station that the user picks
    Q_INVOKABLE void startSaving() { perform(doSave()); }    ///< as a file that the user names
    Q_INVOKABLE void openOutside() { perform(doOpen()); }    ///< ends with `opened`, or says why not
    Q_INVOKABLE void startSending() { perform(doSend()); }   ///< by a way that the user picks

signals:
    void changed();
    void opened();

private:
    void start();
    QCoro::Task<> load(QString id);
    QCoro::Task<> read();
    QCoro::Task<> render();
    QCoro::Task<> doPrint();
    QCoro::Task<> doSave();
    QCoro::Task<> doOpen();
    QCoro::Task<> doSend();
    QStringList clientAddresses() const;
    void setWriting(bool isWriting);
    void setBusy(bool isBusy);
    PrintStation station() const { return m_formats.station(); }

    std::optional<Printable> m_document;
    QStringList m_steps;
    QString m_error;
    bool m_isTooLarge = false, m_isBusy = false, m_isWriting = false;
    int m_documents = 0, m_renderings = 0; ///< that were asked for: newer ones overtake
    PaperFormats m_formats;
    PaperPreview m_preview;
};
