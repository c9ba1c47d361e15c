#include "C_OrderItems.h"

#include "C_ECommision.h"
#include "crm/offers/C_EventOrders.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/values/C_PositionValues.h"
#include "framework/data/SqlWork.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLConnection.h"

constexpr TKindKey OrderStageKind{rzStage, 2};

/// The current positions of the event's order, with the events that stand for them.
static TSqlText PositionsOf(const QString &event)
{
    return TSqlText("SELECT P.GUID, P.towrnazwa, P.uwagi, P.WartnetWal, P.terminrealizacji, C.GUID AS Item, C.Temat, "
                    "C.Opis, C.Kwota, C.EndTime FROM zmng N JOIN zmpo P ON P.idnNg = N.GUID AND P.wersja = N.wersja "
                    "LEFT JOIN crm_commisions C ON C.GUID = P.GUID WHERE N.GUID = ? AND ",
                    event) +
           VisibleOrders("N");
}

int CreateStagesFromOrder(const QString &event)
{
    TSaveScope save(*SqlWork->GetConnection());
    LockCommisionTree();
    const auto positions = SqlWork->OpenClientDataSet(PositionsOf(event));
    // Whoever has to do with the whole sees its stages.
    TUser_linksShellPersist ofWhole;
    ofWhole.SetEventGUID(event);
    for (; !positions->Eof(); positions->Next()) {
        const TDataSet &position = *positions;
        if (!position["Item"]->AsString().isEmpty())
            continue;
        TShlEComsPersist stage(OrderStageKind);
        stage.NewEvent(position["GUID"]->AsString());
        const QDateTime due = position["terminrealizacji"]->AsDateTime();
        stage.GetDataSet()->SetFieldValues("ParentGUID;Temat;Opis;Kwota",
                                           QVariantList{event, position["towrnazwa"]->Value(),
                                                        position["uwagi"]->AsString(),
                                                        position["WartnetWal"]->Value()});
        if (due.isValid())
            stage.GetDataSet()->SetFieldValues("StartTime;Duration", QVariantList{due, 0});
        for (const int level : {plResponsible, plPerformer, plInformed})
            stage.Persons.SetPersons(level, ofWhole.PersonsOf(level));
        stage.ApplyChanges();
    }
    save.Commit();
    return positions->RecordCount();
}

static void WriteIntoPosition(const TDataSet &item, TShlZmPo &position)
{
    position.Set("towrnazwa", item["Temat"]->AsString());
    position.Set("uwagi", RemarksOf(item["Opis"]->AsString()));
    if (!item["EndTime"]->IsNull())
        position.Set("terminrealizacji", item["EndTime"]->Value());
    if (const TDecimal amount = item["Kwota"]->AsDecimal();
        amount != 0 && amount != position["WartnetWal"]->AsDecimal()) {
        // Whoever types another quantity later goes on with the price, unless that is too coarse for the amount.
        const QVariant usual = position["Rodzaj_Przeliczenia"]->Value();
        const auto put = [&] {
            position.Set("Rodzaj_Przeliczenia", int(rmNetValue));
            position.Set("WartnetWal", amount);
        };
        put();
        position.Set("Rodzaj_Przeliczenia", usual);
        if (position["WartnetWal"]->AsDecimal() != amount)
            put();
    }
    position.PostIfEditing();
}

bool SyncCRMItems(const QString &event, const QString &item)
{
    const auto items = SqlWork->OpenClientDataSet(PositionsOf(event));
    TDZamowienia order;
    if (!order.OpenDocument(event))
        return false;
    TShlZmPo &positions = order.Positions();
    bool found = false;
    for (; !items->Eof(); items->Next()) {
        const TDataSet &row = *items;
        const QString key = row["Item"]->AsString();
        if (key.isEmpty() || (!item.isEmpty() && key != item) || !positions.LocateKey(key))
            continue;
        found = true;
        WriteIntoPosition(row, positions);
    }
    if (!found)
        throw EError("Dokument źródłowy nie ma takich pozycji.");
    return order.GetDocObject().ApplyChanges();
}
