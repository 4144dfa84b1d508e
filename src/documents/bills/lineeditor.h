#pragma once
#include "base/flow.h"
#include "documents/bills/editeddiscount.h"
#include "records/document.h"
#include <QObject>
#include <QVariant>
#include <qqmlintegration.h>

/// The answer that deletes a line.
struct RemovedLine
{};

/// A line while it is edited in a dialog: what follows from each number that is typed, and what the user may change of it.
class LineEditor : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariant line READ line WRITE setLine NOTIFY changed) ///< a `Line`: to begin with, and then as it is now
    Q_PROPERTY(QString type READ type WRITE setType NOTIFY changed)  ///< of its document
    Q_PROPERTY(QString name READ name WRITE setName NOTIFY changed)
    Q_PROPERTY(QString unit READ unit NOTIFY changed)
    Q_PROPERTY(double quantity READ quantity WRITE setQuantity NOTIFY changed) ///< NaN while it is `unsaid`
    Q_PROPERTY(double price READ price WRITE setPrice NOTIFY changed)          ///< of one unit, before its discount
    Q_PROPERTY(double netPrice READ netPrice NOTIFY changed)
    Q_PROPERTY(QVariantMap priceDiscount READ priceDiscount WRITE setPriceDiscount NOTIFY changed)
    Q_PROPERTY(double sum READ sum WRITE setSum NOTIFY changed) ///< before the line's own discount
    Q_PROPERTY(double total READ total NOTIFY changed)          ///< after it
    Q_PROPERTY(QVariantMap discount READ discount WRITE setDiscount NOTIFY changed)
    // Why a discount can't stay as it was typed. It is kept so that its user can mend it.
    Q_PROPERTY(QString priceDiscountError READ priceDiscountError NOTIFY changed)
    Q_PROPERTY(QString discountError READ discountError NOTIFY changed)
    Q_PROPERTY(bool isBelowMinimum READ isBelowMinimum NOTIFY changed) ///< cheaper than the item may be sold; it is only said
    Q_PROPERTY(double costPrice READ costPrice WRITE setCostPrice NOTIFY changed)
    /// A sum that is typed changes the price. Otherwise it changes the quantity.
    Q_PROPERTY(bool keepsQuantity READ keepsQuantity WRITE setKeepsQuantity NOTIFY changed)
    Q_PROPERTY(QStringList priceLists READ priceLists NOTIFY changed) ///< those that the item has a price in
    Q_PROPERTY(int priceList READ priceList WRITE setPriceList NOTIFY changed)
    Q_PROPERTY(QStringList notes READ notes NOTIFY changed) ///< what the kitchen is told
    Q_PROPERTY(QVariantMap inventory READ inventory WRITE setInventory NOTIFY changed)
    Q_PROPERTY(QVariant stock READ stock NOTIFY stockChanged) ///< what lies there; nothing until it is known

    Q_PROPERTY(bool isPurchase READ isPurchase NOTIFY changed)
    Q_PROPERTY(bool isCount READ isCount NOTIFY changed) ///< its quantity is what is there, not what leaves
    Q_PROPERTY(bool dividable READ dividable NOTIFY changed)
    Q_PROPERTY(bool canEditName READ canEditName NOTIFY changed)
    Q_PROPERTY(bool canEditCost READ canEditCost NOTIFY changed)
    Q_PROPERTY(bool canShowPrice READ canShowPrice NOTIFY changed)
    Q_PROPERTY(bool canEditPrice READ canEditPrice NOTIFY changed) ///< and give discounts
    Q_PROPERTY(bool asking READ asking NOTIFY askingChanged)       ///< how to round a quantity
public:
    using QObject::QObject;

    QVariant line() const;
    void setLine(const QVariant &line);
    Q_INVOKABLE static QVariant removal(); ///< what a dialog answers in place of the line to delete it
    QString type() const { return enumText(m_type); }
    void setType(const QString &type);

    QString name() const { return m_line.name; }
    void setName(const QString &name);
    QString unit() const { return m_line.item && m_line.item->unit ? m_line.item->unit->name : QString(); }
    double quantity() const { return m_line.quantity; }
    /// Of an item that can't be divided only a whole one counts: the user is asked how to round, but for the one that it had.
    void setQuantity(double quantity);
    /// The same with what a scale says, in kg. One that says nothing changes nothing.
    Q_INVOKABLE void weigh(double weight);
    double price() const { return m_line.price ? m_line.price->value : 0; }
    void setPrice(double price);
    double netPrice() const;
    QVariantMap priceDiscount() const { return shownDiscount(m_line.price ? m_line.price->discount : Maybe<Discount>()); }
    void setPriceDiscount(const QVariantMap &discount);
    double sum() const;
    /// The sum that stood there when the line was settled stands for the quantity of then, with all its decimals.
    void setSum(double sum);
    Q_INVOKABLE void settle(); ///< a field was left
    double total() const;
    QVariantMap discount() const { return shownDiscount(m_line.discount); }
    void setDiscount(const QVariantMap &discount);
    QString priceDiscountError() const;
    QString discountError() const;
    bool isBelowMinimum() const;
    Q_INVOKABLE bool isSound() const; ///< whether it may be answered; says why not
    double costPrice() const { return m_line.costPrice; }
    void setCostPrice(double cost);
    bool keepsQuantity() const { return m_keepsQuantity; }
    void setKeepsQuantity(bool keeps);
    QStringList priceLists() const;
    int priceList() const;
    void setPriceList(int index);
    QStringList notes() const;
    Q_INVOKABLE void toggleNote(const QVariantMap &note);
    Q_INVOKABLE void addNote(const QString &text); ///< also to those that are offered from now on
    /// Adds an alert that the line's item expires then, and says how that has ended.
    Q_INVOKABLE void setExpiration(const QDateTime &time) { launch(doSetExpiration(time)); }
    QVariantMap inventory() const;
    void setInventory(const QVariantMap &inventory);
    QVariant stock() const { return m_stock ? QVariant(*m_stock) : QVariant(); }
    /// Finds out what lay in the line's inventory at a time, for users who may know.
    Q_INVOKABLE void readStock(const QDateTime &before);

    bool isCount() const { return rulesOf(m_type).setsStock; }
    bool isPurchase() const { return rulesOf(m_type).changesCosts(); }
    bool dividable() const { return !m_line.item || m_line.item->isQuantityDividable; }
    bool canEditName() const;
    bool canEditCost() const;
    bool canShowPrice() const;
    bool canEditPrice() const;
    bool asking() const { return m_asking; }

signals:
    void changed();
    void stockChanged();
    void askingChanged();
    void settled(); ///< fields show the line's values again, whatever was typed

private:
    void putPrice(const ItemPrice &price);
    QCoro::Task<> askToRound(double quantity);
    QCoro::Task<> doReadStock(QDateTime before);
    QCoro::Task<> doSetExpiration(QDateTime time);

    Line m_line;
    DocumentType m_type = DocumentType::Sale;
    QList<ItemPrice> m_prices; ///< of the item, as they were changed here
    double m_settledQuantity = 0;
    std::optional<double> m_typedSum; ///< since then
    bool m_keepsQuantity = false;
    bool m_asking = false;
    std::optional<double> m_stock;
    int m_readings = 0;
};
