#include "C_VatRows.h"

#include <QScopedValueRollback>

#include "documents/values/C_RowChanges.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/prices/D_VatRates.h"
#include "platform/data/Formats.h"

TVatRows::TVatRows(QObject *owner) : TClientDataSetBrowseShell(owner)
{
    SetupShell(kmList, "V", "IdVat");
    Permissions = spEdit;
    FieldDefs() = {Col("vat_shortName", "Stawka", 14).ReadOnly()};
    for (const TVatColumn &column : VatColumns)
        *FieldDefs().Add() = Money(column.Field, column.Label).ImmediatePost().OnChange([this, column](TField *) {
            Typed(column.Side, column.Amount);
        });
    *FieldDefs().Add() = Col("Fixed", "Zmiana", 10).OneOf({"", "w walucie", "w PLN"}).ReadOnly();
    connect(GetDataSet(), &TDataSet::AfterEdit, this, [this] { FBefore = CurrentRow(); });
    connect(GetDataSet(), &TDataSet::AfterPost, this, &TVatRows::GoBackAbove);
}

bool TVatRows::IsTyped() const
{
    return DataSetHasRecords(FHeader) && IntegerOrZero(*FHeader, "blokada_przeliczenia_tab_vat") == 1;
}

TVatRow TVatRows::CurrentRow() const
{
    TVatRow row{.Entry = TVatEntry(FieldByName("Fixed")->AsInteger())};
    for (const TVatColumn &column : VatColumns)
        row.*column.Side.*column.Amount = FieldByName(column.Field)->AsDecimal();
    return row;
}

void TVatRows::PutRow(const TVatRow &row)
{
    for (const TVatColumn &column : VatColumns)
        PutAmount(*GetDataSet(), column.Field, row.*column.Side.*column.Amount);
    PutValue(*GetDataSet(), "Fixed", int(row.Entry));
}

void TVatRows::Typed(TVatAmounts TVatRow::*side, TDecimal TVatAmounts::*amount)
{
    if (FBusy)
        return;
    const QScopedValueRollback busy(FBusy, true);
    TVatRow row = CurrentRow();
    if (row == FBefore)
        return;
    if (amount == &TVatAmounts::Net && IsOfRateAbove(side, RoundTo2((row.*side).Net)))
        return PutRow(FBefore);
    row.*side = AfterTyping(row.*side, amount, VatRateOfIdnVat(KeyValue().toInt()));
    row.Entry = std::max(row.Entry, side == &TVatRow::Home ? veTypedAtHome : veTypedInCurrency);
    if (!FollowsPositions && row.*side == TVatAmounts()) // it is gone, and worth nothing in the other currency either
        row = {.Home = {}, .InCurrency = {}, .Entry = veTypedInCurrency};
    if (IntegerOrZero(*FHeader, "Waluta") == 0)
        row.InCurrency = row.Home;
    else if (row.Entry == veTypedInCurrency)
        (row.Home = AtExchangeRate(row.InCurrency, AmountOrZero(*FHeader, "kurs"))) += Duty();
    PutRow(row);
    FBefore = row;
}

/// Enter leads down, and so whoever copies a whole line of his paper types VAT and gross below the net sum, where they
/// stand already. Who types such an amount twice means the next rate.
bool TVatRows::IsOfRateAbove(TVatAmounts TVatRow::*side, const TDecimal &net)
{
    const TDecimal last = std::exchange(FAbove, {}).Typed;
    const int above = GetDataSet()->RecNo() - 2;
    if (above < 0 || net == last || FBefore.*side != TVatAmounts())
        return false;
    const auto amountAbove = [&](TDecimal TVatAmounts::*amount) {
        const auto column = std::ranges::find_if(
            VatColumns, [&](const TVatColumn &one) { return one.Side == side && one.Amount == amount; });
        return ToDecimal(GetDataSet()->ValueAt(above, FieldByName(column->Field))).value_or(0);
    };
    const TDecimal netAbove = amountAbove(&TVatAmounts::Net), vat = amountAbove(&TVatAmounts::Vat);
    // Where the supplier has rounded otherwise, his paper is right.
    const auto isAbout = [&](const TDecimal &amount) { return (net - amount).Abs() <= TDecimal::FromUnits(2, 2); };
    if (vat.IsZero() || (!isAbout(vat) && !isAbout(netAbove + vat)))
        return false;
    FAbove = {.Typed = net,
              .Vat = QVariant::fromValue(isAbout(vat) ? net : net - netAbove),
              .Column = side == &TVatRow::Home ? "Vat" : "VatWal",
              .Rate = GetDataSet()->ValueAt(above, FieldByName("vat_shortName")).toString()};
    return true;
}

/// The next amount stands right below that row: Enter has led on, but the next key hasn't come yet.
void TVatRows::GoBackAbove()
{
    const QVariant vat = std::exchange(FAbove.Vat, {});
    if (!vat.isValid())
        return;
    GetDataSet()->Prior();
    ChangeRow(*GetDataSet(), [&] { PutValue(*GetDataSet(), FAbove.Column, vat); });
    GetDataSet()->Next();
    QMetaObject::invokeMethod(
        this, [this, row = KeyValue()] { LocateKey(row); }, Qt::QueuedConnection);
}

QString TVatRows::TakenAbove() const
{
    return FAbove.Typed.IsZero()
               ? QString()
               : QString("Kwota %1 należy do stawki %2. Jeśli to netto następnej, wpisz ją jeszcze raz.")
                     .arg(FormatNumber(MoneyFormat, FAbove.Typed), FAbove.Rate);
}

/// What the current row held at home beside the supplier's amounts.
TVatAmounts TVatRows::Duty() const
{
    TVatRow read;
    if (const TField *const duty = FHeader->FindField("wartclo"); !duty || duty->AsDecimal().IsZero())
        return {};
    for (const TVatColumn &column : VatColumns)
        read.*column.Side.*column.Amount = FieldByName(column.Field)->OldValue().value<TDecimal>();
    return BesideCurrency(read, AmountOrZero(*FHeader, "kurs"));
}
