#pragma once
#include <QString>

/// A file that one process holds at a time. The system lets go of it when the process ends, however it ends.
class FileLock
{
public:
    enum State { Held, HeldByAnother, Impossible };

    explicit FileLock(const QString &path);
    ~FileLock();
    FileLock(const FileLock &) = delete;
    State state() const { return m_state; }

private:
    State m_state = Impossible;
    qintptr m_handle = -1;
};

/// Waits until a written file is on the disk itself, so that it outlives a power cut.
void syncFile(const QString &path);
