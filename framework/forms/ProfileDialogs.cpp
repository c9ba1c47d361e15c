#include "ProfileDialogs.h"

#include "TEProfil.h"
#include "TEProfile.h"
#include "TEUpodobania.h"

void TProfileDialogs::ShowProfile(TDProfile &profiles, TProfileStored &object)
{
    TEProfil(profiles, object).exec();
}

QString TProfileDialogs::ChooseTemplate(TDProfile &profiles, const TProfileStored &object, bool manage)
{
    return TEProfile(profiles, object, manage).Choose();
}

bool TProfileDialogs::EditPreferences(TUpodobania &preferences)
{
    return TEUpodobania(preferences).Execute();
}
