#pragma once

#include "framework/editors/TEData.h"

class TDOpngE;
class TGridList;
class TShellOppo_corr;

/// The positions of a correction in the server's buffer: each as it was, as it is now, and the difference. Only the
/// server calculates.
class TEOppo_corrE : public TEData
{
    Q_OBJECT
public:
    explicit TEOppo_corrE(TDOpngE &module);
    ~TEOppo_corrE() override;

    /// Nothing waits here to be kept.
    bool HasChanges() const override { return false; }
    bool CloseQuery() override;

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void UpdateCaption() override;
    void AfterFormShow() override;
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

private:
    enum TView { vwAll, vwCorrected, vwDeleted };

    TGridList &GL() const;
    const TDocKindRec &Kind() const;
    QString SumsText() const;
    void AddPositionCommands();
    void ShowView();
    /// Only the figure that its way of calculating starts from can be typed.
    void LockColumns();
    void EditNotes();
    void EditGroup();
    void ConnectDelivery();

    TDOpngE &FModule;
    TShellOppo_corr &FChanges;
    int FView = vwAll;
};

/// Until the user returns to the header.
void ShowOppo_corrE(TDOpngE &module);
