#include "basetypes.h"
#include "platform/folders.h"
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
    constexpr char folder[] = "currentFolder"; // Qt's own dialog would begin in the program's
    if (dialog->property(folder).toUrl().isEmpty())
        dialog->setProperty(folder, QUrl::fromLocalFile(documentsFolder()));
    QMetaObject::invokeMethod(dialog, "open");
}
