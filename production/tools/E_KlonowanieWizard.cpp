#include "E_KlonowanieWizard.h"

#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/SqlWork.h"
#include "production/construction/C_TOB.h"

/// Of the last cloning since the program was started: a hall is cloned in several goes.
static QString LastCloneSource, LastCloneTarget;

static TFRWizardRows *NewOrderList()
{
    return new TFRWizardRows("EKlonowanie_Zlecenia", "GUID",
                             {Col("nr", "Nr", 5), Col("nrwewn", "Nr wewn", 12), Col("nr_zlecenia", "Nr zlecenia", 12),
                              Col("temat", "Temat", 30), Col("zlec_opis", "Opis zlec", 26)});
}

TEKlonowanieWizard::TEKlonowanieWizard(const QString &name, const QString &caption, const QString &caseGUID)
    : TEWizardPersist(name, caption), FSource(NewOrderList()), FTarget(NewOrderList()), FCaseGUID(caseGUID)
{
}

void TEKlonowanieWizard::AddOrderPage(const QString &title, TFRWizardRows *orders, const std::function<void()> &next)
{
    const auto number = [this, orders] {
        return orders->Rows.IsActive() ? orders->GetDataSet()->Lookup("GUID", FCaseGUID, "nrwewn").toString()
                                       : QString();
    };
    AddPage(
        {.Title = title,
         .Form = Form{Control(orders),
                      Row{Button("Aktualne zlecenie", [this, orders] { orders->LocateKey(FCaseGUID); }), Text(number)}},
         .Next = [orders, next] { return orders->HasChoice("Nie ma żadnego podzlecenia.") && (next(), true); }});
}

bool TEKlonowanieWizard::BeforeExecute()
{
    const TSqlText orders =
        "SELECT C.GUID, C.idn AS nr, C.nrwewn, Z.nr_zlecenia, C.temat, Z.opis AS zlec_opis FROM (" +
        TShellKontraktyZleceniaChoice::SQLOf("P") +
        ") P JOIN crm_commisions C ON C.GUID = P.GUID JOIN zlec Z ON Z.GUID = C.GUID ORDER BY C.nrwewn";
    for (const auto &[list, last] : {std::pair(FSource, LastCloneSource), std::pair(FTarget, LastCloneTarget)}) {
        list->Read(orders);
        if (!list->LocateKey(last))
            list->LocateKey(FCaseGUID);
    }
    return true;
}

bool TEKlonowanieWizard::ApplyResult()
{
    TSaveScope save(*SqlWork->GetConnection());
    Clone();
    save.Commit();
    LastCloneSource = FSource->Key();
    LastCloneTarget = FTarget->Key();
    TobChanged();
    return true;
}
