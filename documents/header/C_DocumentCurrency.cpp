#include "C_DocumentCurrency.h"

#include <QScopedValueRollback>

#include "documents/values/C_PositionFields.h"
#include "documents/values/C_RowChanges.h"
#include "masterdata/currencies/C_ExchangeRates.h"
#include "masterdata/currencies/D_Waluty.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EError.h"

namespace {

constexpr std::pair<const char *, TDecimal TPositionValues::*> FiguresInCurrency[]{
    {"kurs", &TPositionValues::ExchangeRate},
    {"cenanet", &TPositionValues::NetPrice},
    {"cenabrt", &TPositionValues::GrossPrice},
    {"wartnetWal", &TPositionValues::NetValueInCurrency},
    {"wartbrtWal", &TPositionValues::GrossValueInCurrency}};

/// The day of sale, or of issue where that is earlier. Between countries of the Union the invoice tells the day, until
/// the 15th of the month after the delivery. The server's buffer finds the same one (_Rate_Day).
QDate DayOfRate(const TDataSet &header)
{
    const TField *const sold = header.FindField("datasprzed"); // orders have none
    const QDate issued = header["datawystaw"]->AsDate();
    QDate delivered = sold ? sold->AsDate() : QDate();
    if (delivered.isValid() && DocKinds(header["rodzaj"]->AsInteger()).IsOneOf({dkDostawaUE, dkNabycieUE}))
        delivered = QDate(delivered.year(), delivered.month(), 15).addMonths(1);
    return delivered.isValid() && (!issued.isValid() || delivered < issued) ? delivered : issued;
}

TDecimal RateForHeader(const TDataSet &header, int currency)
{
    return GetExchangeRateBefore(currency, header["Idn_tab_kurs"]->AsInteger(), DayOfRate(header));
}

void PutHeaderRate(TDataSet &header, const TDecimal &rate, bool published)
{
    const int currency = header["Waluta"]->AsInteger(), table = header["Idn_tab_kurs"]->AsInteger();
    const QDate day = DayOfRate(header);
    const bool fromTable = published && currency != 0;
    PutAmount(header, "kurs", rate);
    PutValue(header, "tabela_kursow", fromTable ? GetRateTableNumberBefore(currency, table, day) : QString(""));
    PutValue(header, "datawaluty", fromTable ? GetRateDateBefore(currency, table, day) : day);
}

void SettleInOwnCurrency(TDataSet &header)
{
    if (header.FindField("kurs_rozliczen")) {
        PutValue(header, "Waluta_rozliczen", header["Waluta"]->AsInteger());
        PutValue(header, "kurs_rozliczen", header["kurs"]->Value());
    }
}

/// Whoever listens to these two fields would look the rate up again, and hand it to positions not yet converted.
void PutHeaderCurrency(TDataSet &header, int currency, const TDecimal &rate, bool published)
{
    const QScopedValueRollback currencyUnheard(header["Waluta"]->OnChange, {}),
        rateUnheard(header["kurs"]->OnChange, {});
    PutValue(header, "Waluta", currency);
    PutHeaderRate(header, rate, published);
    SettleInOwnCurrency(header);
}

/// All at once: the calculator must not see a new rate with an old price.
void PutFigures(TDataSet &positions, const TPositionValues &values)
{
    for (const auto &[field, figure] : FiguresInCurrency) {
        const QScopedValueRollback unheard(positions[field]->OnChange, {});
        PutAmount(positions, field, values.*figure);
    }
}

void RecalcAtRate(const TDataSet &header, TDataSet &positions)
{
    if (!positions.IsEditing())
        return;
    // A gross value that is typed has no carriage and duty in it; this one has.
    const QScopedValueRollback unheard(positions["wartbrt"]->OnChange, {});
    RecalcPositionFields(TPositionFields::Full(positions), IsCorrectionKind(header["rodzaj"]->AsInteger()),
                         header["Waluta"]->AsInteger() != 0);
}

} // namespace

