#include "C_CenyObj.h"

#include <QScopedValueRollback>

#include "documents/settings/C_OPNGInfo.h"
#include "documents/values/C_PositionValues.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_PositionPrice.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "platform/data/TSQLDataSet.h"

namespace {

constexpr int PriceOfOffer = 8; // "RabatType"

/// Documents and orders call the same things differently.
const TField &EitherField(const TDataSet &header, const char *ofDocument, const char *ofOrder)
{
    const TField *const field = header.FindField(ofDocument);
    return field ? *field : *header[ofOrder];
}

int ContractorsPriceClass(const TDataSet &header)
{
    return EitherField(header, "kontrklasacenowa", "klasacenowa").AsInteger();
}

void SendHeader(const TDataSet &header, int priceClass)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    const QDate day = EitherField(header, "datasprzed", "terminrealizacji").AsDate();
    SqlWork->ExecSQL({"CALL kelt_ceny_tool('CALC_CENA_RABAT_SET_NG', ?, ?, ?, ?, ?, '', '')",
                      header["KontrGUID"]->AsString(), kind.Kind, int(UsesSalePrices(kind, priceClass)),
                      int(HierarchicalDiscounts() == 1), day.isValid() ? day : QDate::currentDate()});
}

void SendPosition(const TDataSet &positions, const TDataSet &header, int priceClass)
{
    SqlWork->ExecSQL({"CALL kelt_ceny_tool('CALC_CENA_RABAT_SET_PO', ?, ?, 0, ?, ?, '', '')",
                      positions["idntowr"]->AsString(), priceClass,
                      EitherField(header, "kontrrabat", "rabat").AsDecimal(), IntegerOrZero(header, "Waluta")});
}

void WriteToPosition(const TDataSet &answer, TDataSet &positions, int kind, bool keepDiscount)
{
    if (!answer["Cena"]->IsNull()) {
        const bool gross = answer["czy_ceny_brt"]->AsInteger() != 0;
        const bool asTill = positions["Rodzaj_Przeliczenia"]->AsInteger() == rmNetPriceViaGross ||
                            ((kind == dkParagon || kind == dkRachunek) && OPNGInfo.DrukarkaFiskalna());
        PutValue(positions, "Rodzaj_Przeliczenia",
                 int(gross    ? rmGrossPrice
                     : asTill ? rmNetPriceViaGross
                              : rmNetPrice));
        PutValue(positions, gross ? "cenabrt" : "cenanet", answer["Cena"]->Value());
    }
    if (!keepDiscount)
        PutValue(positions, "rabat", answer["Rabat"]->Value());
    if (positions.FindField("idncennik") && answer["RabatType"]->AsInteger() != PriceOfOffer)
        PutValue(positions, "idncennik", answer["KlasaCenowa"]->AsInteger());
}

} // namespace

bool TCenyObj::CalculateGuarded(TDataSet &positions, const TDataSet &header, bool keepDiscount)
{
    const int own = IntegerOrZero(positions, "idncennik");
    return FBusy || Compute(positions, header, own != 0 ? own : ContractorsPriceClass(header), keepDiscount);
}

bool TCenyObj::Compute(TDataSet &positions, const TDataSet &header, int priceClass, bool keepDiscount)
{
    const QScopedValueRollback busy(FBusy, true);
    const int kind = header["rodzaj"]->AsInteger();
    SendHeader(header, priceClass);
    SendPosition(positions, header, priceClass);
    const auto answers =
        SqlWork->OpenQuery({"CALL kelt_ceny_tool('CALC_CENA_RABAT_CALC_ALL', ?, '', ?, '', '', '', '')",
                            int(keepDiscount), int(kind != dkPZ)});
    for (TDataSet &answer = *answers; !answer.Eof(); answer.Next())
        if (answer["AskExist"]->AsInteger() == 0 || DBScreenApp->AskYesNo(answer["AskMsg"]->AsString())) {
            WriteToPosition(answer, positions, kind, keepDiscount);
            return true;
        }
    return false;
}

bool TCenyObj::RecalcForContractor(TDataSet &positions, const TDataSet &header)
{
    if (!AgreesToNewPrices(positions, header, "Przypisano lub zmieniono kontrahenta."))
        return false;
    ChangeEveryRow(positions, [&] { Compute(positions, header, ContractorsPriceClass(header), false); });
    return true;
}
