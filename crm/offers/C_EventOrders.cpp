#include "C_EventOrders.h"

#include "crm/events/C_Commisions.h"
#include "documents/orders/C_OfferSource.h"
#include "documents/orders/C_PlacesZamowienia.h"
#include "documents/orders/D_Zamowienia.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

/// How a record is tied to an event (crm_obj_links). That of the event's own document has the event's key.
static void TieOrder(const QString &event, const QString &order)
{
    SqlWork->ExecSQL({"INSERT IGNORE INTO crm_obj_links (commisionGUID, Tabela, pole_klucz, Klucz) "
                      "VALUES (?, 'zmng', 'GUID', ?)",
                      event, order});
}

static int OrderKindOf(const TKindKey &kind)
{
    return kind == OfferKind ? dkOferta : kind == NumberedKind ? dkZamowienieOdbiorcy : 0;
}

bool HasEventOrder(const QString &event)
{
    return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM zmng WHERE GUID = ?", event}) != 0;
}

QString PrepareEventOrder(const QString &event, QString contractor)
{
    const auto row = SqlWork->OpenQuery(
        {"SELECT C.Rodzaj, C.PodRodzaj, C.Temat, C.Opis, C.StartTime, C.waluta, IFNULL(C.DeadLine, C.EndTime) AS due "
         "FROM crm_commisions C WHERE C.GUID = ? AND C.template_osoba = ''",
         event});
    if (row->IsEmpty())
        return {};
    const TDataSet &source = *row;
    const int kind = OrderKindOf({source["Rodzaj"]->AsInteger(), source["PodRodzaj"]->AsInteger()});
    if (contractor.isEmpty())
        contractor = GetCommisionContractor(event);
    if (kind == 0 || contractor.isEmpty() || HasEventOrder(event))
        return {};

    TSaveScope save(*SqlWork->GetConnection());
    const int primary = DSlowniki->ShlMagazyny.GetFirstPrimaryWarehouse("ALL"), warehouse = primary != 0 ? primary : 1;
    TDZamowienia order;
    if (!order.NewDocument({.Kind = kind,
                            .KontrGUID = contractor,
                            .Currency = source["waluta"]->AsInteger(),
                            .SourceWarehouse = warehouse,
                            .TargetWarehouse = warehouse,
                            .Date = source["StartTime"]->AsDate(),
                            .GUID = event}))
        throw EAbort();
    TINgPoCOMZamowienia &document = order.GetDocObject();
    if (!source["due"]->IsNull())
        document.Set("terminrealizacji", source["due"]->Value());
    if (kind == dkOferta) // of it the two stay one text, which the customer does not read
        document.Set("uwagi", RemarksOf(source["Opis"]->AsString()));
    else // what is ordered by an offer follows that when it is accepted
        document.Set("ZlecenieGUID", SqlWork->GetStringValue({"SELECT crm_GetCostOrder(?)", event}));
    document.Set("info1", source["Temat"]->AsString());
    if (!document.ApplyChanges())
        throw EAbort();
    TieOrder(event, event);
    const QString number = document["nrzamw"]->AsString();
    save.Commit();
    return number;
}

bool EditEventOrder(const QString &event)
{
    IDBPlacesPersistant *const orders = TPlaces::Find(siZamowienia);
    if (!orders)
        return false;
    if (!HasEventOrder(event) && PrepareEventOrder(event).isEmpty()) {
        QVariant contractor;
        if (!TPlaces::Place(siKontrahent)->Choose(contractor, "Dla kogo jest ta oferta?") ||
            PrepareEventOrder(event, contractor.toString()).isEmpty())
            return false;
    }
    return orders->ModifyItem(event, omEdit, ForPositions);
}

// An accepted offer

static void CheckMayBeOrdered(const QString &offer)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT C.`Status`, N.nrzamw FROM crm_commisions C JOIN zmng N ON N.GUID = C.GUID "
                               "WHERE C.GUID = ? AND C.Rodzaj = ? AND C.PodRodzaj = ? AND C.template_osoba = '' "
                               "AND N.deleted = 0",
                               offer, OfferKind.Kind, OfferKind.SubKind});
    if (row.isEmpty())
        throw EError("Ta oferta nie ma jeszcze części handlowej, nie ma więc z czego utworzyć zamówienia.");
    if (row[0].toInt() == csRejected)
        throw EError(QString("Oferta %1 została odrzucona.").arg(row[1].toString()));
}

QString MakeOrderFromOffer(const QString &offer)
{
    TSaveScope save(*SqlWork->GetConnection());
    LockCommisionTree();
    CheckMayBeOrdered(offer);
    SetCommisionStatus(offer, csDone); // which its history tells
    const QString made = OrderOffer(offer);
    save.Commit();
    return made;
}

/// An offer that was typed among the orders has no event.
[[maybe_unused]] static const auto Ordered = OrderListedOffer = [](const QString &offer) {
    return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM crm_commisions WHERE GUID = ?", offer})
               ? MakeOrderFromOffer(offer)
               : OrderOffer(offer);
};

bool CreateOrderFromOffer(const QString &offer)
{
    if (!CheckCommisionAccessWithMessage(offer))
        return false;
    CheckMayBeOrdered(offer);
    if (!HasCustomerAccepted(offer))
        return false;
    const QString order = MakeOrderFromOffer(offer);
    if (IDBPlacesPersistant *const orders = TPlaces::Find(siZamowienia))
        orders->ModifyItem(order, omEdit);
    return true;
}
