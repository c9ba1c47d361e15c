#include "E_RDB.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Later.h"
#include "platform/forms/Signs.h"
#include "production/technology/FR_WizardRows.h"

// A new report

namespace {

class TEAkordDRPWizard : public TEWizardPersist
{
public:
    explicit TEAkordDRPWizard(TBrigadeReportStart &start);

private:
    bool BeforeExecute() override;
    bool ApplyResult() override;
    void ReadBrigades();
    void ReadAccounts();

    TBrigadeReportStart &FStart;
    QDate FDay;
    TFRWizardRows *const FDivisions =
        new TFRWizardRows("EAkordDRP_Wydzialy", "GUID", {Col("Symbol", "Symbol", 12), Col("Nazwa", "Nazwa", 50)});
    TFRWizardRows *const FBrigades =
        new TFRWizardRows("EAkordDRP_Brygady", "GUID", {Col("Symbol", "Symbol", 12), Col("Nazwa", "Nazwa", 50)});
    int FKind;
    TFRWizardRows *const FAccounts =
        new TFRWizardRows("EAkordDRP_Zlecenia", "nr_zlecenia",
                          {Col("nr_zlecenia", "Nr zlecenia", 16), Col("opis", "Opis", 36), Col("uwagi", "Uwagi", 20),
                           Col("Kontrahent_Nazwa", "Nazwa kontrah.", 26)});
};

TChoices NumberedKinds()
{
    TChoices kinds;
    for (int kind = 0; kind < KindsOfWork.size(); ++kind)
        kinds += {kind, KindsOfWork[kind]};
    return kinds;
}

TEAkordDRPWizard::TEAkordDRPWizard(TBrigadeReportStart &start)
    : TEWizardPersist("EAkordDRPWizard", "Kreator dziennego raportu pracy"), FStart(start),
      FDay(start.Day.isValid() ? start.Day : QDate::currentDate()), FKind(start.Kind)
{
    FAccounts->GL()->SetEmptyText("Dla tego rodzaju pracy nie ma czynnych kont zleceń.\n"
                                  "Zakłada się je w „Produkcja | Kontrakty zlecenia”.");
    FBrigades->GL()->SetEmptyText(
        "Ten wydział nie ma brygad.\nDodaje się je w „Słowniki | Organizacja | Brygady robocze”; "
        "wydział bierze się z gniazda.");
    FAccounts->OnRefresh = [this] { ReadAccounts(); };
    AddPage({.Title = "Wybierz wydział", .Form = Form{Control(FDivisions)}, .Next = [this] {
                 if (!FDivisions->HasChoice("Wybierz wydział"))
                     return false;
                 ReadBrigades();
                 return true;
             }});
    AddPage({.Title = "Wybierz brygadę", .Form = Form{Control(FBrigades)}, .Next = [this] {
                 return FBrigades->HasChoice("Wybierz brygadę");
             }});
    AddPage({.Title = "Wybierz rodzaj pracy",
             .Form = Form{Input(FKind).As(ekList).Choices(NumberedKinds())},
             .Next = [this] {
                 ReadAccounts();
                 return true;
             }});
    AddPage({.Title = "Wybór zlecenia do produkcji",
             .Form = Form{Control(FAccounts), Button("Odśwież", [this] { ReadAccounts(); })},
             .Next = [this] { return FAccounts->HasChoice("Wybierz zlecenie."); }});
    AddPage({.Title = "Wybierz datę", .Form = Form{Input(FDay, "Data wykonania:").Required()}, .Next = [this] {
                 const QString tooFar = CheckReportDay(FDay);
                 if (tooFar.isEmpty()) {
                     const TSaveScope asks(*SqlWork->GetConnection()); // before anybody's hours are typed
                     SqlWork->ExecSQL({"CALL pr_drp_Check_Open('', ?)", FDay});
                     return true;
                 }
                 DBScreenApp->ShowMessage(tooFar);
                 GoToPage(CurrentPage());
                 return false;
             }});
}

/// Departments that have brigades of their own: cooperation and stores have none.
bool TEAkordDRPWizard::BeforeExecute()
{
    FDivisions->Read(
        "SELECT GUID, Symbol, Nazwa FROM v_pr_division WHERE GUID = GUID_Wydzialu AND Symbol NOT IN ('KOO', 'MWG', "
        "'TP', 'PWM') ORDER BY Symbol");
    FDivisions->LocateKey(FStart.DivisionGUID);
    return true;
}

void TEAkordDRPWizard::ReadBrigades()
{
    const QString before = FBrigades->Key().isEmpty() ? FStart.BrigadeGUID : FBrigades->Key();
    FBrigades->Read(
        {"SELECT W.GUID, W.Symbol, W.Nazwa FROM erp_workgroups W JOIN v_pr_division D ON D.GUID = W.GUID_division "
         "WHERE D.GUID_Wydzialu = ? AND W.Symbol NOT IN ('xxxx', 'K/P', 'K/M', 'GRANG') ORDER BY W.Symbol",
         FDivisions->Key()});
    FBrigades->LocateKey(before);
}

void TEAkordDRPWizard::ReadAccounts()
{
    const QString before = FAccounts->Key().isEmpty() ? FStart.Account : FAccounts->Key();
    FAccounts->Read(ReportAccounts(FKind));
    FAccounts->LocateKey(before);
}

bool TEAkordDRPWizard::ApplyResult()
{
    FStart = {.DivisionGUID = FDivisions->Key(),
              .BrigadeGUID = FBrigades->Key(),
              .Account = FAccounts->Key(),
              .Kind = FKind,
              .Day = FDay};
    return true;
}

} // namespace

