#include "C_ShlPo.h"

#include "C_NgPo.h"
#include "C_PozycjeRules.h"
#include "documents/values/C_PositionFields.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/NextNumber.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/prices/D_VatRates.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EachRow.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TSQLDataSet.h"

TShlPo::TShlPo(TINgPoCOM &header) : Header(header)
{
    LinkToMasterInSQL = true;
    Permissions |= spDelete;
    TDBAppShellModify::SetMasterShell(&header);
}

// All positions

void TShlPo::ForEachPosition(const std::function<void()> &work)
{
    PostIfEditing();
    GetDataSet()->Notify(ShowHiddenRows);
    ForEachRow(*GetDataSet(), [&] {
        work();
        PostIfEditing();
    });
}

void TShlPo::ReadEachPosition(const std::function<void()> &read) const
{
    ReadEachRow(*GetDataSet(), read);
}

void TShlPo::DeletePositions(const std::function<bool()> &which)
{
    ForEachPosition([&] {
        if (which())
            GetDataSet()->Delete();
    });
}

void TShlPo::CompleteAllPositions()
{
    ForEachPosition([this] { GetDataSet()->Edit(); });
}

void TShlPo::RenumberLp()
{
    GetDataSet()->Notify(ShowHiddenRows);       // those must not keep numbers that others get
    std::vector<std::pair<int, QString>> order; // people may see them sorted otherwise
    ReadEachPosition([&] { order.emplace_back(FieldByName("lp")->AsInteger(), FieldByName("GUID")->AsString()); });
    std::ranges::stable_sort(order, {}, &std::pair<int, QString>::first);
    QHash<QString, int> numbers;
    for (const auto &[former, position] : order)
        numbers.insert(position, int(numbers.size()) + 1);
    ForEachPosition([&] { Set("lp", numbers.value(FieldByName("GUID")->AsString())); });
}

void TShlPo::RenumberAsShown()
{
    GetDataSet()->Notify(ShowHiddenRows);
    int number = 0;
    ForEachPosition([&] { Set("lp", ++number); });
}

TPositionChecks TShlPo::CheckPositionFlags(TPositionChecks checks) const
{
    if (!HasRecords())
        return checks & pcNoPositions;
    TPositionChecks failed = pcOnlyServices | pcAllZero;
    ReadEachPosition([&] {
        if (FieldByName("usluga")->AsInteger() == 0)
            failed.setFlag(pcOnlyServices, false);
        if (!FieldByName("ilosc")->AsDecimal().IsZero())
            failed.setFlag(pcAllZero, false);
    });
    return checks & failed;
}

// One position

void TShlPo::NewRecord()
{
    const std::pair<const char *, QVariant> values[]{
        {"GUID", NewGUIDString()},
        {"lp", NextNumber(*GetDataSet(), "lp")},
        {"rodzaj", Header["rodzaj"]->Value()},
        {"rodzaj_typ", Header["rodzaj_typ"]->Value()},
        {"kurs", Header["kurs"]->Value()},
        {"idntowr", ""},
        {"towrsymb", ""},
        {"towrnazwa", ""},
        {"usluga", 0},
        {"Ilosc", 1},
        {"cenanet", 0},
        {"rabat", 0},
        {"IdnVat", DefaultIdnVat},
        {"ilewopakowaniu", 1},
        {"IleOpakowan", 1},
        {"spakowano", 0},
        {"zrealizowano", 0},
        {"TypSymbolow", Header.Kind().Kind == dkZlecenieProdukcyjne ? 0 : Header.SymbolType},
        {"Rodzaj_Przeliczenia", int(DefaultRecalcMode(*Header.GetDataSet(), *GetDataSet()))}};
    for (const auto &[field, value] : values)
        SetIfThere(field, value);
    if (Header.Kind().OfOrder && !Header["zlecenieGUID"]->AsString().isEmpty())
        Set("info",
            SqlWork->GetStringValue({"SELECT nr_zlecenia FROM zlec WHERE GUID = ?", Header["zlecenieGUID"]->Value()}));
    CopyHeaderCategories();
}

void TShlPo::CopyHeaderCategories()
{
    for (int column = 0; column < 5; ++column)
        if (const int value = Header[QString("KatCol%1").arg(column)]->AsInteger(); value != -1)
            Set(QString("kat%1").arg(column), value);
}

void TShlPo::PostIfEditing()
{
    if (IsActive() && GetDataSet()->State() == dsInsert && FieldByName("idntowr")->AsString().isEmpty())
        GetDataSet()->Cancel();
    TShlOperacje::PostIfEditing();
}

bool TShlPo::CanPost()
{
    if (!FieldByName("idntowr")->AsString().isEmpty())
        return true;
    GetDataSet()->Cancel();
    DBScreenApp->ShowMessage("Pozycja musi posiadać identyfikator towaru (usługi)!\nOperacja będzie anulowana");
    return false;
}

