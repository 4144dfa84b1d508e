import QtQuick
import Talvoro.Session
import Talvoro.Ui

EverythingTestCase {
    id: root

    name: "EverySection"

    function test_section_data() { return root.inEachLanguage(Navigation.sections) }
    function test_section(data) {
        Translator.setLocale(data.locale)
        verify(Navigation.open(data.name))
        root.waitUntilReady(root.sessionPage)
        if (data.locale === "en_US")
            root.scan(root.sessionPage)
        root.tryOpeners(root.sessionPage)
    }
}
