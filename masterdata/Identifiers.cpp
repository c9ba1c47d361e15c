#include "Identifiers.h"

#include <array>

#include "platform/data/EError.h"

static QString Digits(QString text)
{
    return text.remove(QRegularExpression("[\\s-]"));
}

static int Digit(const QString &text, int place)
{
    return text[place].unicode() - u'0';
}

template <std::size_t Count>
static int WeightedSum(const QString &digits, const std::array<int, Count> &weights)
{
    int sum = 0;
    for (std::size_t i = 0; i < Count; ++i)
        sum += Digit(digits, int(i)) * weights[i];
    return sum;
}

static bool IsNumber(const QString &text, int length)
{
    return text.size() == length &&
           std::all_of(text.begin(), text.end(), [](QChar c) { return c >= u'0' && c <= u'9'; });
}

bool CheckPESEL(const QString &pesel)
{
    const QString digits = Digits(pesel);
    return IsNumber(digits, 11) &&
           (10 - WeightedSum(digits, std::array{1, 3, 7, 9, 1, 3, 7, 9, 1, 3}) % 10) % 10 == Digit(digits, 10);
}

bool CheckNIP(const QString &nip)
{
    const QString digits = Digits(nip);
    return IsNumber(digits, 10) && WeightedSum(digits, std::array{6, 5, 7, 2, 3, 4, 5, 6, 7}) % 11 == Digit(digits, 9);
}

/// Each adds twenty more to the month.
static const QList<int> PeselCenturies{1900, 2000, 2100, 2200, 1800};

QString PeselFromBirthDate(QDate born)
{
    const int century = int(PeselCenturies.indexOf(born.year() / 100 * 100));
    return century < 0 ? QString()
                       : QString::asprintf("%02d%02d%02d", born.year() % 100, born.month() + 20 * century, born.day());
}

QDate BirthDateFromPesel(const QString &pesel)
{
    if (!IsNumber(pesel.left(6), 6))
        return {};
    const int month = pesel.mid(2, 2).toInt();
    return {PeselCenturies[month / 20] + pesel.left(2).toInt(), month % 20, pesel.mid(4, 2).toInt()};
}

QString AccountNumberFault(const QString &account)
{
    QString number = Digits(account).toUpper();
    if (number.startsWith(u"IBAN"))
        number.remove(0, 4);
    if (!number.isEmpty() && IsNumber(number, int(number.size())))
        number.prepend("PL");
    if (number.startsWith(u"PL") && !IsNumber(number.mid(2), 26))
        return "polski numer ma 26 cyfr, a zagraniczny zaczyna się od kodu kraju";
    static const QRegularExpression iban("^[A-Z]{2}[0-9]{2}[A-Z0-9]{11,30}$");
    if (!iban.match(number).hasMatch())
        return {};
    int remainder = 0;
    for (const QChar c : number.mid(4) + number.left(4)) {
        const int value = QString(c).toInt(nullptr, 36); // A is 10
        remainder = (remainder * (value < 10 ? 10 : 100) + value) % 97;
    }
    return remainder == 1 ? "" : "nie zgadza się suma kontrolna";
}

QString PolishZipCode(QString code)
{
    static const QRegularExpression form("^(\\d{2})-?(\\d{3})$");
    if (!code.isEmpty() && !code.contains(form))
        throw EError("Kod pocztowy ma postać 00-000.");
    return code.replace(form, "\\1-\\2");
}
