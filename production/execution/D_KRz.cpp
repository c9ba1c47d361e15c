#include "D_KRz.h"

#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "reports/print/TRCallPresentRep.h"
#include "shell/places/TDBPlaces.h"

void ChangeKRz(const TSqlText &statement, const QVariantList &cards)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(statement);
    save.Commit();
    TPlaces::Place(siKRz)->RefreshRows(cards);
}

bool PrintKRz(const QString &card, const QString &form, TPrintKind kind, bool noDialogs)
{
    const QString scenario =
        "PR_KRZ_" +
        (form.isEmpty() ? SqlWork->GetStringValue({"SELECT TypKarty FROM pr_krng WHERE GUID = ?", card}) : form);
    const int printed = RCallPresentRep->GetPrintedCount();
    const bool done =
        RCallPresentRep->PresentObject(scenario, card, noDialogs ? "PrintWithNoDialogs=1" : "", {},
                                       noDialogs ? "NoDialog" : "", TPresentMode(PrintKindToReportMode(kind)));
    if (RCallPresentRep->GetPrintedCount() > printed)
        ChangeKRz({"CALL pr_kr_Tool('PRINT_krng', ?, '', 0, '', '', ?, '')", card, User->GetUserGUID()}, {card});
    return done;
}
