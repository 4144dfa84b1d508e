#pragma once
#include <QObject>
#include <QUrl>
#include <QVariantList>
#include <qqmlintegration.h>

class QJSEngine;
class QQmlEngine;
class Session;
struct Section;

/// Where the signed-in user is and where they may go. Whatever leads to a page asks here, so that no way leads past a missing
/// right. A section that has no page yet counts as one without a right.
///
/// The lists for QML are of objects with `key`, `text`, `icon` and `page`, as the menus show them.
class Navigation : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString section READ section NOTIFY sectionChanged) ///< the one on the screen
    Q_PROPERTY(QUrl page READ page NOTIFY sectionChanged)          ///< and its page
    Q_PROPERTY(QStringList sections READ sections CONSTANT)        ///< all that have a page, for those who may go there
    Q_PROPERTY(QString mainSection READ mainSection NOTIFY placesChanged)
    Q_PROPERTY(QVariant menu READ menu NOTIFY placesChanged)               ///< of the side menu
    Q_PROPERTY(QVariant settings READ settings NOTIFY placesChanged)       ///< what the side menu leaves to the settings
    Q_PROPERTY(QVariant quickAccess READ quickAccess NOTIFY placesChanged) ///< what a user can put into the side menu
public:
    explicit Navigation(Session &session);
    static Navigation *create(QQmlEngine *, QJSEngine *);

    QString section() const { return m_section; }
    QUrl page() const;
    static QStringList sections();
    QString mainSection() const { return m_mainSection; }
    QVariantList menu() const { return m_menu; }
    QVariantList settings() const { return m_settings; }
    QVariantList quickAccess() const { return m_quickAccess; }

    Q_INVOKABLE bool canOpen(const QString &section) const;
    Q_INVOKABLE bool open(const QString &section); ///< false, and nothing changes, when the user may not
    Q_INVOKABLE bool canOpenRoute(const QString &route) const;
    Q_INVOKABLE bool openRoute(const QString &route); ///< the section that a notification names: "/units"

signals:
    void sectionChanged();
    void placesChanged();

private:
    bool canOpen(const Section *section) const;
    void setSection(const QString &section);
    void refresh();
    QString findMainSection() const;
    QVariantList makeMenu() const;
    QVariantList makeSettings() const;

    Session &m_session;
    QString m_section;
    QString m_mainSection;
    QVariantList m_menu, m_settings, m_quickAccess;
};
