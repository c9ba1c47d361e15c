#include "E_GrupyHRWizard.h"

#include "C_GroupCandidates.h"
#include "C_GrupyHR.h"
#include "framework/data/RowKeys.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TextFiles.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/JClasses.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/search/FR_ChoiceOsoby.h"

namespace {

/// What the wizard's pages show, and therefore outlives them.
struct TGroupCandidates
{
    TShellGrupyHRKontrah FContractors;
    TShellGrupyHROsob FPersons;
    TChoiceOsoby FPicked;
};

class TEGrupyHRWizard : private TGroupCandidates, public TEWizardPersist
{
public:
    explicit TEGrupyHRWizard(TShellEGrupyOsobHR &members);

protected:
    bool ApplyResult() override;

private:
    enum TMode { mdContractors, mdFile, mdByHand };

    static TFRGridView *NewTickList(const QString &storedId, TClientDataSetBrowseShell &rows, const QString &emptyText);
    bool OpenSource();
    bool ImportFile();

    TShellEGrupyOsobHR &FMembers;
    int FMode = mdContractors;
    std::optional<int> FOpened; // whose rows are there
    std::optional<QVariantList> FPersonsOf;
    bool FFileOfPersons = false;
    TFRChoiceOsoby *FChoice;
};

TEGrupyHRWizard::TEGrupyHRWizard(TShellEGrupyOsobHR &members)
    : TEWizardPersist("EGrupyHRWizard", "Grupy HR"), FMembers(members)
{
    // Its first step is small, the lists that follow are not.
    setMinimumSize(fontMetrics().averageCharWidth() * 150, fontMetrics().lineSpacing() * 33);
    FPicked.AddLevel(3).Caption = "Wybór osób";
    FChoice = new TFRChoiceOsoby(FPicked);
    TFRGridView *const contractors = NewTickList("FGLKontrah", FContractors, "Brak kontrahentów");
    TFRGridView *const persons = NewTickList("FGLOsoby", FPersons, "Brak osób");
    new TActionCore(contractors,
                    {.Caption = "Odśwież", .Key = "F5", .Execute = [this] { FContractors.ReopenKeepPosition(); }});
    const auto filter = [this] { FPersons.ApplyFilter(); };
    const auto focus = [](QWidget *list) {
        return [list] { QTimer::singleShot(0, list, [list] { list->setFocus(); }); };
    };

    AddPage({.Title = "Sposób",
             .SubTitle = "Wybierz sposób tworzenia grupy",
             .Form = Form{Input(FMode)
                              .Choices({{mdContractors, "&1 Wybór kontrahenta"},
                                        {mdFile, "&2 Z pliku"},
                                        {mdByHand, "&3 Wybór osób"}})
                              .As(ekList)},
             .Next = [this] { return OpenSource(); }});
    AddPage({.Title = "Wybór osób z listy",
             .SubTitle = "Klawisz Ins dodaje wskazaną osobę.",
             .Form = Form{Control(FChoice)},
             .Enabled = [this] { return FMode == mdByHand; },
             .Enter = focus(FChoice)});
    AddPage({.Title = "Wybór kontrahenta",
             .SubTitle = "Zaznacz kontrahentów, których osoby mają trafić do grupy.",
             .Form = Form{Control(contractors)},
             .Enabled = [this] { return FMode == mdContractors || (FMode == mdFile && !FFileOfPersons); },
             .Enter = focus(contractors->GL()),
             .Next =
                 [this] {
                     // Who was taken off the list stays off it when the user only turns back and forth.
                     const QVariantList chosen = FContractors.ChosenKeys();
                     if (std::exchange(FPersonsOf, chosen) != chosen)
                         FPersons.OpenOfContractors(chosen);
                     return true;
                 }});
    AddPage(
        {.Title = "Wybór osób",
         .Form = Form{Input(FPersons.OnlyCorrespondence, "Tylko zaznacz. jako \"Korespondencja\"").OnChange(filter),
                      Input(FPersons.OnlyTopPriority, "Tylko z najw. priorytetem").OnChange(filter), Control(persons)},
         .Enabled = [this] { return FMode != mdByHand; },
         .Enter = focus(persons->GL())});
}

TFRGridView *TEGrupyHRWizard::NewTickList(const QString &storedId, TClientDataSetBrowseShell &rows,
                                          const QString &emptyText)
{
    auto *const list = new TFRGridView("EGrupyHRWizard_" + storedId);
    list->SetShell(&rows);
    list->SetCheckMarks(true);
    list->GL()->SetEmptyText(emptyText);
    list->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    return list;
}

bool TEGrupyHRWizard::OpenSource()
{
    if (FMode != mdFile && FOpened == FMode)
        return true;
    FPersonsOf.reset();
    if (FMode == mdContractors)
        FContractors.OpenAll();
    if (FMode == mdFile && !ImportFile())
        return false;
    FOpened = FMode;
    return true;
}

bool TEGrupyHRWizard::ImportFile()
{
    QString fileName;
    if (!DBScreenApp->OpenFileDialog(fileName, ".txt", "plik tekstowy (*.txt)|*.txt"))
        return false;
    const TKeysOfFile file = ReadKeysOfFile(ReadTextFile(fileName));
    FFileOfPersons = file.ArePersons;
    file.ArePersons ? FPersons.OpenListed(file.Keys) : FContractors.OpenListed(file.Keys);
    return true;
}

bool TEGrupyHRWizard::ApplyResult()
{
    FChoice->StoreChoice();
    FMembers.AddGroupMembers(FMode == mdByHand ? FPicked.GetItem(0).Keys.Values() : CheckedKeysOf(FPersons));
    return true;
}

} // namespace

bool ExecuteGroupMembersWizard(TShellEGrupyOsobHR &members)
{
    return TEGrupyHRWizard(members).Execute();
}
