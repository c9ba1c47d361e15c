#pragma once

class TDataSet;

/// Has the server price the positions of a document or an order, in place of the workstation's own rules. The server
/// answers with candidates, some under a condition; the first that the user accepts is written.
class TCenyObj
{
public:
    /// The current position, which is edited and not posted. False when there was nothing to take. Called again by what
    /// it writes, it does nothing.
    bool CalculateGuarded(TDataSet &positions, const TDataSet &header, bool keepDiscount = false);
    /// The document has another contractor: prices all positions in his class.
    void RecalcForContractor(TDataSet &positions, const TDataSet &header);

private:
    bool Compute(TDataSet &positions, const TDataSet &header, int priceClass, bool keepDiscount);

    bool FBusy = false;
};
