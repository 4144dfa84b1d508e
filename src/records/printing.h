/*
 * Describes printers, page sizes, print templates and the print stations that bring them together.
 * A station holds its printer as a complete nested value, not as a reference to another record,
 * and adds margins, font, copies and the templates it supports. A printer read from JSON is
 * finished by complete() once its fields are in.
 */
#pragma once
#include "base/fontfiles.h"
#include "records/enumtexts.h"
#include "records/field.h"

/// A printer as the operating system names it.
struct Printer
{
    QString url;
    QString name;
    QString model, location, comment;
    bool isDefault = false;
    // Stays true when the key is absent, because the field is marked Defaulted. Without that mark
    // a missing flag reads as false.
    bool available = true;
    bool operator==(const Printer &) const = default;

    void complete()
    {
        // Called by fromJson after the fields are read, so url is already set. It tests for null,
        // not for empty: a name that was given as empty text is kept.
        if (name.isNull())
            name = url;
    }

    static constexpr auto fields =
        fieldList(field("url", &Printer::url, Required), field("name", &Printer::name), field("model", &Printer::model),
                  field("location", &Printer::location), field("comment", &Printer::comment), field("default", &Printer::isDefault),
                  field("available", &Printer::available, Defaulted));
};

enum class PageSize { A4Portrait, Roll80 };
template <> struct EnumTexts<PageSize>
{
    static constexpr std::array texts{"a4Portrait", "roll80"};
    // Gives this enum a fallback value where others here state a refusal text.
    static constexpr auto fallback = PageSize::Roll80; // older databases also say "role80"
};

enum class PrintTemplate { Invoice, Voucher, Report, KitchenTicket };
template <> struct EnumTexts<PrintTemplate>
{
    static constexpr std::array texts{"invoice", "voucher", "report", "kitchenTicket"};
    static constexpr const char *refusal = "supportedTemplates not supported";
};

/// A place in the shop that prints, with the layout used there.
struct PrintStation : BaseRecord
{
    QString name;
    // Read and written whole, so a station keeps the printer's url, name and other details as they
    // were when it was saved.
    Maybe<Printer> printer;
    QString fontFamily = standardFont();
    // Missing margins, font factor and copies keep these initial values when read from JSON, so a
    // station without "copies" prints one.
    double left = 0, right = 0, top = 0, bottom = 0; ///< page margins
    QList<PrintTemplate> supportedTemplates;
    PageSize pageSize = PageSize::Roll80;
    double fontFactor = 1;
    int copies = 1;
    Qt::LayoutDirection direction = Qt::LeftToRight;
    QString header, footer;
    bool operator==(const PrintStation &) const = default;

    static constexpr const char *table = "PrintStations";
    static constexpr const char *editText = "edit PrintStations";
    static constexpr const char *notFoundText = "PrintStation not found";
    static constexpr std::array usedBy{Place{"Settings", "defaultPrintStation"}};
    static constexpr const char *inUseText = "following_print_stations_are_in_use";
    static constexpr std::array linkedFrom{Place{"ItemPrinters", "printerId"}};
    // supportedTemplates is Required, so a station without that key is refused, while an empty
    // list is accepted because it is not null. Its entries are kept in rows of PrintTemplates that
    // point back through printStationId.
    static constexpr auto fields = storedFields(
        field("name", &PrintStation::name, Required), field("printer", &PrintStation::printer),
        field("fontFamily", &PrintStation::fontFamily), field("left", &PrintStation::left), field("right", &PrintStation::right),
        field("top", &PrintStation::top), field("bottom", &PrintStation::bottom),
        rows("supportedTemplates", &PrintStation::supportedTemplates, "PrintTemplates", "printStationId", "template", Required | RowIds),
        field("pageSize", &PrintStation::pageSize), field("fontFactor", &PrintStation::fontFactor), field("copies", &PrintStation::copies),
        field("direction", &PrintStation::direction), field("header", &PrintStation::header), field("footer", &PrintStation::footer));
};
