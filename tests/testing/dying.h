#pragma once
#include <csignal>
#include <gtest/gtest.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

/// Runs `work` in a process of its own, which dies before its given statement. False when it came to its end.
template <class Work> bool diesAtStatement(int statement, Work work)
{
    const pid_t child = fork();
    if (child == 0) {
        static int left;
        left = statement;
        ::close(STDERR_FILENO);
        sqlite3_auto_extension(reinterpret_cast<void (*)()>(+[](sqlite3 *db, char **, const sqlite3_api_routines *) {
            return sqlite3_trace_v2(
                db, SQLITE_TRACE_STMT, [](unsigned, void *, void *, void *) { return --left ? 0 : raise(SIGKILL); }, nullptr);
        }));
        work();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 0);
    return WIFSIGNALED(status);
}
