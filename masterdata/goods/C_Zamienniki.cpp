#include "C_Zamienniki.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EError.h"

static TSqlText SubstitutesOf(const QString &goods, const TSqlText &moreJoins = {})
{
    return TSqlText(" FROM zamienniki Z JOIN TowrNg T ON T.GUID = IF(Z.idntowr = ?, Z.idntowr2, Z.idntowr) ", goods) +
           moreJoins + TSqlText(" WHERE (Z.idntowr = ? OR Z.idntowr2 = ?) AND Z.typ = 'ZAMIENNIK' AND ", goods, goods) +
           InUsersGroups("T") + " AND T.deleted = 0 ORDER BY Z.priorytet, T.Nazwa";
}

TShlZamienniki::TShlZamienniki(const QString &goodsGUID, int warehouse)
{
    SetupShell(kmList, "T", "GUID");
    DefaultSQL = "SELECT T.GUID, T.Nazwa AS ZamiennikNazwa, T.symbol, Z.opis, Z.priorytet, M.ilosc, "
                 "M.ilosc - M.zamowiono_OO AS Dostepne" +
                 SubstitutesOf(goodsGUID, {"LEFT JOIN TowrPo M ON M.IdnTowr = T.GUID AND M.Magazyn = ?", warehouse});
    FieldDefs() = {Col("symbol", "Symbol", 16),      Col("ZamiennikNazwa", "Nazwa", 40), Quantity("ilosc", "Ilość"),
                   Quantity("Dostepne", "Dostępne"), Col("opis", "Komentarz", 30),       Col("priorytet", "Priorytet")};
}

TShlEZamienniki::TShlEZamienniki(const QString &goodsGUID) : FGoods(goodsGUID)
{
    SetupShell(kmList, "Z", "idn");
    Permissions |= spDelete;
    DefaultSQL = "SELECT Z.idn, Z.idntowr, Z.idntowr2, Z.opis, Z.priorytet, T.Nazwa AS ZamiennikNazwa, T.symbol" +
                 SubstitutesOf(goodsGUID);
    FieldDefs() = {Col("symbol", "Symbol", 16), Col("ZamiennikNazwa", "Nazwa", 44), Col("opis", "Komentarz", 36),
                   Col("priorytet", "Priorytet").Default("0")};
}

void TShlEZamienniki::SetSubstitute(const QString &goodsGUID, bool newPair)
{
    if (goodsGUID == FGoods)
        throw EError("Towar nie może być swoim zamiennikiem.");
    PostIfEditing();
    if (Locate("idntowr", goodsGUID) || Locate("idntowr2", goodsGUID))
        throw EError("Ten towar jest już zamiennikiem.");
    const QVariantList names = SqlWork->GetRowValues({"SELECT symbol, Nazwa FROM TowrNg WHERE GUID = ?", goodsGUID});
    newPair ? Append() : EditIfNeeded();
    if (newPair)
        FieldByName("idntowr")->SetValue(FGoods);
    FieldByName(FieldByName("idntowr")->AsString() == FGoods ? "idntowr2" : "idntowr")->SetValue(goodsGUID);
    GetDataSet()->SetFieldValues("symbol;ZamiennikNazwa", names);
    Post();
}

TShlPrzeliczniki::TShlPrzeliczniki(const QString &goodsGUID, int outputUnit)
    : FGoods(goodsGUID), FOutputUnit(outputUnit)
{
    SetupShell(kmList, "P", "GUID");
    Permissions |= spDelete;
    DefaultSQL = {"SELECT P.*, (SELECT Nazwa FROM Jednostki WHERE idn = P.jedn_wej) AS JednostkaWej "
                  "FROM przeliczniki P WHERE P.idntowr = ? AND P.jedn_wyj = ?",
                  goodsGUID, outputUnit};
    FieldDefs() = {Col("jedn_wej", "Jedn. wejść."),
                   Col("licz_L", "Ilość licznik"),
                   Col("licz_M", "Ilość mianownik"),
                   Col("opis", "Opis"),
                   Col("uwagi", "Uwagi"),
                   Col("domyslna", "Domyślny")};
}

void TShlPrzeliczniki::NewRecordHook()
{
    TClientDataSetBrowseShell::NewRecordHook();
    GetDataSet()->SetFieldValues("GUID;idntowr;jedn_wyj;domyslna;licz_L;licz_M",
                                 QVariantList{NewKeyValue(), FGoods, FOutputUnit, 0, 1, 1});
}

void TShlPrzeliczniki::BeforePostHook()
{
    if (FieldByName("jedn_wej")->AsInteger() <= 0)
        throw EError("Wybierz jednostkę wejściową.", *FieldByName("jedn_wej"));
    for (const char *const part : {"licz_L", "licz_M"})
        if (FieldByName(part)->AsDecimal() <= TDecimal(0))
            throw EError("Nieprawidłowo zdefiniowany przelicznik", *FieldByName(part));
    TClientDataSetBrowseShell::BeforePostHook();
}
