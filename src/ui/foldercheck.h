#pragma once
#include <QObject>
#include <qqmlintegration.h>

/// Tells whether a folder exists without holding up the interface: a network drive that is gone answers late.
class FolderCheck : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString path READ path WRITE setPath NOTIFY pathChanged)
    Q_PROPERTY(bool exists READ exists NOTIFY existsChanged) ///< true until the first answer
public:
    using QObject::QObject;

    QString path() const { return m_path; }
    void setPath(const QString &path);
    bool exists() const { return m_exists; }

signals:
    void pathChanged();
    void existsChanged();

private:
    QString m_path;
    bool m_exists = true;
};
