#pragma once

#include "documents/corrections/E_CorrectedPositions.h"

class TDOpngE;
class TShellOppo_corr;

/// The positions of a correction in the server's buffer. Only the server calculates.
class TEOppo_corrE : public TECorrectedPositions
{
    Q_OBJECT
public:
    explicit TEOppo_corrE(TDOpngE &module);
    ~TEOppo_corrE() override;

    /// Nothing waits here to be kept.
    bool HasChanges() const override { return false; }

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

    bool IsChanged() const override;
    bool CanBeTyped() const override;
    QStringList EditableFigures() const override;
    bool IssuesMore() const override;
    QString Delivery() override;
    void SetDelivery(const QString &delivery) override;
    TTotal Total() const override;

private:
    enum TView { vwAll, vwCorrected, vwDeleted };

    void AddBufferCommands();
    void ShowView();
    void EditGroup();

    TDOpngE &FModule;
    TShellOppo_corr &FChanges;
    int FView = vwAll;
};

/// Until the user returns to the header.
void ShowOppo_corrE(TDOpngE &module);
