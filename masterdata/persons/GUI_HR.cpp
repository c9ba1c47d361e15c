#include "C_EHR.h"
#include "C_HR.h"
#include "E_HR.h"
#include "F_DBCHR.h"
#include "framework/props/JClasses.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TDBPlacesHR : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

protected:
    /// Groups belong to the program's settings.
    bool EditItem(TClientDataSetBrowseShell &record) override
    {
        if (record["rodzaj"]->AsInteger() != 0)
            return TDBPlaces::EditItem(record);
        DBScreenApp->ShowWarning("Nie można edytować danych grup.");
        return false;
    }
};

} // namespace

static TAreaPlaces PersonPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesHR>({.SysId = siHR,
                             .Caption = "Ewidencja osób i grup (HR)",
                             .Icon = "group",
                             .Right = "HR_KD_NDE",
                             .Menu = amEwidencja,
                             .InPane = true,
                             .List = ListOf<TFDBCHR, TShellHR>(),
                             .Card = CardOf<TEHR, TShellEHR>(),
                             .Names = {"SELECT TRIM(CONCAT(Nazwisko, ' ', Imiona)) FROM osoby WHERE GUID = ?"},
                             .SearchFields = "NazwiskoImie;idnuser"});
});
