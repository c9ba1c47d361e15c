#pragma once

#include "framework/grids/TGridList.h"
#include "platform/data/TDataSource.h"

/// The positions of a document or an order in the editor of its header. Enter and a double click lead to their own
/// editor.
class TFPositionsPreview : public TGridList
{
public:
    struct TFieldNames
    {
        const char *Symbol = "towrsymb", *Name = "towrnazwa", *Quantity = "ilosc", *Price = "CenaNetWalzRab",
                   *Net = "wartnetWal";
    };

    TFPositionsPreview(const TDataSet &header, TDataSet &positions, bool withPrices, const std::function<void()> &open,
                       const TFieldNames &names);
    TFPositionsPreview(const TDataSet &header, TDataSet &positions, bool withPrices, const std::function<void()> &open)
        : TFPositionsPreview(header, positions, withPrices, open, TFieldNames())
    {
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TDataSource FPositions;
    std::function<void()> FOpen;
};
