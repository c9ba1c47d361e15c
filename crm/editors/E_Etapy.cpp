#include "E_Etapy.h"

#include "crm/events/C_OrderItems.h"
#include "crm/model/C_EventCommands.h"
#include "crm/offers/C_EventOrders.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "shell/places/SysIds.h"

TEEtapy::TEEtapy(TShlEItems &items) : TEZadania("EEtapy", items), FItems(items)
{
    const QString parent = items.MasterGUID();
    if (parent.isEmpty())
        return;
    FParentCaption =
        SqlWork->GetStringValue({"SELECT TRIM(CONCAT(Temat, ' ', nrwewn)) FROM crm_commisions WHERE GUID = ?", parent});
    if (!HasEventOrder(parent) || !TPlaces::CanOpen(siZamowienia))
        return;
    AddAction({.Caption = "Synchronizuj z dokumentem źródłowym",
               .Execute = [this] { Synchronize(FItems.GetKeyValue()); },
               .Icon = "view-refresh",
               .Enabled = [this] { return CanModify() && FItems.HasRecords(); }});
    AddAction({.Caption = "Synchronizuj wszystkie z dokumentem źródłowym",
               .Execute = [this] { Synchronize({}); },
               .Enabled = [this] { return CanModify() && FItems.HasRecords(); }});
    AddAction({.Caption = "Edytuj dokument źródłowy",
               .Execute =
                   [this] {
                       if (!CanModify() || ApplyUpdates())
                           EditOrder();
                   },
               .Icon = "document-edit"});
}

void TEEtapy::UpdateCaption()
{
    TEZadania::UpdateCaption();
    if (IsList())
        setWindowTitle(QString("Pozycje zdarzenia: \"%1\"").arg(FParentCaption));
}

void TEEtapy::Synchronize(const QString &item)
{
    if (ApplyUpdates() && SyncCRMItems(FItems.MasterGUID(), item))
        EditOrder();
}

/// What is changed there the items say, too.
void TEEtapy::EditOrder()
{
    TPlaces::Place(siZamowienia)->ModifyItem(FItems.MasterGUID(), omEdit);
    FItems.ReopenKeepPosition();
}

bool EditItemsOf(const QString &event, TKindKey kind)
{
    if (!CheckCommisionAccessWithMessage(event))
        return false;
    TShlEItems items(kind);
    const auto ofWhole = GetEventKind(event);
    items.RightName = ofWhole ? RightOfKind(*ofWhole) : EventsRight;
    items.SetMasterGUID(event);
    return items.OpenForKeyWithDetails({}, omEdit) && TEEtapy(items).OpenRecord(items);
}
