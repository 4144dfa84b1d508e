#pragma once
#include "base/background.h"
#include "base/fontfiles.h"
#include <QObject>
#include <qqmlintegration.h>

/// The fonts that the shop can choose from, and the one in which the interface is written.
class Fonts : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QStringList files READ files NOTIFY filesChanged) ///< nothing until `findFiles` is done
    Q_PROPERTY(QString file READ file WRITE setFile NOTIFY fileChanged)
    Q_PROPERTY(QString family READ family NOTIFY familyChanged) ///< that of `file`, as soon as it is known
    Q_PROPERTY(QString ownFamily READ ownFamily CONSTANT)       ///< that of the font which comes with the program
public:
    using QObject::QObject;

    QStringList files() const { return m_files; }
    Q_INVOKABLE void findFiles();
    /// What a font file is called in a list.
    Q_INVOKABLE static QString nameOf(const QString &file);

    QString file() const { return m_file; }
    void setFile(const QString &file);
    QString family() const { return m_family; }
    static QString ownFamily() { return ownFontFamily(); }

signals:
    void filesChanged();
    void fileChanged();
    void familyChanged();

private:
    QStringList m_files;
    QString m_file = standardFont();
    QString m_family = ownFontFamily();
    BackgroundThread m_thread;
};
