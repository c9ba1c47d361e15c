#include "D_98_Decl.h"

#include "framework/data/SqlWork.h"
#include "framework/props/TDRegOvra.h"
#include "platform/data/TClientDataSet.h"

TModule<TD98_Decl> D98_Decl{ssModules};

static TDocKindRec KindOfRow(const TDataSet &row)
{
    const auto number = [&](const char *name) { return row[name]->AsInteger(); };
    const auto text = [&](const char *name) { return row[name]->AsString(); };
    return {.Kind = number("rodzaj"),
            .Group = TDocGroup(number("grupa")),
            .StockDir = TStockDir(number("StockDir")),
            .Symbol = text("nazwa").left(6),
            .Name = text("opis"),
            .SubType = TDocSubType(number("SubType")),
            .SettlementKind = TSettlementKind(number("SettlementKind")),
            .CorrectionKind = number("CorrectionKind"),
            .LinkedKind = number("LinkedKind"),
            .RaisesAs = number("RaisesAs"),
            .LowersAs = number("LowersAs"),
            .CurrencyMode = TCurrencyMode(number("CurrencyMode")),
            .WarehouseBasis = number("WarehouseBasis") != 0,
            .Listed = number("valid") != 0,
            .VatRegister = number("RV_Id"),
            .KPR = number("KPR"),
            .UserGroup = text("ugrpGUID"),
            .NumberingKind = number("rodzaj_op_numeracji"),
            .NumberMask = number("numdok_automat") < 1 ? QString() : MaskWithoutLabel(text("mask")),
            .InternalNumberMask = MaskWithoutLabel(text("mask_wewn")),
            .DepartmentNumber = number("NumWewn_automat") == 1};
}

TD98_Decl::TD98_Decl() = default;
TD98_Decl::~TD98_Decl() = default;

TClientDataSet &TD98_Decl::Operdoc()
{
    if (!FOperdoc)
        FOperdoc =
            SqlWork->OpenClientDataSet("SELECT 'NEW' AS Img_Id, OP.*, CONCAT(OP.nazwa, ' | ', OP.opis) AS nazwaopis "
                                       "FROM operdoc OP ORDER BY OP.grupa, OP.rodzaj");
    return *FOperdoc;
}

const QMap<int, TDocKindRec> &TD98_Decl::Kinds()
{
    if (FKinds.isEmpty()) {
        TClientDataSet &rows = Operdoc();
        for (rows.First(); !rows.Eof(); rows.Next())
            FKinds.insert(rows["rodzaj"]->AsInteger(), KindOfRow(rows));
    }
    return FKinds;
}

TPositionOrder TD98_Decl::SortMode(TDocGroup group) const
{
    const int mode = SettingsRegistry->ReadInteger("Sortowanie - " + DocKindGroupNames.value(group), 0, "OPNGINFOPATH");
    return mode == poByTree || mode == poBySymbol ? TPositionOrder(mode) : poAsEntered;
}

int TD98_Decl::NumberField(TField *number, const TNumberedTable &table, int kind, int warehouse, bool take)
{
    if (!QSet{dgSales, dgPurchases, dgOtherPurchases, dgAgreements}.contains(KindGroup(kind)))
        return NotNumbered;
    return NumberSavedRecord(number, table, false, [&] {
        const QDate today = QDate::currentDate();
        const int sequence =
            NextCounterValue(*SqlWork->GetConnection(), CounterOf(kind, warehouse, true, today.year()), take);
        const TNumberTags tags{.Warehouse = warehouse, .Year = today.year(), .Month = today.month(), .Symbol = "aaa"};
        return TDocNumber{sequence, FormatNumberMask(DocKinds(kind).InternalNumberMask, sequence, tags)};
    });
}
