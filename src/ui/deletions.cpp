#include "ui/deletions.h"
#include "lists/recordlist.h"
#include "ui/messages.h"

void askBeforeDeletions(RecordList &list)
{
    QObject::connect(&list, &RecordList::removeFailed, &list,
                     [](const QString &reasons) { Messages::instance()->showErrorToast(reasons); });
    QObject::connect(&list, &RecordList::removalPlanned, &list, [&list](const QStringList &ids, const QVariantMap &question) {
        Messages::instance()->ask(question, [list = QPointer(&list), ids] {
            if (list)
                list->remove(ids);
        });
    });
}
