#include "E_KlonowanieWizard.h"

#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "production/construction/C_TOB.h"

/// Source and target of the last cloning since the program was started: a hall is cloned in several goes.
static QString LastCloneSource, LastCloneTarget;

TEKlonowanieWizard::TEKlonowanieWizard(const QString &name, const QString &caption, const QString &caseGUID)
    : TEWizardPersist(name, caption), FSource(new TFRSubOrders("EKlonowanie_Zlecenia")),
      FTarget(new TFRSubOrders("EKlonowanie_Zlecenia")), FCaseGUID(caseGUID)
{
}

void TEKlonowanieWizard::AddOrderPage(const QString &title, TFRSubOrders *orders, const std::function<void()> &next)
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
    for (const auto &[list, last] : {std::pair(FSource, LastCloneSource), std::pair(FTarget, LastCloneTarget)}) {
        list->ReadOrders();
        if (!list->LocateKey(last))
            list->LocateKey(FCaseGUID);
    }
    return true;
}

bool TEKlonowanieWizard::ApplyResult()
{
    if (const QString question = Question(); !question.isEmpty() && !DBScreenApp->AskYesNo(question, false))
        return false;
    TSaveScope save(*SqlWork->GetConnection());
    Clone();
    save.Commit();
    LastCloneSource = FSource->Key();
    LastCloneTarget = FTarget->Key();
    TobChanged();
    return true;
}
