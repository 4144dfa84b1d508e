#include "documents/bills/lineeditor.h"
#include "base/dateformat.h"
#include "base/outcome.h"
#include "base/translator.h"
#include "ledger/stock.h"
#include "records/documentfigures.h"
#include "records/recordjson.h"
#include "records/reminders.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QCoroFuture>

static bool mayUser(PermissionKey right) { return Session::instance()->hasPermission(right); }

QVariant LineEditor::line() const
{
    Line line = m_line;
    line.discount = discountIn(line.discount);
    if (line.price && line.price->discount) {
        ItemPrice price = *line.price;
        price.discount = discountIn(price.discount);
        line.price = price;
    }
    return QVariant::fromValue(line);
}

void LineEditor::setLine(const QVariant &line)
{
    m_line = line.value<Line>();
    m_settledQuantity = m_line.quantity;
    m_prices.clear();
    if (m_line.item)
        for (const ItemPrice &price : m_line.item->salePriceList)
            if (!price.deletedAt.isValid())
                m_prices.append(m_line.price && price.price.id == m_line.price->price.id ? *m_line.price : price);
    emit changed();
}

void LineEditor::setType(const QString &type)
{
    m_type = enumFromText<DocumentType>(type).value_or(DocumentType::Sale);
    m_keepsQuantity = isPurchase();
    emit changed();
}

QVariant LineEditor::removal() { return QVariant::fromValue(RemovedLine()); }

bool LineEditor::canEditName() const { return m_line.item && m_line.item->canChangeName && mayUser(PermissionKey::canEditItems); }
bool LineEditor::canEditCost() const
{
    return !isPurchase() && m_line.item && m_line.item->canChangeCost && mayUser(PermissionKey::canEditItemCost) &&
           mayUser(PermissionKey::canShowCostPrices);
}
bool LineEditor::canShowPrice() const { return !isPurchase() || mayUser(PermissionKey::canShowCostPrices); }
bool LineEditor::canEditPrice() const
{
    return mayUser(isPurchase() ? PermissionKey::canShowCostPrices : PermissionKey::canEditSalePrices);
}

void LineEditor::setName(const QString &name)
{
    if (!canEditName())
        return;
    m_line.name = name;
    emit changed();
}

void LineEditor::setCostPrice(double cost)
{
    if (!canEditCost() || !std::isfinite(cost))
        return;
    m_line.costPrice = cost;
    emit changed();
}

void LineEditor::setQuantity(double quantity)
{
    const bool isBack = quantity == m_settledQuantity || std::isnan(quantity); // a code may have run through the field
    if (std::isinf(quantity) || quantity == m_line.quantity)
        return;
    if (!dividable() && !isBack && quantity != std::round(quantity)) {
        perform(askToRound(quantity));
        return;
    }
    m_line.quantity = quantity;
    emit changed();
}

void LineEditor::weigh(double weight)
{
    if (!(weight > 0)) { // nor when it is not a number
        Messages::instance()->showErrorToast(qtTrId("No weight on the scale"));
        return;
    }
    setQuantity(weight);
    settle();
}

QCoro::Task<> LineEditor::askToRound(double quantity)
{
    if (m_asking)
        co_return;
    m_asking = true;
    emit askingChanged();
    const QString text = qtTrId("The computed quantity ({quantity}) must be rounded to up or down")
                             .replace(QStringLiteral("{quantity}"), formatFixedDecimal(quantity));
    const Messages::Question question{.text = text,
                                      .title = qtTrId("The element is indivisible"),
                                      .detail = qtTrId("How would you like to proceed?"),
                                      .answers = {{.text = qtTrId("Ignore & Keep Previous"), .icon = QStringLiteral("x"), .harmless = true},
                                                  {.text = qtTrId("Round Up"), .icon = QStringLiteral("caret-up")},
                                                  {.text = qtTrId("Round Down"), .icon = QStringLiteral("caret-down")}}};
    const Messages::Reply reply = co_await whileAlive(this, Messages::instance()->choose(question));
    m_asking = false;
    m_line.quantity = reply.answer == 0 ? m_settledQuantity : reply.answer == 1 ? std::ceil(quantity) : std::floor(quantity);
    emit changed();
    settle();
    emit askingChanged();
}

void LineEditor::putPrice(const ItemPrice &price)
{
    for (ItemPrice &known : m_prices)
        if (known.price.id == price.price.id)
            known = price;
    m_line.price = price;
    emit changed();
}

void LineEditor::setPrice(double price)
{
    if (!canEditPrice() || !m_line.price || !std::isfinite(price) || price == m_line.price->value)
        return;
    ItemPrice changed = *m_line.price;
    changed.value = price;
    putPrice(changed);
}

void LineEditor::setPriceDiscount(const QVariantMap &map)
{
    if (!canEditPrice() || !m_line.price)
        return;
    ItemPrice changed = *m_line.price;
    changed.discount = fromJson<Discount>(Json::fromVariant(map));
    putPrice(changed);
}

double LineEditor::netPrice() const { return unitPrice(m_line); }
static QString tooMuch() { return qtTrId("It is not possible to enter a discount that makes the price value negative"); }

QString LineEditor::priceDiscountError() const { return toAmount(netPrice()) < 0 ? tooMuch() : QString(); }
QString LineEditor::discountError() const { return isBelowZero(m_line) && toAmount(netPrice()) >= 0 ? tooMuch() : QString(); }

