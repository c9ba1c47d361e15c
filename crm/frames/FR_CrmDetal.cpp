#include "FR_CrmDetal.h"

#include "crm/events/C_CommisionLooks.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/E_StatusCommisionsWizard.h"
#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"

TFRCrmDetal::TFRCrmDetal(const QString &storedId, const TKindSet &kinds) : TFRGridView(storedId)
{
    const char *const moment = "ddd d-mm-yyyy, hh:nn";
    FRows.SetKinds(kinds);
    FRows.FieldDefs() = {Col("idn", "Id", 7),
                         Col("Temat", "Temat", 40),
                         Col("NameStatus", "Stan...", 14),
                         Col("PriorytetLK", "Priorytet", 14),
                         Col("OsobyWykonawcy", "Wykonawcy zadania", 20),
                         Col("StartTime", "Rozpocznij ...").Format(moment),
                         Col("EndTime", "Zakończenie").Format(moment).Hidden(),
                         Col("DeadLine", "Ostateczny termin").Format(moment),
                         Col("Duration", "Szac. czas").Format("TH#d#w##pd##pw\"(brak)\""),
                         Col("Progress", "Postęp").Format(ProgressFormat),
                         Col("nrwewn", "Nr wewn.", 14)};
    SetShell(&FRows);
    SetToolsVisible(false);
    OnGetCellParams = [](TCellParams &cell) { PaintCommisionCell(cell); };
    GL()->SetEmptyText("Brak zdarzeń podległych");
    AddCommands();
    setMinimumHeight(fontMetrics().height() * 7);
}

TFRCrmDetal::~TFRCrmDetal()
{
    SetShell(nullptr);
}

void TFRCrmDetal::AddCommands()
{
    const TEventRow row = [this]() -> TShlComsPersist & { return FRows; };
    const Right changes{EventsRight, rlCreate};
    const auto open = [this] {
        if (FRows.HasRecords())
            OpenEvent(FRows.GetKeyValue());
    };
    connect(GL(), &QAbstractItemView::doubleClicked, this, open);
    const QList<TCommand> links = EventLinkCommands(row, changes);
    QList<QAction *> actions;
    for (const TCommand &command :
         {TCommand{.Caption = "Nowe zdarzenie podległe",
         .Needs = changes,
         .Execute = [this] { NewEventUnder(FMaster, FRows.Kinds()); },
         .Icon = "appointment-new",
         .Enabled = [this] { return !FMaster.isEmpty(); }},
          ForEvent(row, {.Caption = "Edytuj zadanie", .Execute = open, .Icon = "document-edit"}),
          EventPersonsCommand(row, changes), links[0], links[1],
          EventStatusCommand(row, "Zmień status", {}, changes, AnyStatus), EventDocumentsCommand(row, "Dokumenty"),
          ForEvent(row, {.Caption = "Przejdź do tego zdarzenia",
                        .Execute = [this] { GoToCommision(FRows.GetKeyValue()); },
                        .Icon = "go-jump"})}) {
        TCommand here = command;
        here.Key.clear(); // the window's keys are for its own list
        actions += new TActionCore(this, here);
    }
    AddMenuActions(actions);
}

void TFRCrmDetal::SetMasterKey(const QString &key, bool masterEmpty)
{
    FMaster = masterEmpty ? QString() : key;
    FStale = true;
    if (isVisible())
        Read();
}

void TFRCrmDetal::showEvent(QShowEvent *event)
{
    TFGridList::showEvent(event);
    if (FStale)
        Read();
}

void TFRCrmDetal::Read()
{
    FStale = false;
    if (FMaster.isEmpty())
        FRows.Close();
    else
        FRows.SetEventGUID(FMaster);
}
