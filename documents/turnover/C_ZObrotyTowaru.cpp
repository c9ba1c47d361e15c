#include "C_ZObrotyTowaru.h"

#include "TurnoverColumns.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/JSql.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/TSetting.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/stock/C_StockRights.h"
#include "masterdata/stock/C_StockStatement.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> ContractorDropsFilters("OPNGINFOPATH", "ObrotyTowaruWylFiltryProczKontrah", true);
static const TSetting<bool> GoodsDropFilters("OPNGINFOPATH", "ObrotyTowaruWylFiltryProczTowaru", true);

TShellZObrotyTowaru::TShellZObrotyTowaru(const QString &filtersId) : TRegisterShell(siObrotyTowaru, "Pozycja")
{
    SetupShell(kmList, "PO", "GUID");
    CheckFieldName = "Checked";
    for (const TRareColumn &one : MainTurnoverColumns({}))
        FieldDefs()[one.Column.Item.FieldName] = one.Column;
    AddRareColumns(RareTurnoverColumns());
    GetDataSet()->SetIndexFieldNames("datawplywu;idn");
    DefineConditions(filtersId);
}

void TShellZObrotyTowaru::DefineConditions(const QString &filtersId)
{
    const auto text = [](const QString &field, const QString &label) {
        return Filter(field, label).Flags({ffEqu, ffLike, ffLikeBegin}, ffLike);
    };
    const auto oneOf = [](const QString &field, const QString &label, const QString &key, const QString &shown,
                          const TSqlText &rows) {
        return Filter(field, label).Flags({ffEqu, ffIN}).LookUp(key, shown, rows);
    };
    const auto inTree = [](const QString &field, const QString &label, int place) {
        return InTree(Filter(field, label).Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin), place);
    };
    const auto kind = [](const QString &field, const QString &label) {
        TFilterItem filter = DocumentKindFilter(field);
        filter.DisplayLabel = label;
        return filter;
    };
    DefineFilters(filtersId,
                  {
                      PeriodFilter("PO.datawplywu", "Data wpływu"),
                      GoodsFilter("PO.idntowr"),
                      ContractorFilter("NG.kontrguid", "Kontrahent"),
                      kind("PO.rodzaj", "Rodzaj operacji..."),
                      kind("IFNULL(NG1.rodzaj, NG.rodzaj)", "Rodzaj dok. fin.").Named("rodzaj_fin"),
                      text("PO.towrsymb", "Symbol towaru"),
                      text("PO.towrnazwa", "Nazwa towaru"),
                      text("NG.kontrsymbol", "Symbol kontrahenta"),
                      PeriodFilter("PO.datawystaw", "Data wystawienia"),
                      PeriodFilter("NG1.datasprzed", "Data sprzed (FV)"),
                      WarehouseFilter("PO.zmagazynu", "Z magazynu..."),
                      WarehouseFilter("PO.domagazynu", "Do magazynu..."),
                      inTree("TW.treenode", "Klasyf. towarów", siKlasyTowarow),
                      inTree("K.TreeNode", "Kategoria hier. kontrah.", siKlasyKontrahentow).Named("TreeNodeK"),
                      DistinguisherFilter("TW.wyroznik", "Wyróżnik"),
                      text("TW.kategoria", "Kategoria"),
                      CodeFilter("TW.usluga", "Rodzaj karty towarowej", "TYP_KART_TOW"),
                      LabourFilter("PO.idntowr"),
                      ContractorFilter("TW.dostawcaGUID", "Dostawca", "dostawca"),
                      ContractorFilter("NG.AkwizytorGUID", "Akwizytor", "akwizytor"),
                      ContractorFilter("NG.Platnikguid", "Płatnik"),
                      text("NG.nrdokmag", "Nr dok. mag."),
                      text("PO.nrseryjny", "Nr seryjny"),
                      oneOf("ZL.nr_zlecenia", "Nr zlecenia w dokumencie", "nr_zlecenia", "nr_zlecenia;nazwa",
                            "SELECT nr_zlecenia, nazwa FROM zlec ORDER BY nr_zlecenia"),
                      text("PO.info", "Nr zlecenia z pozycji dok."),
                      Filter("(PO.Tymczasowa > 0)", "Tymczasowa").Named("tymczasowa").Flags({ffLogic}),
                      CodeFilter("NG.transza_zamow", "Transze zam.", "ZM_TRANSZE"),
                      oneOf("NG.RodzajDowodu", "Rodzaj dowodu", "symbol", "symbol;nazwa",
                            "SELECT symbol, nazwa FROM rodzaje_dowodow ORDER BY symbol"),
                      oneOf("NG.areaGUID", "Lokalizacja", "GUID", "Nazwa",
                            "SELECT GUID, Nazwa FROM erp_area_nodes ORDER BY Nazwa"),
                      oneOf("NG.idnuser", "Użytkownik", "loginname", "user_name;loginname",
                            "SELECT loginname, user_name FROM userlist WHERE loginname <> '' ORDER BY user_name"),
                      text("NG.opis", "Opis"),
                  });
    AddPositionCategoryFilters(Conditions());
}

