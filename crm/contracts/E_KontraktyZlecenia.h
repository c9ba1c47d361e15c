#pragma once

#include "C_EKontraktyZlecenia.h"
#include "crm/editors/E_CommisionCard.h"

/// The card of a contract or an order, and of the other events of a case: its terms, and what every event has.
class TEKontraktyZlecenia : public TECommisionCard
{
    Q_OBJECT
public:
    explicit TEKontraktyZlecenia(TShellEKontraktyZlecenia &event);

protected:
    void Describe(TEditorPages &pages) override;
    void UpdateCaption() override;

private:
    TShellEKontraktyZlecenia &FEvent;
};

/// The row of zlec alone, for those who keep the costs.
class TEZlec : public TEData
{
    Q_OBJECT
public:
    explicit TEZlec(TShellEZlecPersist &record);

protected:
    void Describe(TEditorPages &pages) override;

private:
    TShellEZlecPersist &FRecord;
};
