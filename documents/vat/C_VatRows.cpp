#include "C_VatRows.h"

#include <QScopedValueRollback>

#include "documents/values/C_RowChanges.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "masterdata/prices/D_VatRates.h"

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
