#pragma once
#include "data/usersrepository.h"
#include "lists/recordeditor.h"
#include "session/session.h"

/// The making of a new shop. What the wizard gathers lies in the session's settings and in a database in memory, until the first
/// user is saved: that puts all of it on the disk, or nothing.
class FirstRunHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool ready READ isReady NOTIFY changed)  ///< the default rows are there
    Q_PROPERTY(QString error READ error NOTIFY changed) ///< why they are not
    Q_PROPERTY(bool canLeave READ canLeave CONSTANT)    ///< there is a shop to go back to
    Q_PROPERTY(RecordList *users READ users CONSTANT)   ///< saving one into this list makes the shop
    Q_PROPERTY(QVariantMap firstUser READ firstUser NOTIFY changed)
public:
    explicit FirstRunHolder(QObject *parent = nullptr);

    bool isReady() const { return m_ready; }
    QString error() const { return m_error; }
    bool canLeave() const { return m_canLeave; }
    RecordList *users() { return &m_users; }
    QVariantMap firstUser() const;

    Q_INVOKABLE void initialize() { launch(doInitialize()); }
    /// Also switches the program to it.
    Q_INVOKABLE void chooseLanguage(const QString &id);
    Q_INVOKABLE void choosePosName(const QString &name) { setSetting(&Settings::posName, name); }
    /// Saves the user, and with them the shop. The editor tells how it went; after a failure it can be tried again.
    Q_INVOKABLE void finish(RecordEditor *editor);
    Q_INVOKABLE void leave(); ///< for the shop that was open before

signals:
    void changed();

private:
    class FirstUserList : public ListHolder<User>
    {
    public:
        explicit FirstUserList(FirstRunHolder &wizard) : ListHolder(wizard.m_session.repository<UsersRepository>()), m_wizard(wizard) {}

    protected:
        QFuture<User> store(const User &user, const std::optional<User> &, const QVariantMap &values) override
        {
            return m_wizard.makeShop(user, values);
        }

    private:
        FirstRunHolder &m_wizard;
    };

    QCoro::Task<> doInitialize();
    QCoro::Task<> nameRoles();
    QFuture<User> makeShop(const User &administrator, const QVariantMap &values);
    void setSetting(QString Settings::*member, const QString &value);

    Session &m_session;
    FirstUserList m_users{*this};
    const QString m_localeBefore;
    QString m_posId; ///< of the new shop, once a try has made its folder
    Role m_administrators;
    bool m_canLeave = false;
    bool m_ready = false;
    QString m_error;
};
