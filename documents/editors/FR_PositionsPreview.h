#pragma once

#include <QElapsedTimer>

#include "framework/grids/TGridList.h"
#include "platform/data/TDataSource.h"

/// The positions of a document or an order in the editor of its header. Enter and a double click lead to their own
/// editor, and so do figures, and goods that are typed and not there.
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

    /// Their window has just been closed, perhaps by one Enter too many: a letter begins the next goods.
    void GoOn() { FGoesOn = true, FClosed.start(); }
    /// Their window is about to open again. Who has chosen none of them since compares all with his paper.
    void BeginAnew();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool IsOnFigure() const;
    bool TakesFigures() const;
    void OpenWith(const QString &text, bool isNew, bool isWhole);

    TDataSource FPositions;
    std::function<void()> FOpen;
    bool FGoesOn = false;
    bool FIsOpen = false;
    QElapsedTimer FClosed; // or since the last Enter behind that
    const bool FIsTyped;   // not the differences of a correction, or of what was counted
};
