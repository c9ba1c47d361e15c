#pragma once

#include "framework/editors/TEData.h"

class TShellEHR;

/// The card of a person.
class TEHR : public TEData
{
    Q_OBJECT
public:
    explicit TEHR(TShellEHR &record);

protected:
    void Describe(TEditorPages &pages) override;

private:
    TShellEHR &FRecord;
};
