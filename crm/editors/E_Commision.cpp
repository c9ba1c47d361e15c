#include "E_Commision.h"

#include "E_Etapy.h"
#include "crm/frames/FR_Korespondencja_CRM.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/C_NewCommision.h"
#include "crm/wizards/E_NewCommisionsWizard.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "shell/places/SysIds.h"

static bool HasTasks(int kind)
{
    const TKindSet &linked = KindDefinition(kind).LinkKinds;
    return linked.contains(rzTask) || linked.contains(rzStage) || kind == rzConclusion;
}

TECommision::TECommision(TShlEComsPersist &event) : TECommisionCard("ECommision", event), FEvent(event)
{
    AddAction({.Caption = "Zapisz i ...",
               .Key = "Ctrl+Shift+F9",
               .Execute = [this] { SaveAndFollow(); },
               .Icon = "document-save-all",
               .Enabled = [this] { return CanModify(); }})
        ->setIconText("Zapisz i ..."); // Qt would leave out the dots
    AddAction({.Caption = "Podległe zadania",
               .Key = "Ctrl+Z",
               .Execute = [this] { EditItems({rzTask}); },
               .Icon = "view-task",
               .Visible = [this] { return HasTasks(FEvent.GetRodzaj()); }});
}

void TECommision::Describe(TEditorPages &pages)
{
    pages.Head = HeadForm();
    pages.Page("  &1 Dane ogólne  ", GeneralForm({}, {ViewTypeField(), ComplaintDocument()}));
    DescribePersons(pages, "Osoby związane");
    DescribeLog(pages);
    DescribeExtras(pages);
    pages.Page("Korespondencja CRM", TFRKorespondencja_CRM(FEvent));
}

TFormElement TECommision::ComplaintDocument()
{
    const auto document = [this] {
        const QVariant key = FEvent["idnoper"]->Value();
        return "Operacja reklamacyjna: " +
               (key.toString().isEmpty() ? "(brak)" : TPlaces::Place(siSprzedaz)->GetDisplayText(key));
    };
    const auto forget = [this] {
        FEvent.EditIfNeeded();
        FEvent["idnoper"]->SetValue("");
    };
    return Row{
        Text(document),
        ::Button("Wybierz...", [this] { ChooseComplaintDocument(); }).Enabled([this] { return CanModify(); }),
        ::Button("Usuń", forget).Enabled([this] { return CanModify() && !FEvent["idnoper"]->AsString().isEmpty(); })}
        .Visible([this] {
            return FEvent.HasRecords() && FEvent.GetKind() == ComplaintKind && TPlaces::CanOpen(siSprzedaz);
        });
}

/// Somebody else's document is seldom meant.
void TECommision::ChooseComplaintDocument()
{
    const QVariant former = FEvent["idnoper"]->Value();
    FromPlace(siSprzedaz, "idnoper", "Operacja reklamacyjna")();
    const QString client = GetCommisionContractor(FEvent.GetKeyValue());
    if (FEvent["idnoper"]->Value() == former || client.isEmpty())
        return;
    const QString other = SqlWork->GetStringValue(
        {"SELECT kontrnazwa FROM opng WHERE GUID = ? AND KontrGUID <> ?", FEvent["idnoper"]->Value(), client});
    if (other.isEmpty() ||
        DBScreenApp->AskYesNo("Ten dokument dotyczy innego kontrahenta: " + other + ".\nCzy mimo to go wybrać?", false))
        return;
    FEvent.EditIfNeeded();
    FEvent["idnoper"]->SetValue(former);
}

/// The event made to follow opens here in its place.
void TECommision::SaveAndFollow()
{
    const int choice =
        DBScreenApp->ChooseRadio("Zapisz i ...", {"po zapisie stwórz zadanie do tego zdarzenie (podległe)",
                                                  "po zapisie stwórz odpowiednie zdarzenie podległe"});
    if (choice < 0 || !ApplyUpdates())
        return;
    const TKindSet kinds = choice == 0 ? TKindSet{rzTask} : KindDefinition(FEvent.GetRodzaj()).LinkKinds;
    const QString made =
        ExecuteNewCommisionsWizard({.Kind = rzTask, .AllowedKinds = kinds, .ParentGUID = FEvent.GetKeyValue()});
    if (!made.isEmpty())
        OpenEvent(made);
}
