#include "E_ZmpoToOsoba.h"

#include "documents/engine/C_NgPo.h"
#include "documents/values/C_PositionFields.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "platform/data/EachRow.h"
#include "platform/forms/TypedWork.h"
#include "shell/places/SysIds.h"

/// Goes to that person's next position of the goods; of nobody when the key is empty.
static bool GoToPositionOf(TShlPo &positions, const QString &goods, const QString &person, int from = 0)
{
    TDataSet &rows = *positions.GetDataSet();
    for (int row = from; row < rows.RecordCount(); ++row)
        if (rows.ValueAt(row, rows["idntowr"]).toString() == goods &&
            rows.ValueAt(row, rows["osobaGUID"]).toString() == person) {
            rows.SetRecNo(row + 1);
            return true;
        }
    return false;
}

/// Whether that person's quantity changes. If so, his further positions of the goods make way for the first.
static bool JoinPositionsOf(TShlPo &positions, const QString &goods, const TPersonQuantity &wanted)
{
    TDecimal own;
    for (int from = 0; GoToPositionOf(positions, goods, wanted.Person, from); from = positions.GetDataSet()->RecNo())
        own += positions["ilosc"]->AsDecimal();
    if (own == wanted.Quantity)
        return false;
    if (!GoToPositionOf(positions, goods, wanted.Person))
        return true;
    const int first = positions.GetDataSet()->RecNo();
    while (GoToPositionOf(positions, goods, wanted.Person, first)) {
        positions.Set("ilosc", 0);
        positions.Set("osobaGUID", "");
        positions.PostIfEditing();
    }
    return true;
}

void AssignToPersons(TShlPo &positions, const QString &goods, const QList<TPersonQuantity> &persons)
{
    positions.PostIfEditing();
    const TDataSetPosition position(positions.GetDataSet());
    for (const TPersonQuantity &wanted : persons) {
        if (!JoinPositionsOf(positions, goods, wanted))
            continue;
        const auto &[person, quantity] = wanted;
        if (!GoToPositionOf(positions, goods, person) && !GoToPositionOf(positions, goods, "")) {
            GotoRow(*positions.GetDataSet(), "idntowr", goods);
            positions.AppendPart(); // at the price agreed
        }
        CountFromPrice(*positions.GetDataSet());
        positions.Set("ilosc", quantity);
        positions.Set("osobaGUID", quantity > 0 ? person : "");
        positions.PostIfEditing();
    }
}

TEZmpoToOsoba::TEZmpoToOsoba(TINgPoCOM &order, const QString &goods)
    : TEZmpoToOsoba(order, goods,
                    std::make_unique<TFlatCDSShell>(TSqlText("SELECT O.GUID, O.Nazwisko, O.Imiona, O.info1, "
                                                             "O.info2, CAST(0 AS DECIMAL(18,6)) AS ilosc "
                                                             "FROM osoby O "
                                                             "WHERE O.kontrGUID = ? AND O.rodzaj = 1 AND O.deleted = 0 "
                                                             "ORDER BY O.Nazwisko, O.Imiona",
                                                             order["KontrGUID"]->AsString())))
{
}

