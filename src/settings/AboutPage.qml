import QtQuick
import Talvoro.Settings
import Talvoro.Ui

/// What this program is, how its maker can be reached, and whose works are in it.
Page {
    id: root

    readonly property var links: [
        { name: qsTrId("webSite"), icon: "globe-hemisphere-east", url: Maker.website },
        { name: qsTrId("social page"), icon: "share-network", url: Maker.socialPage },
        { name: "WhatsApp", icon: "whatsapp-logo", url: Maker.whatsApp },
        { name: "Telegram", icon: "telegram-logo", url: Maker.telegram }
    ]
    readonly property var offeredLinks: links.filter(link => link.url !== "")
    readonly property var works: [
        { name: "Qt", licence: "LGPL 3", texts: ["licences/LGPL-3.txt", "licences/GPL-3.txt"] },
        { name: "QCoro", licence: "MIT", texts: ["licences/QCoro.txt"] },
        { name: "OpenSSL", licence: "Apache 2.0", texts: ["licences/Apache-2.0.txt"] },
        { name: "curl", licence: "MIT/X", texts: ["licences/curl.txt"] },
        { name: "Zint", licence: "BSD", texts: ["licences/Zint.txt"] },
        { name: "Almarai", licence: "OFL 1.1", texts: ["fonts/Almarai-OFL.txt"] },
        { name: "Phosphor Icons", licence: "MIT", texts: ["icons/LICENSE"] },
        { name: "flag-icons", licence: "MIT", texts: ["flags/LICENSE"] }
    ]

    component Line: Label {
        width: parent.width
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        font.pixelSize: Theme.textSize
    }

    title: qsTrId("settings.sections.about")

    ScrollArea {
        anchors.fill: parent
        contentHeight: column.height + 64

        Column {
            id: column

            y: 32
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(parent.width - 64, 640)
            spacing: 32

            Logo { anchors.horizontalCenter: parent.horizontalCenter; height: 72 }
            Line { text: qsTrId("settings.about.about-us") }
            Row {
                visible: Maker.website !== ""
                anchors.horizontalCenter: parent.horizontalCenter

                Label { text: qsTrId("settings.about.for-more-visit"); height: parent.height; font.pixelSize: Theme.textSize }
                Button { kind: Button.Quiet; textColor: Theme.primary; text: Maker.websiteLabel; onClicked: Qt.openUrlExternally(Maker.website) }
            }
            Line { visible: root.offeredLinks.length + Maker.phoneNumbers.length > 0; text: qsTrId("settings.about.contact-us") }
            Row {
                visible: root.offeredLinks.length > 0
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: 8

                Repeater {
                    model: root.offeredLinks
                    delegate: IconButton {
                        required property var modelData

                        size: Theme.rowHeight
                        icon { name: modelData.icon; width: 24; color: Theme.primary }
                        text: modelData.name
                        onClicked: Qt.openUrlExternally(modelData.url)
                    }
                }
            }
            Row {
                visible: Maker.phoneNumbers.length > 0
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: 4

                Repeater {
                    model: Maker.phoneNumbers
                    delegate: Button {
                        required property string modelData

                        kind: Button.Quiet
                        text: Translator.isolated(modelData)
                        onClicked: Qt.openUrlExternally("tel:" + modelData)
                    }
                }
            }
            Line { text: qsTrId("Version :") + " " + Translator.isolated(Application.version); color: Theme.soft; font.pixelSize: Theme.titleSize }
            Rule { width: parent.width }
            Line { text: qsTrId("settings.about.works") }
            Grid {
                anchors.horizontalCenter: parent.horizontalCenter
                columns: Math.max(1, Math.floor((parent.width + spacing) / (200 + spacing)))
                spacing: 8

                Repeater {
                    model: root.works
                    delegate: Button {
                        required property var modelData

                        width: 200
                        text: Translator.isolated(modelData.name + " – " + modelData.licence)
                        onClicked: Messages.showMessageDialog(modelData.name, modelData.texts.map(file => Files.assetText(file)).join("\n\n"))
                    }
                }
            }
        }
    }
}