TPositionValues ConvertedPosition(TRecalcMode mode, TPositionValues position, const TDecimal &newRate, int pricePlaces)
{
    const TDecimal oldRate = position.ExchangeRate.IsZero() ? 1 : position.ExchangeRate;
    const auto convert = [&](TDecimal &figure, int places) {
        figure = RoundToDecimals(places, Quotient(figure * oldRate, newRate));
    };
    position.ExchangeRate = newRate;
    switch (mode) {
    case rmGrossValue: // is typed in the home currency
        break;
    case rmGrossPrice:
    case rmGrossPriceRounded:
        convert(position.GrossPrice, pricePlaces);
        break;
    case rmNetValue:
    case rmNetValueDiscount:
    case rmNetValueAndVat:
        convert(position.NetValueInCurrency, 2);
        convert(position.GrossValueInCurrency, 2);
        position.EnteredNetValueInCurrency = position.NetValueInCurrency;
        [[fallthrough]];
    default:
        convert(position.NetPrice, pricePlaces);
    }
    return position;
}

void ChangeCurrency(TDataSet &header, TDataSet &positions, int currency, const TDecimal &rate, bool converts)
{
    const bool published = currency == 0 || rate <= TDecimal::FromUnits(1, 5);
    const TDecimal newRate = published ? RateForHeader(header, currency) : rate;
    const int places = currency != 0 ? OPNGInfo.CenyPrecisionWalutowe() : OPNGInfo.CenyPrecision();
    if (positions.Active())
        positions.CheckBrowseMode();
    ChangeRow(header, [&] { PutHeaderCurrency(header, currency, newRate, published); });
    ChangeEveryRow(positions, [&] {
        TPositionValues old;
        for (const auto &[field, figure] : FiguresInCurrency)
            old.*figure = positions[field]->AsDecimal();
        if (!converts)
            old.ExchangeRate = newRate;
        const TRecalcMode mode = RecalcModeOf(IntegerOrZero(positions, "Rodzaj_Przeliczenia"));
        PutFigures(positions, ConvertedPosition(mode, old, newRate, places));
        RecalcAtRate(header, positions);
    });
}

void CopyRateToPositions(const TDataSet &header, TDataSet &positions)
{
    ChangeEveryRow(positions, [&] {
        PutAmount(positions, "kurs", header["kurs"]->AsDecimal());
        RecalcAtRate(header, positions);
    });
}

void CheckRate(const QVariant &rate)
{
    if (rate.value<TDecimal>() <= 0)
        throw EError("Kurs waluty nie może być zerowy.\nProsimy poprawić");
}

bool AcceptsTypedRate(const TDataSet &header)
{
    const int currency = header["Waluta"]->AsInteger();
    return currency == 0 || !header["tabela_kursow"]->AsString().isEmpty() ||
           AcceptsRate(header["kurs"]->AsDecimal(), currency, header["Idn_tab_kurs"]->AsInteger(), DayOfRate(header));
}

void TakePublishedRate(TDataSet &header)
{
    PutHeaderRate(header, RateForHeader(header, header["Waluta"]->AsInteger()), true);
}

void NameTypedRate(TDataSet &header)
{
    const TDecimal rate = header["kurs"]->AsDecimal();
    PutHeaderRate(
        header, rate,
        IsPublishedRate(rate, header["Waluta"]->AsInteger(), header["Idn_tab_kurs"]->AsInteger(), DayOfRate(header)));
}

void TakeRateOf(const TDataSet &other, TDataSet &header)
{
    if (header["Waluta"]->AsInteger() == 0)
        return;
    // Whoever listens to the rate forgets its table and day.
    for (const char *const name : {"kurs", "Idn_tab_kurs", "tabela_kursow", "datawaluty"})
        if (const TField *const field = other.FindField(name); field && !field->IsNull())
            PutValue(header, name, field->Value());
}

bool ChoosePublishedRate(TDataSet &header)
{
    return DWaluty->FillRateFields(header["Waluta"]->AsInteger(), header["Idn_tab_kurs"]->AsInteger(),
                                   header["datawaluty"], header["tabela_kursow"], header["kurs"]);
}

void HeaderCurrencyChanged(TDataSet &header)
{
    TakePublishedRate(header);
    SettleInOwnCurrency(header);
}

void ChangeSettlementCurrency(TDataSet &header, int currency)
{
    const bool own = currency == header["Waluta"]->AsInteger();
    const TDecimal rate = own ? header["kurs"]->AsDecimal() : RateForHeader(header, currency);
    ChangeRow(header, [&] {
        PutValue(header, "Waluta_rozliczen", currency);
        PutAmount(header, "kurs_rozliczen", rate);
    });
}

void ChangeDocumentAndSettlementCurrency(TDataSet &header, int currency)
{
    const TDecimal rate = RateForHeader(header, currency);
    ChangeRow(header, [&] { PutHeaderCurrency(header, currency, rate, true); });
}
