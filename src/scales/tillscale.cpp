/*
 * Keeps the link on the scale record that the settings name, or on one being tried out. Session
 * state, settings, lists and edits of records all lead to follow(), which works everything out
 * anew.
 */
#include "scales/tillscale.h"
#include "session/recordlists.h"
#include "session/session.h"

TillScale::TillScale(QObject *parent) : ScaleLink(parent)
{
    Session *session = Session::instance();
    connect(session, &Session::stateChanged, this, &TillScale::follow);
    connect(session, &Session::settingsChanged, this, &TillScale::follow);
    connect(session, &Session::listsChanged, this, &TillScale::follow);
    follow();
}

void TillScale::tryOut(const QVariantMap &scale)
{
    m_tried = scale;
    follow();
}

void TillScale::follow()
{
    const Session &session = *Session::instance();
    const QString id = session.state() == Session::SignedIn ? session.settings().defaultSmartScale : QString();
    QVariantMap scale;
    bool known = true;
    if (!id.isEmpty()) {
        RecordList *list = session.lists().list(QStringLiteral("smartScales"));
        // A reset of the session brings another list object; connecting only then keeps one set of
        // connections to each.
        if (m_list != list) {
            m_list = list;
            connect(list, &RecordList::loadingChanged, this, &TillScale::follow);
            connect(list, &RecordList::edited, this, &TillScale::follow);
            connect(list, &RecordList::removed, this, &TillScale::follow);
        }
        // Until this holds, the link keeps the record it has, and nothing is reported as missing.
        known = list->loaded() || (list->error().isEmpty() && list->provide({id}));
        scale = list->record(id);
    }
    if (known || id.isEmpty())
        setScaleMap(m_tried.isEmpty() ? scale : m_tried);
    if (const bool missing = known && !id.isEmpty() && scale.isEmpty(); missing != m_missing) {
        m_missing = missing;
        emit missingChanged();
    }
}
