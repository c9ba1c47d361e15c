#include "TPlaceRight.h"

#include "framework/props/IUser.h"

int TPlaceRight::Level() const
{
    if (!User)
        return rlNone;
    if (FName)
        return User->GetLevel(Name());
    return FWho == All || User->IsAdminModeActive() ? rlDelete : rlNone;
}
