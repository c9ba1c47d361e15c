#pragma once

#include "C_VatTable.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// The VAT of a document by rate as people read and type it: of an amount that is typed the others follow. Who keeps
/// the rows derives from this.
class TVatRows : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TDataSet *Header() const { return FHeader; }
    /// Positions are all there is to a document; one without them has only this table.
    bool FollowsPositions = true;

    /// Somebody has typed into it, so that it no longer follows the positions.
    bool IsTyped() const;
    /// Where the last amount went that was typed below its rate; empty when it stands where it was typed.
    QString TakenAbove() const;
    /// Gives up what was typed.
    virtual void FollowPositionsAgain() = 0;
    /// Rates that the document does not use have rows too, to be typed into.
    virtual void OfferAllRates(bool offer) = 0;

Q_SIGNALS:
    void TableChanged();

protected:
    /// "IdVat" is the key.
    explicit TVatRows(QObject *owner);

    TVatRow CurrentRow() const;
    void PutRow(const TVatRow &row);

    QPointer<TDataSet> FHeader;
    bool FBusy = false; // the rows are written by the shell, and not typed

private:
    void Typed(TVatAmounts TVatRow::*side, TDecimal TVatAmounts::*amount);
    TVatAmounts Duty() const;
    bool IsOfRateAbove(TVatAmounts TVatRow::*side, const TDecimal &net);
    void GoBackAbove();

    TVatRow FBefore; // the row that is being typed, as it was: who types the same amount again changes nothing
    /// VAT or gross that was typed as the net sum of the next rate
    struct
    {
        TDecimal Typed;
        QVariant Vat; // to be written there
        QString Column, Rate;
    } FAbove;
};

/// The columns that hold the amounts of a row.
struct TVatColumn
{
    const char *Field, *Label;
    TVatAmounts TVatRow::*Side;
    TDecimal TVatAmounts::*Amount;
};
inline constexpr std::array<TVatColumn, 6> VatColumns{
    {{"Netto", "Netto", &TVatRow::Home, &TVatAmounts::Net},
     {"Vat", "VAT", &TVatRow::Home, &TVatAmounts::Vat},
     {"Brutto", "Brutto", &TVatRow::Home, &TVatAmounts::Gross},
     {"NettoWal", "Netto", &TVatRow::InCurrency, &TVatAmounts::Net},
     {"VatWal", "VAT", &TVatRow::InCurrency, &TVatAmounts::Vat},
     {"BruttoWal", "Brutto", &TVatRow::InCurrency, &TVatAmounts::Gross}}};
