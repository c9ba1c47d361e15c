#pragma once

#include "TEOkCancelDlg.h"
#include "framework/props/TUpodobania.h"

/// Preferences to change, each in the editor for its type.
class TEUpodobania : public TEOkCancelDlg
{
public:
    explicit TEUpodobania(TUpodobania &preferences);

protected:
    bool ApplyResult() override;

private:
    void Arrange();

    TUpodobania &FPreferences;
    TUpodobania FChanged;
};
