/*
 * Holds two stored records about scales, each with its table name, message and field list.
 * `LabelScale` is plain data from which `readScaleLabel` takes a scanned label apart. `SmartScale`
 * tells how to reach a scale that sends its weight, and its `complete()` makes the fields agree
 * with the type.
 */
#pragma once
#include "records/enumtexts.h"
#include "records/field.h"
#include <optional>

/// How a scale that prints labels lays out the barcodes of weighed goods.
struct LabelScale : BaseRecord
{
    QString name;
    QString url;
    // Counts the check digit but not the signs "-" and "." of the pattern: the default pattern
    // gives 3 + 4 + 5 + 1 = 13. A code of another length is not read as a label.
    int barcodeLength = 13;
    QString prefix = QStringLiteral("999");
    // By this default, 9990042012345 has the item code 0042 and the quantity 01.234.
    QString pattern = QStringLiteral("999-cccc-qq.qqq-x"); ///< prefix, item code, quantity, check digit; see `records/scalelabel.h`
    // Makes the item code 42 out of 0042. A code of zeros alone becomes empty, and then the label
    // is not read.
    bool removeZerosFromCode = true;
    bool isActive = true;
    QString description;
    bool operator==(const LabelScale &) const = default;

    static constexpr const char *table = "LabelScales";
    static constexpr const char *notFoundText = "Scale not found";
    static constexpr auto fields =
        storedFields(field("name", &LabelScale::name, Required), field("url", &LabelScale::url),
                     field("barcodeLength", &LabelScale::barcodeLength, Required), field("prefix", &LabelScale::prefix, Required),
                     field("pattern", &LabelScale::pattern, Required), field("removeZerosFromCode", &LabelScale::removeZerosFromCode),
                     field("isActive", &LabelScale::isActive), field("description", &LabelScale::description));
};

enum class SmartScaleType { Server, Bluetooth, Serial };
template <> struct EnumTexts<SmartScaleType>
{
    static constexpr std::array texts{"server", "bluetooth", "serial"};
    static constexpr auto fallback = SmartScaleType::Bluetooth;
};

/// A scale that sends its weight to the till. Only the two fields of its type hold something.
struct SmartScale : BaseRecord
{
    QString name;
    SmartScaleType type = SmartScaleType::Bluetooth;
    QString url; ///< of the scale server
    std::optional<int> scaleId;
    QString address, notifyUUID; ///< Bluetooth
    QString port;
    std::optional<int> baudRate;
    bool operator==(const SmartScale &) const = default;

    void complete()
    {
        // A field of another type becomes null; one of the scale's own type is at least an empty
        // text that is not null. With type `Serial`, `url` is cleared and a null `port` becomes
        // "".
        const auto hold = [this](SmartScaleType owner, QString &text) {
            text = type != owner ? QString() : text.isNull() ? QStringLiteral("") : text;
        };
        hold(SmartScaleType::Server, url);
        hold(SmartScaleType::Bluetooth, address);
        hold(SmartScaleType::Bluetooth, notifyUUID);
        hold(SmartScaleType::Serial, port);
        // A server scale without an id gets 1, and the other types lose theirs. `baudRate` follows
        // the same rule with 9600 for serial scales.
        scaleId = type == SmartScaleType::Server ? std::optional(scaleId.value_or(1)) : std::nullopt;
        baudRate = type == SmartScaleType::Serial ? std::optional(baudRate.value_or(9600)) : std::nullopt;
    }

    static constexpr const char *table = "SmartScales";
    static constexpr const char *notFoundText = "Scale not found";
    static constexpr auto fields = storedFields(field("name", &SmartScale::name), field("type", &SmartScale::type),
                                                field("url", &SmartScale::url), field("scaleId", &SmartScale::scaleId),
                                                field("address", &SmartScale::address), field("notifyUUID", &SmartScale::notifyUUID),
                                                field("port", &SmartScale::port), field("baudRate", &SmartScale::baudRate));
};
