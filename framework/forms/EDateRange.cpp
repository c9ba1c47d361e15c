#include "EDateRange.h"

#include "framework/props/Dates.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TFormView.h"

namespace {

enum TRangeKind { rkDates, rkMonth, rkQuarter, rkYear };

/// The range as the pages of the dialog have it: month, quarter and year on one side, the dates that follow from those
/// of the page in front on the other.
class TChosenRange
{
public:
    TChosenRange(int kind, const TDateRange &dates) : Kind(kind), Dates(dates) { TakeNumbers(); }

    void Compute()
    {
        if (Year == 0)
            Year = QDate::currentDate().year();
        if (Kind == rkMonth)
            Dates = MonthRange(Month, Year);
        else if (Kind == rkQuarter)
            Dates = QuarterRange(Quarter, Year);
        else if (Kind == rkYear)
            Dates = YearRange(Year);
        if (Kind != rkMonth || Month > 0) // without a month it is the whole year
            TakeNumbers();
    }

    void SetToday()
    {
        Dates.From = Dates.To = QDate::currentDate();
        TakeNumbers();
        Compute();
    }

    QString Title() const
    {
        static const char *const romanNumerals[] = {"I", "II", "III", "IV"};
        const QString start = "Wybierz zakres dat ... ";
        if (Kind == rkDates)
            return start + " od daty do daty";
        if (Kind == rkMonth && Month > 0) // in the genitive, as it stands in a date
            return start + QString(" w przeciągu %1 %2 roku").arg(QLocale().monthName(Month)).arg(Year);
        if (Kind == rkQuarter)
            return start + QString(" w przeciągu %1 kwartału %2 roku").arg(romanNumerals[Quarter - 1]).arg(Year);
        return start + QString(" w przeciągu całego %1 roku").arg(Year);
    }

    int Kind;
    TDateRange Dates;
    int Month = 0, Quarter = 0, Year = 0;

private:
    /// The other pages go on from the dates chosen on this one.
    void TakeNumbers()
    {
        if (!Dates.From.isValid())
            return;
        Month = Dates.From.month();
        Quarter = QuarterOf(Dates.From);
        Year = Dates.From.year();
    }
};

TChoices ChoicesOf(const QList<TNumberedText> &list)
{
    TChoices choices;
    for (const TNumberedText &line : list)
        choices += {line.Number, line.Text, {}};
    return choices;
}

} // namespace

bool EDateRangeExecute(const QString &caption, int &kind, QDate &from, QDate &to)
{
    const QDate today = QDate::currentDate();
    TChosenRange range(qBound(0, kind, 3), {from.isValid() ? from : today, to.isValid() ? to : today});
    range.Compute(); // the dates given may be any within the month
    const auto compute = [&] { range.Compute(); };
    const TFormElement now = Button("Dzisiaj", [&] { range.SetToday(); });
    const auto year = [&](const QString &title) {
        return Input(range.Year, title).Choices(ChoicesOf(FillYearList(10, 10, true, range.Year))).OnChange(compute);
    };
    const auto month =
        Input(range.Month, "Zakres obejmujący miesiąc...").Choices(ChoicesOf(FillMonthList())).OnChange(compute);
    const auto quarter =
        Input(range.Quarter, "Zakres obejmujący kwartał...").Choices(ChoicesOf(FillQuarterList())).OnChange(compute);

    TFormDialog dialog(caption);
    dialog.SetForm(Form{
        Text([&] { return range.Title(); }).Heading(),
        Pages{
            Page("Dokładne &daty", Input(range.Dates.From, "Od daty...").Required().OnChange(compute),
                 Input(range.Dates.To, "do daty...").Required(), now),
            Page("w przeciągu &miesiąca", month, year("w roku..."), now),
            Page("w przeciągu &kwartału", quarter, year("w roku..."), now),
            Page("w przeciągu &roku", year("Zakres obejmujący rok..."), now),
        }
            .Current(range.Kind)
            .OnChange(compute),
        Text([&] { return FormatDateRange(range.Dates.From, range.Dates.To); }),
    });
    dialog.View()->PageIsChoice = true;
    dialog.AddButton("Wybierz", mrOk);
    dialog.AddButton("&Anuluj", mrCancel);
    if (dialog.exec() != mrOk)
        return false;
    kind = range.Kind;
    std::tie(from, to) = std::minmax(range.Dates.From, range.Dates.To);
    return true;
}
