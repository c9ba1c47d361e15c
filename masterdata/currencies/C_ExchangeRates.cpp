#include "C_ExchangeRates.h"

#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_Rounding.h"
#include "platform/data/Formats.h"

static TSqlText LastRateBefore(const char *column, const TSqlText &currency, int table, QDate day)
{
    return "SELECT r." + TSqlText(column) + " FROM kursy r WHERE r.idnwaluty = " + currency +
           TSqlText(
               " AND r.idnwaluty > 0 AND r.idn_tab_kurs = ? AND r.data < ? AND r.kurs > 0 ORDER BY r.data DESC LIMIT 1",
               table, day);
}

TSqlText TCurrencyRate::Columns(const TSqlText &currency, int table, QDate day)
{
    return "IFNULL((" + LastRateBefore("kurs", currency, table, day) +
           "), 0) AS kurs, (SELECT w.Symbol FROM waluty w WHERE w.IDN = " + currency + ") AS symbol_waluty";
}

TDecimal TCurrencyRate::Rate(QDate day) const
{
    if (Currency < 1)
        return 1;
    if (Known.IsZero())
        throw EError(
            QString("Brak kursu waluty %1 z %2 lub dnia wcześniejszego.\nUzupełnij kursy w słowniku walut.")
                .arg(Symbol.isEmpty() ? QString::number(Currency) : Symbol, day.addDays(-1).toString("dd.MM.yyyy")));
    return Known.Trimmed();
}

TDecimal GetExchangeRateBefore(int currency, int table, QDate day)
{
    if (currency < 1)
        return 1;
    const QVariantList row =
        SqlWork->GetRowValues("SELECT " + TCurrencyRate::Columns(TSqlText::Value(currency), table, day));
    return TCurrencyRate{currency, row[0].value<TDecimal>(), row[1].toString()}.Rate(day);
}

QString GetRateTableNumberBefore(int currency, int table, QDate day)
{
    return SqlWork->GetStringValue(LastRateBefore("numer_tab_kurs", TSqlText::Value(currency), table, day));
}

QDate GetRateDateBefore(int currency, int table, QDate day)
{
    const QVariant found = SqlWork->GetValue(LastRateBefore("data", TSqlText::Value(currency), table, day));
    return found.isValid() ? found.toDate() : QDate::currentDate();
}

/// 0 without one.
static TDecimal LastPublishedRate(int currency, int table, QDate day)
{
    return SqlWork->GetValue(LastRateBefore("kurs", TSqlText::Value(currency), table, day)).value<TDecimal>();
}

bool IsPublishedRate(const TDecimal &rate, int currency, int table, QDate day)
{
    return rate == LastPublishedRate(currency, table, day);
}

bool AcceptsRate(const TDecimal &rate, int currency, int table, QDate day, const TDecimal &units)
{
    const TDecimal last = LastPublishedRate(currency, table, day);
    const auto shown = [&units](const TDecimal &one) { return FormatNumber("###,##0.0000######", one * units); };
    return last.IsZero() || (rate <= last * 2 && rate * 2 >= last) ||
           DBScreenApp->AskYesNo(QString("Kurs %1 jest daleki od ostatniego znanego: %2.\nCzy mimo to go zapisać?")
                                     .arg(shown(rate), shown(last)),
                                 false);
}

TDecimal ToHomeCurrency(int currency, int table, const TDecimal &amount)
{
    return AsMoney(amount * GetExchangeRateBefore(currency, table, QDate::currentDate()));
}

TDecimal FromHomeCurrency(int currency, int table, const TDecimal &amount)
{
    return AsMoney(Quotient(amount, GetExchangeRateBefore(currency, table, QDate::currentDate())));
}
