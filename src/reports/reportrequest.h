#pragma once
#include "records/documentfilter.h"
#include "records/reportkind.h"

/// What somebody wants to know: a kind of report, what it is about, and what it shows beside.
struct ReportRequest
{
    ReportKind kind = ReportKind::ItemsProfit;
    DocumentFilter filter;          ///< of its lists, ids: records are found by id, never compared whole
    QStringList expenseCategories;  ///< ids
    bool showsLines = false;        ///< of documents
    bool showsZeroStock = false;    ///< "Include all items"
    bool showsDescriptions = false; ///< of expenses
    bool operator==(const ReportRequest &) const = default;
};
