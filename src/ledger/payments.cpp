#include "ledger/payments.h"
#include "records/documentfigures.h"

bool needsClient(const Document &bill, const QList<Payment> &payments)
{
    const DocumentRules &rules = rulesOf(bill.type);
    const bool isForClient = rules.isSaleOrReturn() || (rules.isBill() && rules.clientSign < 0);
    const auto namesClient = [](const Payment &payment) { return payment.method.clientRequired; };
    return isForClient && !bill.client &&
           (sumOfAmounts(payments, &Payment::value) != unpaidOf(bill) || std::any_of(payments.begin(), payments.end(), namesClient));
}

bool isOnCredit(const Document &sale, const QList<Payment> &payments)
{
    return sale.type == DocumentType::Sale && sumOfAmounts(payments, &Payment::value) < unpaidOf(sale);
}

void giveChange(QList<Payment> &payments, double total, const QString &usualMethod)
{
    const auto likeDrawer = [&](const Payment &payment) {
        return std::tuple(payment.method.openDrawer, payment.method.id == usualMethod, payment.value);
    };
    const double change = toAmount(sumOfAmounts(payments, &Payment::value) - total);
    const auto drawer = std::max_element(payments.begin(), payments.end(),
                                         [&](const Payment &one, const Payment &other) { return likeDrawer(one) < likeDrawer(other); });
    drawer->value = toAmount(drawer->value - change);
    std::rotate(drawer, drawer + 1, payments.end()); // on papers, change comes last
}

QList<Payment> leavingPayments(const Document &bill, const QList<Payment> &payments)
{
    QList<Payment> leaving;
    for (Payment payment : payments) {
        payment.value *= rulesOf(bill.type).clientSign; // positive where the shop gives
        if (payment.value > 0)
            leaving.append(payment);
    }
    return leaving;
}
