#include "D_Waluty.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/DictionaryColumns.h"
#include "shell/places/SysIds.h"

TModule<TDWaluty> DWaluty;

TDWaluty::TDWaluty()
    : ShlTabelaKursow({.SysId = siTabelaKursow,
                       .Caption = "Tabele kursów",
                       .Group = "Finanse",
                       .Icon = "view-currency-list",
                       .Select = "SELECT * FROM tabele_kursowe",
                       .Order = "nazwa",
                       .Columns = {Needed("nazwa", "Nazwa", 50)}})
{
    connect(&ShlKursy, &TShlSlownik::Saved, &ShlWaluty, [this] { ShlWaluty.RefreshCurrent(); }); // its latest rate
}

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

bool TDWaluty::GoToCurrency(int currency)
{
    ShlWaluty.OpenIfClosed();
    if (!ShlWaluty.LocateKey(currency))
        return false;
    ShlKursy.Reopen();
    return true;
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
    ShlWaluty.SetTable(table);
    if (!GoToCurrency(currency))
        return {};
    const QString question =
        QString("Brak zdefiniowanego kursu\nna dzień %1\ndla waluty \"%2\"\n\n"
                       "Czy chcesz teraz uzupełnić dane ?")
            .arg(QLocale().toString(day, "d MMMM yyyy"), ShlWaluty["NazwaWaluty"]->AsString());
    if (!DBScreenApp->AskYesNo("Błąd w słowniku walut!\n" + question))
        return {};
    const auto today = qScopeGuard([this] { ShlKursy.NewRateDate = {}; });
    ShlKursy.NewRateDate = day;
    TPlaces::Place(siKursy)->ModifyItem({}, omNew);
    return read();
}

std::optional<TDecimal> TDWaluty::GetPreviousDayRate(int currency, int table)
{
    return GetExchangeRate(currency, table, QDate::currentDate().addDays(-1));
}

bool TDWaluty::ChooseRate(int currency, QDate &day, QString &tableNo, TDecimal &rate)
{
    if (IsHomeCurrency(currency) || !GoToCurrency(currency))
        return false;
    QVariant key = ShlKursy.Locate("data", day) ? ShlKursy.KeyValue() : QVariant();
    if (!TPlaces::Place(siKursy)->Choose(key, ShlWaluty["Symbol"]->AsString()))
        return false;
    day = ShlKursy["data"]->AsDate();
    tableNo = ShlKursy["numer_tab_kurs"]->AsString();
    rate = ShlKursy["kurs"]->AsDecimal();
    return true;
}

bool TDWaluty::FillRateFields(int currency, TField &day, TField *tableNo, TField &rate)
{
    QDate chosenDay = day.AsDate();
    QString chosenTable = tableNo ? tableNo->AsString() : QString();
    TDecimal chosenRate;
    if (!ChooseRate(currency, chosenDay, chosenTable, chosenRate))
        return false;
    DataSetEditIfNeeded(day.DataSet());
    day.SetValue(chosenDay);
    rate.SetValue(QVariant::fromValue(chosenRate));
    if (tableNo)
        tableNo->SetValue(chosenTable);
    return true;
}
