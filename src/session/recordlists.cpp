/*
 * Builds the named lists of a session by calling the registered feature functions, whose lists
 * come back through take() to be owned, given the session's rights and pictures folder, and
 * published.
 */
#include "session/recordlists.h"

static std::vector<RecordLists::Feature> s_features;

void RecordLists::setFeatures(std::vector<Feature> features) { s_features = std::move(features); }

RecordLists::RecordLists(Session &session) : m_session(session)
{
    for (const Feature add : s_features)
        add(*this);
}

QList<RecordList *> RecordLists::all() const
{
    QList<RecordList *> lists;
    for (const QString &name : keys())
        lists.append(list(name));
    return lists;
}

void RecordLists::take(const char *name, RecordList *list)
{
    list->setParent(this);
    list->setPermissionCheck([&session = m_session](const QString &right) { return session.hasPermission(right); });
    connect(&m_session, &Session::userChanged, list, &RecordList::rightsChanged);
    const auto followShop = [list, &session = m_session] { list->setPicturesFolder(session.picturesFolder()); };
    connect(&m_session, &Session::settingsChanged, list, followShop);
    // The signal tells only of later changes, so the present folder is set by hand.
    followShop();
    // Comes last, so that the list is found by name only once it is set up.
    insert(QString::fromLatin1(name), QVariant::fromValue(list));
}