bool RunBrigadeReportWizard(TBrigadeReportStart &start)
{
    return TEAkordDRPWizard(start).Execute();
}

// The card

TEDRPAkord::TEDRPAkord(TShellEAkordDRPNg &report) : TEData("EDRPAkord"), FReport(report)
{
    CanAppend = false; // a new report begins with the wizard
    FAccounts.SetupShell(kmList, {}, "nr_zlecenia");
    FReport.Workers.OnChooseWorker = [this](const QString &typed) { return ChooseWorker(typed, false); };
    AddAction({.Caption = "Dodaj pozycję (pełna lista)",
               .Key = "Ctrl+M",
               .Execute = [this] { AddWorker(true); },
               .Icon = "list-add-user",
               .Enabled = [this] { return CanModify(); }});
}

TEDRPAkord::~TEDRPAkord()
{
    FReport.Workers.OnChooseWorker = {};
}

void TEDRPAkord::Describe(TEditorPages &pages)
{
    pages.Head = {Text([this] { return "Symbol wydziału: " + FDivision + "    Symbol brygady: " + FBrigade; })};
    pages.Page(
        "Dzienny raport pracy",
        Row{Lookup("konto_zlecenia", "Zlecenie:", {FAccounts.GetDataSet(), "nr_zlecenia", "nr_zlecenia;opis"})
                .Width(18)
                .Enabled([] { return MayCorrectOldReports(); })
                .OnChange([this] { ShowNames(); }),
            Text([this] { return "Nazwa zlecenia: " + FAccountName; })},
        Row{Field("rodzaj", "Rodzaj (typ pracy):").Choices(NumberedKinds()).OnChange([this] { ShowNames(); }),
            Field("data_wykonania", "Data wykonania:").Required().Check([](const QVariant &day) {
                const QString tooFar = CheckReportDay(day.toDate());
                DBScreenApp->ShowMessage(tooFar);
                if (!tooFar.isEmpty())
                    throw EAbort();
            })},
        Group{"   Informacje dodatkowe:   ", Row{Field("fExt1").Width(30), Field("fExt2").Width(30)}},
        Group{"   Godziny pracy   ",
              Grid(FReport.Workers.DS(), {Field("nr_ewid"), Field("nazwisko_imiona"), Field("BrygadaStr"),
                                          Field("godz"), Field("GodzNocne"), Field("godz150"), Field("godz200")}),
              Text([this] {
                  return "Suma godzin: " + Sum("godz") + "    Suma godzin nocnych: " + Sum("GodzNocne") +
                         "    Suma godzin 150%: " + Sum("godz150") + "    Suma godzin 200%: " + Sum("godz200");
              })});
}

