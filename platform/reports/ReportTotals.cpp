#include "ReportTotals.h"

#include "platform/data/Formats.h"

namespace {

constexpr int AveragePlaces = 4;

}

void TAccumulator::Add(const QVariant &value, bool extremes)
{
    if (!value.isValid() || value.isNull())
        return;
    ++Count;
    if (const auto number = ToDecimal(value))
        Sum += *number;
    if (!extremes)
        return;
    if (!Least.isValid() || CompareValues(value, Least) < 0)
        Least = value;
    if (!Greatest.isValid() || CompareValues(value, Greatest) > 0)
        Greatest = value;
}

void TAccumulator::Join(const TAccumulator &other)
{
    if (other.Count == 0)
        return;
    Sum += other.Sum;
    Count += other.Count;
    if (!other.Least.isValid())
        return;
    if (!Least.isValid() || CompareValues(other.Least, Least) < 0)
        Least = other.Least;
    if (!Greatest.isValid() || CompareValues(other.Greatest, Greatest) > 0)
        Greatest = other.Greatest;
}

QVariant TAccumulator::Result(const QString &function) const
{
    if (function == QLatin1String("COUNT"))
        return Count;
    if (function == QLatin1String("SUM"))
        return QVariant::fromValue(Sum);
    if (function == QLatin1String("MIN"))
        return Least;
    if (function == QLatin1String("MAX"))
        return Greatest;
    return Count == 0 ? QVariant()
                      : QVariant::fromValue(Sum.DividedBy(TDecimal(Count), std::max(Sum.Scale(), AveragePlaces)));
}

int TReportTotals::Add(const QString &function, const QString &argument, const TReportBand *data, TTotalScope scope,
                       const TReportBand *since, IReportValues &values)
{
    auto sums = std::find_if(FSums.begin(), FSums.end(),
                             [&](const TSums &s) { return s.Data == data && s.Source == argument; });
    if (sums == FSums.end()) {
        // Without an argument rows are counted.
        TReportExpression expression(argument.isEmpty() ? QStringLiteral("1") : argument, values);
        sums = FSums.insert(FSums.end(), TSums{data, argument, std::move(expression)});
    }
    sums->Extremes |= function == QLatin1String("MIN") || function == QLatin1String("MAX");
    FTotals.push_back({function, size_t(sums - FSums.begin()), scope, since});
    if (scope == TTotalScope::Band)
        sums->Since[since] = {};
    return int(FTotals.size()) - 1;
}

QVariant TReportTotals::Value(int index, bool withHeld) const
{
    const TTotal &total = FTotals[index];
    const TSums &sums = FSums[total.Sums];
    if (total.Scope == TTotalScope::Band)
        return sums.Since.value(total.Since).Result(total.Function);
    TAccumulator all = total.Scope == TTotalScope::Page ? sums.Page : sums.Report;
    if (withHeld) {
        for (const TAccumulator &part : sums.Held)
            all.Join(part);
        all.Join(sums.Row);
    }
    return all.Result(total.Function);
}

void TReportTotals::Count(const TReportBand *data, IReportValues &values)
{
    FCounted = true;
    for (TSums &sums : FSums) {
        if (sums.Data != data)
            continue;
        const QVariant value = sums.Argument.Value(values);
        sums.Row.Add(value, sums.Extremes);
        for (TAccumulator &since : sums.Since)
            since.Add(value, sums.Extremes);
    }
}

void TReportTotals::Begin(const TReportBand *band)
{
    for (TSums &sums : FSums)
        if (const auto since = sums.Since.find(band); since != sums.Since.end())
            *since = {};
}

void TReportTotals::BeginPage()
{
    for (TSums &sums : FSums)
        sums.Page = {};
}

void TReportTotals::Placed()
{
    for (TSums &sums : FSums)
        sums.Held.back().Join(std::exchange(sums.Row, {}));
}

int TReportTotals::Divide()
{
    for (TSums &sums : FSums)
        sums.Held.emplace_back();
    return FSums.empty() ? 0 : int(FSums.front().Held.size()) - 1;
}

void TReportTotals::Settle(int parts)
{
    for (TSums &sums : FSums) {
        const auto end = sums.Held.begin() + std::min(parts, int(sums.Held.size()));
        for (auto part = sums.Held.begin(); part != end; ++part) {
            sums.Report.Join(*part);
            sums.Page.Join(*part);
        }
        sums.Held.erase(sums.Held.begin(), end);
        if (sums.Held.empty())
            sums.Held.emplace_back();
    }
}
