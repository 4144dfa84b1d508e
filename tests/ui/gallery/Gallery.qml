pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Lists
import Talvoro.Ui

AppWindow {
    id: root

    property bool dark
    property real drawnAt
    property string part
    readonly property bool english: Application.layoutDirection === Qt.LeftToRight

    function say(arabic: string, latin: string): string { return root.english ? latin : arabic }

    visible: true
    title: "Gallery"
    Component.onCompleted: {
        Theme.dark = root.dark
        Theme.appScale = root.drawnAt
    }
    onCompleteChanged: {
        if (root.part === "colour") {
            Forms.show("Ui/ColourDialog", { value: 0xFF1F7A45 })
        } else if (root.part === "choices") {
            Messages.choose({ text: root.say("تحتوي المجموعة على أصناف. ماذا تريد؟", "This group contains items. What would you like to do with them?"), icon: "trash", content: "Ui/CheckRow",
                              properties: { text: root.say("حذف من قاعدة البيانات", "Delete from the database"), checked: true },
                              answers: [{ text: root.say("حذف المجموعة ومحتواها", "Delete group and its content"), colour: "bad" },
                                        root.say("حذف المجموعة فقط وإخراج المحتوى", "Delete the group only and extract the content"), { text: root.say("إلغاء", "Cancel"), harmless: true }] })
        } else if (root.part === "question") {
            Messages.ask("Delete Tea?", "trash", () => Messages.showInfoFlash("deleted"))
        } else if (root.part === "messages" || root.part === "dialog") {
            Messages.showErrorToast(root.say("تعذّرت الطباعة: الطابعة «الإيصالات» لا تستجيب", "Printing failed: the printer “Receipts” does not answer"), "usb://0 timeout")
            Messages.showSuccessToast(root.say("تم الحفظ بنجاح", "Saved"), { text: root.say("طباعة فاتورة بيع", "Print the sale"), icon: "printer", action: () => Messages.showInfoFlash("print") })
            Messages.showInfoFlash(root.say("وصل إشعار", "A notification"))
            if (root.part === "dialog")
                Messages.showMessageDialog(root.say("تعذّرت الطباعة", "Printing failed"), "usb://0 timeout")
        }
    }

    ComponentLoader {
        anchors.fill: parent
        focus: true
        component: root.part === "menu" || root.part === "lists" ? lists : root.part === "form" ? form : root.part === "table" ? table : root.part === "rows" ? rowsForm : root.part === "date" || root.part === "time" ? dates : fields
    }

    Component {
        id: fields

        Rectangle {
            color: Theme.ground

            Sheet {
                anchors { fill: parent; margins: 12 }

                ScrollArea {
                    anchors { fill: parent; margins: 24 }
                    contentHeight: column.height

                    Column {
                        id: column

                        width: parent.width
                        spacing: 16

                        component Buttons: Row {
                            id: buttons

                            property int kind
                            property string text
                            property string iconName

                            anchors.left: parent.left
                            spacing: 24

                            Button { width: 128; kind: buttons.kind; text: buttons.text; icon.name: buttons.iconName }
                            Button { width: 128; kind: buttons.kind; text: buttons.text; icon.name: buttons.iconName; down: true }
                            Button { width: 128; kind: buttons.kind; text: buttons.text; icon.name: buttons.iconName; busy: true }
                            Button { width: 128; kind: buttons.kind; text: buttons.text; icon.name: buttons.iconName; enabled: false }
                        }
                        Buttons { kind: Button.Main; text: root.say("حفظ", "Save"); iconName: "check" }
                        Buttons { kind: Button.Plain; text: root.say("إلغاء", "Cancel") }
                        Buttons { kind: Button.Quiet; text: root.say("تحديد الكل", "Select all"); iconName: "list-checks" }
                        Buttons { kind: Button.Danger; text: root.say("حذف", "Delete"); iconName: "trash" }
                        Row {
                            anchors.left: parent.left

                            ToolButton { text: root.say("إضافة", "Add"); icon.name: "plus" }
                            ToolButton { text: root.say("إضافة", "Add"); icon.name: "plus"; down: true }
                            ToolButton { text: root.say("حذف", "Delete"); icon { name: "trash"; color: Theme.bad } }
                            ToolButton { text: root.say("تعديل", "Edit"); icon.name: "pencil-simple"; enabled: false }
                            IconButton { text: "menu"; icon.name: "list"; anchors.verticalCenter: parent.verticalCenter }
                            IconButton { text: "menu"; icon.name: "list"; enabled: false; anchors.verticalCenter: parent.verticalCenter }
                            SoonBadge { anchors.verticalCenter: parent.verticalCenter }
                            Badge { text: "12"; anchors.verticalCenter: parent.verticalCenter }
                        }
                        Rule { width: parent.width }
                        Row {
                            anchors.left: parent.left
                            spacing: 16

                            TextField { width: 180; label: root.say("العنوان", "Title") }
                            TextField { width: 180; label: root.say("العنوان", "Title"); text: root.say("نقدي", "Cash"); clearable: true }
                            TextField { width: 180; label: root.say("العنوان", "Title"); text: root.say("نقدي", "Cash"); focus: true }
                            TextField { width: 180; label: root.say("العنوان", "Title"); error: root.say("الحقل مطلوب", "This field is required") }
                            TextField { width: 180; label: root.say("العنوان", "Title"); text: root.say("نقدي", "Cash"); enabled: false }
                        }
                        Row {
                            anchors.left: parent.left
                            spacing: 16

                            TextField { width: 180; label: root.say("كلمة المرور", "Password"); text: "secret12"; password: true }
                            TextField { width: 180; label: root.say("سعر التكلفة", "Cost price"); text: "12.5"; content: TextField.Decimal; suffix: root.say("د.ل", "LYD") }
                            ComboField { width: 180; label: root.say("اللغة", "Language"); model: [root.say("العربية", "Arabic"), root.say("الإنجليزية", "English")] }
                            SuggestField { width: 180; label: root.say("المنفذ", "Port"); offered: ["COM1", "COM3"] }
                            PickerField { width: 180; label: root.say("الدولة", "Country"); tail: IconButton { icon { name: "plus"; width: 24; color: Theme.primary } text: "add" } }
                            DiscountField { width: 220; label: root.say("الخصم", "Discount"); discount: ({ type: "Percentage", value: 5, currency: { symbol: root.say("د.ل", "LYD") } }); onEdited: changed => discount = changed }
                        }
                        Row {
                            anchors.left: parent.left
                            spacing: 16

                            TextArea { width: 376; label: root.say("الوصف", "Description"); text: root.say("سطر أول\nسطر ثانٍ", "A line\nanother line") }
                            Column {
                                spacing: 8

                                CheckRow { width: 240; text: root.say("طباعة بعد الحفظ", "Print after saving"); checked: true }
                                CheckRow { width: 240; text: root.say("الورديات", "Shifts"); note: "12"; detail: root.say("الورديات المغلقة", "Closed work shifts"); icon.name: "clock" }
                            }
                            Column {
                                spacing: 16

                                Slider { width: 280; name: "volume"; value: 0.7; valueText: Math.round(value * 100) + "%" }
                                ProgressBar { width: 280; percent: 40 }
                            }
                            FolderField { width: 220; label: root.say("المجلد", "Folder"); folder: "/tmp"; onChosen: chosen => folder = chosen }
                        }
                        Row {
                            anchors.left: parent.left
                            spacing: 16

                            TwoWaySwitch { width: 300; yesText: root.say("إظهار", "Show"); noText: root.say("إخفاء", "Hide"); checked: true }
                            TwoWaySwitch { width: 300; yesText: root.say("إظهار", "Show"); noText: root.say("إخفاء", "Hide") }
                            TwoWaySwitch { width: 300; yesText: root.say("إظهار", "Show"); noText: root.say("إخفاء", "Hide"); enabled: false }
                        }
                        Row {
                            anchors.left: parent.left
                            spacing: 16

                            TagField { width: 300; label: root.say("الأكواد", "Codes"); tags: ["6291001234567", root.say("شاي", "tea")]; onEdited: changed => tags = changed; suggest: (text, found) => found([text + "-1", text + "-2"]) }
                            ColourField { width: 200; value: 0xFF1F7A45; onEdited: changed => value = changed }
                            PicturesField { width: 340; pictures: ["/nothing.png", "/usr/share/pixmaps/debian-logo.png"]; onEdited: changed => pictures = changed }
                            AmountView { amount: 200; discount: ({ type: "Percentage", value: 10 }) }
                        }
                        PeriodField { anchors.left: parent.left; width: 600; onEdited: (start, end) => { from = start; to = end } }
                        Tabs {
                            width: parent.width
                            height: Theme.toolbarHeight + 1

                            FormTab { title: root.say("عام", "General"); icon: "sliders-horizontal" }
                            FormTab { title: root.say("الأصوات", "Sounds"); icon: "speaker-high" }
                        }
                        ChoiceBar {
                            id: choice

                            anchors.left: parent.left
                            width: 450
                            value: 1
                            options: [{ text: root.say("نشط", "Active"), value: 0 }, { text: root.say("الكل", "Both"), value: 1 }, { text: root.say("غير نشط", "Inactive"), value: 2 }]
                            onChosen: value => choice.value = value
                        }
                        Row {
                            anchors.left: parent.left
                            spacing: 32

                            Column {
                                Figure { value: 12.5 }
                                Figure { value: 7 }
                                Figure { value: 128.25 }
                                Figure { value: 45.5; struck: true; color: Theme.bad }
                                DoubleRule { width: parent.width }
                            }
                            Card { width: 300; title: root.say("مخزون منخفض", "Low stock"); badge: "6"; Label { anchors.left: parent.left; padding: 16; text: root.say("مياه شرب", "Water") } }
                            BlockedInputOverlay { blocked: true; Button { text: root.say("محجوب", "Blocked") } }
                            Item { width: 120; height: 80; AsyncLoaderView { anchors.fill: parent; pending: true; Item {} } }
                            Item { width: 240; height: 100; AsyncLoaderView { anchors.fill: parent; error: root.say("تعذّر فتح قاعدة البيانات", "The database can't be opened"); Item {} } }
                            Logo { height: 90 }
                        }
                    }
                }
            }
        }
    }

    Component {
        id: lists

        Item {
            SideMenu {
                id: side

                visible: root.part === "menu"
                anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
                userName: "salma"
                fullName: root.say("سلمى الورفلي", "Salma Alwerfalli")
                currentKey: "units"
                badges: ({ notifications: 3 })
                entries: [
                    { key: "pos", text: root.say("نقطة البيع", "Point of sale"), icon: "cash-register" },
                    { key: "notifications", text: root.say("الإشعارات", "Notifications"), icon: "bell" },
                    { key: "units", text: root.say("الوحدات", "Units"), icon: "ruler" },
                    { key: "methods", text: root.say("طرق الدفع", "Payment methods"), icon: "credit-card" }
                ]
                onEntryClicked: key => currentKey = key
            }
            Page {
                anchors { fill: parent; leftMargin: side.visible ? side.width : 0 }
                title: root.say("طرق الدفع", "Payment methods")
                menuOffered: true
                menuBadge: 3
                actions: [
                    ToolButton { text: root.say("إضافة", "Add"); icon.name: "plus" },
                    ToolButton { text: root.say("تعديل", "Edit"); icon.name: "pencil-simple"; enabled: false },
                    ToolButton { text: root.say("حذف", "Delete"); icon { name: "trash"; color: Theme.bad } }
                ]

                ViewOptionsBar {
                    id: bar

                    width: parent.width
                    selectAllOffered: true
                    viewTypes: ["list", "grid"]
                    viewType: "grid"
                    filtersOffered: true
                    onViewTypeChosen: type => viewType = type
                }
                Column {
                    id: rows

                    anchors { top: bar.bottom; left: parent.left; right: parent.right }

                    ListRow { width: parent.width; text: root.say("قطعة", "Piece"); icon.name: "money" }
                    ListRow { width: parent.width; text: root.say("كيلوجرام", "Kilogram"); highlighted: true }
                    ListRow { width: parent.width; text: root.say("جرام", "Gram"); selected: true; icon.name: "credit-card" }
                    ListRow { width: parent.width; text: root.say("لتر", "Litre"); selected: true }
                    ListRow { width: parent.width; text: root.say("متر", "Metre") }
                }
                Row {
                    anchors { top: rows.bottom; left: parent.left; right: parent.right; margins: 12 }
                    spacing: 12

                    GridCell { width: 200; height: 200; text: root.say("نقدي", "Cash"); icon.name: "money"; Icon { name: "eye"; color: Theme.soft } Icon { name: "receipt"; color: Theme.soft } }
                    GridCell { width: 200; height: 200; text: root.say("بطاقة مصرفية", "Bank card"); icon.name: "credit-card"; selected: true; Icon { name: "eye"; color: Theme.soft } }
                    GridCell { width: 200; height: 200; text: root.say("عملة أجنبية", "Foreign money"); icon.name: "coins"; warning: root.say("معطّلة", "Off") }
                    GridCell { width: 200; height: 200; text: root.say("ليبيا", "Libya") }
                    GridCell { width: 200; height: 200; text: root.say("تونس", "Tunisia"); selected: true }
                }
            }
        }
    }

    Component {
        id: table

        Rectangle {
            color: Theme.ground

            Sheet {
                anchors { fill: parent; margins: 16 }

                RecordTable {
                    anchors { fill: parent; topMargin: 8 }
                    minimumWidth: 500
                    rows: [
                        { name: root.say("زيت زيتون بكر 750 مل", "Virgin olive oil 750 ml"), quantity: 2, price: 38.5 },
                        { name: root.say("أرز بسمتي 5 كجم", "Basmati rice 5 kg"), quantity: 1, price: 62 },
                        { name: root.say("تفاح أحمر", "Red apples"), quantity: 1.35, price: 9, selected: true },
                        { name: root.say("خبز الشعير", "Barley bread"), quantity: 12, price: 1004.25, warning: root.say("غير نشط", "Inactive") },
                        { name: root.say("حليب كامل الدسم 1 لتر", "Full milk 1 l"), quantity: 120, price: 7.5, deletedAt: "2024" }
                    ]

                    TableColumn { title: "#"; width: 44; centred: true; TableCell { id: number; Label { anchors.centerIn: parent; text: number.index + 1; font.weight: Font.Bold; color: number.color } } }
                    TableColumn { key: "name"; title: root.say("الصنف", "Name"); share: 2.5 }
                    FigureColumn { key: "quantity"; title: root.say("الكمية", "Qty"); places: 3 }
                    FigureColumn { key: "price"; title: root.say("السعر", "Price"); places: 4; choice: root.say("السعر", "Price") }
                    TableColumn {
                        title: root.say("إجراءات", "Actions")
                        width: 2 * Theme.rowHeight

                        TableCell {
                            id: actions

                            Row {
                                IconButton { size: Theme.rowHeight; icon { name: "plus"; color: actions.color } text: "+" }
                                IconButton { size: Theme.rowHeight; icon { name: "trash"; color: actions.selected ? actions.color : Theme.bad } text: qsTrId("delete") }
                            }
                        }
                    }
                }
            }
        }
    }

    Component {
        id: form

        Item {
            DialogFrame {
                title: root.say("تعديل طريقة الدفع", "Edit the payment method")
                Component.onCompleted: open()
                onAccepted: busy = true

                Section { title: root.say("عنوان طريقة الدفع", "Title"); TextField { text: root.say("بطاقة مصرفية", "Bank card"); focus: true } }
                Section { title: root.say("مفتاح الاختصار", "Shortcut key"); TextField { text: "F6" } }
                Section { title: root.say("الترتيب", "Order"); TextField { content: TextField.Integer; error: root.say("الحقل مطلوب", "This field is required") } }
                Section { title: root.say("حسابات الصناديق المدعومة", "Fund accounts"); PickerField { text: root.say("2 محددة", "2 selected") } }
                Section { title: root.say("تفعيل أو تعطيل طريقة الدفع", "Use it"); TwoWaySwitch { yesText: root.say("تفعيل", "On"); noText: root.say("تعطيل", "Off"); checked: true } }
                Section { title: root.say("فتح درج النقود", "Open the drawer"); TwoWaySwitch { yesText: root.say("فتح", "Open"); noText: root.say("عدم الفتح", "Don't open") } }
                Section { title: root.say("البداية", "From"); DateTimeField { label: root.say("من", "From"); firstDate: new Date(1970, 0, 1); lastDate: new Date() } }
                Section { title: root.say("اللغة", "Language"); ComboField { label: root.say("اللغة", "Language"); model: ["a", "b"] } }
                Section { title: root.say("الوصف", "Description"); wide: true; TextArea {} }
            }
        }
    }

    Component {
        id: rowsForm

        Item {
            DialogFrame {
                title: root.say("إضافة صنف", "Add an item")
                Component.onCompleted: open()
                editor: RecordEditor { preset: ({ name: root.say("شاي", "Tea"), prices: [{ value: 12.5 }, { value: 11 }] }) }

                FormTab {
                    title: root.say("عام", "General")
                    icon: "sliders-horizontal"

                    FormRows {
                        key: "prices"
                        title: root.say("أسعار البيع", "Sale prices")
                        addText: root.say("إضافة سعر", "Add a price")
                        delegate: FormRow {
                            FormNumber { key: "value"; title: root.say("السعر", "Price"); decimals: 3; mandatory: true }
                            FormNumber { key: "least"; title: root.say("أقل سعر", "Least price"); decimals: 3 }
                            FormText { key: "note"; title: root.say("ملاحظة", "Note") }
                        }
                    }
                }
                FormTab { title: root.say("التفاصيل", "Details"); icon: "image"; FormText { key: "name"; title: root.say("الاسم", "Name") } }
            }
        }
    }

    Component {
        id: dates

        Rectangle {
            color: Theme.sheet

            DateTimeField {
                id: field

                x: 400
                y: 80
                label: root.say("التاريخ", "Date")
                firstDate: new Date(2025, 4, 5)
                lastDate: new Date(2025, 5, 20, 17, 30)
                value: new Date(2025, 4, 14, 17, 5)
                mode: root.part === "time" ? DateTimeField.Time : DateTimeField.DateAndTime
                onEdited: changed => value = changed
                Component.onCompleted: clicked()
            }
        }
    }
}
