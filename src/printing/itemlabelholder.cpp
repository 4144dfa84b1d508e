/*
 * Keeps an item, the chosen price and code, and a working copy of the user's label settings, and
 * draws the preview anew whenever one of them changes. Preview and printer both get their label
 * from maker(), so they show the same. The shop's frame arrives later than the constructor ends,
 * which is why findCompany() refreshes once more. Changed settings reach the user's preferences
 * only through save().
 */
#include "printing/itemlabelholder.h"
#include "paper/barcode.h"
#include "printing/printing.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include "upkeep/userprefs.h"

ItemLabelHolder::ItemLabelHolder(QObject *parent) : QObject(parent), m_settings(Session::instance()->userPrefs().state().itemLabelSettings)
{
    // Settles on the kind that itemLabel() would fall back to, so that the settings on show agree
    // with the label.
    if (const int kind = m_settings.barcodeTypeIndex.value_or(-1); kind < 0 || kind >= barcodeKinds().size())
        m_settings.barcodeTypeIndex = int(paper::Barcode::Ean13);
    launch(findCompany());
}

QCoro::Task<> ItemLabelHolder::findCompany()
{
    m_frame = co_await whileAlive(this, Printing::of(*Session::instance()).frame({}));
    refresh();
}

QVariantMap ItemLabelHolder::itemMap() const { return toJson(m_item).toVariant().toMap(); }

void ItemLabelHolder::setItem(const QVariantMap &item)
{
    m_item = fromJson<Item>(Json::fromVariant(item));
    m_prices.clear();
    // Without the permission the list stays empty, and so the label has no price either.
    if (Session::instance()->hasPermission(PermissionKey::canShowSalePrices))
        std::copy_if(m_item.salePriceList.begin(), m_item.salePriceList.end(), std::back_inserter(m_prices),
                     [](const ItemPrice &price) { return !price.deletedAt.isValid(); });
    const auto standard =
        std::find_if(m_prices.begin(), m_prices.end(), [this](const ItemPrice &price) { return price.id == m_item.defaultSalePrice.id; });
    // The place counts in the filtered list: if the first of three prices is deleted and the third
    // is the default, this is 1. Without a default among them the first is taken.
    m_price = standard == m_prices.end() ? 0 : int(standard - m_prices.begin());
    m_code = 0;
    emit itemChanged();
    refresh();
}

QStringList ItemLabelHolder::prices() const
{
    QStringList texts;
    for (const ItemPrice &price : m_prices)
        texts.append(QStringLiteral("%1: %2 %3")
                         .arg(qtTrId(price.price.name.toUtf8().constData()),
                              amountText(toAmount(priceAfterDiscount(price.value, price.discount))), m_frame.settings.currencySymbol)
                         .trimmed());
    return texts;
}

QStringList ItemLabelHolder::barcodeKinds() { return paper::barcodeNames(); }

void ItemLabelHolder::setCode(int code)
{
    m_code = code;
    refresh();
}

void ItemLabelHolder::setPrice(int price)
{
    m_price = price;
    refresh();
}

QVariantMap ItemLabelHolder::settings() const { return toJson(m_settings).toVariant().toMap(); }

void ItemLabelHolder::set(const QString &key, const QVariant &value)
{
    // The detour through a map lets a setting be changed by its name alone.
    QVariantMap settings = this->settings();
    settings.insert(key, value);
    m_settings = fromJson<ItemLabelSettings>(Json::fromVariant(settings));
    refresh();
}

std::function<paper::Printout()> ItemLabelHolder::maker() const
{
    // An item without codes gives an empty one here, and the label then leaves the barcode out.
    const LabelContent content{m_item.name, m_item.codes.value(m_code),
                               m_price < m_prices.size() ? Maybe<ItemPrice>(m_prices[m_price]) : Maybe<ItemPrice>()};
    // Everything is captured by value, so a label that is made later doesn't depend on what the
    // holder has by then.
    return [content, settings = m_settings, frame = m_frame] { return itemLabel(content, settings, frame); };
}

void ItemLabelHolder::refresh()
{
    emit changed();
    m_preview.show(maker());
}

void ItemLabelHolder::save()
{
    const QFuture<void> saving =
        Session::instance()->userPrefs().updateUserPrefs([this](UserPrefsState &state) { state.itemLabelSettings = m_settings; });
    launch(Messages::instance()->showOutcome(saving, qtTrId("saved successfully")));
}

void ItemLabelHolder::startPrinting()
{
    if (m_settings.copies > 0)
        launch(doPrint());
}

QCoro::Task<> ItemLabelHolder::doPrint()
{
    const QVariant printer = co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Printing/PrinterPicker")));
    if (!printer.isValid())
        co_return;
    // The label and the number of copies are read after the user has picked a printer, so changes
    // made meanwhile count.
    co_await Printing::of(*Session::instance()).print(maker(), fromJson<Printer>(Json::fromVariant(printer.toMap())), m_settings.copies);
}
