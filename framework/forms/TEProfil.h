#pragma once

#include "platform/forms/TFormDialog.h"

class TDProfile;
class TProfileStored;

/// Which profile a window's settings come from, and what can be done with it. Filters and layouts keep their profile
/// and exchange templates instead.
class TEProfil : public TFormDialog
{
public:
    TEProfil(TDProfile &profiles, TProfileStored &object);
};
