#include "base/localetext.h"

const QStringList &supportedLocales()
{
    static const QStringList locales =
        QStringLiteral("af af_ZA ar ar_AE ar_BH ar_DZ ar_EG ar_IQ ar_JO ar_KW ar_LB ar_MA ar_OM ar_QA ar_LY ar_SY ar_SA ar_TN ar_YE "
                       "en en_AU en_US en_UK en_CA en_IE en_ZA fr_CA fr_FR fr zu")
            .split(u' ');
    return locales;
}

QLocale toQLocale(const QString &localeText)
{
    const QString fallback = QString::fromLatin1(fallbackLocale);
    QString name = fallback.section(u'_', 0, 0) == localeText ? fallback : localeText;
    if (name.endsWith(u"_UK", Qt::CaseInsensitive))
        name.replace(name.size() - 2, 2, QStringLiteral("GB"));
    return QLocale(name);
}
