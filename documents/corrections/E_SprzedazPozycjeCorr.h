#pragma once

#include "E_CorrectedPositions.h"

class TINgPoCOMSprzed;
class TShellKorektaPo;

/// The positions of a correction that is edited in memory. The editor of the header saves them.
class TESprzedazPozycjeCorr : public TECorrectedPositions
{
    Q_OBJECT
public:
    explicit TESprzedazPozycjeCorr(TINgPoCOMSprzed &document);

    /// Since the window was opened.
    bool HasChanges() const override;
    void CancelUpdates() override;

protected:
    void Describe(TEditorPages &pages) override;
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

    bool IsChanged() const override;
    QStringList EditableFigures() const override;
    bool IssuesMore() const override;
    QString Delivery() override;
    void SetDelivery(const QString &delivery) override;
    TTotal Total() const override;

private:
    TINgPoCOMSprzed &FDocument;
    TShellKorektaPo &FChanges;
    const qint64 FOpenedAt;
};
