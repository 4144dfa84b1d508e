/*
 * Describes the records behind the shop's reminders: shortages, alerts, notifications with their
 * actions, and automated reports with their recipients. They hold data and no behaviour; their
 * field lists say how they are stored and which values may not be absent. The enums pair each
 * value with its text by position, so a new value needs a text at the same place. Dates without a
 * value are written as null, which matters for the required ones.
 */
#pragma once
#include "base/json.h"
#include "records/people.h"
#include "records/reportkind.h"
#include <QStringList>
#include <QTime>

// What the shop must not forget: shortages, alerts, notifications and reports sent by themselves.

/// Something that is running out and has to be bought.
struct Shortage : BaseRecord
{
    QString title;
    QString description;
    // Starts invalid and would be written as null, which is refused on reading. Whoever makes a
    // shortage must therefore set it.
    QDateTime updatedAt;
    // Required as well, but when read from JSON a user object with an id is enough.
    User updatedBy;
    bool operator==(const Shortage &) const = default;

    static constexpr const char *table = "Shortages";
    static constexpr const char *notFoundText = "shortage not found";
    static constexpr auto fields =
        storedFields(field("title", &Shortage::title, Required), field("description", &Shortage::description),
                     field("updatedAt", &Shortage::updatedAt, Required), reference("updatedBy", &Shortage::updatedBy, Required));
};

enum class AlertType { TimeBased, ValueBased };
template <> struct EnumTexts<AlertType>
{
    // The numeric reading relies on this order too: 0 is TimeBased and 1 is ValueBased.
    static constexpr std::array texts{"timeBased", "valueBased"};
    static constexpr bool anyCase = true;
    static constexpr const char *refusal = "Invalid alert type";
};

enum class AlertCategory { Expiration, PaymentDue, StockLevel, DebitLevel, Custom };
template <> struct EnumTexts<AlertCategory>
{
    static constexpr std::array texts{"expiration", "paymentDue", "stockLevel", "debitLevel", "custom"};
    static constexpr bool anyCase = true;
    static constexpr const char *refusal = "Invalid alert category";
};

enum class AlertReferenceType { Item, Client, Bill };
template <> struct EnumTexts<AlertReferenceType>
{
    static constexpr std::array texts{"item", "client", "bill"};
    static constexpr bool anyCase = true;
    static constexpr const char *refusal = "Invalid reference type";
};

/// A reminder that becomes a notification at a time, or when a watched value reaches a limit.
struct Alert : BaseRecord
{
    QString title;
    QString description;
    AlertType type = AlertType::TimeBased;
    AlertCategory category = AlertCategory::Custom;
    // Held as plain texts without the id mark, so reading does not check that they are ids. What
    // kind of record they name is given by referenceType.
    QStringList referenceIds;
    std::optional<AlertReferenceType> referenceType;
    // Optional, so that a limit of 0 can be told from no limit at all.
    std::optional<double> triggerValue;
    // Invalid until set, and then written as null.
    QDateTime triggerDate;
    bool isEvaluated = false; ///< it has fired
    // True for an alert made in code. One read from JSON without this key gets false, because its
    // field is not marked Defaulted.
    bool isActive = true;
    // Taken when the object is constructed, so the required field has a value from the start. It
    // also means that two alerts built at different moments compare unequal even if nothing else
    // differs.
    QDateTime createdAt = QDateTime::currentDateTime(); ///< or saved last
    bool operator==(const Alert &) const = default;

    static constexpr const char *table = "Alerts";
    static constexpr const char *editText = "edit Alerts";
    static constexpr const char *notFoundText = "Alert not found";
    static constexpr auto fields = storedFields(field("title", &Alert::title, Required), field("description", &Alert::description),
                                                field("type", &Alert::type, Required), field("category", &Alert::category, Required),
                                                field("referenceIds", &Alert::referenceIds), field("referenceType", &Alert::referenceType),
                                                field("triggerValue", &Alert::triggerValue), field("triggerDate", &Alert::triggerDate),
                                                field("isEvaluated", &Alert::isEvaluated), field("isActive", &Alert::isActive),
                                                field("createdAt", &Alert::createdAt, Required));
};

