#pragma once
#include "printing/itemlabel.h"
#include "printing/paperpreview.h"

/// The label of an item while a user sets it up. The settings are those of the user; they are kept once they are saved.
class ItemLabelHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantMap item READ itemMap WRITE setItem NOTIFY itemChanged)
    Q_PROPERTY(QStringList codes READ codes NOTIFY itemChanged)
    Q_PROPERTY(QStringList prices READ prices NOTIFY itemChanged) ///< in words, by their place; none for those who may not see them
    Q_PROPERTY(QStringList barcodeKinds READ barcodeKinds CONSTANT)
    Q_PROPERTY(int code READ code WRITE setCode NOTIFY changed) ///< its place among the codes
    Q_PROPERTY(int price READ price WRITE setPrice NOTIFY changed)
    Q_PROPERTY(QVariantMap settings READ settings NOTIFY changed)
    Q_PROPERTY(PaperPreview *preview READ preview CONSTANT)
public:
    explicit ItemLabelHolder(QObject *parent = nullptr);

    QVariantMap itemMap() const;
    void setItem(const QVariantMap &item);
    QStringList codes() const { return m_item.codes; }
    QStringList prices() const;
    static QStringList barcodeKinds();
    int code() const { return m_code; }
    void setCode(int code);
    int price() const { return m_price; }
    void setPrice(int price);
    QVariantMap settings() const;
    Q_INVOKABLE void set(const QString &key, const QVariant &value);
    PaperPreview *preview() { return &m_preview; }

    Q_INVOKABLE void save();          ///< the settings, for the user
    Q_INVOKABLE void startPrinting(); ///< all copies, on a printer that the user picks

signals:
    void itemChanged();
    void changed();

private:
    QCoro::Task<> findCompany();
    QCoro::Task<> doPrint();
    std::function<paper::Printout()> maker() const;
    void refresh();

    Item m_item;
    QList<ItemPrice> m_prices;
    int m_code = 0, m_price = 0;
    ItemLabelSettings m_settings;
    PaperFrame m_frame;
    PaperPreview m_preview;
};
