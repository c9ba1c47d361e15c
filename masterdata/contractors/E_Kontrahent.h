#pragma once

#include "framework/editors/TEData.h"

class TShlEKontrah;

/// The card of a contractor.
class TEKontrahent : public TEData
{
    Q_OBJECT
public:
    explicit TEKontrahent(TShlEKontrah &record);

protected:
    void Describe(TEditorPages &pages) override;

private:
    void DescribeGeneral(TEditorPages &pages);
    void DescribeIdentification(TEditorPages &pages);
    void DescribeSettlements(TEditorPages &pages);
    void DescribeRemarks(TEditorPages &pages);

    TShlEKontrah &FRecord;
};
