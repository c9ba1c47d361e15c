#include "E_SzablonyCRM.h"

#include "C_SzablonyCRM.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_ECommision.h"
#include "crm/frames/FR_StartEndDuration.h"
#include "crm/links/FR_OsobyLink.h"
#include "crm/model/D_ModelCRM.h"
#include "crm/wizards/C_WizardLists.h"
#include "framework/data/Rights.h"
#include "framework/data/TLookupSql.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/search/C_SearchHR.h"
#include "platform/forms/TFormValue.h"
#include "shell/places/SysIds.h"

namespace {

/// What the pages show, and therefore outlives them.
struct TTemplateRows
{
    TShellKindChoice Kinds, SubKinds;
    TShellSzablonyCRM Templates;
    TShlEComsPersist Template;
    const TLookupSql Owners{"SELECT O.GUID, TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS NazwiskoImie FROM osoby O "
                            "WHERE O.deleted = 0 AND " +
                                VisiblePersons("O") + " ORDER BY 2",
                            "GUID", "NazwiskoImie"};
};

class TESzablonyCRM : private TTemplateRows, public TEWizardPersist
{
public:
    TESzablonyCRM();

private:
    bool ApplyResult() override;
    void CancelResult() override;

    static Form ListOf(TClientDataSetBrowseShell &rows);
    void AddKindPages();
    void AddListPage();
    void AddEditPage();

    QString KindName() const { return SubKinds["Nazwa"]->AsString(); }
    void Create();
    void Remove();
    bool Open(const QString &key);
    void ChangeOwner();

