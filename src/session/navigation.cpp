/*
 * Works out from the section table, the user's rights, the settings and the preferences where the
 * user may go, and holds the section on the screen. Changes in the session or the language lead to
 * refresh(), which rebuilds the main section and the lists for QML and announces them together
 * when something differs. Requests to open a place pass canOpen() before setSection() changes
 * anything.
 */
#include "session/navigation.h"
#include "base/translator.h"
#include "records/appsection.h"
#include "session/sections.h"
#include "session/session.h"
#include "upkeep/userprefs.h"
#include <QJSEngine>

static QVariantMap entry(const Section &section)
{
    return {{QStringLiteral("key"), QString::fromLatin1(section.name)},
            {QStringLiteral("text"), qtTrId(section.title)},
            {QStringLiteral("icon"), QString::fromLatin1(section.icon)},
            {QStringLiteral("page"), pageUrl(section.page)}};
}

/// The sections that users can put into their side menu, in its order.
static std::vector<const Section *> menuSections()
{
    // A place of 0 keeps a section out. The order is that of the places, not of the table:
    // notifications (2) come before items (3), though their row stands far below.
    std::vector<const Section *> sections;
    for (const Section &section : allSections())
        if (section.menuPlace && section.page)
            sections.push_back(&section);
    std::sort(sections.begin(), sections.end(), [](const Section *a, const Section *b) { return a->menuPlace < b->menuPlace; });
    return sections;
}

/// Those that the user has put there.
static QStringList chosenSections(const Session &session)
{
    return namesOfSections(sectionsOfNames(session.userPrefs().state().quickAccessItems));
}

Navigation::Navigation(Session &session) : m_session(session)
{
    // The session sets the user before it becomes SignedIn, so refresh() has already found this
    // user's main section here. Any other state empties the section.
    connect(&session, &Session::stateChanged, this,
            [this] { setSection(m_session.state() == Session::SignedIn ? m_mainSection : QString()); });
    connect(&session, &Session::userChanged, this, &Navigation::refresh);
    connect(&session, &Session::settingsChanged, this, &Navigation::refresh);
    connect(&session, &Session::preferencesChanged, this, &Navigation::refresh);
    // The entries hold translated titles, not keys, so another language needs new ones.
    connect(&Translator::instance(), &Translator::localeChanged, this, &Navigation::refresh);
    refresh();
}

Navigation *Navigation::create(QQmlEngine *, QJSEngine *)
{
    Navigation *navigation = Session::instance()->navigation();
    // The session owns this object; without this the QML engine could delete it.
    QJSEngine::setObjectOwnership(navigation, QJSEngine::CppOwnership);
    return navigation;
}

QStringList Navigation::sections()
{
    QStringList names;
    for (const Section &section : allSections())
        if (section.page)
            names.append(QString::fromLatin1(section.name));
    return names;
}

bool Navigation::canOpen(const Section *section) const
{
    // An unknown name arrives as null and is refused here. Without a user nothing opens, not even
    // a section that asks for no right.
    return section && section->page && m_session.user() && (!section->right || m_session.hasPermission(*section->right));
}

bool Navigation::canOpen(const QString &section) const { return canOpen(sectionNamed(section)); }

bool Navigation::open(const QString &section)
{
    if (!canOpen(section))
        return false;
    setSection(section);
    return true;
}

bool Navigation::canOpenRoute(const QString &route) const { return canOpen(sectionOfRoute(route)); }

bool Navigation::openRoute(const QString &route)
{
    const Section *section = sectionOfRoute(route);
    // Going by the name leads through the same check of rights as any other way.
    return section && open(QString::fromLatin1(section->name));
}

QUrl Navigation::page() const
{
    const Section *section = sectionNamed(m_section);
    return section ? pageUrl(section->page) : QUrl();
}

void Navigation::setSection(const QString &section)
{
    if (m_section == section)
        return;
    m_section = section;
    emit sectionChanged();
}

/// What the shop has chosen to begin with; else the nearest place that this user may see.
QString Navigation::findMainSection() const
{
    for (const QString &section : {enumText(m_session.settings().mainPage), enumText(MainPage::PosPage), QStringLiteral("settings")})
        if (canOpen(section))
            return section;
    // The settings ask for no right, so this is reached only while there is no user.
    return {};
}

QVariantList Navigation::makeMenu() const
{
    const QString main = findMainSection(), pos = enumText(MainPage::PosPage);
    const QStringList chosen = chosenSections(m_session);
    QVariantList entries;
    if (main.isEmpty())
        return entries;
    // canOpen() has accepted this name, so the lookup can't give null.
    if (main != QLatin1String("settings")) // which has a place of its own in the menu
        entries.append(entry(*sectionNamed(main)));
    if (main != pos && canOpen(pos))
        entries.append(entry(*sectionNamed(pos)));
    for (const Section *section : menuSections()) {
        const QString name = QString::fromLatin1(section->name);
        // The main section already stands at the top, even when the user has chosen it too.
        if (name != main && chosen.contains(name) && canOpen(section))
            entries.append(entry(*section));
    }
    return entries;
}

QVariantList Navigation::makeSettings() const
{
    const QStringList inMenu = chosenSections(m_session);
    QVariantList entries;
    for (const Section &section : allSections()) {
        // What the user has put into the side menu is left out here, so "units" moves from one
        // list to the other.
        if (section.inSettings == Section::Absent || !canOpen(&section) || inMenu.contains(QLatin1String(section.name)))
            continue;
        QVariantMap shown = entry(section);
        // A greyed section, such as the dashboard, is listed but can't be chosen.
        shown.insert(QStringLiteral("enabled"), section.inSettings == Section::Listed);
        entries.append(shown);
    }
    return entries;
}

void Navigation::refresh()
{
    const QString main = findMainSection();
    const QVariantList menu = makeMenu(), settings = makeSettings();
    QVariantList quickAccess;
    // Each name of AppSection has to have a row in the table, as the pointer is used at once.
    // Rights play no part in this list.
    for (const char *name : EnumTexts<AppSection>::texts)
        if (const Section *section = sectionNamed(QString::fromLatin1(name)); section->page)
            quickAccess.append(entry(*section));
    // Whoever walks through a menu would lose their place in a new list, even in an equal one.
    if (main != m_mainSection || menu != m_menu || settings != m_settings || quickAccess != m_quickAccess) {
        m_mainSection = main;
        m_menu = menu;
        m_settings = settings;
        m_quickAccess = quickAccess;
        emit placesChanged();
    }
    // A right can be withdrawn while its page is open. This comes after the update above, so that
    // the user lands in the main section of the new rights.
    if (!m_section.isEmpty() && !canOpen(m_section))
        setSection(m_mainSection);
}
