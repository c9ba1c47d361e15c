#include "C_Kontakty.h"

#include "framework/data/Columns.h"

TShellKontakty::TShellKontakty(TClientDataSetBrowseShell *master, const QString &masterLinkField)
{
    SetupShell(kmList, {}, "GUID");
    MasterLinkField = masterLinkField;
    SetMasterShell(master);
    FieldDefs() = {
        Col("typ_medium", "Rodzaj", 12)
            .OneOf({"telefon", "faks", "komórka", "e-mail", "strona WWW"}, {"0", "1", "2", "3", "4"})
            .Pictures({"call-start", "document-print", "phone", "mail-send", "globe"}),
        Col("adres", "Numer lub adres", 34),
        Col("opis", "Opis", 40),
    };
}

TSqlText TShellKontakty::GetDefaultSQL()
{
    return "SELECT GUID, idn, typ_medium, adres, opis, rodzaj, priorytet, kontrGUID, osobaGUID FROM kontakty "
           "WHERE nieaktywny = 0 ORDER BY priorytet DESC, typ_medium, idn";
}

TShellEKontakty::TShellEKontakty(TDBAppShellModify *master, const QString &masterLinkField)
    : TShellKontakty(master, masterLinkField)
{
    LinkToMasterInSQL = true;
    Permissions |= spDelete;
}

void TShellEKontakty::NewRecordHook()
{
    TShellKontakty::NewRecordHook();
    GetDataSet()->SetFieldValues("GUID;typ_medium;rodzaj;priorytet", QVariantList{NewKeyValue(), 0, 0, 0});
}
