#pragma once

#include "framework/grids/TGridList.h"
#include "platform/data/TDataSource.h"

class TINgPoCOM;

/// The positions of a document or an order in the editor of its header. Enter and a double click lead to their own
/// editor.
class TFPositionsPreview : public TGridList
{
public:
    TFPositionsPreview(TINgPoCOM &document, bool withPrices, const std::function<void()> &open);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TDataSource FPositions;
    std::function<void()> FOpen;
};
