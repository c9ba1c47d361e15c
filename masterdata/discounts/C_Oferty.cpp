#include "C_Oferty.h"

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/Values.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EError.h"
#include "shell/places/SysIds.h"

TShlOferty::TShlOferty(const QString &goods, const QString &contractor) : Goods(goods), Contractor(contractor)
{
    SetupShell(kmList, "o", "GUID");
    FieldDefs() = {Col("dostawcaStr", "Kontrahent"),
                   Col("dostawcaSymbStr", "Symbol kont."),
                   Col("symbol", "Symbol"),
                   Col("nazwa", "Nazwa"),
                   Price("cena", "Cena").Default("0").Rule("cena >= 0", "Cena nie może być ujemna."),
                   Col("dataoferty", "Data oferty"),
                   Col("DataDo", "Ważne do").OnSetText(SetEndOf("dataoferty")),
                   Quantity("cenazaile", "Ilość za tę cenę").Default("0"),
                   Col("warunek", "Warunek"),
                   YesNo("czy_ceny_brt", "Cena brt").Default("0"),
                   Percent("limit_zwrotu", "Limit % zwrotu").Default("0"),
                   Unseen("waluta").Default("0"),
                   Unseen("jezyk").Default("0"),
                   Unseen("status").Default("0")};
    PlaceId = siOferty;
    Permissions |= spDelete;
    SetReadOnly(User->GetLevel("kontrah|poziom") < rlEdit);
}

TSqlText TShlOferty::GetDefaultSQL()
{
    TSqlText sql = "SELECT o.*, k.Symbol AS dostawcaSymbStr, k.nazwa AS dostawcaStr FROM oferty o "
                   "LEFT JOIN kontrah k ON k.GUID = o.kontrGUID WHERE " +
                   ("(" + VisibleContractors("k") + ") ORDER BY k.Symbol, o.symbol, o.cenazaile");
    if (!Goods.isEmpty())
        sql = AddSQLWhere(sql, TSqlText("o.idntowr = ?", Goods));
    if (!Contractor.isEmpty())
        sql = AddSQLWhere(sql, TSqlText("o.kontrGUID = ?", Contractor));
    return User->HasRight("cennik|cenyzakupu") ? sql : AddSQLWhere(sql, "k.dostawca = 0");
}

void TShlOferty::NewRecordHook()
{
    GetDataSet()->SetFieldValues("GUID;dataoferty;symbol;nazwa",
                                 QVariantList{NewGUIDString(), QDate::currentDate(), "?", "?"});
    if (!Goods.isEmpty())
        SetGoods(Goods);
    if (!Contractor.isEmpty())
        SetContractor(Contractor);
}

void TShlOferty::SetGoods(const QString &key)
{
    EditIfNeeded();
    GetDataSet()->SetFieldValues("idntowr;symbol;nazwa",
                                 SqlWork->GetRowValues({"SELECT GUID, symbol, Nazwa FROM TowrNg WHERE GUID = ?", key}));
}

void TShlOferty::SetContractor(const QString &key)
{
    EditIfNeeded();
    GetDataSet()->SetFieldValues(
        "kontrGUID;dostawcaSymbStr;dostawcaStr",
        SqlWork->GetRowValues({"SELECT GUID, Symbol, nazwa FROM kontrah WHERE GUID = ?", key}));
}

void TShlOferty::BeforePostHook()
{
    if (FieldByName("idntowr")->AsString().isEmpty() || FieldByName("kontrGUID")->AsString().isEmpty())
        throw EError("Oferta musi wskazywać towar i kontrahenta.");
}

void TShlOferty::BeforeDeleteHook()
{
    if (GetDataSet()->UpdateStatus() != usInserted)
        FDeleted += FieldByName("symbol")->AsString() + " - " + FieldByName("nazwa")->AsString();
}

void TShlOferty::ApplyRecord()
{
    TClientDataSetBrowseShell::ApplyRecord();
    if (const QVariantList gone = ChangedKeys().Deleted; !gone.isEmpty())
        SqlWork->ExecSQL({"DELETE FROM erp_cechy_links WHERE objTable = 'oferty' AND objGUID IN (?)", gone});
    for (const QString &key : {Contractor, Goods})
        if (EventLog && !key.isEmpty() && !FDeleted.isEmpty())
            EventLog->WriteText(siOferty, 4, "Usunięto oferty dot.: " + FDeleted.join(", "), "oferty", key);
}

bool TShlOferty::Save()
{
    PostIfEditing();
    TSaveScope save(*SqlWork->GetConnection());
    if (!ApplyChanges())
        return false;
    if (!NewSupplier.isEmpty())
        SqlWork->ExecSQL({"UPDATE TowrNg SET DostawcaGUID = ? WHERE GUID = ?", NewSupplier, Goods});
    save.Commit();
    FDeleted.clear();
    if (!std::exchange(NewSupplier, {}).isEmpty())
        TPlaces::Place(siTowary)->RefreshRows({Goods});
    return true;
}

QString TShlOferty::TakeImported()
{
    SqlWork->ExecSQL("CALL kelt_oferty_cenowe('IMPORT_CREATE_TEMP', '', '', '', '')");
    SqlWork->ExecSQL("INSERT INTO t_oferty (Symbol, Nazwa, Cena, uwagi) SELECT Symbol, Nazwa, "
                     "REPLACE(REPLACE(REPLACE(cena, ' ', ''), '\u00A0', ''), ',', '.'), uwagi FROM t_import_oferty");
    TSaveScope save(*SqlWork->GetConnection());
    const QString status =
        SqlWork->GetStringValue({"CALL kelt_oferty_cenowe('IMPORT_FOR_KONTRAH', ?, '', '', '')", Contractor});
    save.Commit();
    SqlWork->ExecSQL("CALL kelt_oferty_cenowe('IMPORT_DROP_TEMP', '', '', '', '')");
    SqlWork->ExecSQL("DROP TEMPORARY TABLE t_import_oferty");
    Reopen();
    return status;
}
