#pragma once

#include "framework/props/TDProfile.h"

/// The windows over the user's profiles and preferences; they are there as long as this object.
class TProfileDialogs : public IProfileDialogs
{
public:
    TProfileDialogs() { ProfileDialogs = this; }
    ~TProfileDialogs() override { ProfileDialogs = nullptr; }

    void ShowProfile(TDProfile &profiles, TProfileStored &object) override;
    QString ChooseTemplate(TDProfile &profiles, const TProfileStored &object, bool manage) override;
    bool EditPreferences(TUpodobania &preferences) override;
};
