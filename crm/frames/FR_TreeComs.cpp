#include "FR_TreeComs.h"

#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_WorkCosts.h"
#include "crm/links/C_CommisionLinks.h"
#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"

TFRTreeComs::TFRTreeComs(const QString &storedId) : TFRGridView(storedId)
{
    const char *const moment = "ddd d-mm-yyyy, hh:nn", *const hours = "TH#d#w##pd##pw\"(brak)\"";
    const auto progress = [](TField *value, QString &text, bool) { text = CommisionProgressText(value->AsDecimal()); };
    FRows.WithDescendants = true;
    FRows.FieldDefs() = {
        Col("Temat", "Temat", 50),
        Col("RodzajNazwa", "Nazwa zdarzenia", 18),
        Col("NameStatus", "Stan", 16),
        Col("PriorytetLK", "Priorytet", 14),
        Col("StartTime", "Rozpoczęcie ...").Format(moment),
        Col("DeadLine", "Ostateczny termin").Format(moment),
        Col("Duration", "Szac. czas zdarz.").Format(hours),
        Col("Agg_Duration", "Szac.czas całk.").Format(hours),
        Col("Duration_Left", "Pozostało").Format("###,##0.00\"h\"").Hidden(),
        Col("Agg_Progress", "Postęp", 14).OnGetText(progress),
        Col("OsobyWykonawcy", "Wykonawcy", 24),
        Col("OsobyOdpowiedzialne", "Osoby odpowiedzialne", 24),
        Col("OsobyPostulujace", "Zgłosił", 20).Hidden(),
        Col("KontrahNazwa", "Kontrahent", 24).Hidden(),
        Col("nrwewn", "Nr wewn.", 14).Hidden(),
        Col("IleDoc", "Dok.").Format("0;-0;\"\""),
        Money("koszt_calkowity_progress", "Koszt całk.wyk.").Needs(WorkCostRights).Format(CostFormat).Hidden()};
    SetTree("ID", "ParentID");
    SetShell(&FRows);
    GL()->SetOption(dgExpandGroups, true);
    OnGetCellParams = [this](TCellParams &cell) {
        PaintCommisionCell(cell, "Temat");
        cell.Bold = cell.Bold || (*cell.Field->DataSet())["GUID"]->AsString() == FRoot;
    };
    SetDragActive(
        [](const QVariantList &events, const QVariant &parent) {
            for (const QVariant &event : events)
                if (User->GetLevel(EventsRight, true) >= rlEdit && CheckCommisionAccessWithMessage(event.toString()))
                    MoveCommisionLink(event.toString(), parent.toString());
        },
        true);
}

TFRTreeComs::~TFRTreeComs()
{
    SetShell(nullptr);
}

void TFRTreeComs::SetRootGUID(const QString &root)
{
    FRoot = root;
    FRows.SetRootGUID(root);
    GL()->Model()->SetOpenLevels(INT_MAX);
}
