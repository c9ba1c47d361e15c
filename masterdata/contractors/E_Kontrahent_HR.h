#pragma once

#include "E_Kontrahent.h"

/// The card for those who look after a contractor's people: his contacts and persons are edited, the rest only shown.
class TEKontrahent_HR : public TEKontrahent
{
    Q_OBJECT
public:
    explicit TEKontrahent_HR(TShlEKontrah &record);

protected:
    void Describe(TEditorPages &pages) override;
    void ApplyAndInsert() override;
};
