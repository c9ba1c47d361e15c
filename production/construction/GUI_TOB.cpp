#include "GUI_TOB.h"

#include "D_TOB.h"
#include "E_TOBPersist.h"
#include "F_DBC_TOB.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Rights.h"

void TDBPlacesOfTree::GoToItem(const QVariant &key)
{
    if (!CheckOperation(roOther, GetLevel(), GetShell()->RightName))
        return;
    auto &tree = static_cast<TShellTOB_ &>(*GetShell());
    const QString caseGUID = CaseOfObject(key.toString());
    tree.ShowCase(caseGUID.isEmpty() ? key.toString() : caseGUID);
    AppCenter->ExecuteSysId(GetSysId());
    tree.LocateKey(key);
}

bool TDBPlacesTOB::ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra)
{
    if (mode == omDelete)
        return TDBPlacesOfTree::ModifyItem(key, mode, extra);
    return Edit(mode == omNew ? beginningWithNew : withLists, key, extra);
}

bool TDBPlacesTOB::EditTOBTree(const QString &caseGUID, const QString &guid)
{
    return Edit(structure, guid, caseGUID);
}

bool TDBPlacesTOB::EditTOPTree(const QString &caseGUID, const QString &guid)
{
    return Edit(technology, guid, caseGUID);
}

bool TDBPlacesTOB::Edit(TEditor editor, const QVariant &key, const QVariant &caseGUID)
{
    const QScopedValueRollback opening(FEditor, editor);
    return TDBPlacesOfTree::ModifyItem(key, omEdit, caseGUID);
}

bool TDBPlacesTOB::PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode)
{
    auto &objects = static_cast<TShellETOB_ &>(record);
    const QString guid = KeyOrCurrent(key).toString();
    if (const QString caseGUID = CaseOfObject(guid); !caseGUID.isEmpty())
        objects.Context = caseGUID;
    if (objects.CaseGUID().isEmpty() && !ChooseFromChoiceList(objects.Context, "P", "Wybierz podzlecenie"))
        return false;
    return objects.OpenForKey(guid, mode) && objects.HasRecords() && (mode != omDelete || objects.CanDeleteNode(guid));
}

bool TDBPlacesTOB::EditItem(TClientDataSetBrowseShell &record)
{
    auto &objects = static_cast<TShellETOB_ &>(record);
    if (FEditor == structure)
        return TETOBTree(objects).OpenRecord(objects);
    if (FEditor == technology)
        return TETOPTree(objects).OpenRecord(objects);
    TETOBEdit editor(objects);
    editor.BeginsWithNew = FEditor == beginningWithNew;
    return editor.OpenRecord(objects);
}

TDBPlacesTOB *DBPlacesTOB()
{
    return static_cast<TDBPlacesTOB *>(TPlaces::Place(siTOB));
}

static TAreaPlaces ConstructionPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesTOB>({.SysId = siTOB,
                              .Caption = "Dokumentacja konstrukcyjna",
                              .Icon = "draw-cuboid",
                              .Right = ConstructionRight,
                              .Menu = amProdukcja,
                              .Turn = 20,
                              .InPane = true,
                              .List = ListOf<TFDBC_TOB, TShellTOB_>(tvConstruction),
                              .Card = CardOf<TETOBEdit, TShellETOB_>(),
                              .CanDelete = true,
                              .Names = {"SELECT CONCAT_WS(' ', Symbol, Nazwa) FROM pr_tob WHERE GUID = ?"},
                              .SearchFields = "Symbol;Nazwa"});
});
