#pragma once

#include <QWidget>

#include "framework/data/TClientDataSetBrowseShell.h"

class QLabel;

/// The positions of the order that settles a numbered event of a case, without their prices.
class TFGLDPPozycjeHarmonogramSplat : public QWidget
{
    Q_OBJECT
public:
    TFGLDPPozycjeHarmonogramSplat();
    ~TFGLDPPozycjeHarmonogramSplat() override;

    /// Another one is read at once.
    void SetOrder(const QString &key);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void Read();
    void EditOrder();

    QString FOrder;
    TClientDataSetBrowseShell FPositions;
    QLabel *const FHead;
    class TFGridList *const FList;
};
