#pragma once

#include "framework/editors/TEData.h"

class TGridList;
class TINgPoCOMSprzed;
class TShellKorektaPo;

/// The positions of a correction: each as it was, as it is now, and the difference. The editor of the header saves
/// them.
class TESprzedazPozycjeCorr : public TEData
{
    Q_OBJECT
public:
    explicit TESprzedazPozycjeCorr(TINgPoCOMSprzed &document);
    ~TESprzedazPozycjeCorr() override;

    /// Since the window was opened.
    bool HasChanges() const override;
    void CancelUpdates() override;
    bool CloseQuery() override;

protected:
    void Describe(TEditorPages &pages) override;
    void UpdateCaption() override;
    void AfterFormShow() override;
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

private:
    TGridList &GL() const;
    QString SumsText() const;
    void AddPositionCommands();
    /// Only the figures that its way of calculating starts from can be typed.
    void LockColumns();
    void EditNotes();
    void ConnectDelivery();

    TINgPoCOMSprzed &FDocument;
    TShellKorektaPo &FChanges;
    const qint64 FOpenedAt;
};