TFilterCollection &TShellZObrotyTowaru::Conditions() const
{
    return GetFilters()->Filters;
}

QStringList TShellZObrotyTowaru::Views()
{
    return {"Obroty", "Obroty magazynu", "Sprzedaż poniżej min. ceny zakupu", "Dostawy niewyzerowane (fifo)",
            "Dostawy niewyzerowane (wg wydań)"};
}

// Reading

void TShellZObrotyTowaru::ApplyRights()
{
    TRegisterShell::ApplyRights();
    if (IsActive())
        ReopenKeepPosition();
}

TSqlText TShellZObrotyTowaru::GetDefaultSQL()
{
    FieldDefs().Protect({"cenamag", "wartmag_r", "wartmag_p", "wartpozost", "zysk_r", "narzut_r", "marza_r"},
                        TurnoverProfitRights);
    HidePurchasePrices(*this, {"wart_c_ewidenc"});
    for (const TRareColumn &one : RareTurnoverColumns()) // as the user may see them now
        SetRareExpression(one.Column.Item.FieldName, one.Expression);
    TSqlText select = "SELECT PO.GUID, 0 AS Checked, PO.idnoper, PO.idnoper AS GUIDoper, PO.idnoperfin, PO.idntowr, "
                      "PO.GUIDzm, PO.guidkorpo AS GUIDKorPo, PO.GUID_dostawy, PO.zmagazynu, PO.domagazynu, "
                      "NG.KontrGUID AS kontrGUID";
    for (const TRareColumn &one : MainTurnoverColumns({FWarehouse}))
        select += ", " + ColumnSQL(one.Column.Item.FieldName, one.Expression);
    return select + RareColumnsSQL() + " FROM " + TurnoverTables +
           " LEFT JOIN opng NG1 ON NG1.GUID = PO.idnoperfin LEFT JOIN kontrah K ON K.GUID = NG.KontrGUID "
           "LEFT JOIN zlec ZL ON ZL.GUID = NG.zlecenieGUID";
}

bool TShellZObrotyTowaru::AskWarehouse()
{
    TFlatCDSShell warehouses("SELECT IdnMagazynu, Opis FROM Magazyny WHERE IdnMagazynu IN (" +
                             TSqlText::List(WarehousesOfUser(rlView)) + ") ORDER BY Opis");
    warehouses.KeyFieldName = "IdnMagazynu";
    warehouses.FieldDefs() = {Col("Opis", "Magazyn", 30)};
    warehouses.Reopen();
    if (EDBChoiceExecute("Wybór magazynu ", warehouses, {.Size = {300, 450}}) && warehouses.HasRecords())
        FWarehouse = warehouses.KeyValue().toInt();
    return FWarehouse > 0;
}

