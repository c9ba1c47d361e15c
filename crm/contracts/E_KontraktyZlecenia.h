#pragma once

#include "C_EKontraktyZlecenia.h"
#include "framework/editors/TEData.h"

/// The card of a contract or an order, and of the other events of a case: its terms, persons, comments and log.
class TEKontraktyZlecenia : public TEData
{
    Q_OBJECT
public:
    explicit TEKontraktyZlecenia(TShellEKontraktyZlecenia &event);
    ~TEKontraktyZlecenia() override { FEvent.Interactive = false; }

protected:
    void Describe(TEditorPages &pages) override;
    void UpdateCaption() override;

private:
    TFormElement StateForm();
    TFormElement LogForm();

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
