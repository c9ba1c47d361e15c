#include "AmountToWords.h"

#include "Texts.h"

#include "platform/data/EError.h"
#include "platform/data/TDecimal.h"

namespace {

/// One language's words for numbers below a thousand; the names of larger groups follow its own rules.
struct TNumberWords
{
    QStringList Units;    // from 0 to 19
    QStringList Tens;     // from 0
    QStringList Hundreds; // from 0
    QString BeforeRest;   // between hundreds and the rest
};

const TNumberWords &Polish()
{
    static const TNumberWords words{
        {"",           "jeden",      "dwa",          "trzy",        "cztery",
         "pięć",       "sześć",      "siedem",       "osiem",       "dziewięć",
         "dziesięć",   "jedenaście", "dwanaście",    "trzynaście",  "czternaście",
         "piętnaście", "szesnaście", "siedemnaście", "osiemnaście", "dziewiętnaście"},
        {"", "", "dwadzieścia", "trzydzieści", "czterdzieści", "pięćdziesiąt", "sześćdziesiąt", "siedemdziesiąt",
         "osiemdziesiąt", "dziewięćdziesiąt"},
        {"", "sto", "dwieście", "trzysta", "czterysta", "pięćset", "sześćset", "siedemset", "osiemset", "dziewięćset"},
        ""};
    return words;
}

const TNumberWords &English()
{
    static const TNumberWords words{
        {"",    "one",    "two",    "three",    "four",     "five",    "six",     "seven",     "eight",    "nine",
         "ten", "eleven", "twelve", "thirteen", "fourteen", "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"},
        {"", "", "twenty", "thirty", "forty", "fifty", "sixty", "seventy", "eighty", "ninety"},
        {"", "one hundred", "two hundred", "three hundred", "four hundred", "five hundred", "six hundred",
         "seven hundred", "eight hundred", "nine hundred"},
        "and"};
    return words;
}

QStringList BelowThousand(const TNumberWords &language, int number)
{
    const int rest = number % 100;
    QStringList words{language.Hundreds[number / 100]};
    if (number >= 100 && rest)
        words += language.BeforeRest;
    if (rest < 20)
        words += language.Units[rest];
    else
        words << language.Tens[rest / 10] << language.Units[rest % 10];
    words.removeAll(QString());
    return words;
}

/// "tysiąc" stands only with exactly one, "tysiące" with 2 to 4 but not 12 to 14, "tysięcy" with all others.
QString PolishGroupName(int group, int number)
{
    static const QStringList names[] = {{"", "", ""},
                                        {"tysiąc", "tysiące", "tysięcy"},
                                        {"milion", "miliony", "milionów"},
                                        {"miliard", "miliardy", "miliardów"}};
    const int unit = number % 10, ten = number / 10 % 10;
    const int form = number == 1 ? 0 : unit >= 2 && unit <= 4 && ten != 1 ? 1 : 2;
    return names[group][form];
}

QString EnglishGroupName(int group, int)
{
    static const QString names[] = {"", "thousand", "million", "billion"};
    return names[group];
}

QString WholeInWords(const TNumberWords &language, QString (*groupName)(int group, int number),
                     const QString &separator, qint64 number)
{
    QStringList groups;
    for (int group = 0; number > 0; ++group, number /= 1000) {
        const int part = int(number % 1000);
        if (!part)
            continue;
        QStringList words = BelowThousand(language, part);
        if (group)
            words += groupName(group, part);
        groups.prepend(words.join(u' '));
    }
    return groups.join(separator);
}

QString DigitsInWords(const QString &text, const QString &pointWord)
{
    QStringList words;
    for (const QChar c : text)
        words += !c.isDigit() ? pointWord : c == u'0' ? QStringLiteral("zero") : Polish().Units[c.digitValue()];
    return words.join(u' ');
}

QString PolishAmount(const QString &currency, qint64 whole, int hundredths)
{
    const QString words = WholeInWords(Polish(), PolishGroupName, QStringLiteral(" "), whole);
    QString text = ConcatWithSeparator(words, currency, QStringLiteral(" "));
    if (hundredths)
        text += QStringLiteral(" %1").arg(hundredths, 2, 10, QChar(u'0')) + (currency == u"zł." ? " gr." : "/100");
    return text;
}

/// With hyphens, and without the commas that divide figures.
QString EnglishWords(qint64 whole)
{
    static const QRegularExpression compound(QStringLiteral("ty (one|two|three|four|five|six|seven|eight|nine)\\b"));
    return WholeInWords(English(), EnglishGroupName, QStringLiteral(" "), whole).replace(compound, "ty-\\1");
}

/// One word below a million. "eins" stands only at its end.
QString GermanWords(qint64 whole)
{
    static const QStringList units{"",         "ein",      "zwei",     "drei",     "vier",     "fünf",    "sechs",
                                   "sieben",   "acht",     "neun",     "zehn",     "elf",      "zwölf",   "dreizehn",
                                   "vierzehn", "fünfzehn", "sechzehn", "siebzehn", "achtzehn", "neunzehn"},
        tens{"", "", "zwanzig", "dreißig", "vierzig", "fünfzig", "sechzig", "siebzig", "achtzig", "neunzig"};
    const auto group = [](int number) {
        const int rest = number % 100, unit = rest % 10;
        return (number >= 100 ? units[number / 100] + "hundert" : QString()) +
               (rest < 20 ? units[rest] : units[unit] + (unit ? "und" : "") + tens[rest / 10]);
    };
    QStringList words;
    for (const auto &[size, one, many] : {std::tuple(qint64(1'000'000'000), "eine Milliarde", " Milliarden"),
                                          {qint64(1'000'000), "eine Million", " Millionen"}}) {
        const int count = int(whole / size);
        if (count)
            words += count == 1 ? QString(one) : group(count) + many;
        whole %= size;
    }
    const int thousands = int(whole / 1000), rest = int(whole % 1000);
    words +=
        (thousands ? group(thousands) + "tausend" : QString()) + group(rest) + (rest > 1 && rest % 100 == 1 ? "s" : "");
    words.removeAll(QString());
    return words.join(u' ');
}

QString EnglishAmount(const QString &currency, qint64 whole, int hundredths)
{
    const auto words = [](qint64 number) {
        return WholeInWords(English(), EnglishGroupName, QStringLiteral(", "), number);
    };
    const QString text = (whole ? words(whole) : QStringLiteral("no")) + u' ' + currency;
    return hundredths ? text + " and " + words(hundredths) + " /100" : text + " only";
}

} // namespace

/// The currency's units, and its hundredths.
static std::pair<qint64, int> Divided(const TDecimal &amount)
{
    if (amount.Abs() >= TDecimal(1'000'000'000'000))
        throw EError(QStringLiteral("Kwota %1 jest za duża, żeby napisać ją słownie.").arg(amount.ToString()));
    const qint64 whole = amount.Abs().ToInt64();
    return {whole, int(((amount.Abs() - whole) * 100).ToInt64())};
}

QString AmountAbroad(const QString &language, const QString &currency, const TDecimal &value)
{
    const auto [whole, hundredths] = Divided(value.Rounded(2));
    const QString words = whole == 0          ? QString(language == u"de" ? "null" : "zero")
                          : language == u"de" ? GermanWords(whole)
                                              : EnglishWords(whole);
    return words + ' ' + currency +
           (hundredths ? QStringLiteral(" %1/100").arg(hundredths, 2, 10, QChar(u'0')) : QString());
}

QString AmountToWords(TWordsMode mode, const QString &name, const TDecimal &value)
{
    const TDecimal amount = value.Rounded(2);
    const QString currency = name.trimmed();
    if (mode == wmDigits)
        return DigitsInWords(amount.Abs().ToString(), currency);
    const auto [whole, hundredths] = Divided(amount);
    const QString text =
        mode == wmPolish ? PolishAmount(currency, whole, hundredths) : EnglishAmount(currency, whole, hundredths);
    return amount.Sign() < 0 ? QStringLiteral("minus ") + text : text;
}

QString AmountOnPaper(const QString &currency, const TDecimal &value)
{
    const TDecimal amount = value.Abs().Rounded(2);
    return (amount < 1 ? "zero " : "") + AmountToWords(wmPolish, currency, amount);
}
