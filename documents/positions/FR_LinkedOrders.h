#pragma once

#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TFGridList.h"

/// The positions of orders that a document realises, with what is still open of them.
class TFGLZmPoSynch : public TFGridList
{
public:
    /// Null when its positions realise none.
    static TFGLZmPoSynch *Of(const TDataSet &positions);
    ~TFGLZmPoSynch() override { SetShell(nullptr); }

private:
    explicit TFGLZmPoSynch(const QVariantList &orderPositions);

    TFlatCDSShell FRows;
};
