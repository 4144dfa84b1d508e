#pragma once
#include "session/session.h"
#include <QQmlEngine>

/// What a session has once, for C++ and, as a singleton, for QML. It is made when it is first needed, and goes with the session:
///
///     class Mailer : public QObject, public SessionPart<Mailer>
///     {
///         …
///         friend SessionPart;
///         explicit Mailer(Session &session) : QObject(&session)
template <class Part> class SessionPart
{
public:
    static Part &of(Session &session)
    {
        const auto made = session.findChild<Part *>({}, Qt::FindDirectChildrenOnly);
        return made ? *made : *new Part(session);
    }
    static Part *create(QQmlEngine *, QJSEngine *)
    {
        Part *part = &of(*Session::instance());
        QJSEngine::setObjectOwnership(part, QJSEngine::CppOwnership);
        return part;
    }
};
