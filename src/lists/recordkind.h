#pragma once
#include <QObject>
#include <QStringList>
#include <QUrl>
#include <qqmlintegration.h>

/// A page or dialog of a feature's QML module, "Catalogue/UnitsPage", which the layers below the features only know by name.
inline QUrl pageUrl(const QString &moduleAndFile) { return QUrl(QStringLiteral("qrc:/qt/qml/Talvoro/%1.qml").arg(moduleAndFile)); }

/// What the screens need to know of a kind of records, besides the records. Each feature says it, as in `catalogue/cataloguefeature.cpp`.
struct RecordKind
{
    Q_GADGET
    QML_VALUE_TYPE(recordKind)
    Q_PROPERTY(QString titleField MEMBER titleField)
    Q_PROPERTY(QString idField MEMBER idField)
    Q_PROPERTY(bool translated MEMBER translated)
    Q_PROPERTY(bool beginsAtEnd MEMBER beginsAtEnd)
    Q_PROPERTY(QString addRight MEMBER addRight)
    Q_PROPERTY(QString editRight MEMBER editRight)
    Q_PROPERTY(QString emptyText MEMBER emptyText)
    Q_PROPERTY(QStringList viewTypes MEMBER viewTypes)
    Q_PROPERTY(QString viewType MEMBER viewType)
    Q_PROPERTY(QUrl form MEMBER form)
    Q_PROPERTY(QUrl filterForm MEMBER filterForm)
    Q_PROPERTY(QUrl row MEMBER row)
    Q_PROPERTY(QUrl cell MEMBER cell)
    Q_PROPERTY(QUrl table MEMBER table)
    Q_PROPERTY(QUrl picker MEMBER picker)
public:
    QString titleField;                            ///< the field that names a record, or several: "firstName lastName"
    bool translated = true;                        ///< a name that is a translation key is shown and found as its translation
    bool titleIsTime = false;                      ///< a moment, which is shown and found as people write it
    QString calledText;                            ///< how a sentence names a record whose {title} alone doesn't tell what it is
    QString activeField, inactiveText;             ///< the flag of the records in use, and what is said of the others
    bool onlyActivePicked = false;                 ///< forms can't pick the others
    QStringList searchFields;                      ///< where a search looks, when that is not the title alone
    bool searchesBothWays = false;                 ///< and finds what lies in the typed text, too
    bool beginsAtEnd = false;                      ///< the latest records are the last, and what a view shows first
    QString addRight, editRight, deleteRight;      ///< names of rights; without one nobody may
    QString showRight;                             ///< to see records, also in pickers that one can do without; without one everybody may
    QString pickerAddRight;                        ///< to add a record where a form picks one, when that isn't `addRight`
    QString emptyText;                             ///< key of what stands in place of an empty list
    QStringList viewTypes{QStringLiteral("list")}; ///< what the list can be shown as
    QString viewType = QStringLiteral("list");     ///< how it is shown at first
    QVariantMap where;                             ///< what a view is narrowed to until its user says otherwise
    QStringList hiddenColumns;                     ///< of its table, at first
    QUrl form;                                     ///< the page that adds and edits a record
    QUrl filterForm;                               ///< in which the user says what a view shows, for kinds that offer it
    QString idField = QStringLiteral("id");        ///< for kinds whose records, once they are picked, carry no `id`
    QUrl row, cell;                                ///< how a list and a grid show a record whose name alone doesn't do
    QUrl table;                                    ///< the `RecordTable` of a kind that can be shown as one
    QUrl picker;                                   ///< the `RecordsView` in which forms pick a record, where that isn't a plain one

    /// What a record is called, by a function that gives its fields.
    template <class FieldOf> QString titleOf(const FieldOf &fieldOf) const
    {
        QStringList names;
        for (const QString &field : titleField.split(u' '))
            if (const QString name = fieldOf(field).toString(); !name.isEmpty())
                names.append(titleIsTime ? shownTime(name) : name);
        return names.join(u' ');
    }

private:
    static QString shownTime(const QString &stored);
};
