#pragma once

#include "framework/data/TFlatCDSShell.h"
#include "framework/forms/TEOkCancelDlg.h"

class TINgPoCOMDokumenty;
struct TSettlement;

/// Settles a document: beside each document of its payer that stands on the other side the user says how much of it
/// this one pays. What was settled before stands there already, and can be changed or taken back.
class TERozlicz : public TEOkCancelDlg
{
public:
    /// The document is open, and saved.
    explicit TERozlicz(const TINgPoCOMDokumenty &document);

protected:
    bool CanAccept() override;
    bool ApplyResult() override { return FHasChanged; }

private:
    void DefineRows(const TINgPoCOMDokumenty &document);
    TDecimal Sum(const char *column) const;
    /// What remains of the document itself.
    TDecimal Remains() const;
    void Choose(bool chosen);
    bool IsSettled(const QList<TSettlement> &pairs) const;
    QString SettledMeanwhile() const;
    void PayOldestFirst();
    void TakeAllBack();
    QString RemainderText() const;

    const QString FDocument, FCurrency;
    TFlatCDSShell FRows;
    TDecimal FAvailable; // for the rows shown
    bool FHasChanged = false;
};