    QString FMade; // in this window, and not saved yet
};

TESzablonyCRM::TESzablonyCRM() : TEWizardPersist("FSzablonyCRM", "Szablony zdarzeń CRM")
{
    setMinimumSize(fontMetrics().averageCharWidth() * 120, fontMetrics().lineSpacing() * 30);
    SetFinishCaption("&Zapisz");
    Kinds.OpenKinds(AllCommisionKinds(), rzRequest);
    SubKinds.OpenSubKinds(Kinds.Kind().Kind);
    AddKindPages();
    AddListPage();
    AddEditPage();
}

Form TESzablonyCRM::ListOf(TClientDataSetBrowseShell &rows)
{
    auto *const list = new TGridList;
    list->SetDataSource(rows.DS());
    list->SetAutoFitColWidths(true);
    list->SetOption(dgIndicator, false);
    list->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    list->Model()->OnGetCellParams = [&rows](TCellParams &cell) {
        if (cell.Field->Index() == rows.GetDataSet()->FieldByName("Opis")->Index())
            return;
        cell.Icon =
            CommisionKindIcon(CommisionKindImageIndex(rows["Rodzaj"]->AsInteger(), rows["PodRodzaj"]->AsInteger()));
    };
    return Form{Control(list)};
}

void TESzablonyCRM::AddKindPages()
{
    AddPage(
        {.Title = "Rodzaje zdarzeń", .SubTitle = "Wybierz rodzaj zdarzenia ...", .Form = ListOf(Kinds), .Next = [this] {
             SubKinds.OpenSubKinds(Kinds.Kind().Kind);
             return true;
         }});
    AddPage({.Title = "Podrodzaje zdarzeń",
             .SubTitle = "Wybierz podrodzaj zdarzenia ...",
             .Form = ListOf(SubKinds),
             .Enabled = [this] { return SubKinds.GetDataSet()->RecordCount() > 1; }});
}

void TESzablonyCRM::AddListPage()
{
    const auto some = [this] { return Templates.HasRecords(); };
    const auto none = [this] { return !Templates.HasRecords(); };
    const auto question = [this] {
        return QString("Brak szablonów typu: \"%1\". \n\nCzy chcesz stworzyć taki szablon ? ").arg(KindName());
    };
    AddPage({.Title = "Lista szablonów",
             .SubTitle = "Lista dostępnych szblonów. Wybierz szablon do edycji ...",
             .Form = Form{ListOf(Templates), Text(question).Visible(none),
                          Row{Button("Tak kreuj", [this] { Create(); }).Visible(none),
                              Button("Stwórz następny", [this] { Create(); }).Visible(some),
                              Button("Usuń szablon", [this] { Remove(); }).Visible(some)}},
             .Enter =
                 [this] {
                     const QVariant chosen = Templates.KeyValue();
                     Templates.OpenKind(SubKinds.Kind());
                     Templates.LocateKey(chosen);
                 },
             .Next =
                 [this] {
                     if (!Templates.HasRecords())
                         Create();
                     return Templates.HasRecords() && Open(Templates.KeyValueAsString());
                 }});
}

void TESzablonyCRM::AddEditPage()
{
    AddPage(
        {.Title = "Edycja szablonów",
         .SubTitle = "Podaj nazwę szablonu. Nazwa ta stanowi zarazem domyślny temat zdarzenia.",
         .Form =
             Form{Field("Temat", "Nazwa:").Wide().Required(), Field("Opis", "Domyślny opis zdarzenia.").Lines(8).Wide(),
                  HoursField("Duration", "Domyślnie trwa przez:"),
                  Lookup("template_osoba", "Właścicielem szablonu jest", Owners)
                      .Choose([this] { ChangeOwner(); }, "Zmień właściciela szablonu"),
                  Button("Wybierz osoby", [this] { EditEventPersons(Template.GetKeyValue(), "Szablon", false); })},
         .Source = ValuesOf(Template.DS())});
}

void TESzablonyCRM::Create()
{
    const QString made = CreateTemplateOfKind(SubKinds.Kind());
    if (made.isEmpty())
        return DBScreenApp->ShowInfo(
            QString("Nie można stworzyć szablonu dla zdarzenia typu: \"%1\"\n\nW systemie brak jest takich zdarzeń "
                    "dostępnych dla Ciebie. \nUtwórz takie zdarzenie w CRM, a potem utwórz z niego szablon.")
                .arg(KindName()));
    FMade = made;
    Templates.Reopen();
    Templates.LocateKey(made);
}

/// Who gives up has only looked what a template would be.
void TESzablonyCRM::CancelResult()
{
    if (!FMade.isEmpty())
        DeleteTemplate(FMade);
}

void TESzablonyCRM::Remove()
{
    if (!DBScreenApp->AskYesNo("Czy na pewno usunąć wskazany szablon ?", false))
        return;
    DeleteTemplate(Templates.KeyValueAsString());
    Templates.Reopen();
}

bool TESzablonyCRM::Open(const QString &key)
{
    if (Template.HasRecords() && Template.GetKeyValue() == key)
        return true;
    if (Template.HasRecords()) {
        Template.PostIfEditing();
        const QString changed = Template.GetCaption();
        if (Template.GetChangeCount() > 0 &&
            DBScreenApp->AskYesNo(QString("Czy zapisać zmiany w szablonie \"%1\"?").arg(changed)) && !ApplyResult())
            return false;
    }
    return Template.OpenEvent(key);
}

void TESzablonyCRM::ChangeOwner()
{
    if (QString owner = Template["template_osoba"]->AsString();
        SearchPerson(owner, "Wybierz osobę lub grupę, która będzie właścicielem szablonu ...")) {
        Template.EditIfNeeded();
        Template["template_osoba"]->SetValue(owner);
    }
}

/// Nobody's template would be an event like any other, so it goes.
bool TESzablonyCRM::ApplyResult()
{
    Template.PostIfEditing();
    if (!Template["template_osoba"]->AsString().isEmpty()) {
        if (Template.GetChangeCount() > 0 && !Template.ApplyChanges())
            return false;
        FMade.clear();
        return true;
    }
    if (!DBScreenApp->AskYesNo("Podpinając pustą osobę usuwasz szablon!\nCzy kontynuować operację?", false))
        return false;
    const QString key = Template.GetKeyValue();
    DeleteTemplate(key);
    if (EventLog)
        EventLog->WriteText(siSzablonyCRM, 3, "Odpięcie szablonu", "crm_commisions", key);
    return true;
}

} // namespace

void ShowTemplates()
{
    if (CheckOperation(roNew, User->GetLevel(EventsRight), EventsRight))
        TESzablonyCRM().Execute();
}
