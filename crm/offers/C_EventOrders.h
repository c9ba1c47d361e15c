#pragma once

#include <QString>

// An offer has an order document of its own: its goods, prices and terms (zmng, with the event's key). So has a
// numbered event. Nothing here needs a window but where it says so, and what writes joins the save that is going on.

/// Makes the order document of an event that should have one and lacks it, with the event's description and dates, for
/// the contractor given or else the event's. Its number; empty when none was made, as nobody stands for one yet.
QString PrepareEventOrder(const QString &event, QString contractor = {});
bool HasEventOrder(const QString &event);
/// The description of an event as remarks of its order document: nobody has written the dot that it begins with.
inline QString RemarksOf(const QString &description)
{
    return description == u"." ? QString() : description;
}
/// In the editor of orders; the document is made first, when need be for a contractor whom the user chooses. True when
/// it was saved.
bool EditEventOrder(const QString &event);

/// Once for each offer: a customer's order for the same goods at the same prices. With it the offer is accepted. The
/// order's key; raises when there is nothing to order, or an order already.
QString MakeOrderFromOffer(const QString &offer);
/// Makes the order before the eyes of a clerk. False when he gave up.
bool CreateOrderFromOffer(const QString &offer);
