import QtQuick
import Talvoro.Settings
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "AboutPage"

    AboutPage { anchors.fill: parent; focus: true }

    function test_showsOnlyWhatThereIs() {
        verify(!root.isShown("Contact us"))
        Maker.telegram = "https://example.com"
        Maker.phoneNumbers = ["+218912345678"]
        root.named("Contact us")
        root.named("Telegram")
        verify(!root.isShown("WhatsApp"))
        root.named(Translator.isolated("+218912345678"))
    }
    function test_everyLicenceCanBeRead() {
        for (const button of ["Qt – LGPL 3", "QCoro – MIT", "OpenSSL – Apache 2.0", "curl – MIT/X", "Zint – BSD", "Almarai – OFL 1.1", "Phosphor Icons – MIT", "flag-icons – MIT"]) {
            root.press(Translator.isolated(button))
            const name = button.split(" – ")[0]
            root.named(name)
            root.press("Close")
            tryVerify(() => !root.isShown(name))
        }
    }
}
