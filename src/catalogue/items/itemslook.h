#pragma once
#include "records/userprefsstate.h"
#include <QObject>
#include <QVariantMap>
#include <qqmlintegration.h>

/// What one of the places that show items shows of them to this user: what they have chosen there, as far as their rights go.
/// Views that stand at the same place share it.
class ItemsLook : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString place READ place WRITE setPlace NOTIFY changed) ///< a text of `ItemPlace`
    /// The fields of an `ItemFilter`, and for as long as the view lives `groups`: the records of those to which it is narrowed.
    Q_PROPERTY(QVariantMap filter READ filter WRITE setFilter NOTIFY changed)
    Q_PROPERTY(bool filtered READ isFiltered NOTIFY changed) ///< by the user, beyond what everybody sees at first
    Q_PROPERTY(QVariantMap preferences READ preferences WRITE setPreferences NOTIFY changed) ///< `ItemsUIPreferences`
    Q_PROPERTY(QString viewType READ viewType WRITE setViewType NOTIFY changed)
    Q_PROPERTY(QVariantMap where READ where NOTIFY changed) ///< the filter as lists take it
    // preference and right together
    Q_PROPERTY(bool icons READ icons NOTIFY changed)
    Q_PROPERTY(bool pictures READ pictures NOTIFY changed)
    Q_PROPERTY(bool groupIcons READ groupIcons NOTIFY changed)
    Q_PROPERTY(bool groupPictures READ groupPictures NOTIFY changed)
    Q_PROPERTY(bool costPrice READ costPrice NOTIFY changed)
    Q_PROPERTY(bool salePrice READ salePrice NOTIFY changed)
    Q_PROPERTY(bool totalCost READ totalCost NOTIFY changed)
    Q_PROPERTY(bool totalSale READ totalSale NOTIFY changed)
    Q_PROPERTY(bool stock READ stock NOTIFY changed)
    Q_PROPERTY(bool units READ units NOTIFY changed)
    // what the user can choose here at all
    Q_PROPERTY(bool statesOffered READ statesOffered NOTIFY changed) ///< inactive and deleted items
    Q_PROPERTY(bool pricesOffered READ pricesOffered NOTIFY changed)
    Q_PROPERTY(bool totalsOffered READ totalsOffered NOTIFY changed)
public:
    explicit ItemsLook(QObject *parent = nullptr);

    QString place() const { return enumText(m_place); }
    void setPlace(const QString &place);
    QVariantMap filter() const;
    void setFilter(const QVariantMap &filter);
    bool isFiltered() const { return m_filter != ItemFilter() || !m_groups.isEmpty(); }
    QVariantMap preferences() const;
    void setPreferences(const QVariantMap &preferences);
    QString viewType() const { return enumText(m_shown.viewType); }
    void setViewType(const QString &viewType);
    QVariantMap where() const;

    bool icons() const { return m_shown.showIcons; }
    bool pictures() const { return m_shown.showImages; }
    bool groupIcons() const { return m_shown.showGroupIcons; }
    bool groupPictures() const { return m_shown.showGroupImages; }
    bool costPrice() const { return m_shown.showCostPrice; }
    bool salePrice() const { return m_shown.showSalePrice; }
    bool totalCost() const { return m_shown.showTotalCost; }
    bool totalSale() const { return m_shown.showTotalSale; }
    bool stock() const { return m_shown.showQuantities; }
    bool units() const { return m_shown.showUnits; }

    bool statesOffered() const { return m_place == ItemPlace::ItemsPage; }
    bool pricesOffered() const { return m_place != ItemPlace::PointOfSale && m_place != ItemPlace::ItemsField; }
    bool totalsOffered() const { return m_place == ItemPlace::ItemsPage || m_place == ItemPlace::Inventories; }

signals:
    void changed();

private:
    void refresh();
    void save(const ItemsUIPreferences &preferences);

    ItemPlace m_place = ItemPlace::ItemsPage;
    ItemFilter m_filter;
    QVariantList m_groups;
    ItemsUIPreferences m_shown; ///< only what the user may see
};
