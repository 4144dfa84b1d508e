#include "settings/people/userslist.h"
#include "base/translator.h"

bool UsersList::isSelf(const QString &id) const { return m_session.user() && m_session.user()->id == id; }

User UsersList::permitted(const User &user) const
{
    User allowed = ListHolder::permitted(user);
    if (!canEdit() && isSelf(user.id)) {
        const User &self = *m_session.user();
        allowed.role = self.role;
        allowed.level = self.level;
        allowed.isActive = self.isActive;
    }
    return allowed;
}

QFuture<User> UsersList::store(const User &user, const std::optional<User> &loaded, const QVariantMap &values)
{
    const auto password = values.constFind(QStringLiteral("password"));
    return password == values.constEnd() ? ListHolder::store(user, loaded, values) : m_users.save(user, password->toString(), loaded);
}

/// Names who goes and who only stops working here.
static QVariantMap deactivationQuestion(const QStringList &deleted, const QStringList &deactivated)
{
    const auto naming = [](const QString &text, const QStringList &names) {
        return Translator::filled(text, {{QStringLiteral("userNames"), names}});
    };
    QVariantMap question{{QStringLiteral("icon"), QStringLiteral("user-gear")}, {QStringLiteral("no"), qtTrId("cancel")}};
    if (deleted.isEmpty()) {
        question[QStringLiteral("text")] =
            deactivated.size() == 1 ? qtTrId("user_in_use_message") : naming(qtTrId("users_in_use_message"), deactivated);
        question[QStringLiteral("yes")] = qtTrId("deactivate");
    } else {
        question[QStringLiteral("title")] = qtTrId("mixed_user_action");
        question[QStringLiteral("text")] =
            naming(qtTrId("users_to_delete"), deleted) + u'\n' + naming(qtTrId("users_to_deactivate"), deactivated);
        question[QStringLiteral("yes")] = qtTrId("proceed_action");
    }
    return question;
}

void UsersList::decideRemoval(const QList<User> &users, const QSet<QString> &used)
{
    QStringList deleted, deactivated;
    for (const User &user : users)
        if (!isSelf(user.id))
            (used.contains(user.id) ? deactivated : deleted).append(titleOf(toJson(user).toVariant().toMap()));
    if (deleted.isEmpty() && deactivated.isEmpty())
        emit removeFailed(qtTrId("you cannot delete yourself"));
    else if (deactivated.isEmpty())
        emit removalPlanned(idsOf(users), removalQuestion(deleted));
    else
        emit removalPlanned(idsOf(users), deactivationQuestion(deleted, deactivated));
}
