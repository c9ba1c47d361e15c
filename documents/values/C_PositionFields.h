#pragma once

#include "C_PositionValues.h"

class TDataSet;
class TField;

/// The fields that hold the numbers of TPositionValues. One that is null reads as 0 and is not written.
struct TPositionFields
{
    TField *Mode = nullptr; // a number, or one of RecalcModeNames
    TField *IdnVat = nullptr;
    TField *Quantity = nullptr, *CoPayment = nullptr, *ExchangeRate = nullptr;
    TField *AcquisitionCost = nullptr, *DutyValue = nullptr, *ProductFee = nullptr;
    TField *EnteredNetValueInCurrency = nullptr, *EnteredGrossValue = nullptr;
    TField *NetPrice = nullptr, *GrossPrice = nullptr, *Discount = nullptr;
    TField *NetValueInCurrency = nullptr, *VatValue = nullptr;
    TField *HomeNetPrice = nullptr, *DiscountedPrice = nullptr;
    TField *NetValue = nullptr, *GrossValue = nullptr, *GrossValueInCurrency = nullptr, *DiscountAmount = nullptr;

    /// The fields of a position of a document or an order.
    static TPositionFields Short(const TDataSet &positions);
    /// With duty and acquisition cost.
    static TPositionFields Full(const TDataSet &positions);
};

/// What has become of a position alone: a part that is split off doesn't take it along.
inline constexpr char HistoryOfPosition[] =
    "wydano;zrealizowano;zlecono;wydanie_rezerwacja;ilosczreal;iloscpozost;wartpozost;wartmag;osobaGUID";

TCalcTerms TermsOfCompany(bool isCorrection, bool foreignCurrency);
/// Calculates the row being edited and writes what has changed. Called again from those changes, it does nothing.
void RecalcPositionFields(const TPositionFields &fields, bool isCorrection, bool foreignCurrency);

/// Before the discount, as the net price beside it: what people read there and type. The column holds one that is given
/// so, but one that is worked out after the discount.
TDecimal GrossPriceOf(const TDataSet &position);

/// Another way of counting was chosen: the gross price that was worked out is given now. Corrections name their columns
/// with a prefix.
void KeepDiscount(TDataSet &position, const QString &prefix = {});

/// The position's quantity is to be divided. A value that was typed is that of all of it, so that its price counts from
/// now on.
void CountFromPrice(TDataSet &position);
/// The same, where the price says as much as the value: in another document than that in which this was typed.
void PreferPrice(TDataSet &position);
/// And where that document's own position gets another quantity here.
void PreferPriceOfStored(TDataSet &position);

/// Whether the document goes to the fiscal printer.
bool IsFiscalReceiptDocument(const TDataSet &header);
/// The mode of a new position.
/// Given in most positions: on paper it stands in all of them, also where another one was mended. Its field in small
/// letters.
QString FigureOfMost(const TDataSet &positions, const QString &modeField);
TRecalcMode DefaultRecalcMode(const TDataSet &header, const TDataSet &positions);
