#include "printing/paperpreview.h"
#include "base/failure.h"
#include "base/flow.h"
#include <QAccessible>
#include <QQuickTextureFactory>
#include <map>
#include <mutex>

/// Pages are painted on the thread that has laid them out: their texts hold its fonts, which end with it.
struct ShownPages
{
    QList<paper::Page> pages;
    BackgroundThread *thread;
};
static std::mutex s_mutex;
static std::map<int, ShownPages> s_shown;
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

PaperPreview::Result PaperPreview::layOut(const std::function<paper::Printout()> &make)
{
    Result result;
    try {
        paper::forEachPage(
            make(),
            [&](const paper::Page &page) {
                result.pages.append(page);
                result.texts.append(QAccessible::isActive() ? page.text() : QString());
            },
            paper::previewPageLimit);
    } catch (const paper::PageLimitExceeded &) {
        result.isTooLarge = true;
    } catch (const std::exception &error) {
        reportError(error);
        result.error = messageOf(error);
    }
    return result;
}

void PaperPreview::start()
{
    m_isBusy = true;
    emit changed();
    m_thread.run([make = std::exchange(m_wish, {})] { return layOut(make); }).then(this, [this](const Result &result) { finish(result); });
}

void PaperPreview::finish(const Result &result)
{
    const QList<paper::Page> &pages = result.pages;
    {
        const std::lock_guard lock(s_mutex);
        s_shown.erase(m_shown);
        m_shown = ++s_lastShown;
        s_shown[m_shown] = {pages, &m_thread};
    }
    m_pages.clear();
    for (int i = 0; i < pages.size(); ++i)
        m_pages.append(QVariantMap{{QStringLiteral("source"), QStringLiteral("image://paper/%1/%2").arg(m_shown).arg(i)},
                                   {QStringLiteral("width"), pages[i].size().width()},
                                   {QStringLiteral("height"), pages[i].size().height()},
                                   {QStringLiteral("text"), result.texts[i]}});
    m_error = result.error;
    m_isTooLarge = result.isTooLarge;
    m_isBusy = false;
    emit changed();
    if (m_wish)
        start();
}

class PaperPicture : public QQuickImageResponse
{
public:
    /// Nothing where the preview has gone.
    void paint(int shown, int number, const QSize &wanted)
    {
        std::optional<paper::Page> page;
        {
            const std::lock_guard lock(s_mutex);
            if (const auto preview = s_shown.find(shown); preview != s_shown.end() && number < preview->second.pages.size())
                page = preview->second.pages[number];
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
    const int shown = id.section(u'/', 0, 0).toInt(), number = id.section(u'/', 1).toInt();
    const std::lock_guard lock(s_mutex);
    if (const auto preview = s_shown.find(shown); preview != s_shown.end())
        preview->second.thread->run([=] { picture->paint(shown, number, wanted); });
    else
        emit picture->finished();
    return picture;
}
