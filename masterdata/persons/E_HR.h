#pragma once

#include "framework/editors/TEData.h"

/// The card of a person.
class TEHR : public TEData
{
    Q_OBJECT
public:
    TEHR();

protected:
    void Describe(TEditorPages &pages) override;
};
