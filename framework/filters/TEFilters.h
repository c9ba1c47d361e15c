#pragma once

#include "TFilterConteners.h"

/// The filter editor as a dialog.
class TCustomFiltersEditor : public IFiltersEditor
{
public:
    bool Edit(TFilterConteners &filters) override;
};
