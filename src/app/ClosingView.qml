import Talvoro.App
import Talvoro.Ui

/// Shows how far the backup is that is made before the program ends.
ProgressDialog { text: qsTrId("saving a backup"); percent: ClosingHolder.progress }
