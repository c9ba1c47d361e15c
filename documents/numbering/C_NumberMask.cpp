#include "C_NumberMask.h"

#include <QRegularExpression>

static QString NumberTagText(QChar letter, qsizetype width, int sequence, const TNumberTags &tags)
{
    const auto padded = [&](int number) { return QString::number(number).rightJustified(width, '0'); };
    switch (letter.unicode()) {
    case 'N':
        return padded(sequence);
    case 'M':
        return padded(tags.Warehouse);
    case 'Y':
        return QString::number(tags.Year).right(width);
    case 'W':
        return padded(tags.Month);
    case 'G':
        return tags.TargetWarehouse ? padded(*tags.TargetWarehouse) : QString();
    case 'A':
        return tags.Symbol;
    case 'O':
        return tags.ProofKind;
    case 'V':
        return tags.VatRegister;
    case 'F':
        return tags.TargetSymbol;
    case 'U':
        return tags.User;
    default:
        return padded(0);
    }
}

QString FormatNumberMask(const QString &mask, int sequence, const TNumberTags &tags)
{
    static const QRegularExpression tag(R"(%([NDMYAWOVGFU])\1*)");
    QString text;
    qsizetype done = 0;
    for (const QRegularExpressionMatch &found : tag.globalMatch(mask)) {
        text += mask.mid(done, found.capturedStart() - done);
        text += NumberTagText(found.captured(1)[0], found.capturedLength() - 1, sequence, tags);
        done = found.capturedEnd();
    }
    return text + mask.mid(done);
}

QString MaskWithoutLabel(const QString &mask)
{
    return mask.startsWith('[') ? mask.mid(mask.indexOf(']') + 1) : mask;
}
