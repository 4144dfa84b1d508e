#include "base/background.h"
#include "platform/devices.h"
#include <QCoreApplication>
#include <QSemaphore>
#include <gtest/gtest.h>

TEST(Plugins, ServeAllWhoAskAtOnceAndAreTriedAgain)
{
    const QStringList folders = QCoreApplication::libraryPaths();
    QCoreApplication::setLibraryPaths({});
    for (int time = 0; time < 2; ++time)
        EXPECT_THROW(devices(), std::runtime_error);
    QCoreApplication::setLibraryPaths(folders);

    BackgroundThread threads[16];
    QSemaphore isTime;
    QList<QFuture<Devices *>> found;
    for (BackgroundThread &thread : threads)
        found.append(thread.run([&] {
            isTime.acquire();
            return &devices();
        }));
    isTime.release(int(std::size(threads)));
    for (QFuture<Devices *> &one : found)
        EXPECT_EQ(one.result(), &devices());
}
