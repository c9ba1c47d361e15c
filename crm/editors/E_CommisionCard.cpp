#include "E_CommisionCard.h"

#include "E_Etapy.h"
#include "crm/events/C_OrderItems.h"
#include "crm/frames/FR_Alert.h"
#include "crm/frames/FR_CrmLog.h"
#include "crm/frames/FR_EComsEx.h"
#include "crm/frames/FR_LogEditor.h"
#include "crm/frames/FR_State.h"
#include "crm/links/FR_OsobyLink.h"
#include "crm/model/C_EventCommands.h"
#include "crm/model/D_ModelCRM.h"
#include "crm/reminders/C_EventMails.h"
#include "crm/wizards/C_NewCommision.h"
#include "crm/wizards/E_NewCommisionsWizard.h"
#include "framework/props/JClasses.h"
#include "masterdata/codelists/C_KeyWords.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/search/C_SearchHR.h"
#include "platform/forms/TFormView.h"

TECommisionCard::TECommisionCard(const QString &name, TShlEComsTaskPersist &event) : TEData(name), FEvent(event)
{
    SetDisplayField("Temat");
    CanAppend = false; // new ones come from the wizard
    event.Interactive = true;
    connect(event.DS(), &TDataSource::DataChange, this, [this](const TField *field) {
        if (!field && isVisible()) // it may be for somebody else now
            UpdateCaption();
    });
    AddEventCommands();
}

void TECommisionCard::AddEventCommands()
{
    const auto mayChange = [this] { return !IsReadOnly() && FEvent.HasRecords(); };
    AddAction({.Caption = "Dodaj osoby...",
               .Key = "F8",
               .Execute = [this] { ChooseEventPersons(); },
               .Icon = "im-user",
               .Enabled = mayChange});
    const auto addStages = [this] {
        ExecuteNewCommisionsWizard({.Kind = rzStage, .AllowedKinds = {rzStage}, .ParentGUID = FEvent.GetKeyValue()});
        View()->Refresh(); // it tells how many there are
    };
    const auto mayHaveStages = [this] {
        return FEvent.HasRecords() && KindDefinition(FEvent.GetRodzaj()).ChildKinds.contains(rzStage);
    };
    AddAction({.Caption = "Dodaj etapy",
               .Execute = addStages,
               .Icon = "view-time-schedule",
               .Visible = mayHaveStages,
               .Enabled = mayChange});
    AddAction({.Caption = "Edytuj etapy",
               .Execute = [this] { EditItems({rzStage}); },
               .Icon = "view-time-schedule",
               .Visible = mayHaveStages,
               .Enabled = [this] { return FEvent.HasRecords(); }});
    const auto takeStages = [this] {
        if (ApplyUpdates() && CreateStagesFromOrder(FEvent.GetKeyValue()) == 0)
            DBScreenApp->ShowWarning("Brak pozycji zamówienia");
        View()->Refresh();
    };
    TPersistForm::AddAction({.Caption = "Etapy z pozycji zamówienia",
                             .Execute = takeStages,
                             .Visible = mayHaveStages,
                             .Enabled = mayChange},
                            Menu("&Dane"));
    AddAction({.Caption = "Wyślij odpowiedź",
               .Execute =
                   [this] {
                       if (IsReadOnly() || !HasChanges() || ApplyUpdates())
                           SendCommisionMail(FEvent.GetKeyValue());
                   },
               .Icon = "mail-reply-sender",
               .Enabled = [this] { return FEvent.HasRecords(); }});
    AddAction({.Caption = "Dokumenty",
               .Execute = [this] { View()->GoTo(FDocuments); },
               .Icon = "mail-attachment",
               .Visible = [this] { return FDocuments; }});
}

void TECommisionCard::EditItems(TKindKey kind)
{
    if (!IsReadOnly() && HasChanges() && !ApplyUpdates())
        return;
    EditItemsOf(FEvent.GetKeyValue(), kind);
    RefreshRecord();
}

bool TECommisionCard::CanShow(const TDataSet &list, int place) const
{
    const TField *const kind = FEvent.HasRecords() ? list.FindField("Rodzaj") : nullptr;
    return !kind || GetKindSysId(list.ValueAt(place, kind).toInt()) == GetKindSysId(FEvent.GetRodzaj());
}

// What is seen around the pages

void TECommisionCard::AfterFormShow()
{
    TEData::AfterFormShow();
    SetSysId(GetKindSysId(FEvent.HasRecords() ? FEvent.GetRodzaj() : FEvent.DefaultKind.Kind));
    UpdateCaption();
}

