#pragma once

#include "framework/grids/TGridList.h"
#include "platform/data/TDataSource.h"

/// The positions of a document or an order in the editor of its header. Enter and a double click lead to their own
/// editor, and so does what is typed while there are none.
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
    void OpenWith(const QString &letter);

    TDataSource FPositions;
    std::function<void()> FOpen;
};
