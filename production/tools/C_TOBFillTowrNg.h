#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/data/TSessionTables.h"

/// The details of the sub-order in its Context, grouped by assortment and grade, each group with its goods card.
/// FilterTag is 1 for a group that has one, else the number of cards that fit. Cards that the server proposes count as
/// changes: the details get them with the next save.
class TShellTOBFillTowrNg : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellTOBFillTowrNg();

    /// For the group of that key.
    void AssignGoods(const QVariant &group, const QString &goodsGUID);
    /// Forgets what was chosen: only groups that one card fits have one afterwards.
    void ResetGoodsAssignment();

    int GetChangeCount() const override;
    void CancelChanges() override;
    void RefreshRecord() override { RefreshAllRows(); }

protected:
    TSqlText GetPreOpenSQL() override { return {"CALL pr_TOB_FillTowrNg(?)", Context}; }
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;

private:
    void SetGoods(const QString &goodsGUID);

    const TSessionTables FSessionTables{"temp_pr_tob"};
};
