#pragma once
#include "lists/recordlist.h"
#include "session/session.h"
#include <QQmlPropertyMap>
#include <vector>

/// The lists of records that the pages of one session share, by name: `Session.lists.units`. Each loads when it is first shown.
class RecordLists : public QQmlPropertyMap
{
public:
    /// Adds the lists of one feature, such as `addCatalogueFeature`.
    using Feature = void (*)(RecordLists &lists);
    static void setFeatures(std::vector<Feature> features); ///< before there is a session

    explicit RecordLists(Session &session);
    Session &session() const { return m_session; }

    RecordList *list(const QString &name) const { return value(name).value<RecordList *>(); }
    QList<RecordList *> all() const;

    /// The rows of a table. A kind with rules of its own has a repository of its own.
    template <class Record, class Records = Repository<Record>> ListHolder<Record> *addTable(const char *name, const RecordKind &kind)
    {
        return add(name, new ListHolder<Record>(m_session.repository<Records>(), kind));
    }
    /// Any other list, such as the `PagedList` of a table that is too large to be held.
    template <class List> List *add(const char *name, List *list)
    {
        take(name, list);
        return list;
    }

private:
    void take(const char *name, RecordList *list);

    Session &m_session;
};