enum class NotificationActionType { Navigate, OpenUrl };
template <> struct EnumTexts<NotificationActionType>
{
    // The second text is "openURL", not the enumerator's spelling, so texts cannot be derived from
    // the names here.
    static constexpr std::array texts{"navigate", "openURL"};
    static constexpr bool anyCase = true;
    static constexpr const char *refusal = "Invalid NotificationActionType";
};

struct NotificationAction
{
    QString title;
    NotificationActionType type = NotificationActionType::Navigate;
    // Starts as an empty object, not null, and keeps that when the key is absent. Its content is
    // passed through as it is, so code that uses "route", "ids" or "url" has to check for them
    // itself.
    Json payload = Json::Object{}; ///< "route" and "ids", or "url"
    bool operator==(const NotificationAction &) const = default;

    static constexpr auto fields =
        fieldList(field("title", &NotificationAction::title, Required), field("type", &NotificationAction::type, Required),
                  field("payload", &NotificationAction::payload));
};

struct Notification : BaseRecord
{
    QString title;
    QString body;
    // An invalid date stands for "not yet" here and in seen, and is written as null, so no
    // separate flag is needed.
    QDateTime read; ///< when someone opened it
    QDateTime seen; ///< when the list was first opened with it
    // Neither required nor preset, unlike the one in Alert; it stays invalid unless the maker of
    // the notification sets it.
    QDateTime createdAt;
    // Title and type are required in each action, so one action without them makes fromJson refuse
    // the whole notification.
    QList<NotificationAction> actions;
    bool operator==(const Notification &) const = default;

    static constexpr const char *table = "Notifications";
    static constexpr const char *notFoundText = "notification not found";
    static constexpr auto fields = storedFields(field("title", &Notification::title, Required), field("body", &Notification::body),
                                                field("read", &Notification::read), field("seen", &Notification::seen),
                                                field("createdAt", &Notification::createdAt), field("actions", &Notification::actions));
};

enum class AutomatedReportType { Scheduled, ShiftBased };
template <> struct EnumTexts<AutomatedReportType>
{
    static constexpr std::array texts{"scheduled", "shiftBased"};
    static constexpr bool anyCase = true;
    static constexpr const char *refusal = "Invalid AutomatedReportType";
};

struct AutomatedReportRecipient
{
    // Free text and not an enum: reading accepts other words too, without refusing them.
    QString type; ///< "email", "whatsapp" or "telegram"
    QString value;
    bool operator==(const AutomatedReportRecipient &) const = default;

    static constexpr const char *table = "AutomatedReportRecipients";
    static constexpr auto fields =
        fieldList(field("type", &AutomatedReportRecipient::type), field("value", &AutomatedReportRecipient::value));
};

/// Reports that are sent every day at a time, or whenever a shift is closed.
struct AutomatedReport : BaseRecord
{
    // Not a required field, so a report read without a type counts as Scheduled.
    AutomatedReportType type = AutomatedReportType::Scheduled;
    QString title;
    QString description;
    // Stored by name, so an entry renamed in ReportKind would no longer match the reports saved
    // here.
    QList<ReportKind> reports;
    // Kept to the minute, as JSON times are written without seconds. It may stay invalid, for
    // instance when a report follows shifts, and is then written as null.
    QTime scheduleTime;
    bool isActive = true;
    QList<AutomatedReportRecipient> recipients;
    QString messageTitle, messageContent;
    bool operator==(const AutomatedReport &) const = default;

    static constexpr const char *table = "AutomatedReports";
    static constexpr const char *editText = "edit AutomatedReports";
    static constexpr const char *notFoundText = "AutomatedReport not found";
    // Only the title is required. The recipients are child rows tied to their report by
    // automatedReportId, in the table that AutomatedReportRecipient names.
    static constexpr auto fields =
        storedFields(field("type", &AutomatedReport::type), field("title", &AutomatedReport::title, Required),
                     field("description", &AutomatedReport::description), field("reports", &AutomatedReport::reports),
                     field("scheduleTime", &AutomatedReport::scheduleTime), field("isActive", &AutomatedReport::isActive),
                     children("recipients", &AutomatedReport::recipients, "automatedReportId"),
                     field("messageTitle", &AutomatedReport::messageTitle), field("messageContent", &AutomatedReport::messageContent));
};
