#pragma once

#include "C_OppoE.h"

/// The positions of a correction in the buffer (oppo_corr_e): each as it was (b_) and as it is to be (j_). The server
/// works out the rest of what is typed, and the differences (d_).
class TShellOppo_corr : public TShellBufferRows
{
    Q_OBJECT
public:
    explicit TShellOppo_corr(TShellOpngE &header);

    /// The amount from which the others of that row follow; empty when none can be typed.
    QString EditableFigure() const;

    /// By the current row more goods leave the warehouse, and a delivery can be named for them ("GUID_dostawy").
    bool IssuesMore() const;

    /// Leaves the current row out of the correction. False when it corrects something, which the user is told.
    bool Remove();
    /// The current row is as it was; when locked, it stays so.
    void ResetToOriginal(bool lock);
    void RecalcAll();
    /// Some of the numbered pieces of that row come back, and the user ticks which. Without an answer it is the
    /// last ones.
    void AskForReturnedPieces(const QVariant &row);

    QString GetMainTableName() override { return "oppo_corr_e"; }

protected:
    void CreateExtraFields() override;
    bool CanPost() override;
    TSqlText Recompute() const override;
};
