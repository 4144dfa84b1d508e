#pragma once
#include "lists/recordlist.h"
#include "records/reminders.h"

/// Whoever saves an alert arms it again, also one that has fired.
class AlertsRepository : public Repository<Alert>
{
public:
    using Repository::Repository;
    Alert insert(DatabaseService &db, const Alert &alert) const override { return Repository::insert(db, armed(alert)); }
    Alert update(DatabaseService &db, const Alert &alert) const override { return Repository::update(db, armed(alert)); }

private:
    static Alert armed(Alert alert)
    {
        alert.isEvaluated = false;
        alert.createdAt = QDateTime::currentDateTime();
        return alert;
    }
};

class AlertsList : public ListHolder<Alert>
{
public:
    using ListHolder::ListHolder;

protected:
    /// When goods expire may be said by whoever buys them.
    Alert permitted(const Alert &alert) const override
    {
        const bool isExpiration =
            alert.id.isEmpty() && alert.category == AlertCategory::Expiration && alert.referenceType == AlertReferenceType::Item;
        return isExpiration ? alert : ListHolder::permitted(alert);
    }
};
