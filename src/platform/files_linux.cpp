/*
 * Holds the lock as a flock on a descriptor that stays open as long as the object, and flushes a
 * file through a descriptor of its own.
 */
#include "platform/files.h"
#include <QFile>
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

FileLock::FileLock(const QString &path) : m_handle(open(QFile::encodeName(path).constData(), O_RDWR | O_CREAT | O_CLOEXEC, 0666))
{
    // LOCK_NB makes a lock held elsewhere fail at once with EWOULDBLOCK instead of waiting.
    if (m_handle >= 0)
        m_state = flock(int(m_handle), LOCK_EX | LOCK_NB) == 0 ? Held : errno == EWOULDBLOCK ? HeldByAnother : Impossible;
}

FileLock::~FileLock()
{
    if (m_handle >= 0)
        close(int(m_handle));
}

bool insist(const std::function<bool()> &work, std::chrono::milliseconds) { return work(); }

void syncFile(const QString &path)
{
    const int file = open(QFile::encodeName(path).constData(), O_RDONLY | O_CLOEXEC);
    if (file >= 0) {
        fsync(file);
        close(file);
    }
}
