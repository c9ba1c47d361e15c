#include "D_Waluty.h"

#include "C_Waluty.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "shell/places/SysIds.h"

TModule<TDWaluty> DWaluty{ssModules};

QString TDWaluty::GetCurrencySymbol(int currency)
{
    return SqlWork->GetStringValue({"SELECT Symbol FROM waluty WHERE IDN = ?", currency});
}

bool TDWaluty::IsHomeCurrency(int currency)
{
    if (currency == 0)
        DBScreenApp->ShowInfo(QString("Dla waluty %1 kurs zawsze jest równy 1,0000\n"
                                      "gdyż jest to waluta podstawowa tego systemu.")
                                  .arg(GetCurrencySymbol(currency)));
    return currency == 0;
}

std::optional<TDecimal> TDWaluty::GetExchangeRate(int currency, int table, QDate day)
{
    if (IsHomeCurrency(currency))
        return 1;
    const auto read = [&]() -> std::optional<TDecimal> {
        const QVariant rate = SqlWork->GetValue(
            {"SELECT kurs FROM kursy WHERE idnwaluty = ? AND idn_tab_kurs = ? AND data = ?", currency, table, day});
        return rate.isValid() ? std::optional(rate.value<TDecimal>()) : std::nullopt;
    };
    if (const auto rate = read())
        return rate;
    const QVariant name = SqlWork->GetValue({"SELECT NazwaWaluty FROM waluty WHERE IDN = ?", currency});
    if (!name.isValid())
        return {};
    const QString question = QString("Brak zdefiniowanego kursu\nna dzień %1\ndla waluty \"%2\"\n\n"
                                     "Czy chcesz teraz uzupełnić dane ?")
                                 .arg(QLocale().toString(day, "d MMMM yyyy"), name.toString());
    if (!DBScreenApp->AskYesNo("Błąd w słowniku walut!\n" + question))
        return {};
    TPlaces::Place(siKursy)->ModifyItem({}, omNew, QVariant::fromValue(TRatesOf{currency, table, day}));
    return read();
}

std::optional<TDecimal> TDWaluty::GetPreviousDayRate(int currency, int table)
{
    return GetExchangeRate(currency, table, QDate::currentDate().addDays(-1));
}

bool TDWaluty::ChooseRate(int currency, int table, QDate &day, QString &tableNo, TDecimal &rate)
{
    const QString symbol = GetCurrencySymbol(currency);
    if (IsHomeCurrency(currency) || symbol.isEmpty())
        return false;
    const auto chosen =
        TPlaces::Place(siKursy)->ChooseRecord({.Caption = symbol,
                                               .Current = day,
                                               .Column = "data",
                                               .Context = QVariant::fromValue(TRatesOf{currency, table})});
    if (!chosen)
        return false;
    day = chosen->FieldByName("data")->AsDate();
    tableNo = chosen->FieldByName("numer_tab_kurs")->AsString();
    rate = chosen->FieldByName("kurs")->AsDecimal();
    return true;
}

bool TDWaluty::FillRateFields(int currency, int table, const TFieldRef &day, const TFieldRef &tableNo,
                              const TFieldRef &rate)
{
    QDate chosenDay = day->AsDate();
    QString chosenTable;
    TDecimal chosenRate;
    if (!ChooseRate(currency, table, chosenDay, chosenTable, chosenRate))
        return false;
    rate.Assign(QVariant::fromValue(chosenRate));
    day.Assign(chosenDay);
    tableNo.Assign(chosenTable);
    return true;
}
