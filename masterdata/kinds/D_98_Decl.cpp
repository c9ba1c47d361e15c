#include "D_98_Decl.h"

#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "masterdata/numbering/D_NumDok.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"

TModule<TD98_Decl> D98_Decl{ssModules};

static TDocKindRec KindOfRow(const TDataSet &row)
{
    const auto number = [&](const char *name) { return row[name]->AsInteger(); };
    const auto text = [&](const char *name) { return row[name]->AsString(); };
    return {.Kind = number("rodzaj"),
            .Group = TDocGroup(number("grupa")),
            .StockDir = TStockDir(number("StockDir")),
            .Side = TStockDir(number("Side")),
            .Partner = TDocPartner(number("Partner")),
            .Positions = number("Positions"),
            .Taxed = number("Taxed") != 0,
            .Corrects = number("Corrects") != 0,
            .Abroad = number("Abroad") != 0,
            .OfOrder = number("OfOrder") != 0,
            .Retail = number("Retail") != 0,
            .OwnUse = number("OwnUse") != 0,
            .SalePrices = number("SalePrices"),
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
            .UserGroup = text("ugrpGUID")};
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
        ReadEachRow(rows, [&] { FKinds.insert(rows["rodzaj"]->AsInteger(), KindOfRow(rows)); });
    }
    return FKinds;
}

void TD98_Decl::NumberField(const TField &number, const QString &table, int kind)
{
    if (!number.AsString().isEmpty())
        return;
    const TSqlText name = TSqlText::Name(table), column = TSqlText::Name(number.FieldName());
    const TSqlText where(" WHERE GUID = ?", (*number.DataSet())["GUID"]->Value());
    TSaveScope save(*SqlWork->GetConnection());
    if (SqlWork->GetStringValue("SELECT " + column + " FROM " + name + where + " FOR UPDATE").isEmpty())
        SqlWork->ExecSQL("UPDATE " + name + " SET " + column + " = " +
                         TSqlText::Value(NumDokSupport->FormatNumber(kind, true)) + where);
    save.Commit();
}
