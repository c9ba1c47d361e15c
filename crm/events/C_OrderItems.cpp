#include "C_OrderItems.h"

#include "C_Commisions.h"
#include "documents/orders/D_Zamowienia.h"
#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"

bool HasOrderDocument(const QString &event)
{
    return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM zmng WHERE GUID = ?", event}) != 0;
}

bool SyncCRMItems(const QString &event, const QString &item)
{
    const auto items = SqlWork->OpenClientDataSet(
        TSqlText("SELECT C.GUID, C.Opis, C.EndTime FROM crm_commisions C JOIN zmpo P ON P.GUID = C.GUID "
                 "WHERE C.ParentGUID = ? AND P.idnNg = ? AND (C.GUID = ? OR ? = '') AND ",
                 event, event, item, item) +
        NoTemplates());
    if (items->IsEmpty())
        throw EError("Dokument źródłowy nie ma takich pozycji.");
    TDZamowienia order;
    if (!order.OpenDocument(event))
        return false;
    for (; !items->Eof(); items->Next())
        if (order.Positions().LocateKey((*items)["GUID"]->Value())) {
            order.Positions().EditIfNeeded();
            order.Positions()["uwagi"]->SetValue((*items)["Opis"]->Value());
            if (!(*items)["EndTime"]->IsNull())
                order.Positions()["terminrealizacji"]->SetValue((*items)["EndTime"]->AsDate());
            order.Positions().Post();
        }
    return order.GetDocObject().ApplyChanges();
}
