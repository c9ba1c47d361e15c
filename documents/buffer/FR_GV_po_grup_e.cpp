#include "FR_GV_po_grup_e.h"

#include <QAction>
#include <QSplitter>
#include <QVBoxLayout>

#include "E_Oppo_grup_wizard.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "platform/forms/Later.h"

static TSqlText GroupCall(TFRGV_po_grup_e::TOwner owner, const char *action, const QString &guid,
                          const QString &group = {})
{
    return TSqlText(owner == TFRGV_po_grup_e::ofDocument ? "CALL oppo_grp_tools(" : "CALL zmpo_grp_tools(") +
           TSqlText("?, ?, ?, '', '')", action, guid, group);
}

TFRGV_po_grup_e::TFRGV_po_grup_e(const QString &guid, bool withPrices, TOwner owner, QWidget *parent)
    : QWidget(parent), FGuid(guid), FOwner(owner), FGroups(GroupCall(owner, "NEW.select.view", guid)),
      FMembers(GroupCall(owner, "NEW.select.view.detail", guid))
{
    for (TFlatCDSShell *const shell : {&FGroups, &FMembers}) {
        shell->FieldDefs() = {Col("towrsymb", "Symbol", 15), Col("towrnazwa", "Nazwa", 40), Quantity("ilosc", "Ilość"),
                              Col("JednostkaStr", "Jednostka", 8)};
        if (withPrices)
            for (const TColumnDef &amount :
                 {Price("cenanetWal", "Cena netto"), Money("wartNet", "Wartość netto"), Money("wartBrt", "Wart brt"),
                  Money("WartNetWal", "Wart net wal"), Money("WartBrtWal", "Wart brt wal")})
                *shell->FieldDefs().Add() = amount;
    }
    *FMembers.FieldDefs().Add() = Col("nrdokmag", "Nr dok mag", 16);
    *FMembers.FieldDefs().Add() = Col("data_wz", "Data WZ", 10);

    const auto add = [this](const char *caption, const char *icon, void (TFRGV_po_grup_e::*run)()) {
        auto *const action = new QAction(QIcon::fromTheme(icon), caption, this);
        connect(action, &QAction::triggered, this, run);
        return action;
    };
    FNew = add("Stwórz grupę", "object-group", &TFRGV_po_grup_e::Edit);
    FEdit = add("Edytuj grupę", "document-edit", &TFRGV_po_grup_e::Edit);
    FDelete = add("Rozgrupuj", "object-ungroup", &TFRGV_po_grup_e::Ungroup);
    for (TFGridList *const list : {&FGroupList, &FMemberList}) {
        list->AddToolActions(list == &FGroupList ? QList{FNew, FEdit, FDelete} : QList<QAction *>());
        connect(list->GL(), &QAbstractItemView::doubleClicked, this, &TFRGV_po_grup_e::Edit);
    }
    FGroupList.AddMenuActions({FNew, FEdit, FDelete});
    FGroupList.SetStoredId("FRGV_po_grup_e");
    FMemberList.SetStoredId("FRGV_po_grup_e_members");
    FGroupList.SetShell(&FGroups);
    FMemberList.SetShell(&FMembers);
    FGroupList.SetToolsVisible(true);
    FMemberList.GL()->SetEmptyText("Ta pozycja nie jest grupą.");

    auto *const parts = new QSplitter(Qt::Vertical);
    parts->addWidget(&FGroupList);
    parts->addWidget(&FMemberList);
    parts->setStretchFactor(0, 2);
    auto *const layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(parts);
    connect(FGroups.GetDataSet(), &TDataSet::AfterScroll, this, [this] { ShowMembers(), UpdateActions(); });
    FMembers.GetDataSet()->SetOnFilterRecord(
        [this](TDataSet *rows) { return (*rows)["grp_GUID"]->AsString() == GroupKey(); });
}

TFRGV_po_grup_e::~TFRGV_po_grup_e()
{
    FGroups.GetDataSet()->disconnect(this);
    for (TFGridList *const list : {&FGroupList, &FMemberList}) {
        list->SetShell(nullptr);
        list->setParent(nullptr);
    }
}

void TFRGV_po_grup_e::Reload()
{
    FMembers.Reopen();
    FGroups.ReopenKeepPosition();
    ShowMembers();
    UpdateActions();
}

QString TFRGV_po_grup_e::GroupKey() const
{
    return FGroups.HasRecords() ? FGroups["grp_GUID"]->AsString() : QString();
}

bool TFRGV_po_grup_e::IsGroup() const
{
    return !GroupKey().isEmpty();
}

void TFRGV_po_grup_e::ShowMembers()
{
    if (!FMembers.IsActive())
        return;
    FMembers.GetDataSet()->SetFiltered(false);
    FMembers.GetDataSet()->SetFiltered(true);
}

void TFRGV_po_grup_e::UpdateActions()
{
    FNew->setEnabled(FGroups.HasRecords() && !IsGroup());
    FEdit->setEnabled(IsGroup());
    FDelete->setEnabled(IsGroup());
}

void TFRGV_po_grup_e::Edit()
{
    if (!FGroups.HasRecords())
        return;
    if (EditPositionGroup(FGuid, IsGroup() ? GroupKey() : FGroups["GUID"]->AsString(), FOwner)) {
        Reload();
        Q_EMIT Changed();
    }
}

void TFRGV_po_grup_e::Ungroup()
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(GroupCall(FOwner, "NEW.Ungroup", FGuid, GroupKey()));
    save.Commit();
    Reload();
    Q_EMIT Changed();
}
