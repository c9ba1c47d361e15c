#include "E_Kontrahent_HR.h"

#include "C_EKontrah.h"

TEKontrahent_HR::TEKontrahent_HR(TShlEKontrah &record) : TEKontrahent(record, "EKontrahent_HR")
{
    record.ChecksContacts = false;
    CanAppend = false;
}

void TEKontrahent_HR::Describe(TEditorPages &pages)
{
    // A copy could not be told from its original if nothing could be typed.
    pages.Page(" &1 Dane ogólne  ", GeneralData().Enabled([this] { return Contractor().IsNew(); }));
    pages.Page("&2 Kontakty", Contacts());
    DescribePersons(pages, "&3 Osoby", false);
    AddPersonsCommands();
}

void TEKontrahent_HR::ApplyAndInsert()
{
    if (ApplyUpdates())
        BeginCopy(false);
}
