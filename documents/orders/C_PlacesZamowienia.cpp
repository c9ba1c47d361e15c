#include "C_PlacesZamowienia.h"

#include "C_Zamowienia.h"
#include "D_Zamowienia.h"
#include "E_Zamowienia.h"
#include "documents/wizard/E_RodzOperDlg.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/kinds/C_SeenDocuments.h"

bool EditOrder(TDZamowienia &order)
{
    return TEZamowienie(order).OpenRecord(order.GetDocObject());
}

bool TDBPlacesZamowienia::ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra)
{
    if (mode == omDelete || !CheckOperation(roOther, GetLevel(), "ZM_BROWSER"))
        return false;
    TDZamowienia order;
    order.GetDocObject().Context = extra;
    const QVariant record = mode == omNew ? QVariant() : KeyOrCurrent(key);
    // Keys also come from other records, whose readers need not see the order.
    if (mode != omNew && !SqlWork->GetIntegerValue(
                             "SELECT " + VisibleOrders("N") + TSqlText(" FROM zmng N WHERE N.GUID = ?", record), 1)) {
        DBScreenApp->ShowWarning("Nie masz uprawnień do tego zamówienia.");
        return false;
    }
    if (!(mode == omNew ? BeginOrder(order) : order.GetDocObject().ActivateByState(mode, record)) || !EditOrder(order))
        return false;
    RefreshChanged();
    return true;
}

void TDBPlacesZamowienia::ViewItem(const QVariant &key)
{
    ModifyItem(key, omOther);
}

void TDBPlacesZamowienia::GoToItem(const QVariant &key)
{
    if (!CheckOperation(roOther, GetLevel(), "ZM_BROWSER"))
        return;
    static_cast<TShellZamowienia *>(GetShell())->ShowDocument(key);
    TDBPlaces::GoToItem(key);
}

/// One more like the one that the user is looking at if it is his own, else like his last one.
bool TDBPlacesZamowienia::BeginOrder(TDZamowienia &order)
{
    TNgTransact start{.Kind = dkZamowienieOdbiorcy, .SourceWarehouse = 1, .TargetWarehouse = 1};
    const QString seen = GetShell()->HasRecords() ? GetShell()->KeyValueAsString() : QString(),
                  login = User->GetLogin();
    const TSqlText orders("SELECT rodzaj, idnmagazyn, magazynwys FROM zmng WHERE rodzaj IN (?) AND ",
                          QVariantList(OrderKinds.begin(), OrderKinds.end()));
    for (const TSqlText &which : {TSqlText("GUID = ? AND idnuser = ?", seen, login),
                                  TSqlText("idnuser = ? ORDER BY idn DESC LIMIT 1", login), TSqlText("GUID = ?", seen)})
        if (const QVariantList like = SqlWork->GetRowValues(orders + which); !like.isEmpty()) {
            start = {.Kind = like[0].toInt(), .SourceWarehouse = like[1].toInt(), .TargetWarehouse = like[2].toInt()};
            break;
        }
    return ExecuteRodzajOperacjiDlg(start, {dgOrders}, OrderKinds) >= 0 && order.NewDocument(start);
}
