#include "F_DBCUmowy.h"

#include "crm/offers/C_EventOrders.h"
#include "crm/wizards/E_StatusCommisionsWizard.h"
#include "documents/orders/C_OfferSource.h"
#include "framework/forms/SidePanels.h"
#include "framework/props/IUser.h"
#include "shell/places/SysIds.h"

TFDBCUmowy::TFDBCUmowy(TShlUmowy &list) : TFDBCCommisions("FDBCUmowy", siUmowy, list, {.Views = "Oglądasz ..."})
{
    Tasks()->setToolTip("Rejestr ofert i umów.");
    AddAction({.Caption = "Zmień status dla zaznaczonych...",
               .Needs = {EventsRight, rlEdit},
               .Execute = [this] { ChangeStatusOfEvents(List().MarkedKeys()); },
               .Icon = "flag",
               .Enabled = [this] { return !List().MarkedRows().isEmpty(); },
               .ForMany = true},
              "Status...");
    const auto isOffer = [this] { return List().HasRecords() && List().GetKind() == OfferKind; };
    AddAction({.Caption = "Kreuj zamówienie z oferty",
               .Needs = {OrderOfferRight},
               .Execute = [this] { CreateOrderFromOffer(List().GetKeyValue()); },
               .Icon = "view-task",
               .Visible = isOffer,
               .Enabled = isOffer,
               .ForOne = true},
              "Specjalne...");
}
