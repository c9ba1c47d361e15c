#pragma once

#include "framework/editors/TEData.h"

class TShellESlownPierwDef;

/// The card of a dictionary or a category column: its name, what holds for it, and its values.
class TESlownPierw : public TEData
{
    Q_OBJECT
public:
    explicit TESlownPierw(TShellESlownPierwDef &definition);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;

private:
    bool IsColour() const;
    void ChooseColour();

    TShellESlownPierwDef &FDefinition;
    TDataSource &FValues;
};
