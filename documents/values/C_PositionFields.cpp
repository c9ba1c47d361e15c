#include "C_PositionFields.h"

#include <QScopedValueRollback>

#include "C_RowChanges.h"
#include "documents/engine/C_KindRules.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/prices/D_VatRates.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/TDataSet.h"

namespace {

bool Calculating = false;

struct TPositionRole
{
    TField *TPositionFields::*Field;
    TDecimal TPositionValues::*Value;
};

constexpr TPositionRole GivenRoles[]{
    {&TPositionFields::Quantity, &TPositionValues::Quantity},
    {&TPositionFields::CoPayment, &TPositionValues::CoPayment},
    {&TPositionFields::AcquisitionCost, &TPositionValues::AcquisitionCost},
    {&TPositionFields::DutyValue, &TPositionValues::DutyValue},
    {&TPositionFields::ProductFee, &TPositionValues::ProductFee},
    {&TPositionFields::EnteredNetValueInCurrency, &TPositionValues::EnteredNetValueInCurrency},
    {&TPositionFields::EnteredGrossValue, &TPositionValues::EnteredGrossValue},
};

/// In the order in which they are written.
constexpr TPositionRole CalculatedRoles[]{
    {&TPositionFields::Discount, &TPositionValues::Discount},
    {&TPositionFields::NetPrice, &TPositionValues::NetPrice},
    {&TPositionFields::HomeNetPrice, &TPositionValues::HomeNetPrice},
    {&TPositionFields::DiscountedPrice, &TPositionValues::DiscountedPrice},
    {&TPositionFields::NetValue, &TPositionValues::NetValue},
    {&TPositionFields::NetValueInCurrency, &TPositionValues::NetValueInCurrency},
    {&TPositionFields::VatValue, &TPositionValues::VatValue},
    {&TPositionFields::GrossValue, &TPositionValues::GrossValue},
    {&TPositionFields::GrossValueInCurrency, &TPositionValues::GrossValueInCurrency},
    {&TPositionFields::GrossPrice, &TPositionValues::GrossPrice},
    {&TPositionFields::DiscountAmount, &TPositionValues::DiscountAmount},
    {&TPositionFields::ExchangeRate, &TPositionValues::ExchangeRate},
};

TRecalcMode RecalcModeIn(const TField *field)
{
    if (!field)
        return rmNetPrice;
    return RecalcModeOf(field->IsText() ? int(RecalcModeNames.indexOf(field->AsString())) : field->AsInteger());
}

TPositionValues ValuesIn(const TPositionFields &fields)
{
    TPositionValues values;
    const auto read = [&](const TPositionRole &role) {
        if (const TField *const field = fields.*role.Field)
            values.*role.Value = field->AsDecimal().Trimmed();
    };
    std::ranges::for_each(GivenRoles, read);
    std::ranges::for_each(CalculatedRoles, read);
    // A new position has no rate until it has its goods.
    const bool rated = fields.IdnVat && !fields.IdnVat->IsNull();
    values.VatRate = VatRateOfIdnVat(rated ? fields.IdnVat->AsInteger() : DefaultIdnVat);
    return values;
}

} // namespace

TPositionFields TPositionFields::Short(const TDataSet &positions)
{
    TField *const discountAmount = positions.FindField("CWartRabat"); // most tables work it out themselves
    return {.Mode = positions.FindField("Rodzaj_Przeliczenia"),
            .IdnVat = positions["idnvat"],
            .Quantity = positions["ilosc"],
            .CoPayment = positions.FindField("wspolplatnosc"),
            .ExchangeRate = positions["Kurs"],
            .ProductFee = positions["oplata_produktowa"],
            .EnteredNetValueInCurrency = positions["wartnetWal"],
            .EnteredGrossValue = positions["wartbrt"],
            .NetPrice = positions["cenanet"],
            .GrossPrice = positions.FindField("cenabrt"),
            .Discount = positions["rabat"],
            .NetValueInCurrency = positions["wartnetWal"],
            .VatValue = positions["wartvat"],
            .HomeNetPrice = positions["CCenaNetPL"],
            .DiscountedPrice = positions.FindField("CenaNetWalzRab"),
            .NetValue = positions["wartnet"],
            .GrossValue = positions["wartbrt"],
            .GrossValueInCurrency = positions["wartbrtWal"],
            .DiscountAmount = discountAmount && discountAmount->FieldKind() == fkData ? discountAmount : nullptr};
}

TPositionFields TPositionFields::Full(const TDataSet &positions)
{
    TPositionFields fields = Short(positions);
    fields.AcquisitionCost = positions.FindField("koszt_nabycia");
    fields.DutyValue = positions.FindField("wartclo");
    return fields;
}

TCalcTerms TermsOfCompany(bool isCorrection, bool foreignCurrency)
{
    return {.IsCorrection = isCorrection,
            .ForeignCurrency = foreignCurrency,
            .HomePricePlaces = OPNGInfo.CenyPrecision(),
            .ForeignPricePlaces = OPNGInfo.CenyPrecisionWalutowe(),
            .ChargesProductFee = OPNGInfo.NaliczanieOplatyProduktowej()};
}

