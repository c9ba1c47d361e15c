#include "TEFormatField.h"

#include "framework/forms/TEOkCancelDlg.h"
#include "framework/props/Texts.h"
#include "framework/props/Values.h"
#include "platform/data/Formats.h"

QString TFieldFormat::Format() const
{
    const QString number = MakeNumberFormat(Decimals, Separator || Kind == Accounting);
    const auto with = [this](const QString &format, const QString &unit) {
        const QString texts = ConcatWithSeparator(unit, PostFix, QStringLiteral(" "));
        return texts.isEmpty() ? format : format + u'"' + texts + u'"';
    };
    switch (Kind) {
    case Number:
        return with(number, {});
    case Accounting: {
        const QString amount = with(number, Currency.isEmpty() ? Currency : u' ' + Currency);
        return amount + QStringLiteral(";-") + amount + QStringLiteral(";\" \"");
    }
    case Date:
        return with(DatePattern, {});
    case Percent:
        return with(number, QStringLiteral("%"));
    default:
        return {};
    }
}

QString TFieldFormat::Example() const
{
    if (Kind == General || Kind == Text)
        return QStringLiteral("AAAAaaaaBBBBbbbbCCCcccc");
    return Kind == Date ? FormatDateTime(Format(), QDate::currentDate()) : FormatNumber(Format(), 12345.6789);
}

/// "0,00   2 po przecinku"
static TChoices Places()
{
    TChoices places{{0, QStringLiteral("0   (brak części ułamkowej)")}};
    for (int count = 1; count <= 7; ++count)
        places +=
            {count,
             QStringLiteral("%1   %2 po przecinku").arg(FormatNumber(MakeNumberFormat(count, false), 0)).arg(count)};
    return places;
}

bool EditFieldFormat(QString &format)
{
    TFieldFormat chosen;
    const auto when = [&chosen](std::initializer_list<int> kinds) {
        return [&chosen, kinds = QList<int>(kinds)] { return kinds.contains(chosen.Kind); };
    };
    using F = TFieldFormat;
    const TChoices kinds{{F::General, "Ogólny"}, {F::Number, "Liczbowy"},    {F::Accounting, "Księgowy"},
                         {F::Date, "Data"},      {F::Percent, "Procentowy"}, {F::Text, "Tekstowy"}};
    TEOkCancelDlg dialog(QStringLiteral("Format pola"));
    dialog.SetForm(Form{
        Input(chosen.Kind, "Rodzaj:").Choices(kinds).As(ekList),
        Text("Format ogólny dla liczb i tekstu....").Visible(when({F::General})),
        Text("Format tekstu").Visible(when({F::Text})),
        Input(chosen.Decimals, "&Miejsca dziesiętne:")
            .Choices(Places())
            .Visible(when({F::Number, F::Accounting, F::Percent})),
        Input(chosen.Separator, "&Użyj Separatora 1000 ( )").Visible(when({F::Number, F::Percent})),
        Input(chosen.Currency, "Waluta:").Choices({"", "zł", "€", "$"}).Visible(when({F::Accounting})),
        Input(chosen.DatePattern, "Format daty:")
            .Choices({"dd-mm-yyyy", "yyyy-mm-dd", "dd-mm-yy", "dd-mmm-yy", "dd-mmm-yyyy", "dd-mmmm-yy", "dd-mmmm-yyyy"})
            .Visible(when({F::Date})),
        Input(chosen.PostFix, "Dodatkowy format:")
            .Width(16)
            .Visible(when({F::Number, F::Accounting, F::Date, F::Percent})),
        Text([&chosen] { return chosen.Example(); }).Heading(),
    });
    if (!dialog.Execute())
        return false;
    format = chosen.Format();
    return true;
}
