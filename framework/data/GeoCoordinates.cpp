#include "GeoCoordinates.h"

#include "platform/data/Formats.h"

static QString DegreesText(qint64 seconds, QChar hemisphere, const QString &separator)
{
    const auto part = [](qint64 number, const char *sign) {
        return QStringLiteral("%1").arg(number, 2, 10, QChar('0')) + sign;
    };
    QStringList parts{part(seconds / 3600, "°"), part(seconds / 60 % 60, "'")};
    if (seconds % 60)
        parts += part(seconds % 60, "''");
    parts += hemisphere;
    return parts.join(separator);
}

QString FormatGeoCoordinate(bool longitude, TGeoFormat format, const TDecimal &degrees)
{
    const QChar hemisphere = degrees.Sign() > 0 ? (longitude ? 'E' : 'N') : (longitude ? 'W' : 'S');
    const qint64 seconds = (degrees.Abs() * 3600).Rounded(0).ToInt64();
    const QString decimal = FormatNumber("##0.000000", degrees) + "°";
    switch (format) {
    case gfNumber:
        return degrees.Trimmed().ToString();
    case gfDegreesSpaced:
        return DegreesText(seconds, hemisphere, " ");
    case gfDegrees:
        return DegreesText(seconds, hemisphere, "");
    case gfDegreesAndDecimal:
        return DegreesText(seconds, hemisphere, " ") + "  (" + decimal + ')';
    case gfDegreesAndDecimalTight:
        return DegreesText(seconds, hemisphere, "") + "  (" + decimal + ')';
    case gfDecimal:
        return decimal;
    case gfFileName:
        return QStringLiteral("%1_%2_%3_%4")
            .arg(seconds / 3600)
            .arg(seconds / 60 % 60)
            .arg(seconds % 60)
            .arg(hemisphere);
    }
    return {};
}

std::optional<TDecimal> ParseGeoCoordinate(const QString &text, bool longitude)
{
    // Degrees, minutes and seconds by their signs or with "_" between, the hemisphere, and perhaps the decimal form.
    static const QRegularExpression pattern(
        QStringLiteral(R"re(^([-+]?\d+(?:[.,]\d+)?)\s*[°_]?\s*(?:(\d+(?:[.,]\d+)?)\s*(?:['′](?!')|_)\s*)?)re"
                       R"re((?:(\d+(?:[.,]\d+)?)\s*(?:''|"|″|_)\s*)?([NSEW]?)\s*(?:\(.*\))?$)re"),
        QRegularExpression::CaseInsensitiveOption);
    const auto found = pattern.match(text.simplified());
    const auto number = [&](int group) { return ParseNumber(found.captured(group)).value_or(TDecimal()); };
    if (!found.hasMatch() || number(2) >= 60 || number(3) >= 60)
        return std::nullopt;
    const QString hemisphere = found.captured(4).toUpper();
    if (!QString(longitude ? "EW" : "NS").contains(hemisphere))
        return std::nullopt;
    const TDecimal size = number(1).Abs() + (number(2) * 60 + number(3)).DividedBy(3600, 10);
    if (size > (longitude ? 180 : 90))
        return std::nullopt;
    const bool negative = found.captured(1).startsWith('-') != (hemisphere == u"S" || hemisphere == u"W");
    return (negative ? -size : size).Rounded(6);
}
