#include "base/numbers.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "data/readrecords.h"
#include "documents/bills/lineeditor.h"
#include "documents/bills/linefromitem.h"
#include "documents/bills/opendocument.h"
#include "items/itemsrepository.h"
#include "ledger/stock.h"
#include "session/session.h"
#include "ui/accessibleitem.h"
#include "ui/forms.h"
#include "ui/messages.h"

// What a user does with the lines of an open document.

/// The shop's own inventory, and what lies there of an item.
struct Shelf
{
    std::optional<Inventory> inventory;
    double stock = 0;
};

static QFuture<Shelf> readShelf(Session &session, const QString &itemId = {})
{
    return session.worker().answerOnDatabaseWorker([id = session.settings().defaultInventory, itemId](DatabaseService &db) {
        Shelf shelf{readById<Inventory>(db, id)};
        if (shelf.inventory && !itemId.isEmpty())
            shelf.stock = readStock(db, id, {itemId}).value(itemId);
        return shelf;
    });
}

static void refuse(const char *reason) { Messages::instance()->showErrorToast(qtTrId(reason)); }

/// Discounts never take more than a line comes to: the others would pay for it.
static bool isSound(const Line &line)
{
    if (!isBelowZero(line))
        return true;
    refuse("It is not possible to enter a discount that makes the price value negative");
    return false;
}

std::unique_ptr<OpenDocument::Turn> OpenDocument::takeTurn()
{
    auto turn = std::make_unique<Turn>();
    turn->own.start();
    turn->before = std::exchange(m_lastTurn, turn->own.future());
    return turn;
}

/// Waits for its turn at a line, and gives up when that can't be changed any more.
QCoro::Task<std::unique_ptr<OpenDocument::Turn>> OpenDocument::turnAt(QString lineId)
{
    std::unique_ptr<Turn> turn = takeTurn();
    co_await whileAlive(this, turn->before);
    if (!editable() || m_lines.find(lineId) < 0)
        throw GivenUp();
    co_return turn;
}

/// Whether that much of an item may leave the shop, beside what other lines take. Asks when it isn't there.
QCoro::Task<bool> OpenDocument::mayTake(Line line, double others)
{
    if (!rules().needsStock() || !m_session.settings().askForNegativeQuantitySales || (line.item && line.item->isService))
        co_return true;
    const double required = line.quantity + others;
    const bool showStock = m_session.hasPermission(PermissionKey::canShowQuantities);
    const Shelf shelf = co_await whileAlive(this, readShelf(m_session, line.itemId));
    if (!shelf.inventory) {
        refuse("Set the default inventory from settings");
        co_return false;
    }
    if (required - shelf.stock < 1e-6) // 0.1 + 0.2 is a little more than 0.3
        co_return true;
    SoundCues::instance().play(SoundCues::Warning);
    QVariantMap facts{{QStringLiteral("name"), line.name}, {QStringLiteral("required"), required}};
    if (line.item)
        facts.insert({{QStringLiteral("media"), line.item->media},
                      {QStringLiteral("itemColor"), line.item->color ? QVariant(*line.item->color) : QVariant()}});
    if (showStock)
        facts.insert(QStringLiteral("available"), shelf.stock);
    co_return co_await whileAlive(
        this, Messages::instance()->ask({.text = qtTrId("The quantity is not available in stock. Do you want to proceed at your own risk?"),
                                         .icon = QStringLiteral("warning"),
                                         .title = qtTrId("Insufficient Stock"),
                                         .content = QStringLiteral("Documents/MissingStock"),
                                         .properties = facts}));
}

QCoro::Task<std::optional<OpenDocument::LineEdit>> OpenDocument::edited(Line line)
{
    QVariantMap properties{{QStringLiteral("line"), QVariant::fromValue(line)}, {QStringLiteral("type"), type()}};
    if (isBill())
        properties.insert(QStringLiteral("adding"), m_lines.find(line.id) < 0);
    else
        properties.insert({{QStringLiteral("date"), inventoryDate()}, {QStringLiteral("others"), m_lines.othersOf(line)}});
    const QVariant answer = co_await whileAlive(this, Forms::instance()->show(isBill() ? QStringLiteral("Documents/LineEditorDialog")
                                                                                       : QStringLiteral("Documents/StockLineEditorDialog"),
                                                                              properties));
    if (answer.canConvert<RemovedLine>())
        co_return LineEdit{line, true};
    if (!answer.canConvert<Line>())
        co_return std::nullopt;
    co_return LineEdit{answer.value<Line>(), false};
}

