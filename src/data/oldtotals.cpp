#include "data/oldtotals.h"
#include "data/columns.h"
#include "records/documenttype.h"
#include "records/money.h"
#include <algorithm>

// Older versions added up lines, bills and balances with all their decimals, and rounded what they showed. Today every line comes to whole
// thousandths, so that a bill of many weighed goods would come to a little more than was paid for it, and its client would owe that.
//
// A bill comes to what was paid for it. One that was sold on account comes to what makes its client's balance the one that he was told.
// Some lines make up for the difference, by a thousandth each.

struct OldLine
{
    QString id;
    double gross = 0;
    Maybe<Discount> discount;
    double rounding = 0;

    double exact() const { return priceAfterDiscount(gross, discount); }
    double today() const { return sumAfterDiscount(gross + rounding, discount).net; }
};

struct OldDocument
{
    QString id, client;
    DocumentType type = DocumentType::Sale;
    bool isDeleted = false;
    Maybe<Discount> discount;
    double shares = 0;   ///< what payments have paid of a bill
    double payments = 0; ///< of a voucher
    QList<OldLine> lines;

    double exact() const
    {
        double sum = payments;
        for (const OldLine &line : lines)
            sum += line.exact();
        return priceAfterDiscount(sum, discount);
    }
    double today() const { return sumAfterDiscount(payments + sumOfAmounts(lines, &OldLine::today), discount).net; }

    /// The lines that rounding moves farthest make up for it. False when that takes more than a thousandth of each.
    bool roundTo(double total)
    {
        const QList<OldLine> before = lines;
        for (qsizetype steps = lines.size() + 2; steps > 0; --steps) {
            const double excess = toAmount(today() - total);
            if (excess == 0)
                return true;
            const double sign = excess > 0 ? 1 : -1;
            const auto farthest = std::max_element(lines.begin(), lines.end(), [sign](const OldLine &one, const OldLine &other) {
                return sign * (one.today() - one.exact()) < sign * (other.today() - other.exact());
            });
            farthest->rounding = toAmount(farthest->rounding - sign / 1000);
        }
        lines = before;
        return false;
    }
};

/// What a client was owed: then, and as it is reckoned today.
struct OldBalance
{
    double exact = 0, today = 0;
    OldDocument onAccount; ///< the latest such bill, which finish() may change

    /// Hands back a document that stays as it is now.
    OldDocument add(OldDocument document, bool isSure)
    {
        const int sign = rulesOf(document.type).clientSign;
        const double change = sign * document.exact();
        const bool counts = !document.client.isEmpty() && !document.isDeleted;
        const bool isPaid = std::abs(document.shares - document.exact()) < 0.000501; // a half may have been rounded up or down
        const bool isOnAccount = counts && !isPaid && isSure;
        if (!document.lines.isEmpty() && (isPaid || isSure)) {
            const double total = toAmount(isPaid ? document.shares : document.exact());
            if (!(isOnAccount && document.roundTo(sign * toAmount(toAmount(exact + change) - today))))
                document.roundTo(total);
        }
        if (counts) {
            exact = std::round((exact + change) * 1e9) / 1e9; // else the errors of many additions would decide about a half
            today = toAmount(today + sign * document.today());
        }
        return isOnAccount && !document.lines.isEmpty() ? std::exchange(onAccount, document) : document;
    }
    /// What was paid since the latest bill on account was rounded, too. In the end the balance has to be right.
    OldDocument finish()
    {
        const int sign = rulesOf(onAccount.type).clientSign;
        if (!onAccount.lines.isEmpty())
            onAccount.roundTo(toAmount(onAccount.today() - sign * (today - toAmount(exact))));
        return onAccount;
    }
};

void keepOldTotals(DatabaseService &db)
{
    // Programs that round lines have made indexes, too. Where there are any, only its payment tells how a bill was rounded.
    const bool isSure = !db.selectWithArguments("SELECT 1 FROM sqlite_schema WHERE name = 'index_Payments_voucherId'").next();

    OldDocument document;
    OldBalance balance;
    QList<OldLine> changed;
    const auto keep = [&](const OldDocument &document) {
        std::copy_if(document.lines.begin(), document.lines.end(), std::back_inserter(changed),
                     [](const OldLine &line) { return line.rounding != 0; });
    };
    for (Statement row = db.selectWithArguments(R"(
            SELECT document.id, client, type, document.deletedAt IS NOT NULL, document.discount, shares, payments,
                line.id, gross, line.discount
            FROM Documents AS document
            LEFT JOIN (SELECT referenceId, total("value") AS shares FROM PaymentsDetails GROUP BY referenceId) ON referenceId = document.id
            LEFT JOIN (SELECT voucherId, total("value") AS payments FROM Payments GROUP BY voucherId) ON voucherId = document.id
            LEFT JOIN (
                SELECT line.id, documentId, computePriceAfterDiscount("value", price.discount) * quantity AS gross, line.discount
                FROM DocumentItems AS line JOIN ItemPrices AS price ON price.id = effectivePrice) AS line ON documentId = document.id
            WHERE submittedAt IS NOT NULL ORDER BY client, submittedAt, document.id)");
         row.next();) {
        if (row.text(0) != document.id) {
            keep(balance.add(document, isSure));
            if (row.text(1) != document.client) {
                keep(balance.finish());
                balance = {};
            }
            document = {};
        }
        OldLine line;
        readRow(row, document.id, document.client, document.type, document.isDeleted, document.discount, document.shares, document.payments,
                line.id, line.gross, line.discount);
        if (!line.id.isEmpty())
            document.lines.append(line);
    }
    keep(balance.add(document, isSure));
    keep(balance.finish());
    for (const OldLine &line : std::as_const(changed))
        db.execute("UPDATE DocumentItems SET rounding = ? WHERE id = ?", line.rounding, line.id);
}
