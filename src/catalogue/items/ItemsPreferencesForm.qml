import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// In which the user says what a view tells of each item. Answers with the new preferences.
DialogFrame {
    id: root

    required property var preferences
    property var viewTypes: [] ///< as a `ViewOptionsBar` offers them
    property bool pricesOffered: false
    property bool totalsOffered: false

    readonly property var values: editor.values
    readonly property bool grouped: values.viewType === "group"
    readonly property var rights: Session.rights

    component Shown: FormField {
        id: detail

        property bool permitted: true

        TwoWaySwitch { enabled: detail.permitted; yesText: qsTrId("show"); noText: qsTrId("hide"); checked: detail.value === true; onToggled: detail.edit(checked) }
        footer: Label { visible: !detail.permitted; text: qsTrId("You don't have permissions"); color: Theme.warn }
    }

    title: qsTrId("View Preferences")
    iconName: "sliders-horizontal"
    onAccepted: root.answer(root.editor.values)

    editor: RecordEditor { preset: root.preferences }

    FormChoice {
        wide: true
        key: "viewType"
        title: qsTrId("Select preferred view type")
        options: root.viewTypes
    }
    Section { wide: true; title: qsTrId("Show/Hide items UI details"); Rule { width: parent.width } }
    Shown { key: "showIcons"; title: qsTrId("Show Icons") }
    Shown { key: "showImages"; title: qsTrId("Show Images") }
    Shown { visible: root.grouped; key: "showGroupIcons"; title: qsTrId("Show Group Icons") }
    Shown { visible: root.grouped; key: "showGroupImages"; title: qsTrId("Show Group Images") }
    Shown { visible: root.pricesOffered && root.rights.canShowCostPrices; key: "showCostPrice"; title: qsTrId("Show Cost Price"); permitted: root.rights.canShowItems }
    Shown { visible: root.pricesOffered && root.rights.canShowSalePrices; key: "showSalePrice"; title: qsTrId("Show Sale Price") }
    Shown { visible: root.totalsOffered && root.rights.canShowCostPrices; key: "showTotalCost"; title: qsTrId("Show Total Cost"); permitted: root.rights.canShowItems }
    Shown { visible: root.totalsOffered && root.rights.canShowSalePrices; key: "showTotalSale"; title: qsTrId("Show Total Sale"); permitted: root.rights.canShowItems }
    Shown { visible: root.rights.canShowQuantities; key: "showQuantities"; title: qsTrId("Show Quantities"); permitted: root.rights.canShowItems }
    Shown { key: "showUnits"; title: qsTrId("Show Units"); permitted: root.rights.canShowItems }
}
