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
        qWarning("%s", qUtf8Printable(folders.errorString()));
        Messages::instance()->showErrorToast(qtTrId("Files can't be chosen here"));
        return;
    }
#endif
    constexpr char folder[] = "currentFolder"; // Qt names the program's own where none is chosen
    if (const QUrl chosen = dialog->property(folder).toUrl(); chosen.isEmpty() || chosen == QUrl::fromLocalFile(QDir::currentPath()))
        dialog->setProperty(folder, QUrl::fromLocalFile(documentsFolder()));
    QMetaObject::invokeMethod(dialog, "open");
}
