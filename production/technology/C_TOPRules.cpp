#include "C_TOPRules.h"

#include <QRegularExpression>

TDecimal OperationHours(const TDecimal &norm, const TDecimal &input, const TDecimal &pieces, const TDecimal &setUp)
{
    return (norm * input * pieces + setUp).Rounded(6);
}

TCurrency OperationValue(const TDecimal &hours, const TDecimal &rate)
{
    return hours * rate;
}

int NextOperationNumber(int highest)
{
    return (highest + 5) / 5 * 5;
}

QString OperationNumberText(const QString &former, int number)
{
    static const QRegularExpression digit("[0-9]");
    return QString(former).remove(digit) + QString::number(number).rightJustified(3, u'0');
}

TOperationInput OperationInputOf(const QString &normUnit)
{
    static const QStringList hours{"", "rbh", "h", "godz"};
    static const QHash<QString, TOperationInput> inputs{{"", oiTime}, {"m2", oiArea}, {"t", oiMass}, {"szt", oiPieces}};
    const QString unit = normUnit.toLower();
    return hours.contains(unit.section(u'/', 0, 0)) ? inputs.value(unit.section(u'/', 1), oiOther) : oiOther;
}
