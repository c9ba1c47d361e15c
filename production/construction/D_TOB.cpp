#include "D_TOB.h"

#include "C_TOBRules.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLDataSet.h"

TObjectKind TM_Tesmar::KindOf(int kind) const
{
    const auto found = std::ranges::find(FKinds, kind, &TObjectKind::IDN);
    return found == FKinds.end() ? TObjectKind() : *found;
}

QList<TObjectKind> TM_Tesmar::ChildKinds(int kind) const
{
    QList<TObjectKind> children = FKinds;
    children.removeIf([kind](const TObjectKind &one) { return one.Parent_Obj != kind || one.UnVisible; });
    return children;
}

TM_Tesmar::TChildKindFlags TM_Tesmar::GetChildKindFlags(int kind) const
{
    TChildKindFlags flags;
    for (const TObjectKind &one : FKinds)
        if (one.Parent_Obj == kind)
            (one.Kind == "D" ? flags.HasDetails : flags.HasOthers) = true;
    return flags;
}

int TM_Tesmar::ChooseRootKind(bool ask) const
{
    const QList<TObjectKind> roots = ChildKinds(0);
    if (roots.isEmpty())
        return -1;
    QStringList names;
    for (const TObjectKind &root : roots)
        names += root.Nazwa;
    return roots[ask && roots.size() > 1 ? qMax(0, DBScreenApp->ChooseRadio("Wybierz element", names)) : 0].IDN;
}

QIcon TM_Tesmar::KindIcon(int kind) const
{
    static const QStringList images{"go-home",         "tool_pagelayout", "draw-cuboid", "draw-rectangle",
                                    "layer-duplicate", "object-group",    "tool_review", "package",
                                    "tool_brush",      "tools",           "draw-polygon"};
    return QIcon::fromTheme(images.value(GetKindImageIndex(kind)));
}

static QList<TObjectKind> ReadObjectKinds()
{
    QList<TObjectKind> kinds;
    for (const auto rows = SqlWork->OpenQuery("SELECT * FROM pr_techn_def_obj ORDER BY IDN"); !rows->Eof();
         rows->Next()) {
        const TDataSet &row = *rows;
        kinds += {row["IDN"]->AsInteger(),    row["Nazwa"]->AsString(),       row["Symbol"]->AsString(),
                  row["Kind"]->AsString(),    row["Parent_Obj"]->AsInteger(), row["UnVisible"]->AsInteger() != 0,
                  row["Img_Idx"]->AsInteger()};
    }
    return kinds;
}

const TM_Tesmar &M_Tesmar()
{
    static const TM_Tesmar model(ReadObjectKinds());
    return model;
}

const TLookupSql
    Lookups::Assortments("SELECT GUID, Nazwa, Symbol FROM erp_asort_types WHERE IS_Folder = 0 ORDER BY Nazwa", "GUID",
                         "Nazwa;Symbol");

TSqlText OrderAssortments(const QString &caseGUID)
{
    return {"SELECT GUID, Nazwa FROM erp_asort_types "
            "WHERE GUID IN (SELECT Asortyment FROM pr_tob WHERE Case_GUID = ?) ORDER BY Nazwa",
            caseGUID};
}

TSqlText OrderObjects(const QString &caseGUID, int kind)
{
    return {"SELECT GUID, Symbol, Nazwa FROM pr_tob WHERE Case_GUID = ? AND Def_Obj = ? ORDER BY Symbol", caseGUID,
            kind};
}
