#include "C_Waluty.h"

#include "framework/data/JSql.h"
#include "masterdata/dictionaries/DictionaryColumns.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

static const QString RateFormat = "###,##0.0000######";

static TDictionary Currencies()
{
    TFieldDefsItem units = WithDefault(Needed("Factor", "Przelicznik", 10), "1");
    units.CustomConstraint = "Factor > 0";
    units.ConstraintErrorMessage = "Przelicznik mówi, za ile jednostek podaje się kurs: 1, 100...";
    TFieldDefsItem rate = Made(Col("KursBiez", "Kurs ostatni|Kurs", 12));
    rate.DisplayFormat = RateFormat;
    return {.SysId = siWaluty,
            .Caption = "Waluty i ich kursy",
            .Group = "Finanse",
            .Icon = "view-currency-list",
            .Alias = "w",
            .Key = "IDN",
            .Order = "Symbol",
            .Columns = {Needed("IDN", "Symb. Cyf. Wal.", 8), Needed("NazwaWaluty", "Waluta", 14),
                        Needed("Symbol", "Symbol", 8), Col("Opis", "Nazwa Waluty", 30), units, rate,
                        Made(Col("OstData", "Kurs ostatni|Data", 12))}};
}

TShlWaluty::TShlWaluty(QObject *owner) : TShlSlownik(Currencies(), owner) {}

void TShlWaluty::SetTable(int table)
{
    if (std::exchange(FTable, table) != table && IsActive())
        ReopenKeepPosition();
}

TSqlText TShlWaluty::GetDefaultSQL()
{
    return {"SELECT w.*, k.kurs * w.Factor AS KursBiez, k.data AS OstData FROM waluty w "
            "LEFT JOIN kursybiez b ON b.idnwaluty = w.IDN AND b.idn_tab_kurs = ? AND w.IDN <> 0 "
            "LEFT JOIN kursy k ON k.idnwaluty = b.idnwaluty AND k.idn_tab_kurs = b.idn_tab_kurs AND k.data = b.ostdata",
            FTable};
}

// Rates

static TDecimal UnitsOf(const TField *rate)
{
    return (*rate->DataSet())["Factor"]->AsDecimal();
}

static TFieldDefsItem RateColumn()
{
    constexpr int places = 8;
    TFieldDefsItem rate = Needed("kurs", "Kurs", 14);
    rate.OnGetText = [](TField *field, QString &text, bool display) {
        if (!field->IsNull())
            text = FormatVariant(display ? RateFormat : "0.##########",
                                 QVariant::fromValue(field->AsDecimal() * UnitsOf(field)));
    };
    rate.OnSetText = [](TField *field, const QString &text) {
        const auto typed = ParseNumber(text);
        if (!typed)
            throw EDatabaseError(QString("„%1” to nie kurs.").arg(text));
        field->SetValue(QVariant::fromValue(typed->DividedBy(UnitsOf(field), places)));
    };
    rate.CustomConstraint = "kurs > 0";
    rate.ConstraintErrorMessage = "Kurs nie może być zerowy! (dla waluty PLN wynosi zawsze 1.0)";
    return rate;
}

static TDictionary Rates()
{
    return {.SysId = siKursy,
            .Caption = "Kursy walut",
            .Icon = "view-currency-list",
            .InMenu = false,
            .Select = "SELECT k.*, w.Symbol, w.Factor, IF(k.data = CURDATE() - INTERVAL 1 DAY, 'Kurs bieżący', '-') "
                      "AS Aktualny FROM kursy k JOIN waluty w ON w.IDN = k.idnwaluty",
            .Alias = "k",
            .Order = "data",
            .Columns = {Needed("data", "Dzień notowania", 14), RateColumn(), Made(Col("Factor", "Za jednostek", 10)),
                        Col("numer_tab_kurs", "Nr tabeli kursowej", 22), Made(Col("Aktualny", "", 14))},
            .Cells = [](TCellParams &cell,
                        const TDataSet &row) { cell.Bold = row["Aktualny"]->AsString() != QLatin1String("-"); },
            .Fields =
                [](TEEditRecord &) {
                    return Form{Shown("Symbol", "Waluta:"), Shown("Factor", "Kurs podaje się za jednostek:"),
                                Field("kurs", "Kurs:").Width(14).Required(),
                                Field("data", "Dzień notowania:").Required(),
                                Field("numer_tab_kurs", "Nr tabeli kursowej:").Width(24)};
                }};
}

TShlKursy::TShlKursy(TShlWaluty &currencies, QObject *owner) : TShlSlownik(Rates(), owner), FCurrencies(currencies)
{
    MasterLinkField = "idnwaluty";
    LinkToMasterInSQL = true;
    SetMasterShell(&currencies);
    // The newest first.
    GetDataSet()->AddIndex({.Name = "Newest", .Fields = "data", .DescFields = "data"});
    GetDataSet()->SetIndexName("Newest");
}

TSqlText TShlKursy::PrepareBaseSQL()
{
    return AddSQLWhere(TShlSlownik::PrepareBaseSQL(), {"k.idn_tab_kurs = ?", FCurrencies.GetTable()});
}

void TShlKursy::NewRecordHook()
{
    TShlSlownik::NewRecordHook();
    for (const char *const field : {"Symbol", "Factor"})
        FieldByName(field)->SetValue(FCurrencies[field]->Value());
    FieldByName("idn_tab_kurs")->SetValue(FCurrencies.GetTable());
    FieldByName("data")->SetValue(NewRateDate.isValid() ? NewRateDate : QDate::currentDate());
}