QString TEDRPAkord::Sum(const char *field) const
{
    const TDecimal minutes = FReport.Workers.IsActive() ? FReport.Workers.Minutes(field) : 0;
    return FormatNumber("#,##0.##", minutes.DividedBy(60, 2)); // as in the cells
}

void TEDRPAkord::PrepareRecord(const QVariant &key, TEditMode mode)
{
    if (FReport.IsClosed())
        DBScreenApp->ShowError("Zapis zamknięty nie podlega edycji");
    else if (FReport.OpenMode() == omEdit && User->GetLevel(BrigadeReportsRight) >= rlEditOwn)
        DBScreenApp->ShowMessage(CheckReportDay(FReport["data_wykonania"]->AsDate())); // why it is only read
    ShowNames();
    FMends = false;
    FTyped.clear();
    FCount = FReport.Workers.GetDataSet()->RecordCount();
    TEData::PrepareRecord(key, mode);
}

/// The sums follow every hour that is typed.
void TEDRPAkord::AfterFormShow()
{
    TEData::AfterFormShow();
    Later(this, [this] { GoToWorkers(); }); // the wizard has asked for the rest
    Tables().first()->GL()->setProperty(Signs::ListsNumbers, true);
    Tables().first()->GL()->Paper.EndsWith = {"godz", "GodzNocne", "godz150", "godz200"};
    connect(FReport.Workers.DS(), &TDataSource::DataChange, this, [this](const TField *field) {
        const TDataSet &workers = *FReport.Workers.GetDataSet();
        const bool isNew = workers.State() == dsInsert || workers.UpdateStatus() == usInserted;
        if (field && ByHand != hdNone)
            FMends |= !isNew, FTyped = workers["GUID_pracownika"]->Value();
        View()->Refresh();
    });
}

void TEDRPAkord::ShowNames()
{
    FAccounts.DefaultSQL = ReportAccounts(FReport["rodzaj"]->AsInteger());
    FAccounts.Reopen();
    const auto names = SqlWork->OpenQuery(
        {"SELECT (SELECT opis FROM zlec WHERE GUID = ?) AS zlecenie, "
         "(SELECT CONCAT(Symbol, ': ', Nazwa) FROM erp_division_schema WHERE GUID = ?) AS wydzial, "
         "(SELECT CONCAT(Symbol, ': ', Nazwa) FROM erp_workgroups WHERE GUID = ?) AS brygada",
         FReport["podzlecGUID"]->Value(), FReport["GUID_division"]->Value(), FReport["GUID_workgroup"]->Value()});
    FAccountName = (*names)["zlecenie"]->AsString();
    FDivision = (*names)["wydzial"]->AsString();
    FBrigade = (*names)["brygada"]->AsString();
}

bool TEDRPAkord::GetPresentEnabled(TGUIPresentType type) const
{
    return type == vprNew ? CanModify() : TEData::GetPresentEnabled(type);
}

// From report to report

/// Null when there is none.
QVariant TEDRPAkord::ReportBeside(TNavigate where) const
{
    if (!FList || !FList->IsActive() || (where != nvPrior && where != nvNext))
        return {};
    const TDataSet &rows = *FList->GetDataSet();
    const int step = where == nvNext ? 1 : -1;
    for (int row = rows.RecNo() - 1; row >= 0 && row < rows.CountSoFar(); row += step)
        if (const QVariant report = rows.ValueAt(row, rows["GUID"]); report != FReport.KeyValue())
            return report;
    return {};
}

bool TEDRPAkord::CanNavigate(TNavigate where) const
{
    return TEData::CanNavigate(where) || !ReportBeside(where).isNull();
}

