#pragma once

#include "E_CommisionCard.h"

/// The card of requests and letters, of visits and meetings.
class TECommision : public TECommisionCard
{
    Q_OBJECT
public:
    explicit TECommision(TShlEComsPersist &event);

protected:
    void Describe(TEditorPages &pages) override;

private:
    TFormElement ComplaintDocument();
    void ChooseComplaintDocument();
    void SaveAndFollow();

    TShlEComsPersist &FEvent;
};
