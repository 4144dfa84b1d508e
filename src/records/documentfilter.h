#pragma once
#include "records/documenttype.h"
#include "records/itemfilter.h"

/// Which documents a list or a report is about. What is empty lets all through; of several fields, all must hold.
struct DocumentFilter
{
    QString searchText; ///< words, each in the numbers, the title or the client's name
    QList<DocumentType> types;
    QStringList ids, clients, users; ///< ids; so are the next three
    QStringList items, itemGroups;   ///< of which a line is
    QStringList methods;             ///< by which something was paid
    QStringList itemTags;            ///< texts
    std::optional<int> number;
    QString externalNumber;
    QDateTime from, to; ///< of the documents' dates, both included
    QDateTime shiftEnd; ///< of the shift in which they were confirmed; for the open one, now
    DeletedStatus deletedStatus = DeletedStatus::Undeleted;
    bool onlySubmitted = false;
    bool onlyUnlinked = false; ///< vouchers whose money pays no client, no bill and no expense
    QString unlessOfExpense;   ///< whose own voucher counts as such, too
    bool operator==(const DocumentFilter &) const = default;

    static constexpr bool keepsDefaults = true;
    static constexpr auto fields = fieldList(
        field("searchText", &DocumentFilter::searchText), field("types", &DocumentFilter::types), field("ids", &DocumentFilter::ids),
        field("clients", &DocumentFilter::clients), field("users", &DocumentFilter::users), field("items", &DocumentFilter::items),
        field("groups", &DocumentFilter::itemGroups), field("methods", &DocumentFilter::methods), field("tags", &DocumentFilter::itemTags),
        field("documentNumber", &DocumentFilter::number), field("externalNumber", &DocumentFilter::externalNumber),
        field("from", &DocumentFilter::from), field("to", &DocumentFilter::to), field("shiftEnd", &DocumentFilter::shiftEnd),
        field("deleteStatus", &DocumentFilter::deletedStatus), field("onlySubmitted", &DocumentFilter::onlySubmitted),
        field("unLinkedVoucher", &DocumentFilter::onlyUnlinked), field("unlessOfExpense", &DocumentFilter::unlessOfExpense));
};

/// All that was confirmed in a shift, whose end says which one it is.
inline DocumentFilter documentsOfShift(const QDateTime &end)
{
    DocumentFilter filter;
    filter.shiftEnd = end;
    filter.onlySubmitted = true;
    return filter;
}

/// The documents of reports and figures.
inline DocumentFilter confirmedDocuments(const QList<DocumentType> &types, const QDateTime &from = {}, const QDateTime &to = {})
{
    DocumentFilter filter;
    filter.types = types;
    filter.from = from;
    filter.to = to;
    filter.onlySubmitted = true;
    return filter;
}
