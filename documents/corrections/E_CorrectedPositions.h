#pragma once

#include "C_CorrectionColumns.h"
#include "framework/editors/TEData.h"

class TGridList;
class TShlOperacje;
struct TDocKindRec;

/// What the editors of a correction's positions have in common, whoever keeps these while they are typed: each as it
/// was, as it is now, and the difference.
class TECorrectedPositions : public TEData
{
    Q_OBJECT
public:
    ~TECorrectedPositions() override;

    bool CloseQuery() override;

protected:
    TECorrectedPositions(const QString &name, const QString &title, TShlOperacje &changes, const TDataSet &header,
                         const TCorrectionNames &names);

    void UpdateCaption() override;
    void AfterFormShow() override;

    // What each does in its own way
    /// The current position is not what it was.
    virtual bool IsChanged() const = 0;
    /// What of it can be typed beside quantity, discount and texts: the amounts from which the others follow.
    virtual QStringList EditableFigures() const = 0;
    virtual bool CanBeTyped() const { return HasPosition(); }
    /// By it more goods leave the warehouse, and a delivery can be named for them.
    virtual bool IssuesMore() const = 0;
    virtual QString Delivery() = 0;
    virtual void SetDelivery(const QString &delivery) = 0;
    struct TTotal
    {
        TDecimal Net, Vat, Gross;
    };
    /// By how much all of them change the document.
    virtual TTotal Total() const = 0;

    /// For Describe.
    std::vector<TFormElement> Columns(bool foreignCurrency) const;
    TFormElement Sums() const;
    TFormElement WayOfCalculating() const;
    /// For the constructor.
    void AddPositionCommands();

    TGridList &GL() const;
    const TDocKindRec &Kind() const;
    bool HasPosition() const;

private:
    void LockColumns();
    bool IsPriceAbove(const QString &text);
    void EditNotes();
    void ConnectDelivery();

    const QString FTitle;
    TShlOperacje &FPositions;
    const TDataSet &FHeader;
    const TCorrectionNames FNames;
    std::function<void(TField *, const QString &)> FTakesQuantity; // as it did before
    bool FHasQuantitiesAlone = false;                              // his paper, as he has said
};
