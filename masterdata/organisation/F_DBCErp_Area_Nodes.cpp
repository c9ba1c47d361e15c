#include "F_DBCErp_Area_Nodes.h"

#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "masterdata/trees/C_TreeNodes.h"

TFDBCErp_Area_Nodes::TFDBCErp_Area_Nodes(TShell_Tree_Nodes &places) : TFDBCTreeNodes(places)
{
    const auto mayCreate = [this] { return GetPresentVisible(vprNew); };
    const auto hasPlace = [this] { return Shell()->HasRecords(); };
    AddAction({.Caption = "Kreuj magazyn",
               .Execute = [this] { CreateWarehouse(); },
               .Icon = "folder-new",
               .Visible = mayCreate,
               .Enabled = hasPlace},
              "Kreowanie");
    AddAction({.Caption = "Kreuj elementy składowania",
               .Execute = [this] { CreateRacks(); },
               .Icon = "view-grid",
               .Visible = mayCreate,
               .Enabled = hasPlace},
              "Kreowanie");
}

static void Create(const char *what, const QVariant &key, const QVariant &above, const QString &symbol, int racks = 0,
                   int sections = 0, int floors = 0)
{
    SqlWork->ExecSQL(TSqlText("CALL erp_area_nodes_Magazyny_Regaly(?, ?, ?, ?, ?, '', '', ?, ?, ?, '', '')",
                              QString::fromLatin1(what), key, above, symbol, symbol, racks, sections, floors));
}

void TFDBCErp_Area_Nodes::CreateWarehouse()
{
    QString symbol;
    if (!DBScreenApp->InputQuery("Nowy magazyn", "Wprowadź symbol magazynu", symbol))
        return;
    const QString key = NewGUIDString();
    Create("create.Magazyn", key, Shell()->KeyValue(), symbol);
    ReadNew(key);
}

void TFDBCErp_Area_Nodes::CreateRacks()
{
    int racks = 0, sections = 0, floors = 0;
    if (!DBScreenApp->EditInteger(racks, "Wprowadź ilość regałów") ||
        !DBScreenApp->EditInteger(sections, "Wprowadź ilość sekcji") ||
        !DBScreenApp->EditInteger(floors, "Wprowadź ilość pięter"))
        return;
    const QVariant place = Shell()->KeyValue();
    Create("create.Regaly", NewGUIDString(), place, {}, racks, sections, floors);
    ReadNew(place);
}

void TFDBCErp_Area_Nodes::ReadNew(const QVariant &key)
{
    Shell()->CloseReopenKeepPosition();
    Shell()->LocateKey(key);
}
