#include "C_PositionChoices.h"

#include "E_GetEditVariant.h"
#include "documents/engine/C_PozycjeRules.h"
#include "documents/engine/C_SubOperPozycje.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/contractors/C_TradeTerms.h"
#include "masterdata/prices/C_Rounding.h"
#include "platform/data/EachRow.h"

std::optional<QVariant> ChooseVatRate()
{
    TFlatCDSShell rates(
        "SELECT ID, shortname, name FROM v_erp_vat WHERE visible = 1 AND not_used = 0 ORDER BY IdOrder");
    rates.KeyFieldName = "ID";
    rates.FieldDefs() = {Col("shortname", "Stawka", 10), Col("name", "Opis", 30)};
    rates.Reopen();
    if (!EDBChoiceExecute("Wybierz stawkę VAT", rates) || !rates.HasRecords())
        return {};
    return rates["ID"]->Value();
}

std::optional<QVariant> ChoosePriceClass()
{
    TFlatCDSShell classes("SELECT idn, nazwa FROM klasycen ORDER BY idn");
    classes.KeyFieldName = "idn";
    classes.FieldDefs() = {Col("idn", "Nr", 5), Col("nazwa", "Klasa cenowa", 30)};
    classes.Reopen();
    if (!EDBChoiceExecute("Wybierz klase cenową ", classes) || !classes.HasRecords())
        return {};
    return classes["idn"]->Value();
}

static TDecimal PresentDiscount(const TDataSet &position)
{
    return position["rabat"]->AsDecimal();
}

const std::initializer_list<TDiscountChange> DiscountChanges{
    {"Ustaw rabat", "Ustaw rabat", "SetRabatForTag", [](const TDataSet &, const TDecimal &given) { return given; }},
    {"Zwiększ rabat o (+/-) ...", "Zwiększ rabat o (+/-) ...", "ZwiekszRabatO",
     [](const TDataSet &position, const TDecimal &given) { return PresentDiscount(position) + given; }},
    {"Zwiększ rabat (+/-) razy...", "Zwiększ rabat (+/-) razy...", "ZwiekszRabatRazy",
     [](const TDataSet &position, const TDecimal &given) {
         const TDecimal present = PresentDiscount(position);
         return present + RoundToDecimals(4, Quotient(present * given, 100));
     }},
    {"Zmiana rabatu od ceny z rabat. (+/-)", "Zmiana rabatu (+/-) od ceny z rabatem ...", "ZmienaRabatOdCenyZRabat",
     [](const TDataSet &position, const TDecimal &given) {
         const TDecimal price = position["cenanet"]->AsDecimal(), paid = position["CenaNetWalzRab"]->AsDecimal();
         return given == 0 || price == 0 ? PresentDiscount(position)
                                         : RoundToDecimals(4, 100 - Quotient(paid * (100 - given), price));
     }}};

std::optional<TDecimal> ChooseDiscount(const TDiscountChange &change, const TDataSet &position)
{
    QVariant given = position["rabat"]->Value();
    if (!GetEditVariant(change.Question, "Wartość rabatu:", evNumber, given))
        return {};
    return RoundToDecimals(4, given.value<TDecimal>());
}

static std::optional<int> ChosenOf(const QString &caption, const QStringList &names, int present)
{
    const int chosen = DBScreenApp->ChooseRadio(caption, names, present);
    return chosen < 0 ? std::optional<int>() : chosen;
}

const QStringList RecalcModeCaptions{"Od ceny do wartości",
                                     "Od wartości do ceny",
                                     "Od wartości do rabatu",
                                     "Od brutto do netto (fiskalny)",
                                     "Od wartosci brutto do netto ",
                                     "Od ceny brutto do netto ",
                                     "Od wartości do ceny z edyt. vat",
                                     "Od ceny brutto do netto POS"};

std::optional<int> ChooseRecalcMode(int present, const TDocKindRec &kind)
{
    if (!MaySetValues(kind) && !MayTypeNetPrice())
        return {};
    return ChosenOf("Wybierz rodzaj przeliczenia", RecalcModeCaptions, present);
}

std::optional<int> ChooseKindOfSymbols(int present)
{
    QStringList names;
    for (const TChoice &kind : KindsOfSymbols)
        names += kind.Text;
    const auto chosen = ChosenOf("Zmiana symbolu...", names, present);
    return chosen ? KindsOfSymbols[*chosen].Value.toInt() : chosen;
}

static int CategoryType(int column)
{
    return column < 5 ? cctContractors : cctGoods;
}

QString CategoryName(int column)
{
    return DSlownPierw->GetCatColName(CategoryType(column), column % 5);
}

bool IsCategoryOfHeader(int column, const TDataSet &header)
{
    return column < 5 && HeaderCategoriesAreForced() && header["KatCol" + QString::number(column)]->AsInteger() != -1;
}

std::optional<QVariant> ChooseCategory(int column, const QVariant &present, const TDataSet &header)
{
    if (IsCategoryOfHeader(column, header)) {
        DBScreenApp->ShowInfo("Pozycje mają tę kategorię z nagłówka dokumentu: tam można ją zmienić.");
        return {};
    }
    const TLookupList values = DSlownPierw->CatColValues(CategoryType(column), column % 5);
    QStringList names{"(brak)"};
    QVariantList keys{0};
    values.DataSet->Open();
    ReadEachRow(*values.DataSet, [&] {
        names += values.DataSet->FieldByName(values.Shown.section(u';', 0, 0))->AsString();
        keys += values.DataSet->FieldByName(values.Key)->Value();
    });
    const auto chosen = ChosenOf(CategoryName(column), names, std::max(0, int(keys.indexOf(present))));
    return chosen ? std::optional(keys[*chosen]) : std::nullopt;
}

void TellWithoutPrice(int positions)
{
    if (positions > 0)
        DBScreenApp->ShowInfo(
            QString("Pozycji, których towar nie ma ceny w tej klasie: %1.\nIch ceny się nie zmieniły.").arg(positions));
}

void TellKeptPositions(int kept)
{
    if (kept > 0)
        DBScreenApp->ShowWarning(
            QString("Pozycji, które zostały: %1. Wydano już z nich towar albo stoją na fakturze.").arg(kept));
}
