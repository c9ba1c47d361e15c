#include "C_KRzRules.h"

#include "platform/data/Formats.h"
#include "platform/forms/TFormValue.h"

static TDecimal Within(const TDecimal &lowest, const TDecimal &value, const TDecimal &highest)
{
    return value < lowest ? lowest : value > highest ? highest : value;
}

TSettlement SettlePieces(const TSettledPosition &position, const TDecimal &pieces)
{
    const TDecimal settled = Within(-position.SeriesDone, pieces, position.Series - position.SeriesDone);
    const TDecimal back = -position.HoursDone.Rounded(2), rest = position.Pool.Rounded(2) + back;
    if (settled.IsZero())
        return {};
    if (position.SeriesDone + settled == position.Series)
        return {settled, rest};
    if ((position.SeriesDone + settled).IsZero())
        return {settled, back};
    const TDecimal hours = (position.Pool.Rounded(2) * settled.DividedBy(position.Series, 4)).Rounded(2);
    return {settled, Within(back, hours, rest)};
}

TDecimal SettleHours(const TSettledPosition &position, const TDecimal &pieces, const TDecimal &hours)
{
    const TDecimal done = position.SeriesDone + pieces, back = -position.HoursDone.Rounded(2);
    if (!pieces.IsZero() && (done == position.Series || done.IsZero()))
        return SettlePieces(position, pieces).Hours;
    return position.Series.IsZero() ? hours : Within(back, hours, position.Pool.Rounded(2) + back);
}

std::optional<TDecimal> PiecesTyped(const TSettledPosition &position, const QString &text)
{
    const bool isShare = text.contains(u'%');
    QString number = text;
    number.remove(QChar(u'%')).remove(QChar(u'h'), Qt::CaseInsensitive);
    const QVariant read = number.contains(u':') ? ReadDuration(number, "TH#n") : ReadTyped(number.trimmed(), ekNumber);
    const TDecimal value = read.value<TDecimal>().Rounded(4);
    const TDecimal least = TDecimal::FromUnits(1, 4), near = TDecimal::FromUnits(99, 4);
    if (position.Pool.Abs() < least || position.Series.Abs() < least)
        return {};
    const TDecimal left = position.Series - position.SeriesDone;
    if (isShare)
        return value >= 100 ? left : (value.DividedBy(100, 4) * left).Rounded(4);
    if (value > 0 && (value - position.HoursToDo).Abs() <= near)
        return left;
    if (value < 0 && (value + position.HoursDone).Abs() <= near)
        return -position.SeriesDone;
    return (value.DividedBy(position.Pool, 4) * position.Series).Rounded(4);
}
