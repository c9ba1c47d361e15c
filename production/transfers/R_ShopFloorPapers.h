#pragma once

#include "framework/forms/TPopupPresenterItems.h"

/// A paper as menus offer it.
struct TShopFloorPaper
{
    QString Scenario, Caption;
};

/// The papers of transfers. Those whose names end with "Z" are about all transfers of a sub-order.
const QList<TShopFloorPaper> &TransferPapers();
/// Delivery notes.
const QList<TShopFloorPaper> &ShipmentPapers();

/// The paper of a transfer between departments for what the key stands for: 2 elements, 3 details, 8 a correction of
/// masses; empty for any other kind. With ofOrder that of all its like in the sub-order.
QString TransferPaper(int kind, bool ofOrder = false);

/// The key is that of the transfer, the shipment, or the sub-order of a paper about it. True when it came out of a
/// printer, and not only on the screen.
bool PresentShopFloorPaper(const QString &scenario, const QString &key, TPrintKind kind);
