#pragma once

#include "C_ShlOperacje.h"

class TINgPoCOM;

/// What may be wrong with the positions as a whole.
enum TPositionCheck { pcNoPositions = 1, pcOnlyServices = 2, pcAllZero = 4 };
Q_DECLARE_FLAGS(TPositionChecks, TPositionCheck)
Q_DECLARE_OPERATORS_FOR_FLAGS(TPositionChecks)

/// The positions of a document or an order. They open and are saved with their header, and take from it what a position
/// has to know of it.
class TShlPo : public TShlOperacje
{
    Q_OBJECT
public:
    explicit TShlPo(TINgPoCOM &header);

    TINgPoCOM &Header;
    /// Set while goods are written whose price comes with them: none is looked up, or asked about.
    bool BringsPrice = false;
    /// Set while somebody types the symbol of goods: the conditions of their prices are put to him behind the position.
    bool AsksLater = false;

    /// Goes through them in their order and posts what was changed; the current one stays current.
    void ForEachPosition(const std::function<void()> &work);
    /// Only to read: the fields show each in turn, while nothing moves and nothing is posted.
    void ReadEachPosition(const std::function<void()> &read) const;
    void DeletePositions(const std::function<bool()> &which);
    /// The header may have changed since they were typed.
    void CompleteAllPositions();
    /// 1, 2, 3 without gaps; each stays behind those that it was behind.
    void RenumberLp();
    void RenumberAsShown();

    /// Which of the checks fail.
    TPositionChecks CheckPositionFlags(TPositionChecks checks) const;
    /// A copy of the current position that takes over some of its quantity. What has been issued of it, or realised,
    /// stays with it.
    void AppendPart();
    /// The current position has other goods now: reads them. False when there are no such goods.
    bool LoadGoods();
    /// The current position calls its goods as the contractor does, if its "TypSymbolow" says so.
    void FillContractorSymbol();
    /// Decimal places of prices.
    int PricePrecision() const;

    /// A new row that never got its goods is dropped.
    void PostIfEditing() override;

protected:
    void NewRecord() override;
    void BeforePasteHook(QVariantMap &row) override;
    bool CanPost() override;
    void BeforePostHook() override;
    void CreateExtraFields() override;
    void CalcFieldsHook() override;

private:
    void CopyHeaderCategories();
};
