#include "basetypes.h"
#include "ui/messages.h"
#include <QQmlComponent>

void FileNames::choose(QObject *dialog)
{
#ifndef Q_OS_WIN // where the system has no dialogs of its own, Qt's end the program when this module is missing
    QQmlComponent folders(qmlEngine(dialog));
    folders.setData("import Qt.labs.folderlistmodel\nFolderListModel {}", {});
    if (folders.isError()) {
        qWarning("%s", qPrintable(folders.errorString()));
        Messages::instance()->showErrorToast(qtTrId("Files can't be chosen here"));
        return;
    }
#endif
    QMetaObject::invokeMethod(dialog, "open");
}
