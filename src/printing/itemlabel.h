#pragma once
#include "printing/paperframe.h"
#include "records/catalogue.h"
#include "records/userprefsstate.h"

/// What a label can say of an item.
struct LabelContent
{
    QString name;
    QString code;
    Maybe<ItemPrice> price;
};

/// A label as large as the settings say, which also choose what stands on it. It is always one page: where it is too small for
/// everything, everything gets smaller.
paper::Printout itemLabel(const LabelContent &content, const ItemLabelSettings &settings, const PaperFrame &frame);