void TShlPo::BeforePostHook()
{
    TShlOperacje::BeforePostHook();
    if (FieldByName("GUID")->AsString().isEmpty())
        Set("GUID", NewGUIDString());
    // The next position calls its goods in the same way.
    Header.SymbolType = FieldByName("TypSymbolow")->AsInteger();
    if (HeaderCategoriesAreForced())
        CopyHeaderCategories();
    if (FieldByName("opakowanie_zwrotne")->AsInteger() > 0) {
        Set("cenabrt", 0);
        Set("cenanet", 0);
    }
}

void TShlPo::AppendPart()
{
    AppendCopy(HistoryOfPosition);
}

void TShlPo::BeforePasteHook(QVariantMap &row)
{
    FitCopiedPosition(row, *GetDataSet(), *Header.GetDataSet());
}

bool TShlPo::LoadGoods()
{
    const TField *const sold = Header.FindField("datasprzed");
    const auto goods =
        SqlWork->OpenQuery({"CALL kelt_po_tools('select.po.IdnTowrChange', ?, ?, '', '', '', '', '')",
                            FieldByName("idntowr")->Value(), (sold ? sold : Header["datawystaw"])->Value()});
    if (goods->IsEmpty())
        return false;
    CopyFieldValuesByLists(goods.get(), GetDataSet(), "wyroznik;kod_kreskowy;lokalizacja",
                           "wyroznik;kod_kreskowy;lokalizacja");
    Header.Pozycje().GoodsChanged(*goods);
    return true;
}

void TShlPo::FillContractorSymbol()
{
    if (!Header.IsCorrection())
        TakeSymbolOfGoods(*GetDataSet(), *Header.GetDataSet());
}

// What is only shown

int TShlPo::PricePrecision() const
{
    if (Header["kurs"]->AsDecimal() != 1)
        return OPNGInfo.CenyPrecisionWalutowe();
    return Header.Kind().Group == dgOrders ? OPNGInfo.CenyZamPrecision() : OPNGInfo.CenyPrecision();
}

namespace {

struct TPositionCalcField
{
    const char *Name, *Label;
    const char *Shows; // a column; null for one that is worked out
};

constexpr TPositionCalcField PositionCalcFields[]{{"CCenaZWspolPlatnosc", "Cena wyl", nullptr},
                                                  {"CCenaNetzRab", "Cena z rabatem", "CenaNetWalzRab"},
                                                  {"Cwartnet", "Wart.Netto", "wartnet"},
                                                  {"Cwartvat", "Podatek", "wartvat"},
                                                  {"Cwartbrt", "Wart.Brutto", "wartbrt"},
                                                  {"Ccenabrt", "Cena brutto", "cenabrt"},
                                                  {"CIlosc", "Ilość", "ilosc"},
                                                  {"CWartRabat", "Wart.rab", nullptr}};

} // namespace

void TShlPo::CreateExtraFields()
{
    FieldByName("cenanet")->OnSetText = std::bind_front(&TSubOper_Pozycje::NetPriceSetText, &Header.Pozycje());
    FieldByName("rabat")->OnSetText = std::bind_front(&TSubOper_Pozycje::DiscountSetText, &Header.Pozycje());
    for (TField *const figure : GetDataSet()->FieldList("cenabrt;wartnetWal;wartbrt"))
        figure->OnSetText = std::bind_front(&TSubOper_Pozycje::FigureSetText, &Header.Pozycje());
    for (const TPositionCalcField &column : PositionCalcFields)
        AddCalcField(column.Name, ftFMTBcd, column.Label)->SetDisplayFormat(MoneyFormat);
    for (TField *const price : GetDataSet()->FieldList("cenanet;CCenaNetzRab;CCenaZWspolPlatnosc"))
        price->SetDisplayFormat("###,##0." + QString(PricePrecision(), '0'));
    TShlOperacje::CreateExtraFields();
    ProtectPrices(*GetDataSet(), Header.Kind());
}

void TShlPo::CalcFieldsHook()
{
    const TDataSet &row = *GetDataSet();
    for (const TPositionCalcField &column : PositionCalcFields)
        if (column.Shows)
            row[column.Name]->SetValue(row[column.Shows]->Value());
    const TDecimal price = LessPercent(row["cenanet"]->AsDecimal(), row["wspolplatnosc"]->AsDecimal());
    const TDecimal undiscounted = RoundTo2((price.Trimmed() * row["ilosc"]->AsDecimal()).Trimmed());
    const TDecimal given = row["rabat"]->AsDecimal() == 0 ? 0 : undiscounted - row["wartnetWal"]->AsDecimal();
    row["CCenaZWspolPlatnosc"]->SetValue(QVariant::fromValue(price));
    row["CWartRabat"]->SetValue(QVariant::fromValue(RoundTo2(given * row["kurs"]->AsDecimal())));
}
