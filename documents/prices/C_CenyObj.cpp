#include "C_CenyObj.h"

#include <QScopedValueRollback>

#include "C_PositionPrice.h"
#include "documents/values/C_RowChanges.h"

/// Documents and orders call the same things differently.
static const TField &EitherField(const TDataSet &header, const char *ofDocument, const char *ofOrder)
{
    const TField *const field = header.FindField(ofDocument);
    return field ? *field : *header[ofOrder];
}

static int ContractorsPriceClass(const TDataSet &header)
{
    return EitherField(header, "kontrklasacenowa", "klasacenowa").AsInteger();
}

bool TCenyObj::CalculateGuarded(TDataSet &positions, const TDataSet &header, bool keepDiscount)
{
    const int own = IntegerOrZero(positions, "idncennik");
    return FBusy || Compute(positions, header, own != 0 ? own : ContractorsPriceClass(header), keepDiscount);
}

bool TCenyObj::Compute(TDataSet &positions, const TDataSet &header, int priceClass, bool keepDiscount)
{
    const QScopedValueRollback busy(FBusy, true);
    const int kind = header["rodzaj"]->AsInteger();
    const TField *const agent = header.FindField("AkwizytorGUID");
    TPriceQuestion question =
        PriceQuestionOf(positions, header,
                        {.SalePrices = UsesSalePrices(DocKinds(kind), priceClass),
                         .AkwizytorGUID = agent ? agent->AsString() : QString(),
                         .KontrPriceClass = priceClass,
                         .KontrDiscount = EitherField(header, "kontrrabat", "rabat").AsDecimal()});
    question.Kind = kind;
    question.ClassIsChosen = keepDiscount;
    const auto answer = GetPositionPrice(question, true);
    if (!answer)
        return false;
    WritePrice(positions, *answer, kind);
    if (!keepDiscount)
        PutAmount(positions, "rabat", answer->Discount);
    return true;
}

void TCenyObj::RecalcForContractor(TDataSet &positions, const TDataSet &header)
{
    ChangeEveryRow(positions, [&] { Compute(positions, header, ContractorsPriceClass(header), false); });
}