TEZmpoToOsoba::TEZmpoToOsoba(TINgPoCOM &order, const QString &goods, std::unique_ptr<TFlatCDSShell> people)
    : TEDBChoice("Przypisywanie osoby...   ", *people), FOrder(order), FPeople(std::move(people))
{
    setObjectName("EZmpoToOsoba");
    FPeople->FieldDefs() = {Quantity("ilosc", "Ilość", 8), Col("Nazwisko", "Nazwisko", 20).ReadOnly(),
                            Col("Imiona", "Imiona", 16).ReadOnly(), Col("info1", "Info 1", 16).ReadOnly(),
                            Col("info2", "Info 2", 16).ReadOnly()};
    ReadPeople();
    FOrder.GetPoShell()->ReadEachPosition([&] {
        const TShlPo &position = *FOrder.GetPoShell();
        if (position["idntowr"]->AsString() == goods && FPeople->LocateKey(position["osobaGUID"]->Value()))
            TFieldRef((*FPeople)["ilosc"])
                .Assign(QVariant::fromValue((*FPeople)["ilosc"]->AsDecimal() + position["ilosc"]->AsDecimal())),
                FPeople->PostIfEditing();
    });
    FPeople->First();
    SetEditable();
    FGL()->GL()->SetEmptyText("Kontrahent nie ma jeszcze osób");
    const auto command = [this](const char *caption, const char *key, bool given, bool toAll) {
        return new TActionCore(this, {.Caption = caption,
                                      .Key = key,
                                      .Execute = [=, this] { GiveOne(given, toAll); },
                                      .Enabled = [this] { return FPeople->HasRecords(); }});
    };
    // In place of the ticks that other lists have.
    FGL()->AddMenuActions({command("Zaznacz", "Ctrl+T", true, false), command("Odznacz", "Ctrl+U", false, false),
                           command("Zaznacz wszyskie", "Ctrl+Shift+T", true, true),
                           command("Odznacz wszyskie", "Ctrl+Shift+U", false, true)});
    if (TPlaces::CanOpen(siHR) && TPlaces::Place(siHR)->GetLevel() >= rlCreate)
        AddSideButton(
            "&Dodaj osobe", [this] { AddPerson(); }, "list-add-user");
    if (TPlaces::CanOpen(siHR))
        AddSideButton(
            "&Edycja wybranej osoby", [this] { EditPerson(); }, "document-edit");
}

/// With the quantities given so far.
void TEZmpoToOsoba::ReadPeople()
{
    const QList<TPersonQuantity> given = Quantities();
    if (FPeople->IsActive())
        FPeople->GetDataSet()->MergeChangeLog(); // they are written again below
    FPeople->Reopen();
    for (const auto &[person, quantity] : given)
        if (quantity != 0 && FPeople->LocateKey(person))
            TFieldRef((*FPeople)["ilosc"]).Assign(QVariant::fromValue(quantity)), FPeople->PostIfEditing();
}

QList<TPersonQuantity> TEZmpoToOsoba::Quantities() const
{
    QList<TPersonQuantity> quantities;
    if (!FPeople->IsActive())
        return quantities;
    FPeople->PostIfEditing();
    const TDataSet &people = *FPeople->GetDataSet();
    for (int row = 0; row < people.RecordCount(); ++row)
        quantities +=
            {people.ValueAt(row, people["GUID"]).toString(), people.ValueAt(row, people["ilosc"]).value<TDecimal>()};
    return quantities;
}

void TEZmpoToOsoba::GiveOne(bool given, bool toAll)
{
    if (!toAll && !EndSearches(*this))
        return;
    const auto give = [&] {
        if (((*FPeople)["ilosc"]->AsDecimal() > 0) != given)
            TFieldRef((*FPeople)["ilosc"]).Assign(int(given)), FPeople->PostIfEditing();
    };
    toAll ? ForEachRow(*FPeople->GetDataSet(), give) : ChangeAndGoOn(*FPeople->GetDataSet(), give);
}

void TEZmpoToOsoba::AddPerson()
{
    if (TPlaces::Place(siHR)->ModifyItem({}, omNew, FOrder["KontrGUID"]->AsString()))
        ReadPeople();
}

void TEZmpoToOsoba::EditPerson()
{
    if (!FPeople->HasRecords())
        return;
    const QVariant person = FPeople->KeyValue();
    if (TPlaces::Place(siHR)->ModifyItem(person, omEdit))
        ReadPeople();
    FPeople->LocateKey(person);
    FGL()->GL()->setFocus();
}

bool ShowZmpoToOsoba(TINgPoCOM &order)
{
    const QString goods = (*order.GetPoShell())["idntowr"]->AsString();
    if (order["KontrGUID"]->AsString().isEmpty()) {
        DBScreenApp->ShowWarning("Nie został przypisany kontrahent!");
        return false;
    }
    TEZmpoToOsoba dialog(order, goods);
    if (!dialog.Execute())
        return false;
    AssignToPersons(*order.GetPoShell(), goods, dialog.Quantities());
    return true;
}
