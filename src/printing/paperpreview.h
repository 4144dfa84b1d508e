#pragma once
#include "base/background.h"
#include "paper/pages.h"
#include <QObject>
#include <QQuickAsyncImageProvider>
#include <QVariantList>
#include <qqmlintegration.h>

/// The pages of a paper, to look at before they are printed. `PaperView` shows them. They are laid out on a thread of their own;
/// what is asked for meanwhile waits, and only the latest wish is fulfilled.
class PaperPreview : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantList pages READ pages NOTIFY changed) ///< objects with `source` for an image, `width` and `height` in points, and `text` where a screen reader listens
    Q_PROPERTY(bool busy READ isBusy NOTIFY changed)
    Q_PROPERTY(QString error READ error NOTIFY changed)      ///< why there are no pages
    Q_PROPERTY(bool tooLarge READ isTooLarge NOTIFY changed) ///< there are more pages than one can look at
public:
    explicit PaperPreview(QObject *parent = nullptr);
    ~PaperPreview() override;

    /// `make` runs on the thread.
    void show(std::function<paper::Printout()> make);

    QVariantList pages() const { return m_pages; }
    bool isBusy() const { return m_isBusy; }
    QString error() const { return m_error; }
    bool isTooLarge() const { return m_isTooLarge; }

signals:
    void changed();

private:
    struct Result
    {
        QList<paper::Page> pages;
        QStringList texts;
        QString error;
        bool isTooLarge = false;
    };
    static Result layOut(const std::function<paper::Printout()> &make);
    void start();
    void finish(const Result &result);

    std::function<paper::Printout()> m_wish; ///< what comes after the one under way
    QVariantList m_pages;
    QString m_error;
    bool m_isBusy = false, m_isTooLarge = false;
    int m_shown = 0; ///< among all that are shown
    BackgroundThread m_thread;
};

/// Paints the pages of previews as large as they are shown: "image://paper/12/0".
class PaperPictures : public QQuickAsyncImageProvider
{
public:
    QQuickImageResponse *requestImageResponse(const QString &id, const QSize &wanted) override;
};