void TECommisionCard::UpdateCaption()
{
    TEData::UpdateCaption();
    if (!FEvent.HasRecords())
        return;
    const QString contractors = ContractorNames();
    setWindowTitle(M_CRM->GetKindName(FEvent.GetKind()) + " - " + FEvent.GetCaption() +
                   (contractors.isEmpty() ? QString() : " dla " + contractors));
}

QString TECommisionCard::GetPageStateSuffix() const
{
    const TKindKey kind = FEvent.HasRecords() ? FEvent.GetKind() : FEvent.DefaultKind;
    return QString("Rodz%1Podrodz%2").arg(kind.Kind).arg(kind.SubKind);
}

QString TECommisionCard::ContractorNames() const
{
    return FEvent.HasRecords() ? FEvent["KontrahNazwa"]->AsString() : QString();
}

/// One line, whatever stands in it: what is below stays where somebody is about to click.
std::vector<TFormElement> TECommisionCard::HeadForm()
{
    const auto contractors = [this] {
        const QString names = ContractorNames();
        return names.isEmpty() ? " " : "dla " + names;
    };
    const auto delay = [this] {
        const QString text = FEvent.HasRecords() ? FEvent["LabelInfo"]->AsString() : QString();
        return text.isEmpty() ? " " : text;
    };
    return {Row{Text(contractors), Text(delay).Heading()}};
}

// The pages

TFormElement TECommisionCard::ViewTypeField()
{
    return Field("view_type", "Rodzaj:").Choices({{0, "(brak)", {}}, {1, "Kancelaria", {}}, {2, "Reklamacja", {}}});
}

TFormElement TECommisionCard::KeyWordsField()
{
    const auto choose = [this] {
        if (QString words = FEvent["KeyWords"]->AsString(); ChooseKeyWords("CRM_KEYWORDS", "Wybierz składniki", words))
            SetValue("KeyWords", words);
    };
    return Field("KeyWords", "Słowa kluczowe:").Wide().Choose(choose, "Wybierz składniki");
}

TFormElement TECommisionCard::GeneralForm(const TEventWords &words, const std::vector<TFormElement> &own)
{
    const auto kind = [this] { return FEvent.HasRecords() ? FEvent.GetRodzaj() : FEvent.DefaultKind.Kind; };
    Row first{Shown("Data", "Data:").Format("yyyy-mm-dd").Width(10), Shown("idn", "ID:").Width(7),
              Field("nrwewn", words.Number).Width(16)};
    first.Children.insert(first.Children.end(), own.begin(), own.end());
    return Column{
        first, Field("Temat", "Tytuł:").Wide().Required(), KeyWordsField(),
        Row{Column{TFRStartEndDuration(TFRStartEndDuration::trPlanned, kind, words.Times), TFRAlert(FEvent.Persons)},
            TFRState(FEvent)},
        Group{words.Description, Field("Opis").Lines(4).Wide()}};
}

void TECommisionCard::DescribePersons(TEditorPages &pages, const QString &caption)
{
    const auto persons = [this](int level) { return Control(new TFROsobyLink(FEvent.Persons, level)); };
    pages.Page(caption, Row{Column{persons(plResponsible), persons(plPerformer)},
                            Column{persons(plClient), persons(plInformed), persons(plCreator)}});
}

void TECommisionCard::DescribeLog(TEditorPages &pages, const QString &caption, const QString &comments)
{
    auto *const log = new TFRLogTasks(GetStoredId() + "_FFRLogTasks", DS());
    log->MayChange = [this] { return !IsReadOnly(); };
    log->TimeSheetTarget = [this] { FEvent.SetTimeSheet(); };
    pages.Page(caption, TFRLogEditor(FEvent, comments), Group{"Wykonane czynności", Control(log)});
}

void TECommisionCard::DescribeExtras(TEditorPages &pages)
{
    const TFREComsEx extras(FEvent, this, [this] { return ApplyUpdates(); });
    FDocuments = extras.Documents;
    pages.Page("Pozostałe", extras);
}

void TECommisionCard::ChooseEventPersons()
{
    TChoiceOsoby choice;
    choice.AddStandardLevels();
    choice.SetAllChecked(!FEvent["template_osoba"]->AsString().isEmpty());
    FEvent.Persons.LoadChoiceOsoby(choice);
    if (ChoosePersons(choice))
        FEvent.Persons.ApplyChoiceOsoby(choice);
}
