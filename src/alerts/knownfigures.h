#pragma once
#include "records/permissions.h"
#include <QString>
#include <array>

// A notification is written once and read by users with different rights. So a figure in its text stands behind a sign that nobody
// sees, which tells who may know it.

struct FigureSign
{
    PermissionKey right;
    char16_t sign;
};
inline constexpr std::array figureSigns{FigureSign{PermissionKey::canShowClientsBalance, u'\u2063'},
                                        FigureSign{PermissionKey::canShowQuantities, u'\u2064'}};

/// The figure as `Translator::filled` takes it.
inline QString figureFor(PermissionKey right, const QString &figure)
{
    for (const FigureSign &known : figureSigns)
        if (known.right == right)
            return known.sign + figure;
    return figure;
}

/// The text without the figures that somebody may not know.
template <class HasPermission> QString withKnownFigures(QString text, HasPermission hasPermission)
{
    for (const FigureSign &known : figureSigns)
        for (qsizetype at = 0; !hasPermission(known.right) && (at = text.indexOf(known.sign, at)) >= 0; ++at)
            text.replace(at, std::max<qsizetype>(text.indexOf(u'\u2069', at) - at, 1), u'…');
    return text;
}