void TShellZObrotyTowaru::ChangeWarehouse()
{
    const int shown = FWarehouse;
    if (AskWarehouse() && FWarehouse != shown)
        Reopen();
}

/// The valuation tells what is left first in, first out; "wydano" counts only the issues that named their delivery.
TSqlText TShellZObrotyTowaru::PositionsOfView() const
{
    switch (GetOpenParam()) {
    case tvOfWarehouse:
        return {"(PO.zmagazynu = ? OR PO.domagazynu = ?)", FWarehouse, FWarehouse};
    case tvBelowMinimalPrice:
        return "IFNULL(NG1.grupaoper, NG.grupaoper) = 0 AND PO.ilosc > 0 AND PO.wartnet < PO.cena_minimalna * PO.ilosc";
    case tvLeftByFifo:
        return "PO.iloscpozost > 0 AND PO.domagazynu > 0";
    case tvLeftByIssues:
        return "PO.ilosc - PO.wydano > 0 AND PO.domagazynu > 0";
    default:
        return {};
    }
}

TSqlText TShellZObrotyTowaru::PrepareBaseSQL()
{
    if (GetOpenParam() != tvOfWarehouse) {
        FWarehouse = 0;
    } else if (FWarehouse == 0 && !AskWarehouse()) {
        SetOpenParam(FViewShown, false);
        Cancelled = true;
        Q_EMIT ViewRefused();
    }
    FViewShown = GetOpenParam();
    const TSqlText visible =
        AddSQLWhere(TRegisterShell::PrepareBaseSQL(), VisibleTurnover(FOffersDeliveries || SeesTurnoverOfPurchases()));
    return AddSQLWhere(AddSQLWhere(visible, PositionsOfView()), FSubject);
}

void TShellZObrotyTowaru::PrepareFilterHook()
{
    NamePositionCategoryFilters(Conditions());
    for (const char *const field : {"zmagazynu", "domagazynu"}) {
        TFilterItem &warehouse = *Conditions().FindByField(field);
        warehouse.Visible = FWarehouse == 0;
        warehouse.Active = warehouse.Active && warehouse.Visible;
    }
    // A period remembered from another day would hide today's positions.
    if (std::exchange(FProposesPeriod, false)) {
        TFilterItem &period = *Conditions().FindByField("datawplywu");
        period.TakeState(PeriodFilter("PO.datawplywu", {}).On());
        period.Flag = ffGreater;
    }
}

void TShellZObrotyTowaru::PrepareViewHook()
{
    for (int column = 0; IsActive() && column < PositionCategories; ++column) {
        TField *const field = FieldByName(QString("katcol%1").arg(column));
        if (const QString name = PositionCategoryName(column);
            !name.isEmpty() && field->DisplayLabel() == PositionCategoryLabel(column))
            field->SetDisplayLabel(name);
    }
}

// Whose turnover

void TShellZObrotyTowaru::BeginSubject(bool dropFilters)
{
    FSubject = {};
    FOffersDeliveries = false;
    FProposesPeriod = false;
    SetOpenParam(tvAll, false);
    if (dropFilters)
        Conditions().SetAllActive(false);
}

void TShellZObrotyTowaru::LeaveOnly(const QString &field, const QString &key)
{
    Conditions().SetEqualFilter(field, key);
    Conditions().SetFilterNeg(field, false);
}

void TShellZObrotyTowaru::FilterByContractor(const QString &contractor)
{
    BeginSubject(ContractorDropsFilters());
    LeaveOnly("kontrguid", contractor);
    Reopen();
}

void TShellZObrotyTowaru::FilterByGoodsFromList(const QString &goods, const TFilterCollection *others)
{
    TFilterItem &period = *Conditions().FindByField("datawplywu");
    const bool hadPeriod = period.Active;
    BeginSubject(GoodsDropFilters());
    for (const char *const field : {"datawplywu", "rodzaj", "datasprzed"})
        if (const TFilterItem *const other = others ? others->FindByField(field) : nullptr)
            Conditions().FindByField(field)->TakeState(*other);
    period.Active = period.Active || hadPeriod;
    period.Neg = false;
    LeaveOnly("idntowr", goods);
    Reopen();
}

