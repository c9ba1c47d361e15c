#pragma once

#include "framework/editors/TEData.h"

class TShellESlownPierwDef;

/// Names alone, without the values: of one dictionary, or of all category columns for which the condition holds.
/// True when they were saved.
bool EditSlownikDef(int sysId, const TSqlText &which);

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
