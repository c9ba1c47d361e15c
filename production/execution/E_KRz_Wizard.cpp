#include "D_KRz.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TDataSetModel.h"
#include "production/technology/FR_WizardRows.h"
#include "shell/places/SysIds.h"

namespace {

constexpr auto Ticked = TFRWizardRows::TickedRows;

class TEKRz_Wizard : public TEWizardPersist
{
public:
    explicit TEKRz_Wizard(const QString &code);

    /// The cards issued, also when the user gave up afterwards.
    QVariantList Issued() const { return FIssued ? FCards->Keys() : QVariantList(); }

private:
    void AddQuestions();
    void AddLists();
    void AddResult();
    TSqlText Call(const char *action, const QVariant &key = "", int tick = 0) const;
    void Run(const char *action, const QVariant &key = "", int tick = 0) const
    {
        SqlWork->ExecSQL(Call(action, key, tick));
    }
    void Read(TFRWizardRows &rows, const char *action);
    void SendTicks(const TFRWizardRows &rows, const char *action);
    QString DepartmentText() const;
    void Issue();
    void AddStep(TWizardPage page);
    bool ApplyResult() override;

    QString FKind;
    TKRzPeriod FPeriod = KRzPeriod.ValueOr({});
    QString FPrefix, FWithoutDepartment;
    TFRWizardRows *const FOrders = new TFRWizardRows(
        "EKRz_Wizard_PodZlec", "GUID",
        {Col("nrwewn", "Nr zlec", 12), Col("temat", "Temat", 34), Col("StartTime", "Data otwarcia", 15),
         Col("CloseTime", "Zamk. zlec", 12), Col("IleOp", "Ile operacji", 8), Col("opis", "Opis", 30).Hidden()},
        Ticked);
    TFRWizardRows *const FStages =
        new TFRWizardRows("EKRz_Wizard_Etapy", "Etap", {Col("Etap", "Etap", 20), Col("Opis", "Opis", 60)}, Ticked);
    TFRWizardRows *const FDepartments = new TFRWizardRows(
        "EKRz_Wizard_Wydzialy", "Wydzial_GUID",
        {Col("Wydzial", "Wydział", 8), Col("WydzialNazwa", "Nazwa", 20), Col("Gniazda", "Gniazda", 18),
         Col("Ile_Gniazd", "Ile Gniazd", 7), Col("Ile_Op", "Ile Operacji", 7),
         Col("Ile_Op_BezKart", "Operacje bez Kart", 8), Col("Ile_Op_BezKart_StatusLock", "Operacje nieoprac.", 8),
         Col("Ile_Op_ZKart", "Operacje z Kartami", 8), Unseen("GniazdaKarty"), Unseen("OperacjeKarty"),
         Unseen("IsDisabled")},
        Ticked);
    TFRWizardRows *const FPrepared = new TFRWizardRows(
        "EKRz_Wizard_TmpKRz", "ID",
        {Col("NrPodzelc", "Nr pod zlec", 11), Col("temat", "Temat", 22), Col("wydzial", "Wydział", 7),
         Col("miejsce", "Miejsce", 22), Col("operacje", "Operacje", 16), Col("ileoperacji", "Ilość oper.", 6),
         Quantity("pula_karty", "Pula karty", 8).Format("#,##0.##").Sum(),
         Money("wartosc_karty", "Wartość karty").Format("##,##0.00 PLN").Sum(),
         Col("extra_nr_karty", "Nr karty OBUN", 10)},
        Ticked);
    TFRWizardRows *const FCards = new TFRWizardRows("EKRz_Wizard_KRz", "commision_guid",
                                                    {YesNo("IsCreated", "Czy skreowana", 8), Col("NrWewn", "Nr", 12),
                                                     Col("NrPodZlec", "Nr pod zlec", 11), Col("Gniazdo", "Gniazdo", 26),
                                                     Quantity("pula_karty", "Pula karty", 8).Format("#,##0.##").Sum()});
    bool FIssued = false;
    const TSessionTables FSessionTables{
        "t_krw", "t_krw_orders", "t_krw_stages", "t_krw_operations", "t_krw_departments", "t_krw_cards"};
};

TEKRz_Wizard::TEKRz_Wizard(const QString &code)
    : TEWizardPersist("EKRz_Wizard", "Tworzenie kart realizacji pracy"), FKind(code.isEmpty() ? "D" : code)
{
    FPrepared->Keep("Checked", "NrPodzelc;miejsce;operacje;extra_nr_karty");
    AddQuestions();
    AddLists();
    AddResult();
    FDepartments->OnGetCellParams = [this](TCellParams &cell) {
        if (FDepartments->Rows["IsDisabled"]->AsInteger() != 0)
            cell.Color = palette().color(QPalette::Disabled, QPalette::Text);
    };
}

/// Nobody goes back to it once the cards are made.
void TEKRz_Wizard::AddStep(TWizardPage page)
{
    page.Enabled = [this, own = page.Enabled] { return !FIssued && (!own || own()); };
    AddPage(page);
}

void TEKRz_Wizard::AddQuestions()
{
    const TChoices kinds{{"D", "Detali - detale i serie ", {}},
                         {"E", "Elementów - elementy i podzespoły", {}},
                         {"O", "Kart odstępstw - OBUN", {}},
                         {"Z", "Zbiorcze - tylko operacje zbiorcze grupowane wg rysunków", {}},
                         {"P", "Przekaz", {}}};
    AddStep({.Title = "Typ karty",
             .SubTitle = "Wybór typu karty",
             .Form = Form{Input(FKind).Choices(kinds).As(ekList)},
             .Next = [this] {
                 Run("INIT_WIZARD", FKind);
                 return true;
             }});
    AddStep({.Title = "Zakres dat",
             .SubTitle = "Wybór zakresu dat",
             .Form = Form{Input(FPeriod.From, "Od:").Required(), Input(FPeriod.To, "Do:").Required(),
                          Input(FPrefix, "Nr zlecenia zaczynającego się od   ").Width(14)},
             .Enabled = [this] { return FKind != "O"; }});
}

void TEKRz_Wizard::AddLists()
{
    AddStep({.Title = "Wybór podzleceń",
             .SubTitle = "Wybór podzleceń z wybranego zakresu dat",
             .Form = Form{Control(FOrders)},
             .Enter = [this] { Read(*FOrders, "INIT_PODZLECENIA"); },
             .Next =
                 [this] {
                     SendTicks(*FOrders, "CHECK_ZLECENIE");
                     return FOrders->HasChoice("Żadne podzlecenie z tych dni nie ma operacji, które czekają na kartę "
                                               "tego typu.") &&
                            FOrders->HasTicks("Zaznacz podzlecenia, dla których mają powstać karty.");
                 }});
    AddStep({.Title = "Etapy/wyróżniki",
             .Form = Form{Control(FStages)},
             .Enter = [this] { Read(*FStages, "SELECT_ETAPY"); },
             .Next =
                 [this] {
                     SendTicks(*FStages, "CHECK_ETAPY");
                     return FStages->HasTicks("Zaznacz etapy, których operacje mają trafić na karty.");
                 }});
    AddStep({.Title = "Wybór wydziału",
             .SubTitle = "Wybór wydziału z wybranych podzleceń",
             .Form = Form{Control(FDepartments), Text([this] { return DepartmentText(); }),
                          Text([this] { return FWithoutDepartment; })},
             .Enter =
                 [this] {
                     FWithoutDepartment = OperationsWithoutDepartment(FOrders->TickedKeys());
                     Read(*FDepartments, "SELECT_WYDZIALY");
                 },
             .Next =
                 [this] {
                     SendTicks(*FDepartments, "CHECK_WYDZIALY");
                     return FDepartments->HasTicks("Zaznacz wydziały, które mają dostać karty.");
                 }});
}

void TEKRz_Wizard::AddResult()
{
    AddStep({.Title = "Karty realizacji przygotowane do stworzenia",
             .Form = Form{Control(FPrepared)},
             .Enter = [this] { Read(*FPrepared, "SELECT_INFO"); },
             .Next =
                 [this] {
                     if (FPrepared->HasTicks("Nie zaznaczono żadnej karty do stworzenia."))
                         Issue();
                     return FIssued;
                 },
             .Works = true});
    AddPage({.Title = "Stworzone karty realizacji ", .Form = Form{Control(FCards)}, .Enter = [this] {
                 Read(*FCards, "SELECT_FINAL");
             }});
}

TSqlText TEKRz_Wizard::Call(const char *action, const QVariant &key, int tick) const
{
    return {"CALL pr_kr_Wizard(?, ?, ?, ?, ?, ?, '')",
            action,
            key,
            tick,
            FPeriod.From.toString(Qt::ISODate),
            FPeriod.To.toString(Qt::ISODate),
            FPrefix.isNull() ? QString("") : FPrefix};
}

void TEKRz_Wizard::Read(TFRWizardRows &rows, const char *action)
{
    rows.Read(Call(action), [&] {
        if (&rows == FCards)
            return;
        rows.TickIn("Checked");
        if (rows.GetDataSet()->RecordCount() == 1)
            rows.Rows.CheckCurrent();
    });
}

void TEKRz_Wizard::SendTicks(const TFRWizardRows &rows, const char *action)
{
    const QVariantList ticked = rows.TickedKeys(), all = rows.Keys();
    for (const QVariant &key : all)
        Run(action, key, ticked.contains(key));
}

QString TEKRz_Wizard::DepartmentText() const
{
    if (!FDepartments->Rows.HasRecords())
        return "Gniazda bez kart pracy: " + NoDepartments;
    const auto text = [this](const char *field) { return FDepartments->Rows[field]->AsString(); };
    return text("Wydzial") + " - operacje bez kart pracy: " + text("OperacjeKarty") +
           "\nGniazda bez kart pracy: " + text("GniazdaKarty");
}

void TEKRz_Wizard::Issue()
{
    SendTicks(*FPrepared, "CHECK_KARTY_KRNG");
    TSaveScope save(*SqlWork->GetConnection());
    Run("CREATE_KRNG");
    save.Commit();
    FIssued = true;
}

bool TEKRz_Wizard::ApplyResult()
{
    KRzPeriod.Choose(FPeriod);
    return true;
}

} // namespace

bool ExecuteKRzWizard(const QString &code)
{
    TEKRz_Wizard wizard(code);
    wizard.Execute();
    const QVariantList issued = wizard.Issued();
    if (!issued.isEmpty())
        TPlaces::Broadcast(RECORDSCHANGED, int(siKRz), issued);
    return !issued.isEmpty();
}