bool LineEditor::isBelowMinimum() const
{
    return rulesOf(m_type).isSaleOrReturn() && !isBelowZero(m_line) && ::isBelowMinimum(m_line, total());
}

bool LineEditor::isSound() const
{
    if (!isBelowZero(m_line))
        return true;
    Messages::instance()->showErrorToast(tooMuch()); // its fields may be hidden from this user
    return false;
}

double LineEditor::sum() const { return lineSum(m_line).gross; }
double LineEditor::total() const { return lineSum(m_line).net; }

void LineEditor::settle()
{
    if (m_asking) // the answer says what holds
        return;
    m_settledQuantity = m_line.quantity;
    m_typedSum.reset();
    emit settled();
}

void LineEditor::setSum(double sum)
{
    if (!std::isfinite(sum))
        return;
    m_typedSum = sum;
    Line before = m_line;
    before.quantity = m_settledQuantity;
    if (sum == lineSum(before).gross) {
        setQuantity(m_settledQuantity);
    } else if (!m_keepsQuantity) {
        if (const std::optional<double> quantity = quantityFromSum(sum, unitPrice(m_line), m_line.discount))
            setQuantity(*quantity);
    } else if (m_line.price && m_line.quantity != 0) { // with all decimals, so that the line comes to what was typed
        if (const std::optional<double> price = priceForNet(sum / m_line.quantity, m_line.price->discount))
            setPrice(*price);
    }
}

void LineEditor::setDiscount(const QVariantMap &map)
{
    if (!canEditPrice())
        return;
    m_line.discount = fromJson<Discount>(Json::fromVariant(map));
    emit changed();
}

void LineEditor::setKeepsQuantity(bool keeps)
{
    if (keeps && !canEditPrice()) // a sum would change the price
        return;
    m_keepsQuantity = keeps;
    if (keeps && m_typedSum) { // the quantity that has followed it was not meant
        setQuantity(m_settledQuantity);
        setSum(*m_typedSum);
    }
    emit changed();
}

QStringList LineEditor::priceLists() const
{
    QStringList names;
    for (const ItemPrice &price : m_prices)
        names.append(qtTrId(price.price.name.toUtf8().constData()));
    return names;
}

int LineEditor::priceList() const
{
    for (int i = 0; m_line.price && i < m_prices.size(); ++i)
        if (m_prices[i].price.id == m_line.price->price.id)
            return i;
    return -1; // the item has no price in that list any more
}

void LineEditor::setPriceList(int index)
{
    if (isPurchase() || !canEditPrice() || index < 0 || index >= m_prices.size())
        return;
    m_line.price = m_prices[index];
    emit changed();
}

QStringList LineEditor::notes() const
{
    QStringList texts;
    for (const KitchenNote &note : m_line.kitchenNotes)
        texts.append(note.value);
    return texts;
}

void LineEditor::toggleNote(const QVariantMap &map)
{
    const auto note = fromJson<KitchenNote>(Json::fromVariant(map));
    if (const int place = int(notes().indexOf(note.value)); place >= 0)
        m_line.kitchenNotes.removeAt(place);
    else
        m_line.kitchenNotes.append(note);
    emit changed();
}

/// Goes on when the line is saved meanwhile.
static QCoro::Task<> offerNote(QString text)
{
    co_await Session::instance()->lists().list(QStringLiteral("kitchenNotes"))->save({{QStringLiteral("value"), text}});
}

void LineEditor::addNote(const QString &typed)
{
    const QString text = typed.trimmed();
    if (text.isEmpty())
        return;
    if (!notes().contains(text))
        toggleNote({{QStringLiteral("value"), text}});
    perform(offerNote(text));
}

QCoro::Task<> LineEditor::doSetExpiration(QDateTime time)
{
    Alert alert;
    alert.title = qtTrId("Item Expiration Alert");
    alert.description = Translator::filled(qtTrId("Expires on"), {{QStringLiteral("itemName"), m_line.name}}) + QStringLiteral(": ") +
                        formatDateTime(time, Translator::instance().locale());
    alert.category = AlertCategory::Expiration;
    alert.referenceType = AlertReferenceType::Item;
    alert.referenceIds = {m_line.itemId};
    alert.triggerDate = time;
    const auto [saved, error] =
        co_await outcomeOf(Session::instance()->lists().list(QStringLiteral("alerts"))->save(toJson(alert).toVariant().toMap()));
    if (error.isEmpty())
        Messages::instance()->showSuccessToast(qtTrId("Expiration alert created successfully"));
    else
        Messages::instance()->showErrorToast(qtTrId("Failed to create expiration alert"), error);
}

QVariantMap LineEditor::inventory() const { return toJson(m_line.inventory).toVariant().toMap(); }

void LineEditor::setInventory(const QVariantMap &inventory)
{
    m_line.inventory = fromJson<Inventory>(Json::fromVariant(inventory));
    emit changed();
}

void LineEditor::readStock(const QDateTime &before)
{
    if (mayUser(PermissionKey::canShowQuantities))
        perform(doReadStock(before));
}

QCoro::Task<> LineEditor::doReadStock(QDateTime before)
{
    m_stock.reset();
    emit stockChanged();
    const auto read = [inventory = m_line.inventory.id, item = m_line.itemId, before](DatabaseService &db) {
        return ::readStock(db, inventory, {item}, before).value(item);
    };
    m_stock = co_await whileLatest(this, &m_readings, Session::instance()->worker().readOnDatabaseWorker(read, this));
    emit stockChanged();
}
