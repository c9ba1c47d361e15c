#include "C_Odsetki.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TSqlResult.h"
#include "shell/places/SysIds.h"

constexpr int DepreciationKind = 2;

TDictionary TShlOdsetkiNg::Describe(TTables tables)
{
    const bool interest = tables == Interest;
    const QStringList kinds{"Odsetki za zwłokę", "Koszt kredytu"};
    return {
        .SysId = interest ? siOdsetki : siAmortyzacja,
        .Caption = interest ? "Odsetki" : "Tabele amortyzacji",
        .Group = "Finanse",
        .Icon = "format-number-percent",
        .Right = "SL_FINANSE",
        .Select = interest ? "SELECT * FROM tabeleodsetek WHERE rodzaj IN (0, 1)"
                           : "SELECT * FROM tabeleodsetek WHERE rodzaj = 2",
        .Key = "GUID",
        .Order = "nazwa",
        .Columns = {Col("nazwa", "Opis", 40).Required(),
                    interest ? Col("rodzaj", "Rodzaj", 20).OneOf(kinds).Default("0") : Unseen("rodzaj").Default("2"),
                    Col("analitykaFK", "Analityka FK", 20)},
        .Fields = [this, interest, kinds](TEEditRecord &) {
            const TFormElement name = Field("nazwa", "Nazwa :").Width(50).Required(),
                               account = Field("analitykaFK", "Analityka FK :").Width(20);
            if (!interest)
                return Form{name, account, Grid(FRates->DS())};
            return Form{name, Row{Field("rodzaj", "Rodzaj tabeli :").Choices({{0, kinds[0]}, {1, kinds[1]}}), account},
                        Grid(FRates->DS())};
        }};
}

TShlOdsetkiNg::TShlOdsetkiNg(TTables tables, QObject *owner) : TShlSlownik(Describe(tables), owner), FTables(tables)
{
    auto *const rates = new TBroxSQLClientDataSet(this);
    TColumnDef percent =
        Percent("procent", tables == Interest ? "Wartość odsetek" : "Wartość amortyzacji", 18).Required();
    if (tables == Interest) {
        rates->FieldDefs = {Col("data", "Data początku okresu", 22).Required(), percent};
        rates->SetIndexFieldNames("data");
    } else {
        rates->FieldDefs = {Col("Miesiac", "Miesiąc", 10).Required(), percent.Sum()};
        rates->SetIndexFieldNames("Miesiac");
    }
    FRates->SetupShell(rates, kmList, {}, "idn");
    FRates->DefaultSQL = "SELECT * FROM tabodsetki";
    FRates->MasterLinkField = "tabelaGUID";
    FRates->LinkToMasterInSQL = true;
    FRates->Permissions |= spDelete;
    FRates->SetMasterShell(this);
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
}

void TShlOdsetkiNg::TShlOdsetki::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    FieldByName("data")->SetValue(QDate::currentDate());
    FieldByName("Miesiac")->SetValue(1);
}

bool TShlOdsetkiNg::CanApply()
{
    if (!TShlSlownik::CanApply())
        return false;
    if (FTables != Depreciation || OpenMode() == omDelete || !FRates->IsActive())
        return true;
    if (!FRates->HasRecords())
        DBScreenApp->ShowMessage("Należy podać przynajmniej jedną wartość stawki!");
    else if (FRates->GetDataSet()->Lookup("Miesiac", 0, "Miesiac").isValid())
        DBScreenApp->ShowMessage("Pole 'Miesiąc' nie może przyjmować wartości zerowej!");
    else
        return true;
    return false;
}

void TShlOdsetkiNg::BeforeDeleteHook()
{
    // Other parts of the program ask for them by name.
    if (KeyValue().toString().startsWith("{ODSETKI"))
        throw EError("Ta tabela jest potrzebna do naliczania odsetek i musi zostać.");
    if (SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM TowrNg WHERE ? IN (st_TabelaAmortF, st_TabelaAmortP))",
                                  FieldByName("idn")->Value()}))
        throw EError("Ta stawka jest używana !");
    TShlSlownik::BeforeDeleteHook();
    while (FRates->HasRecords())
        FRates->GetDataSet()->Delete();
}

QMap<QDate, TDecimal> TShlOdsetkiNg::Rates(const QString &tableGUID)
{
    const auto rows = SqlWork->GetConnection()->Select(
        {"SELECT data, procent FROM tabodsetki WHERE tabelaGUID = ? AND data IS NOT NULL", tableGUID});
    QMap<QDate, TDecimal> rates;
    for (int row = 0; row < rows->RowCount(); ++row)
        rates[rows->Value(row, "data").toDate()] = rows->Value(row, "procent").value<TDecimal>();
    return rates;
}