QCoro::Task<bool> OpenDocument::addItem(QVariantMap map, std::function<bool()> isFollowed)
{
    const std::unique_ptr<Turn> turn = takeTurn();
    co_await whileAlive(this, turn->before);
    if (busy())
        co_return false;
    if (!editable()) // what is confirmed takes nothing, ever
        co_return true;
    auto item = fromJson<WeighedItem>(Json::fromVariant(map));
    if (!map.contains(QStringLiteral("costPrice"))) // who sells it may not know that
        item.costPrice = co_await whileAlive(this, m_session.repository<ItemsRepository>().costPrice(item.id));
    if (item.deletedAt.isValid() || !item.isActive) {
        refuse(item.deletedAt.isValid() ? "Cannot add deleted item to bill" : "Cannot add inactive item to bill");
        co_return true;
    }
    if (!item.isSalable && rules().isSaleOrReturn() && rules().needsStock()) {
        Messages::instance()->showErrorToast(Translator::filled(qtTrId("{item} is not for sale"), {{QStringLiteral("item"), item.name}}));
        co_return true;
    }
    const Shelf shelf = co_await whileAlive(this, readShelf(m_session));
    if (busy())
        co_return false;
    if (!shelf.inventory) {
        refuse("Default inventory not found");
        co_return true;
    }
    if (rules().isSaleOrReturn() && isEmptyLabel(item)) {
        refuse("the label says that nothing was weighed");
        co_return true;
    }
    Line line = lineFromItem(item, rules(), *shelf.inventory);
    line.id = generateObjectId();
    if (item.editOnSelection && !isFollowed()) {
        if (!isBill() && lineCount() > 0 && m_lines.rows().last().inventory.id != line.inventory.id) // which he may go on counting
            Messages::instance()->showInfoFlash(
                Translator::filled(qtTrId("the inventory is {inventory} again"),
                                   {{QStringLiteral("inventory"), qtTrId(line.inventory.name.toUtf8().constData())}}));
        const std::optional<LineEdit> edit = co_await edited(line);
        if (!edit || edit->isToGo)
            co_return true;
        line = edit->line;
    }
    if (!hasQuantity(line)) {
        Messages::instance()->showErrorToast(
            Translator::filled(qtTrId("{item} was left out without a quantity"), {{QStringLiteral("item"), line.name}}));
        co_return true;
    }
    const bool mayAdd = isSound(line) && co_await mayTake(line, m_lines.quantityOf(line.itemId));
    if (busy())
        co_return false;
    if (isCount())
        line.countedAt = QDateTime::currentDateTime();
    if (mayAdd && editable())
        show(m_lines.add(line));
    co_return true;
}

/// Unless it has gone while its user was asked. Whoever counts the same again has counted it now.
void OpenDocument::putLine(Line line)
{
    const int row = m_lines.find(line.id);
    if (!editable() || row < 0 || !isSound(line))
        return;
    if (isCount())
        line.countedAt = QDateTime::currentDateTime();
    m_lines.put(row, line);
    show(row);
}

/// What the user has just done, for the eye and for the ear.
void OpenDocument::show(int row)
{
    emit lineTouched(row);
    const Line &line = m_lines.rows()[row];
    const bool showsTotal = isBill() && (!isPurchase() || m_session.hasPermission(PermissionKey::canShowCostPrices));
    announce(Translator::filled(showsTotal ? qtTrId("{item}: {quantity}. Total {total}") : QStringLiteral("{item}: {quantity}"),
                                {{QStringLiteral("item"), line.name},
                                 {QStringLiteral("quantity"), formatNumberTrimmed(line.quantity)},
                                 {QStringLiteral("total"), formatNumberTrimmed(total(), 3)}}));
}

void OpenDocument::increase(const QString &lineId) { perform(doIncrease(lineId)); }
void OpenDocument::decrease(const QString &lineId) { perform(doDecrease(lineId)); }
void OpenDocument::editLine(const QString &lineId) { perform(doEditLine(lineId)); }
void OpenDocument::removeLine(const QString &lineId) { perform(doRemoveLine(lineId)); }

QCoro::Task<> OpenDocument::doIncrease(QString lineId)
{
    const auto turn = co_await turnAt(lineId);
    SoundCues::instance().play(SoundCues::Info);
    Line line = m_lines.rows()[m_lines.find(lineId)];
    const double others = m_lines.quantityOf(line.itemId) - line.quantity;
    ++line.quantity;
    if (co_await mayTake(line, others))
        putLine(line);
}

QCoro::Task<> OpenDocument::doDecrease(QString lineId)
{
    const auto turn = co_await turnAt(lineId);
    SoundCues::instance().play(SoundCues::Info);
    Line line = m_lines.rows()[m_lines.find(lineId)];
    --line.quantity;
    if (isBill() && line.quantity <= 0)
        co_await askToRemove(lineId);
    else
        putLine(line);
}

QCoro::Task<> OpenDocument::doRemoveLine(QString lineId)
{
    const auto turn = co_await turnAt(lineId);
    co_await askToRemove(lineId);
}

QCoro::Task<> OpenDocument::askToRemove(QString lineId)
{
    const Line line = m_lines.rows().value(m_lines.find(lineId));
    const QString name = line.name + u' ' + DocumentLines::notesText(line);
    const bool isSure = co_await whileAlive(this, Messages::instance()->askForDeletion(name.trimmed()));
    if (isSure && editable() && m_lines.find(lineId) >= 0)
        m_lines.remove(m_lines.find(lineId));
}

QCoro::Task<> OpenDocument::doEditLine(QString lineId)
{
    const auto turn = co_await turnAt(lineId);
    const Line before = m_lines.rows()[m_lines.find(lineId)];
    std::optional<LineEdit> edit = co_await edited(before);
    if (!editable() || !edit || (!edit->isToGo && !isCount() && edit->line == before))
        co_return;
    if (edit->isToGo || !hasQuantity(edit->line)) {
        co_await askToRemove(lineId);
        co_return;
    }
    if (edit->line.quantity > before.quantity && !co_await mayTake(edit->line, m_lines.quantityOf(before.itemId) - before.quantity))
        edit->line.quantity = before.quantity; // the rest of the edit stays
    putLine(edit->line);
}
