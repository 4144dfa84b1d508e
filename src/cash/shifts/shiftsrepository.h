#pragma once
#include "data/repository.h"
#include "records/cash.h"
#include <QCoroTask>

/// The closed shifts, in the order of their ends. Closing one gives it the next number.
class ShiftsRepository : public Repository<Shift>
{
public:
    using Repository::Repository;
    QList<Shift> readAll(DatabaseService &db) const override;
    Shift insert(DatabaseService &db, const Shift &shift) const override;
    std::optional<Shift> remove(DatabaseService &db, const Shift &shift) const override;
    using Repository::remove;

    /// That of the open shift if it is closed now.
    QFuture<QDateTime> openShiftEnd(const QDateTime &now) const;
    /// Whether nothing was confirmed in the shift that ends then.
    QFuture<bool> isEmpty(const QDateTime &end) const;
    /// What tells later whether a document of the shift was changed since. Given up when the `page` has gone. The first shift of an old shop
    /// may hold years: `onProgress` is told how much of it has been read, in percent.
    QCoro::Task<QString> fingerprint(QDateTime end, const QObject *page = nullptr, std::function<void(int)> onProgress = {}) const;
};