void RecalcPositionFields(const TPositionFields &fields, bool isCorrection, bool foreignCurrency)
{
    if (Calculating)
        return;
    const QScopedValueRollback guard(Calculating, true);
    const TPositionValues values =
        CalcPositionValues(RecalcModeIn(fields.Mode), ValuesIn(fields), TermsOfCompany(isCorrection, foreignCurrency));
    for (const TPositionRole &role : CalculatedRoles)
        if (TField *const field = fields.*role.Field; field && field->AsDecimal() != values.*role.Value)
            field->SetValue(QVariant::fromValue(values.*role.Value));
}

static bool IsGrossPriceGiven(TRecalcMode mode)
{
    return mode == rmGrossPrice || mode == rmGrossPriceRounded;
}

/// As the net price of the position says it.
static TDecimal FullGrossPrice(const TDataSet &position, const QString &prefix = {})
{
    return RoundTo2(position[prefix + "cenanet"]->AsDecimal() *
                    (1 + VatRateOfIdnVat(position[prefix + "idnvat"]->AsInteger())));
}

TDecimal GrossPriceOf(const TDataSet &position)
{
    const TRecalcMode mode = RecalcModeIn(position["Rodzaj_Przeliczenia"]);
    return IsGrossPriceGiven(mode) || position["rabat"]->AsDecimal().IsZero() ? position["cenabrt"]->AsDecimal()
                                                                              : FullGrossPrice(position);
}

void KeepDiscount(TDataSet &position, const QString &prefix)
{
    const TDecimal discount = position[prefix + "rabat"]->AsDecimal();
    if (!IsGrossPriceGiven(RecalcModeIn(position[prefix + "Rodzaj_Przeliczenia"])) || discount.IsZero())
        return;
    const TDecimal price = position[prefix + "cenabrt"]->AsDecimal(), full = FullGrossPrice(position, prefix);
    if ((price - LessPercent(full, discount)).Abs() < (price - full).Abs())
        PutAmount(position, prefix + "cenabrt", full);
}

static void PreferPrice(TDataSet &position, const TPositionValues &values)
{
    const TRecalcMode mode = RecalcModeIn(position["Rodzaj_Przeliczenia"]),
                      better = ModeByPrice(mode, values, TermsOfCompany(false, values.ExchangeRate != 1));
    if (better != mode)
        PutValue(position, "Rodzaj_Przeliczenia", int(better));
}

void PreferPrice(TDataSet &position)
{
    PreferPrice(position, ValuesIn(TPositionFields::Short(position)));
}

void PreferPriceOfStored(TDataSet &position)
{
    TPositionValues values = ValuesIn(TPositionFields::Short(position));
    values.Quantity = position["ilosc"]->OldValue().value<TDecimal>();
    PreferPrice(position, values);
}

void CountFromPrice(TDataSet &position)
{
    const TRecalcMode mode = RecalcModeOf(position["Rodzaj_Przeliczenia"]->AsInteger());
    if (QLatin1StringView(GivenFigure(mode)).startsWith(u"wart"))
        PutValue(position, "Rodzaj_Przeliczenia", int(rmNetPrice));
}

bool IsFiscalReceiptDocument(const TDataSet &header)
{
    if (const TField *const printed = header.FindField("paragon_printed"); printed && printed->AsInteger() != 0)
        return true;
    if (!OPNGInfo.DrukarkaFiskalna())
        return false;
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    if (!BecomesFinancial(kind))
        return kind.Retail || kind.Kind == dkKorektaRachunku;
    const TField *const next = header.FindField("rodzaj2");
    return !next || next->AsInteger() == dkParagon || next->AsInteger() == dkRachunek;
}

QString FigureOfMost(const TDataSet &positions, const QString &modeField)
{
    const TField *const mode = positions.FindField(modeField);
    QString most = GivenFigure(RecalcModeIn(mode));
    QHash<QString, int> given;
    for (int row = 0; mode && row < positions.RecordCount(); ++row)
        ++given[GivenFigure(RecalcModeOf(positions.ValueAt(row, mode).toInt()))];
    for (const auto &[figure, count] : given.asKeyValueRange())
        most = count > given.value(most) ? figure : most;
    return most;
}

TRecalcMode DefaultRecalcMode(const TDataSet &header, const TDataSet &positions)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    const bool sale = kind.Group == dgSales || kind.IsOneOf({dkWZ, dkZamowienieOdbiorcy, dkZwrot});
    if (sale && OPNGInfo.CenyBruttoWCenniku())
        return rmGrossPrice;
    if (IsFiscalReceiptDocument(header))
        return rmNetPriceViaGross;
    const TRecalcMode current = RecalcModeIn(positions.FindField("Rodzaj_Przeliczenia"));
    const TField *const fromGross = header.FindField("Przeliczenie_B_N");
    if (sale && fromGross && fromGross->AsInteger() == 1 && current != rmNetPriceViaGross)
        return rmNetPrice;
    return current;
}
