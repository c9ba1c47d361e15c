#pragma once

#include "TFilterConteners.h"

/// The filter editor as a dialog.
class TCustomFiltersEditor : public IFiltersEditor
{
public:
    bool Edit(TFilterConteners &filters) override;
};

/// The same before a calculation that needs them. True without a window when there is nothing to filter by.
bool ShowFilterWindow(TFilterConteners &filters);
