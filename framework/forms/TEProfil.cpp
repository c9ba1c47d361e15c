#include "TEProfil.h"

#include "framework/props/TDProfile.h"
#include "framework/props/TProfileStored.h"

namespace {

TFormElement Shown(const QString &caption, const std::function<QString()> &text)
{
    TFormElement field = Field({}, caption).ReadOnly().Width(40);
    field.P.Get = text;
    return field;
}

/// Filters and layouts of lists.
bool HasTemplates(const TProfileStored &object)
{
    return object.Stored_Type == 200 || object.Stored_Type == 201;
}

} // namespace

TEProfil::TEProfil(TDProfile &profiles, TProfileStored &object) : TFormDialog("Profile")
{
    const bool templates = HasTemplates(object);
    const auto only = [](bool shown) { return [shown] { return shown; }; };
    SetForm(Form{
        Text("Profil użytkownika...").Heading(),
        Row{
            Column{
                Shown("Nazwa profilu:", [&] { return object.Stored_Name; }),
                Shown("Właściciel:", [&] { return profiles.UserIdn(); }),
                Shown("Nazwa udziału:", [&] { return object.Stored_IdStored; }),
                Shown("Typ:", [&] { return QString::number(object.Stored_Type); }),
            },
            Column{
                Button("Zmień &nazwę", [&] { profiles.RenameProfile(object); }).Visible(only(!templates)),
                Button("Zapi&sz", [&] { profiles.SaveStored(object); }),
                Button("Zapisz j&ako...", [&] { profiles.SaveProfileAs(object); }).Visible(only(!templates)),
                Button("&Wybierz inny", [&] { profiles.ChooseProfile(object); }).Visible(only(!templates)),
                Button("Zachowaj j&ako wzorzec...", [&] { profiles.SaveTemplate(object); }).Visible(only(templates)),
                Button("&Pobierz ze wzorca", [&] { profiles.EditProfiles(object); }).Visible(only(templates)),
                Button("Prz&eglądaj", [&] { profiles.ManageProfiles(object); }).Visible(only(templates)),
                Button("Przywróć ustawienia fabryczne", [&] { object.RestoreInitialProps(); }),
            },
        },
    });
    AddButton("Zamknij", mrOk);
}
