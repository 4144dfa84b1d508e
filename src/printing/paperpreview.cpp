#include "printing/paperpreview.h"
#include "base/failure.h"
#include "base/flow.h"
#include <QPointer>
#include <QQuickTextureFactory>
#include <map>
#include <mutex>

/// What is shown now, for the thread that paints.
static std::mutex s_mutex;
static std::map<int, QList<paper::Page>> s_shown;
static int s_lastShown = 0;

PaperPreview::PaperPreview(QObject *parent) : QObject(parent) {}

PaperPreview::~PaperPreview()
{
    const std::lock_guard lock(s_mutex);
    s_shown.erase(m_shown);
}

void PaperPreview::show(std::function<paper::Printout()> make)
{
    m_wish = std::move(make);
    if (!m_isBusy)
        start();
}

void PaperPreview::start()
{
    m_isBusy = true;
    emit changed();
    struct Result
    {
        QList<paper::Page> pages;
        QString error;
    };
    m_thread.run([make = std::exchange(m_wish, {})] {
        Result result;
        try {
            paper::forEachPage(make(), [&](const paper::Page &page) { result.pages.append(page); }, paper::previewPageLimit);
        } catch (const std::exception &error) {
            reportError(error);
            result.error = messageOf(error);
        }
        return result;
    }).then(this, [this](const Result &result) { finish(result.pages, result.error); });
}

void PaperPreview::finish(const QList<paper::Page> &pages, const QString &error)
{
    {
        const std::lock_guard lock(s_mutex);
        s_shown.erase(m_shown);
        m_shown = ++s_lastShown;
        s_shown[m_shown] = pages;
    }
    m_pages.clear();
    for (int i = 0; i < pages.size(); ++i)
        m_pages.append(QVariantMap{{QStringLiteral("source"), QStringLiteral("image://paper/%1/%2").arg(m_shown).arg(i)},
                                   {QStringLiteral("width"), pages[i].size().width()}, {QStringLiteral("height"), pages[i].size().height()}});
    m_error = error;
    m_isBusy = false;
    emit changed();
    if (m_wish)
        start();
}

class PaperPicture : public QQuickImageResponse
{
public:
    void paint(const QString &id, const QSize &wanted)
    {
        const QStringList numbers = id.split(u'/');
        std::optional<paper::Page> page;
        {
            const std::lock_guard lock(s_mutex);
            const auto shown = s_shown.find(numbers.value(0).toInt());
            const int number = numbers.value(1).toInt();
            if (shown != s_shown.end() && number < shown->second.size())
                page = shown->second[number];
        }
        if (page)
            m_picture = page->picture((wanted.width() > 0 ? wanted.width() : page->size().width()) * 72 / page->size().width());
        emit finished();
    }
    QQuickTextureFactory *textureFactory() const override { return QQuickTextureFactory::textureFactoryForImage(m_picture); }

private:
    QImage m_picture;
};

QQuickImageResponse *PaperPictures::requestImageResponse(const QString &id, const QSize &wanted)
{
    auto *picture = new PaperPicture;
    m_thread.run([picture, id, wanted] { picture->paint(id, wanted); });
    return picture;
}
