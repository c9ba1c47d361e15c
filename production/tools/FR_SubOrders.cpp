#include "FR_SubOrders.h"

#include "crm/contracts/C_KontraktyZlecenia.h"

TFRSubOrders::TFRSubOrders(const QString &storedId)
    : TFRWizardRows(storedId, "GUID",
                    {Col("nr", "Nr", 5), Col("nrwewn", "Nr wewn", 12), Col("nr_zlecenia", "Nr zlecenia", 12),
                     Col("temat", "Temat", 30), Col("zlec_opis", "Opis zlec", 26)})
{
}

void TFRSubOrders::ReadOrders()
{
    Read("SELECT C.GUID, C.idn AS nr, C.nrwewn, Z.nr_zlecenia, C.temat, Z.opis AS zlec_opis FROM (" +
         TShellKontraktyZleceniaChoice::SQLOf("P") +
         ") P JOIN crm_commisions C ON C.GUID = P.GUID JOIN zlec Z ON Z.GUID = C.GUID ORDER BY C.nrwewn");
}
