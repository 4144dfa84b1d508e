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

/// Gives a list the look that the user has last chosen for its kind, and notes the next one.
static void keepLook(RecordList *list, ListLook &look)
{
    if (look.viewType)
        list->setViewType(*look.viewType);
    if (look.where)
        list->setWhere(*look.where);
    if (look.hiddenColumns)
        list->setHiddenColumns(*look.hiddenColumns);
    QObject::connect(list, &RecordList::viewTypeChanged, list, [=, &look] { look.viewType = list->viewType(); });
    QObject::connect(list, &RecordList::whereChanged, list, [=, &look] { look.where = list->where(); });
    QObject::connect(list, &RecordList::hiddenColumnsChanged, list, [=, &look] { look.hiddenColumns = list->hiddenColumns(); });
}

void RecordLists::take(const char *name, RecordList *list)
{
    list->setParent(this);
    keepLook(list, m_session.listLook(QString::fromLatin1(name)));
    list->setPermissionCheck([&session = m_session](const QString &right) { return session.hasPermission(right); });
    connect(&m_session, &Session::userChanged, list, &RecordList::rightsChanged);
    const auto followShop = [list, &session = m_session] { list->setPicturesFolder(session.picturesFolder()); };
    connect(&m_session, &Session::settingsChanged, list, followShop);
    followShop();
    insert(QString::fromLatin1(name), QVariant::fromValue(list));
}
