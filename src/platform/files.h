#pragma once
#include <QString>
#include <chrono>
#include <functional>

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

/// Windows replaces, renames and deletes nothing that somebody has open, and virus scanners, indexes and cloud drives look into all that
/// is new. So there this tries again, for as long as `patience`, what fails. The result is the last try's.
bool insist(const std::function<bool()> &work, std::chrono::milliseconds patience = std::chrono::seconds(2));

/// Waits until a written file is on the disk itself, so that it outlives a power cut.
void syncFile(const QString &path);
