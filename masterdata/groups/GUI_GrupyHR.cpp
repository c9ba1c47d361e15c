#include "C_GrupyHR.h"
#include "E_GrupyHR.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCGrupyHR : public TFDBChild
{
public:
    explicit TFDBCGrupyHR(TShellGrupyHR &list) : TFDBChild("FDBCGrupyHR", siGrupyHR, &list) {}
};

class TDBPlacesGrupyHR : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

protected:
    /// A new group is there as soon as it has a name; its card then gives it members.
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        if (!TDBPlaces::PrepareEdit(record, key, mode))
            return false;
        if (mode != omNew)
            return true;
        QString name;
        if (!TEOkCancelDlg("Tworzenie grupy", Form{Text("Podaj nazwe grupy:"), Input(name).Width(40).Required()})
                 .Execute())
            return false;
        record.EditIfNeeded();
        record["Nazwisko"]->SetValue(name.trimmed());
        record.Post();
        return record.ApplyChanges() && TDBPlaces::PrepareEdit(record, record.KeyValue(), omEdit);
    }
};

} // namespace

static TAreaPlaces GroupPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesGrupyHR>({.SysId = siGrupyHR,
                                  .Caption = "Grupy HR",
                                  .Icon = "system-users",
                                  .Right = "HR_KD_NDE",
                                  .Menu = amEwidencja,
                                  .Turn = 12,
                                  .List = ListOf<TFDBCGrupyHR, TShellGrupyHR>(),
                                  .Card = CardOf<TEGrupyHR, TShellEGrupyHR>(),
                                  .Names = {"SELECT Nazwisko FROM osoby WHERE GUID = ?"},
                                  .SearchFields = "Nazwisko;idnuser"});
});
