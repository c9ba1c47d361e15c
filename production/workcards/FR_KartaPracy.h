#pragma once

#include <QWidget>

#include "framework/data/TClientDataSetBrowseShell.h"

class TFRZlecInfo;
class TFormView;

/// What there is to know of one work card or transfer, below the sub-order that it belongs to.
class TFRKartaPracy : public QWidget
{
    Q_OBJECT

public:
    TFRKartaPracy();

    // Empty for a number that nothing has. To be worked on, a card or transfer has to live.
    void ShowCard(int idn, bool onlyLive);
    void ShowTransfer(int idn);

    bool HasCard() const { return FCard.HasRecords(); }
    const TField &operator[](const QString &name) const { return *FCard[name]; }
    bool IsFinished() const;

private:
    void Read(const TSqlText &rows);

    TClientDataSetBrowseShell FCard;
    TFRZlecInfo *const FOrder;
    TFormView *const FView;
};
