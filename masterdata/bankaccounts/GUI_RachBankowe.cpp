#include "C_RachBankowe.h"
#include "E_RachBankowe.h"
#include "framework/data/Rights.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

namespace {

class TDBPlacesRachBankowe : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The place's one command: the editor, with the accounts of the contractor who has that key.
    void ExecuteCommand(const QVariant &contractor, int) override
    {
        TShlRachBankowe accounts;
        if (!CheckOperation(roOther, GetLevel(), accounts.RightName))
            return;
        accounts.Context = contractor;
        accounts.SetReadOnly(GetLevel() < rlCreate);
        accounts.Reopen();
        if (!accounts.HasRecords() && !accounts.ReadOnly())
            accounts.Append();
        TERachBankowe(accounts).OpenRecord(accounts);
    }
};

} // namespace

static TAreaPlaces AccountPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesRachBankowe>(DictionaryPlace<TShlRachBankowe, TFDBCSlowniki, TERachBankowe>());
});
