#include "D_Asortyment.h"

#include "masterdata/dictionaries/C_Lookups.h"

TModule<TDAsortyment> DAsortyment;

TDAsortyment::TDAsortyment()
{
    for (TShlSlownik *const part : {static_cast<TShlSlownik *>(&Folders), static_cast<TShlSlownik *>(&Items)})
        connect(part, &TShlSlownik::Saved, this, RefreshLookups);
    // Folders show how many items they have.
    connect(&Items, &TShlSlownik::Saved, &Folders, [this] {
        if (Folders.IsActive())
            Folders.CloseReopenKeepPosition();
    });
}

TLookupList TDAsortyment::Catalogue()
{
    return TLookupSql("SELECT GUID, ParentGUID, IS_Folder, Symbol, Nazwa, Towr_Symb FROM erp_asort_types "
                      "WHERE GUID <> '*' ORDER BY Symbol",
                      "GUID", "Symbol;Nazwa;Towr_Symb");
}
