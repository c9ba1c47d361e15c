#include "TEditMask.h"

TEditMask::TEditMask(const QString &mask)
{
    QChar letterCase;
    for (qsizetype i = 0; i < mask.size(); ++i) {
        const QChar code = mask[i];
        if (code == u';') {
            FStoresSigns = mask.mid(i + 1, 1) != u"0";
            break;
        }
        if (code == u'\\' && i + 1 < mask.size())
            FPlaces += {mask[++i], true};
        else if (code == u'<' || code == u'>')
            letterCase = code == u'>' && i > 0 && mask[i - 1] == u'<' ? QChar() : code;
        else if (code != u'!')
            FPlaces += {code, !QStringView(u"09#LlAaCc").contains(code), letterCase};
    }
}

bool TEditMask::TPlace::Takes(QChar typed) const
{
    switch (Code.toLower().unicode()) {
    case u'l':
        return typed.isLetter();
    case u'a':
        return typed.isLetterOrNumber();
    case u'c':
        return true;
    default:
        return typed.isDigit() || (Code == u'#' && (typed == u'+' || typed == u'-'));
    }
}

std::optional<QString> TEditMask::Fit(QStringView text, bool withSigns) const
{
    if (text.isEmpty())
        return QString();
    QString fitted;
    for (const TPlace &place : FPlaces) {
        const bool isTyped = !text.isEmpty() && (place.IsSign ? text[0] == place.Code : place.Takes(text[0]));
        if (place.IsSign) {
            if (withSigns)
                fitted += place.Code;
        } else if (isTyped) {
            fitted += place.Case == u'>' ? text[0].toUpper() : place.Case == u'<' ? text[0].toLower() : text[0];
        } else if (place.Code == u'0' || place.Code.isUpper()) {
            return {};
        }
        text = text.mid(isTyped);
    }
    return text.isEmpty() ? std::optional(fitted) : std::nullopt;
}

QString TEditMask::Pattern() const
{
    QString pattern;
    for (const TPlace &place : FPlaces)
        pattern += place.Code;
    return pattern;
}
