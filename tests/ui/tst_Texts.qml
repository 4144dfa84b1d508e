import QtQuick
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Texts"

    Label { id: label; wrapMode: Text.Wrap; maximumLineCount: 1 }
    TextMetrics { id: dots; font: label.font; text: "…" }
    TextMetrics { id: begin; font: label.font; text: "كيس 10" }

    /// Qt wraps the dots into a line that isn't shown when the last letter is wider than in its word.
    function test_cutArabicKeepsItsDots() {
        label.text = "كيس 10 كيلوغرامات"
        for (label.width = Math.ceil(begin.advanceWidth + 2 * dots.advanceWidth); label.width < 100; ++label.width)
            verify(label.truncated && label.contentWidth > begin.advanceWidth, label.width + " wide")
    }
}
