#include "platform/ending.h"
#include <QSocketNotifier>
#include <csignal>
#include <sys/socket.h>
#include <unistd.h>

static int s_ends[2]; ///< a signal handler may do little more than write into one of them

void onTermination(QObject *context, const std::function<void()> &end)
{
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, s_ends) != 0)
        return;
    auto *notifier = new QSocketNotifier(s_ends[1], QSocketNotifier::Read, context);
    QObject::connect(notifier, &QSocketNotifier::activated, context, [notifier, end] {
        notifier->setEnabled(false);
        end();
    });
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        std::signal(signal, [](int number) {
            std::signal(number, SIG_DFL); // a second one ends the program at once
            const char word = 1;
            [[maybe_unused]] const auto written = write(s_ends[0], &word, 1);
        });
}

void explainDelay(const QString &) {}