void TEDRPAkord::Navigate(TNavigate where)
{
    setProperty(Signs::ShowsNext, FList != nullptr); // the rows of the list are workers
    const bool isAtWorkers = Tables().first()->Holds(focusWidget());
    const bool adds = isAtWorkers && !FMends && FReport.Workers.GetDataSet()->RecordCount() > FCount;
    const QVariant report = !adds && TEData::CanNavigate(where) ? QVariant() : ReportBeside(where);
    if (report.isNull())
        return TEData::Navigate(where);
    if (!ShowOther(report))
        return;
    FList->LocateKey(report);
    if (isAtWorkers) {
        where == nvNext ? FReport.Workers.First() : FReport.Workers.Last();
        GoToWorkers();
    }
    View()->BeginAlike();
    if (adds)
        Tables().first()->Add();
}

/// Whoever goes on in the list goes on behind the last worker he has typed.
bool TEDRPAkord::ApplyUpdates()
{
    if (!TEData::ApplyUpdates())
        return false;
    if (FList && FList->IsActive() && !FTyped.isNull())
        FList->GetDataSet()->Locate("GUID;GUID_pracownika", QVariantList{FReport.KeyValue(), FTyped});
    return true;
}

// Workers

void TEDRPAkord::AddWorker(bool anybody)
{
    if (!CanModify())
        return;
    FReport.Workers.PostIfEditing();
    FReport.Workers.Append();
    if (!ChooseWorker({}, anybody))
        return FReport.Workers.CancelIfEditing();
    FReport.Workers.Post();
    GoToWorkers();
}

/// Hours are typed at once; without anybody it is whose they are.
void TEDRPAkord::GoToWorkers()
{
    TCardTable &workers = *Tables().first();
    View()->GoTo(&workers);
    if (FReport.Workers.HasRecords())
        workers.GL()->FocusFieldColumn("godz");
}

/// Old reports have the numbers of those who have left.
static QString WhyNobody(const QString &number)
{
    TShellWorkers all(true);
    return all.KeepTyped(number) == 1
               ? QString("%1 %2 (%3) już tu nie pracuje.\nPełna lista: Ctrl+M.")
                     .arg(all["Nazwisko"]->AsString(), all["Imiona"]->AsString(), number)
               : QString("Nie ma tu pracownika o numerze %1.\nWpisz cały numer. Pełna lista: Ctrl+M.").arg(number);
}

/// Who has gone up to mend the hours that he has just typed stands on their worker.
bool TEDRPAkord::MayReplace(const QString &typed, const TShellWorkers &workers) const
{
    const TShellEAkordDRPPo &report = FReport.Workers;
    const auto number = ParseNumber(typed);
    return !number || typed.startsWith(u'0') || *number > 24 || report["godz"]->AsInteger() == 0 ||
           report["GUID_pracownika"]->Value() == workers.KeyValue() ||
           DBScreenApp->AskYesNo(QString("%1 to numer pracownika, a nie godziny.\nCzy godziny z tego wiersza (%2) "
                                         "przepracował kto inny: %3 %4?")
                                     .arg(typed, report["nazwisko_imiona"]->AsString(), workers["Nazwisko"]->AsString(),
                                          workers["Imiona"]->AsString()),
                                 false);
}

bool TEDRPAkord::ChooseWorker(const QString &typed, bool anybody)
{
    TShellWorkers workers(anybody);
    const int meant = typed.isEmpty() ? 0 : workers.KeepTyped(typed);
    if (ParseNumber(typed)) {
        // Behind a number that nobody has his hours follow, and may mean another worker.
        if (typed.size() >= FRefused.size())
            FRefused = meant == 0 ? typed : QString();
        if (!FRefused.isEmpty()) // what follows on paper would go into the search of the list
            throw EError(WhyNobody(FRefused));
    }
    if (meant != 1 &&
        (!EDBChoiceExecute("Wybierz pracownika", workers, {.LocateText = meant == 0 ? typed : QString()}) ||
         !workers.HasRecords()))
        return false;
    TShellEAkordDRPPo &report = FReport.Workers;
    if (!MayReplace(typed, workers))
        return false;
    report.EditIfNeeded();
    report["GUID_pracownika"]->SetValue(workers.KeyValue());
    return true;
}
