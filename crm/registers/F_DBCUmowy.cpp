#include "F_DBCUmowy.h"

#include "crm/events/C_Commisions.h"
#include "crm/offers/C_EventOrders.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/SidePanels.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "platform/data/TClientDataSet.h"
#include "shell/places/SysIds.h"

TFDBCUmowy::TFDBCUmowy(TShlUmowy &list) : TFDBCCommisions("FDBCUmowy", siUmowy, list, {.Views = "Oglądasz ..."})
{
    Tasks()->setToolTip("Rejestr ofert i umów.");
    AddAction({.Caption = "Zmień status dla zaznaczonych...",
               .Needs = {EventsRight, rlEdit},
               .Execute = [this] { SetStatusOfChecked(); },
               .Icon = "flag",
               .Enabled = [this] { return !List().CheckedRows().isEmpty(); }},
              "Status...");
    AddAction({.Caption = "Kreuj zamówienie z oferty",
               .Needs = {"ZM_TWORZ_ZAM_Z_OFERTY"},
               .Execute = [this] { CreateOrderFromOffer(List().GetKeyValue()); },
               .Icon = "view-task",
               .Visible = [this] { return List().HasRecords() && List().GetKind() == OfferKind; }},
              "Specjalne...");
}

/// Each with its log and its sums; one that fails does not hold up the others.
void TFDBCUmowy::SetStatusOfChecked()
{
    QList<int> statuses;
    QStringList names;
    const auto rows =
        SqlWork->OpenClientDataSet("SELECT statusID, statusName FROM `status` WHERE isHidden = 'N' ORDER BY statusID");
    for (; !rows->Eof(); rows->Next()) {
        statuses += (*rows)["statusID"]->AsInteger();
        names += (*rows)["statusName"]->AsString();
    }
    const int chosen = DBScreenApp->ChooseRadio("Jaki status nadać wybranym pozycjom?", names);
    if (chosen < 0)
        return;
    QStringList events;
    {
        const TDataSetPosition position(List().GetDataSet());
        for (const QString &row : FGL()->ChosenRows()) {
            List().GetDataSet()->GotoBookmark(row);
            events += List().GetKeyValue();
        }
    }
    QMap<QString, QStringList> refused; // by reason
    {
        DBScreenApp->ProgressWait("Wykonuje operacje zmiany statusu dla zaznaczonych");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        for (int done = 0; const QString &event : events) {
            DBScreenApp->ProgressText(QString("dla zdarzenia %1 z %2").arg(++done).arg(events.size()));
            try {
                SetCommisionStatus(event, statuses[chosen]);
            } catch (const EAbort &) {
                throw;
            } catch (const EError &error) {
                refused[error.Message()] += SqlWork->GetStringValue(
                    {"SELECT TRIM(CONCAT(nrwewn, ' ', Temat)) FROM crm_commisions WHERE GUID = ?", event});
            }
        }
    }
    for (const auto &[reason, events] : refused.asKeyValueRange())
        DBScreenApp->ShowWarning("Nie zmieniono statusu:\n" + events.join('\n') + "\n\n" + reason);
}
