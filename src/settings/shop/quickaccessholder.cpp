#include "quickaccessholder.h"
#include "settings/allowed.h"
#include "upkeep/userprefs.h"

QuickAccessHolder::QuickAccessHolder(QObject *parent)
    : QObject(parent), m_stored(sectionsOfNames(Session::instance()->userPrefs().state().quickAccessItems)), m_chosen(m_stored)
{}

bool QuickAccessHolder::isChanged() const
{
    return m_chosen.size() != m_stored.size() ||
           std::any_of(m_stored.begin(), m_stored.end(), [this](AppSection section) { return !m_chosen.contains(section); });
}

void QuickAccessHolder::toggle(const QString &section)
{
    const std::optional<AppSection> toggled = enumFromText<AppSection>(section);
    if (!toggled)
        return;
    if (m_chosen.removeAll(*toggled) == 0)
        m_chosen.append(*toggled);
    emit stateChanged();
}

void QuickAccessHolder::save() { launch(doSave()); }

QCoro::Task<> QuickAccessHolder::doSave()
{
    if (!isAllowed(PermissionKey::canShowQuickAccessSection))
        co_return;
    const QList<AppSection> saved = m_chosen;
    m_saving = true;
    emit stateChanged();
    const QFuture<void> saving =
        Session::instance()->userPrefs().updateUserPrefs([&](UserPrefsState &state) { state.quickAccessItems = namesOfSections(saved); });
    const bool succeeded = co_await whileAlive(this, Messages::instance()->showOutcome(saving, qtTrId("saved successfully")));
    m_saving = false;
    if (succeeded)
        m_stored = saved;
    emit stateChanged();
}
