#pragma once

#include "documents/vat/C_VatRows.h"

/// The VAT table of a document in the server's buffer. The server keeps it in step with the positions until somebody
/// types into it; what is typed here is the server's once it is applied.
class TShellVatE : public TVatRows
{
    Q_OBJECT
public:
    explicit TShellVatE(TDataSet &header, QObject *owner = nullptr);

    /// As the server has it now.
    void Load();
    /// The rows that were typed, and with them the sums of the header. The header has to be read again.
    /// False when nothing was typed.
    bool ApplyTyped();

    void FollowPositionsAgain() override;
    void OfferAllRates(bool offer) override;

private:
    bool IsRowShown() const;

    bool FOffersAllRates = false;
};
