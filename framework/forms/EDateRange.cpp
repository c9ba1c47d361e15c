#include "EDateRange.h"

#include "framework/props/JClasses.h"
#include "platform/forms/TFormDialog.h"

namespace {

enum TRangeKind { rkDates, rkMonth, rkQuarter, rkYear };

const char *const RomanNumerals[] = {"I", "II", "III", "IV"};

/// The span as the pages of the dialog have it: every page has its own numbers, the dates follow from those in front.
class TDateRange
{
public:
    TDateRange(int kind, QDate from, QDate to) : Kind(kind), From(from), To(to) { TakeNumbers(); }

    /// After another page or number.
    void Compute()
    {
        switch (Kind) {
        case rkMonth:
            SetMonths(Month ? Month : 1, Month ? 1 : 12);
            break;
        case rkQuarter:
            SetMonths(3 * Quarter - 2, 3);
            break;
        case rkYear:
            SetMonths(1, 12);
            break;
        }
    }

    void SetToday()
    {
        From = To = QDate::currentDate();
        TakeNumbers();
        Compute();
    }

    QString Title() const
    {
        const QString start = QStringLiteral("Wybierz zakres dat ... ");
        switch (Kind) {
        case rkMonth:
            if (Month == 0)
                break;
            // The month's name as it stands in a date: "marca".
            return start + QStringLiteral(" w przeciągu %1 %2 roku").arg(QLocale().monthName(Month)).arg(Year);
        case rkQuarter:
            return start + QStringLiteral(" w przeciągu %1 kwartału %2 roku")
                               .arg(QString::fromLatin1(RomanNumerals[Quarter - 1]))
                               .arg(Year);
        case rkDates:
            return start + QStringLiteral(" od daty do daty");
        }
        return start + QStringLiteral(" w przeciągu całego %1 roku").arg(Year);
    }

    QString Span() const
    {
        const auto text = [](QDate date) { return QLocale().toString(date, QStringLiteral("d MMMM yyyy")); };
        return From == To ? text(From) : QStringLiteral("Od %1 do %2").arg(text(From), text(To));
    }

    int Kind;
    QDate From, To;
    int Month = 1, Quarter = 1, Year = 2000;

private:
    void TakeNumbers()
    {
        Month = From.month();
        Quarter = (Month - 1) / 3 + 1;
        Year = From.year();
    }

    void SetMonths(int first, int count)
    {
        From = QDate(Year, first, 1);
        To = From.addMonths(count).addDays(-1);
    }
};

TChoices Months()
{
    TChoices months = {{0, QStringLiteral("-"), {}}};
    for (int month = 1; month <= 12; ++month)
        months += {month, QLocale().standaloneMonthName(month), {}};
    return months;
}

TChoices Quarters()
{
    const auto name = [](int month) { return QLocale().standaloneMonthName(month, QLocale::ShortFormat); };
    TChoices quarters;
    for (int quarter = 1; quarter <= 4; ++quarter)
        quarters +=
            {quarter,
             QStringLiteral("%1     %2 - %3")
                 .arg(QString::fromLatin1(RomanNumerals[quarter - 1]), name(3 * quarter - 2), name(3 * quarter)),
             {}};
    return quarters;
}

/// Ten years around today, and the one that is chosen.
TChoices Years(int chosen)
{
    const int now = QDate::currentDate().year();
    TChoices years;
    for (int year = qMin(now - 10, chosen); year <= qMax(now + 10, chosen); ++year)
        years += {year, QStringLiteral("rok %1").arg(year), {}};
    return years;
}

} // namespace

bool EDateRangeExecute(const QString &caption, int &kind, QDate &from, QDate &to)
{
    const QDate today = QDate::currentDate();
    TDateRange range(qBound(0, kind, 3), from.isValid() ? from : today, to.isValid() ? to : today);
    const auto compute = [&] { range.Compute(); };
    const auto year = [&](const char *title) {
        return Input(range.Year, QString::fromUtf8(title)).Choices(Years(range.Year)).OnChange(compute);
    };
    const TFormElement now = Button(QStringLiteral("Dzisiaj"), [&] { range.SetToday(); });

    TFormDialog dialog(caption);
    dialog.SetForm(Form{
        Text([&] { return range.Title(); }).Heading(),
        Pages{
            Page("Dokładne &daty", Input(range.From, "Od daty...").Required(), Input(range.To, "do daty...").Required(),
                 now),
            Page("w przeciągu &miesiąca",
                 Input(range.Month, "Zakres obejmujący miesiąc...").Choices(Months()).OnChange(compute),
                 year("w roku..."), now),
            Page("w przeciągu &kwartału",
                 Input(range.Quarter, "Zakres obejmujący kwartał...").Choices(Quarters()).OnChange(compute),
                 year("w roku..."), now),
            Page("w przeciągu &roku", year("Zakres obejmujący rok..."), now),
        }
            .Current(range.Kind)
            .OnChange(compute),
        Text([&] { return range.Span(); }),
    });
    dialog.AddButton(QStringLiteral("Wybierz"), mrOk);
    dialog.AddButton(QStringLiteral("&Anuluj"), mrCancel);
    if (dialog.exec() != mrOk)
        return false;
    kind = range.Kind;
    from = range.From;
    to = range.To;
    return true;
}
