#include "C_Waluty.h"

#include "C_ExchangeRates.h"
#include "D_Waluty.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/RecordUses.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/props/IEventLog.h"
#include "masterdata/dictionaries/E_EditRecord.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

static const QString RateFormat = "###,##0.0000######";

/// The pictures in the order of their numbers, which begin with 1.
static const QStringList Flags{"PLN", "EUR", "USD", "GBP", "CHF", "CZK", "DKK", "SEK", "NOK",
                               "HUF", "UAH", "RON", "JPY", "CNY", "CAD", "AUD", "TRY"};

static void ShowFlag(TCellParams &cell, const TDataSet &currency)
{
    const QString name = Flags.value(currency["Flaga"]->AsInteger() - 1);
    if (name.isEmpty() || cell.Field->FieldName() != QLatin1String("NazwaWaluty"))
        return;
    cell.Icon = QIcon(QString(":/flags/%1.svg").arg(name));
    cell.IconWidth = 1.5;
}

static TDictionary Currencies()
{
    const TColumnDef units = Col("Factor", "Przelicznik", 10)
                                 .Required()
                                 .Default("1")
                                 .Rule("Factor > 0", "Przelicznik mówi, za ile jednostek podaje się kurs: 1, 100...");
    const TColumnDef rate = Col("KursBiez", "Kurs ostatni|Kurs", 12).ReadOnly().Format(RateFormat);
    return {
        .SysId = siWaluty,
        .Caption = "Waluty i ich kursy",
        .Group = "Finanse",
        .Icon = "view-currency-list",
        .Right = "SL_FINANSE",
        .Alias = "w",
        .Key = "IDN",
        .Order = "Symbol",
        .Columns =
            {Col("IDN", "Symb. Cyf. Wal.", 8).Required(), Col("NazwaWaluty", "Waluta", 14).Required(),
             Col("Symbol", "Symbol", 8).Required().OnValidate(OnlyOne("waluty", "IDN")).OnChange([](TField *symbol) {
                 const int known = Flags.indexOf(symbol->AsString().toUpper());
                 (*symbol->DataSet())["Flaga"]->SetValue(known + 1);
             }),
             Col("Opis", "Nazwa Waluty", 30), units, rate, Col("OstData", "Kurs ostatni|Data", 12).ReadOnly()},
        .Cells = ShowFlag};
}

TShlWaluty::TShlWaluty() : TShlSlownik(Currencies()) {}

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

void TShlWaluty::RecordsChanged(int place, const QVariantList &keys)
{
    TShlSlownik::RecordsChanged(place, keys);
    if (place == siKursy) // the latest one may be another; the history stays open
        RefreshRowsByKeys(ShownKeysOf(*this));
}

// Rates

static TDecimal UnitsOf(const TField *rate)
{
    return (*rate->DataSet())["Factor"]->AsDecimal();
}

static TColumnDef RateColumn()
{
    constexpr int places = 8;
    return Col("kurs", "Kurs", 14)
        .Required()
        .OnGetText([](TField *field, QString &text, bool display) {
            if (!field->IsNull())
                text = FormatVariant(display ? RateFormat : "0.##########",
                                     QVariant::fromValue(field->AsDecimal() * UnitsOf(field)));
        })
        .OnSetText([](TField *field, const QString &text) {
            const auto typed = ParseNumber(text);
            if (!typed)
                throw EDatabaseError(QString("„%1” to nie kurs.").arg(text));
            field->SetValue(QVariant::fromValue(typed->DividedBy(UnitsOf(field), places)));
        })
        .Rule("kurs > 0", "Kurs nie może być zerowy! (dla waluty PLN wynosi zawsze 1.0)");
}

/// The latest one stands out; the bars show how the currency has fared.
static void ShowCourse(TCellParams &cell, const TDataSet &rate)
{
    const auto &rates = static_cast<const TClientDataSet &>(rate);
    const bool isLatest = rate["data"]->AsDate() == rates.Aggregate("Max(data)").toDate();
    cell.Bold = isLatest;
    if (cell.Field->FieldName() != QLatin1String("Przebieg"))
        return;
    if (const auto highest = rates.Aggregate("Max(kurs)").value<TDecimal>(); highest > 0)
        cell.Bar = rate["kurs"]->AsDecimal().ToDouble() / highest.ToDouble();
    cell.Color = isLatest ? Qt::blue : Qt::red;
}

