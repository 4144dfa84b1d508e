import Talvoro.Ui

/// Which shifts the list shows, by their ends.
FilterForm {
    FormPeriod { key: "endDate.from"; endKey: "endDate.to" }
}
