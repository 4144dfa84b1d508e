#include "platform/clock.h"
#include <QAbstractNativeEventFilter>
#include <QCoreApplication>
#include <ctime>
#include <windows.h>

class TimeChanges : public QAbstractNativeEventFilter
{
public:
    bool nativeEventFilter(const QByteArray &, void *message, qintptr *) override
    {
        if (static_cast<const MSG *>(message)->message == WM_TIMECHANGE)
            _tzset();
        return false;
    }
};

void followTimeZone()
{
    qunsetenv("TZ"); // other programs need it, and Windows misreads most of their names
    _tzset();
    static TimeChanges changes;
    qApp->installNativeEventFilter(&changes);
}