void TShellZObrotyTowaru::FilterByGoodsAndContractor(const QString &goods, const QString &contractor, int warehouse)
{
    BeginSubject(true);
    FWarehouse = warehouse;
    SetOpenParam(warehouse > 0 ? tvOfWarehouse : tvAll, false);
    LeaveOnly("idntowr", goods);
    if (!contractor.isEmpty())
        LeaveOnly("kontrguid", contractor);
    Reopen();
}

void TShellZObrotyTowaru::FilterByOrder(const QString &order)
{
    BeginSubject(true);
    FSubject = {"PO.GUIDzm IN (SELECT ZP.GUID FROM zmpo ZP WHERE ZP.idnng = ?)", order};
    Reopen();
}

static TSqlText SourcesOfKind(const TDocKindRec &kind, int warehouse, const QString &position)
{
    const TSqlText notUsedUp("(PO.wydano <> ABS(PO.ilosc) OR PO.GUID = ?)", position);
    const TSqlText issued("PO.zmagazynu = ?", warehouse);
    if ((kind.StockDir == sdIssue || kind.StockDir == sdTransfer) && kind.SubType != dtStockTaking)
        // Issues that name no delivery have taken from them too.
        return TSqlText("PO.domagazynu = ? AND (PO.iloscpozost > 0 OR PO.Tymczasowa <> 0 OR PO.GUID = ?) AND ",
                        warehouse, position) +
               notUsedUp;
    if (kind.Group == dgSales)
        return position.isEmpty() ? issued : issued + TSqlText(" AND PO.GUID = ?", position);
    if (kind.IsOneOf({dkMinusRW, dkZwrot}))
        return issued + TSqlText(" AND PO.rodzaj = ? AND ", int(dkRW)) + notUsedUp;
    return {};
}

void TShellZObrotyTowaru::FilterByGoods(int warehouse, const QString &position, const QString &goods, int kind)
{
    BeginSubject(true);
    FSubject = SourcesOfKind(DocKinds(kind), warehouse, position);
    FOffersDeliveries = true;
    if (!goods.isEmpty()) {
        // The filter says it, but who turns it off must not be offered another item's deliveries.
        const TSqlText isOfGoods("PO.idntowr = ?", goods);
        FSubject = FSubject.IsEmpty() ? isOfGoods : isOfGoods + " AND " + FSubject;
        LeaveOnly("idntowr", goods);
    }
    Reopen();
}

// Below the list

TShlPowiazane::TShlPowiazane(TClientDataSetBrowseShell *turnover)
{
    SetupShell(kmList, {}, "GUID");
    SetMasterShell(turnover);
    FieldDefs() = {
        Col("powiazanie", "Powiązanie", 16),
        Col("datawplywu", "Data"),
        KindColumn("rodzaj", "Rodzaj"),
        Col("nrdokfin", "Numer", 15),
        Col("nrdokmag", "Nr dok. mag.", 15),
        Col("kontrsymbol", "Kontrahent", 12),
        Col("towrsymb", "Symbol towaru", 13),
        Quantity("ilosc", "Ilość"),
        Quantity("pobrano", "W tym pobrano", 12),
        Price("cenanet", "Cena netto"),
        Money("wartnet", "Netto"),
        Col("nrseryjny", "Nr seryjny", 16).Hidden(),
    };
}

TSqlText TShlPowiazane::GetDefaultSQL()
{
    return {"CALL kelt_oppo_powiazane('POWIAZANE', ?, ?, ?, '')", GetMasterShell()->KeyValueAsString(),
            VisibleTurnover(), SeesCosts() ? "" : "BEZ_CEN"};
}
