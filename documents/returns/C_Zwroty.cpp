#include "C_Zwroty.h"

#include "documents/register/C_PlacesSprzedaz.h"
#include "documents/sales/C_NgPoSprzed.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "platform/data/EachRow.h"

TShellZwroty::TShellZwroty(const QString &contractor, int warehouse) : FContractor(contractor), FWarehouse(warehouse)
{
    SetupShell(kmList, "Z", "IdnTowr");
    DefaultSQL = {
        "SELECT Z.IdnTowr, T.Symbol, Z.Ilosc, T.Nazwa FROM notatnik_zwrotow Z JOIN TowrNg T ON T.GUID = Z.IdnTowr "
        "WHERE Z.KontrGUID = ? AND Z.Magazyn = ? AND Z.Ilosc <> 0 ORDER BY T.Symbol",
        contractor, warehouse};
    FieldDefs() = {Col("Symbol", "Symbol", 16), Quantity("Ilosc", "Ilość"), Col("Nazwa", "Nazwa", 44)};
}

void TShellZwroty::AddReturnQuantity(const QString &goods, const TDecimal &quantity)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"INSERT INTO notatnik_zwrotow (KontrGUID, Magazyn, IdnTowr, Ilosc) VALUES (?, ?, ?, ?) "
                      "ON DUPLICATE KEY UPDATE Ilosc = Ilosc + VALUES(Ilosc)",
                      FContractor, FWarehouse, goods, QVariant::fromValue(quantity)});
    if (SqlWork->GetIntegerValue(
            {"SELECT Ilosc < 0 FROM notatnik_zwrotow WHERE KontrGUID = ? AND Magazyn = ? AND IdnTowr = ?", FContractor,
             FWarehouse, goods}))
        throw EError("Tyle tego towaru nie zapisano w notatniku zwrotów.");
    save.Commit();
}

bool TShellZwroty::HasReturns() const
{
    return SqlWork->GetFloatValue({"SELECT SUM(Ilosc) FROM notatnik_zwrotow WHERE KontrGUID = ? AND Magazyn = ?",
                                   FContractor, FWarehouse}) > TDecimal::FromUnits(1, 7);
}

void TShellZwroty::ShowReturns()
{
    Reopen();
    if (HasRecords())
        EDBChoiceExecute("Zarejestrowane zwroty", *this, {.Size = QSize(720, 420)});
}

bool TShellZwroty::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    TShlPo &position = *document.GetPoShell();
    if (mode != omNew)
        return true;
    Reopen();
    ReadEachRow(*GetDataSet(), [&] {
        position.Append();
        position.Set("idntowr", KeyValue());
        position.Set("ilosc", -FieldByName("Ilosc")->AsDecimal());
        position.Set("iloscdo", FieldByName("Ilosc")->Value());
        position.Post();
    });
    static_cast<TINgPoCOMSprzed &>(document).RecalcHeaderTotals();
    return true;
}

void TShellZwroty::StrikeOut(const QString &document)
{
    SqlWork->GetIntegerValue(
        {"SELECT COUNT(*) "
         "FROM notatnik_zwrotow "
         "WHERE KontrGUID = (SELECT KontrGUID FROM opng WHERE GUID = ?) AND Magazyn = 0 FOR UPDATE",
         document});
    // Positions that came from here say how much there was.
    if (const QString taken = SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(T.symbol ORDER BY T.symbol SEPARATOR ', ') FROM (SELECT N.KontrGUID, P.idntowr, "
             "SUM(LEAST(ABS(P.ilosc), P.Iloscdo)) AS ilosc FROM oppo P JOIN opng N ON N.GUID = P.idnoper "
             "WHERE N.GUID = ? GROUP BY P.idntowr) D JOIN notatnik_zwrotow Z ON Z.KontrGUID = D.KontrGUID "
             "AND Z.Magazyn = 0 AND Z.IdnTowr = D.idntowr JOIN TowrNg T ON T.GUID = D.idntowr WHERE Z.Ilosc < D.ilosc",
             document});
        !taken.isEmpty())
        throw EError("Te zwroty przyjęto w tym czasie na innym stanowisku: " + taken + ".\nUsuń je z dokumentu.");
    SqlWork->ExecSQL(
        {"UPDATE notatnik_zwrotow Z JOIN (SELECT N.KontrGUID, P.idntowr, SUM(ABS(P.ilosc)) AS ilosc FROM oppo P "
         "JOIN opng N ON N.GUID = P.idnoper WHERE N.GUID = ? GROUP BY P.idntowr) D ON Z.KontrGUID = D.KontrGUID "
         "AND Z.Magazyn = 0 AND Z.IdnTowr = D.idntowr SET Z.Ilosc = GREATEST(Z.Ilosc - D.ilosc, 0)",
         document});
}

// With a clerk

static bool ChooseContractor(QString &contractor, const QString &caption)
{
    QVariant key = contractor;
    if (!TPlaces::Place(siKontrahent)->Choose(key, caption))
        return false;
    contractor = key.toString();
    return true;
}

static bool ChooseWithReturns(QString &contractor, const QString &caption)
{
    if (!ChooseContractor(contractor, caption))
        return false;
    if (TShellZwroty(contractor).HasReturns())
        return true;
    DBScreenApp->ShowMessage("Ten kontrahent nie ma aktualnie zarejestrowanych żadnych zwrotów!");
    return false;
}

void NoteReturns(const QString &contractor)
{
    QString whose = contractor;
    if (!ChooseContractor(whose, "Wybierz kontrahenta, który zwrócił towar"))
        return;
    TShellZwroty notebook(whose);
    while (const auto goods = DBPlacesTowary()->ChooseRecord({.Caption = "Wybierz zwrócony towar"})) {
        TDecimal quantity = 1;
        if (!DBScreenApp->EditFloat(quantity, "Ilość: " + (*goods)["Symbol"]->AsString()))
            break;
        notebook.AddReturnQuantity(goods->KeyValue().toString(), quantity);
    }
    notebook.ShowReturns();
}

void ShowNotedReturns(const QString &contractor)
{
    if (QString whose = contractor; ChooseWithReturns(whose, "Wybierz kontrahenta dla którego chcesz sprawdzić zwroty"))
        TShellZwroty(whose).ShowReturns();
}

bool IssueReturnDocument(const QString &contractor)
{
    QString whose = contractor;
    QVariant warehouse = 1;
    if (!ChooseWithReturns(whose, "Wybierz kontrahenta dla którego chcesz wystawić dokument ZWROTU") ||
        !TPlaces::Place(siMagazyny)->Choose(warehouse, "Wybierz magazyn na który dokonasz zwrotu..."))
        return false;
    TShellZwroty notebook(whose);
    return IssueDocument({.Kind = dkZwrot, .KontrGUID = whose, .TargetWarehouse = warehouse.toInt(), .Temporary = 0},
                         notebook);
}