static TFormElement RateFields(TEEditRecord &card)
{
    // Yesterday's is shown, or begun.
    const auto takeCurrent = [&card] {
        const TDataSet &rate = *card.DataSet();
        const QDate yesterday = QDate::currentDate().addDays(-1);
        const QVariant known =
            SqlWork->GetValue({"SELECT idn FROM kursy WHERE idnwaluty = ? AND idn_tab_kurs = ? AND data = ?",
                               rate["idnwaluty"]->Value(), rate["idn_tab_kurs"]->Value(), yesterday});
        if (!known.isNull()) {
            if (known != card.Shell()->KeyValue())
                card.ShowOther(known);
            return;
        }
        if (card.Mode() != emNew && !card.ShowOther({}))
            return;
        card.Shell()->EditIfNeeded();
        rate["data"]->SetValue(yesterday);
    };
    return Form{Shown("Symbol", "Waluta:"), Shown("Factor", "Kurs podaje się za jednostek:"),
                Field("kurs", "Kurs:").Width(14).Required(),
                Field("data", "Dzień notowania:").Required().Button("Kurs aktualny", takeCurrent, "Z wczoraj"),
                Field("numer_tab_kurs", "Nr tabeli kursowej:").Width(24).Required()};
}

static bool IsMeant(const TDataSet &rate)
{
    const TField &typed = *rate["kurs"];
    return typed.Value() == typed.OldValue() ||
           AcceptsRate(typed.AsDecimal(), rate["idnwaluty"]->AsInteger(), rate["idn_tab_kurs"]->AsInteger(),
                       rate["data"]->AsDate(), rate["Factor"]->AsDecimal());
}

static TDictionary Rates()
{
    return {.SysId = siKursy,
            .Caption = "Kursy walut",
            .Icon = "view-currency-list",
            .Right = "SL_FINANSE",
            .InMenu = false,
            .Select = "SELECT k.*, w.Symbol, w.Factor, "
                      "IF(k.data = CURDATE() - INTERVAL 1 DAY, 'Kurs bieżący', '-') AS Aktualny, '' AS Przebieg "
                      "FROM kursy k JOIN waluty w ON w.IDN = k.idnwaluty",
            .Alias = "k",
            .Order = "data",
            .Columns = {Col("data", "Dzień notowania", 14).Required(), RateColumn(),
                        Col("Factor", "Za jednostek", 10).ReadOnly(), Col("Przebieg", "Przebieg", 50).ReadOnly(),
                        // Documents tell a published rate by its table.
                        Col("numer_tab_kurs", "Numer tabeli kursowej", 22).Required().Default("'własna'"),
                        Col("Aktualny", "", 14).ReadOnly()},
            .Cells = ShowCourse,
            .Fields = RateFields,
            .CanApply = IsMeant};
}

TShlKursy::TShlKursy(const TShlWaluty *currencies) : TShlSlownik(Rates()), FCurrencies(currencies)
{
    // The newest first.
    GetDataSet()->AddIndex({.Name = "Newest", .Fields = "data", .DescFields = "data"});
    GetDataSet()->SetIndexName("Newest");
}

TRatesOf TShlKursy::Whose() const
{
    return FCurrencies ? TRatesOf{FCurrencies->KeyValue().toInt(), FCurrencies->GetTable()} : Context.value<TRatesOf>();
}

TSqlText TShlKursy::PrepareBaseSQL()
{
    const TRatesOf whose = Whose();
    return AddSQLWhere(TShlSlownik::PrepareBaseSQL(),
                       {"k.idnwaluty = ? AND k.idn_tab_kurs = ?", whose.Currency, whose.Table});
}

/// Whoever has typed a rate corrects that one.
void TShlKursy::RecordsChanged(int place, const QVariantList &keys)
{
    TShlSlownik::RecordsChanged(place, keys);
    if (place == PlaceId && !keys.isEmpty())
        LocateKey(keys.last());
}

void TShlKursy::NewRecordHook()
{
    TShlSlownik::NewRecordHook();
    const TRatesOf whose = Whose();
    const QDate day = whose.NewRateDate.isValid() ? whose.NewRateDate : QDate::currentDate();
    GetDataSet()->SetFieldValues("idnwaluty;idn_tab_kurs;data", QVariantList{whose.Currency, whose.Table, day});
    GetDataSet()->SetFieldValues(
        "Symbol;Factor", SqlWork->GetRowValues({"SELECT Symbol, Factor FROM waluty WHERE IDN = ?", whose.Currency}));
}

/// The log of the currency tells it too.
void TShlKursy::ApplyRecord()
{
    TShlSlownik::ApplyRecord();
    constexpr int edited = 3;
    const int currency = Whose().Currency;
    EventLog->WriteText(siWaluty, edited, "Edycja kursu waluty " + DWaluty->GetCurrencySymbol(currency), "waluty",
                        QString::number(currency));
}
