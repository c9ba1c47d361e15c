#pragma once

#include "framework/grids/TGridList.h"
#include "platform/data/TDataSource.h"


/// The positions of a document or an order in the editor of its header. Enter and a double click lead to their own
/// editor.
class TFPositionsPreview : public TGridList
{
public:
    TFPositionsPreview(const TDataSet &header, TDataSet &positions, bool withPrices, const std::function<void()> &open);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TDataSource FPositions;
    std::function<void()> FOpen;
};
