#include "GUI_SlownPierw.h"

#include "D_SlownPierw.h"
#include "E_SlownPierw.h"
#include "F_SlownPierw.h"
#include "framework/props/IUser.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TDBPlacesSlownikiPierw : public TDBPlaces
{
public:
    TDBPlacesSlownikiPierw(TShlSlownik &list, TShellESlownPierwDef &card)
        : TDBPlaces(list.Dictionary().SysId, &list, &card)
    {
        const TDictionary &description = list.Dictionary();
        AppCenter->Add({.SysId = description.SysId,
                        .Caption = description.Caption,
                        .Icon = description.Icon,
                        .Menu = amSlowniki,
                        .NewWindow = [&list] { return NewList(list); }});
    }

protected:
    bool PrepareEdit(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        const QString looksOnly = "KatColTylkoOgladanie";
        GetEditShell()->SetReadOnly(User->HasPlace(looksOnly) && !User->IsAdminModeActive() &&
                                    User->GetLevelNoAdmin(looksOnly) >= rlView);
        static_cast<TShellESlownPierwDef *>(GetEditShell())->Category = extra.toString();
        return TDBPlaces::PrepareEdit(key, mode, extra);
    }
    bool EditItem() override
    {
        TESlownPierw card(static_cast<TShellESlownPierwDef &>(*GetEditShell()), GetSysId());
        card.SetNavigateList(GetShell());
        return card.OpenRecord(*GetEditShell());
    }
    bool AfterModify() override
    {
        DSlownPierw->NotifyChanged();
        return true;
    }

private:
    static TFormMerge *NewList(TShlSlownik &list)
    {
        auto *const window = new TFSlownPierw(list);
        if (list.Dictionary().SysId == siSlownikiPierw)
            window->AddCategories();
        return window;
    }
};

} // namespace

std::vector<std::unique_ptr<TDBPlaces>> CodeListPlaces()
{
    std::vector<std::unique_ptr<TDBPlaces>> places;
    places.push_back(std::make_unique<TDBPlacesSlownikiPierw>(DSlownPierw->Slowniki, DSlownPierw->ESlownikiDef));
    places.push_back(std::make_unique<TDBPlacesSlownikiPierw>(DSlownPierw->Params, DSlownPierw->ESlownikiDef));
    places.push_back(std::make_unique<TDBPlacesSlownikiPierw>(DSlownPierw->KatColsName, DSlownPierw->EKatColsName));
    return places;
}
