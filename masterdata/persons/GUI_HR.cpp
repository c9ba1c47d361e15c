#include "GUI_HR.h"

#include "C_EHR.h"
#include "C_HR.h"
#include "E_HR.h"
#include "E_NewHRWizard.h"
#include "F_DBCHR.h"
#include "PersonVCard.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"

bool TDBPlacesHR::ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra)
{
    constexpr int team = 2;
    if (mode == omEdit && TPlaces::Find(siGrupyHR) &&
        SqlWork->GetIntegerValue({"SELECT group_type FROM osoby WHERE GUID = ? AND rodzaj = 0", KeyOrCurrent(key)}) ==
            team) {
        const QVariant group = KeyOrCurrent(key);
        const bool changed = TPlaces::Place(siGrupyHR)->ModifyItem(group, omEdit);
        RefreshRows({group});
        return changed;
    }
    return TDBPlaces::ModifyItem(key, mode, extra);
}

bool TDBPlacesHR::ImportVCard(const TVCardRec &card, const QVariant &key, TOpenMode mode, const QVariant &extra)
{
    const QScopedValueRollback imported(FImported, std::optional(card));
    return ModifyItem(key, mode, extra);
}

bool TDBPlacesHR::PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode)
{
    auto &person = static_cast<TShellEHR &>(record);
    const std::optional<TVCardRec> card = std::exchange(FImported, {});
    const auto open = [&](const QVariant &whom, TOpenMode how) {
        if (!TDBPlaces::PrepareEdit(person, whom, how))
            return false;
        if (card && !person.ReadOnly())
            VCardToPerson(*card, person);
        return true;
    };
    if (!open(key, mode))
        return false;
    if (mode != omNew)
        return true;
    QString chosen;
    if (!RunNewPersonWizard(person, chosen))
        return false;
    if (chosen != person.KeyValueAsString()) {
        person.CancelChanges();
        if (!open(chosen, omEdit))
            return false;
    }
    if (GetShell()->IsActive())
        GetShell()->LocateKey(chosen);
    return FAfterWizard = true;
}

bool TDBPlacesHR::EditItem(TClientDataSetBrowseShell &record)
{
    const bool savedBefore = std::exchange(FAfterWizard, false);
    if (savedBefore)
        TEData::JustMade = record.KeyValue();
    if (record["rodzaj"]->AsInteger() != 0)
        return TDBPlaces::EditItem(record) || savedBefore;
    DBScreenApp->ShowWarning("Nie można edytować danych grup.\n"
                             "Grupy uprawnień zmienia administrator serwera, poleceniem verolan-admin.");
    return false;
}

static TAreaPlaces PersonPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesHR>({.SysId = siHR,
                             .Caption = "Ewidencja osób i grup (HR)",
                             .Icon = "group",
                             .Right = "HR_KD_NDE",
                             .Menu = amEwidencja,
                             .Turn = 11,
                             .InPane = true,
                             .List = ListOf<TFDBCHR, TShellHR>(),
                             .Card = CardOf<TEHR, TShellEHR>(),
                             .Names = {"SELECT TRIM(CONCAT(Nazwisko, ' ', Imiona)) FROM osoby WHERE GUID = ?"},
                             .SearchFields = "NazwiskoImie;idnuser"});
});
