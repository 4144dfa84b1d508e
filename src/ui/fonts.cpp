#include "ui/fonts.h"
#include <QFileInfo>

void Fonts::findFiles()
{
    m_thread.run(fontFiles).then(this, [this](const QStringList &files) {
        if (m_files == files)
            return;
        m_files = files;
        emit filesChanged();
    });
}

QString Fonts::nameOf(const QString &file) { return file == standardFont() ? ownFontFamily() : QFileInfo(file).fileName(); }

void Fonts::setFile(const QString &file)
{
    if (m_file == file)
        return;
    m_file = file;
    emit fileChanged();
    m_thread.run([file] { return fontFamily(file); }).then(this, [this, file](const QString &family) {
        if (file != m_file || family == m_family)
            return;
        m_family = family;
        emit familyChanged();
    });
}
