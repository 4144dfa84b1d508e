#pragma once
#include "cash/fundaccountsrepository.h"
#include "lists/rowfigures.h"

/// The fund accounts. Beside the fields of an account, `balance` is the money in it, for those who may see that.
class FundAccountsList : public WithFigures<ListHolder<FundAccount>>
{
public:
    /// Balances follow the list of documents.
    FundAccountsList(const FundAccountsRepository &accounts, const RecordKind &kind, const RecordList &documents);
};
