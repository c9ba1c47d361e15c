#include "E_AnalizaZamykaniaZlecDlg.h"

#include <QMenu>
#include <QPushButton>

#include "C_Lista_Zlecen_Czynnych.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/EachRow.h"
#include "platform/forms/TypedWork.h"
#include "production/statements/C_PrintZest.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TEAnalizaZamykaniaZlecDlg : public TEOkCancelDlg
{
public:
    explicit TEAnalizaZamykaniaZlecDlg(const QString &caseGUID);
    ~TEAnalizaZamykaniaZlecDlg() override;

    const QString &CaseGUID() const { return FCaseGUID; }

private:
    enum TPage { pgList, pgToClose, pgZ01 };

    void BuildLists();
    void AddCommands();
    void AddMenus();
    bool BeforeExecute() override;

    void ReadList(bool ask);
    void ReadZ01();
    void Refresh();
    void ChooseCase();
    bool IsOnRow() const { return FPage == pgList && FList.HasRecords(); }

    void MarkForClosing();
    void MarkOrder(const QString &division);
    void ShowMark(const QString &caseGUID, const QString &divGUID, bool marked);
    void CloseMarked();
    void Reopen();

    void ToggleBand(const QString &band);
    bool IsBandShown(const QString &band) const;
    void PrintList(TPrintKind kind);

    QString FCaseGUID;
    int FPage = pgList;
    TShellLista_Zlecen_Czynnych FList;
    std::unique_ptr<TShellZestPrint> FZ01Rows;
    TFRGridView *const FGrid = new TFRGridView("Lista zleceń czynnych na wydziałach");
    TFRGridView *const FZ01 = new TFRGridView("Z01 - Informacja o realizacji zlecenia");
    // Each keeps the department that it was picked for.
    TFRWizardRows *const FToClose = new TFRWizardRows(
        "Zlecenia do zamknięcia", "Id",
        {YesNo("Checked", "Zamknij", 8).ImmediatePost().OnChange([this](TField *mark) {
             ShowMark(FToClose->Rows["PodzlecGUID"]->AsString(), FToClose->Rows["divGUID"]->AsString(),
                      mark->AsBoolean());
         }),
         Col("NrWewn", "Nr zlecenia", 16).ReadOnly(), Col("Wydzial", "Wydział", 10).ReadOnly(),
         Col("DateClose", "Data zamknięcia", 14).Required(), Unseen("PodzlecGUID"), Unseen("divGUID")});
};

const QStringList Captions{"Lista zleceń czynnych na wydziałach", "Zlecenia do zamknięcia",
                           "Z01 - Informacja o realizacji zlecenia"};
const QString DayWageBand = "Akord/dniówka", OutsideBand = "Zewnętrz.", SteelBand = "Materiały hutnicze";

TEAnalizaZamykaniaZlecDlg::TEAnalizaZamykaniaZlecDlg(const QString &caseGUID)
    : TEOkCancelDlg("Zlecenia na wydziałach..."), FCaseGUID(caseGUID)
{
    setObjectName("EAnalizaZamykaniaZlecDlg");
    BuildLists();
    SetForm(Form{Pages{Page{Captions[pgList], Control(FGrid)}, Page{Captions[pgToClose], Control(FToClose)},
                       Page{Captions[pgZ01], Control(FZ01)}.Visible([] { return User->HasRight("PR_ZEST_Z01"); })}
                     .Current(FPage)
                     .OnChange([this] {
                         if (FPage == pgZ01 && !FZ01Rows)
                             ReadZ01();
                     })});
    AddCommands();
    AddMenus();
}

TEAnalizaZamykaniaZlecDlg::~TEAnalizaZamykaniaZlecDlg()
{
    delete FGrid; // before the rows that they show
    delete FZ01;
}

void TEAnalizaZamykaniaZlecDlg::BuildLists()
{
    FGrid->SetShell(&FList);
    for (TFRGridView *const grid : {FGrid, FZ01}) {
        grid->SetCheckMarks(false);
        grid->setMinimumSize(fontMetrics().averageCharWidth() * 130, fontMetrics().height() * 18);
        grid->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    }
    FGrid->GL()->SetEmptyText("Żaden wydział nie pracował w tym czasie nad takim zleceniem");
    FGrid->OnGetCellParams = [this](TCellParams &cell) {
        if (FList.Group() == TShellLista_Zlecen_Czynnych::ToBeClosed) {
            cell.Bold = true;
            cell.Color = QColor(0, 110, 50);
        } else if (FList.Group() == TShellLista_Zlecen_Czynnych::Closed)
            cell.Color = palette().placeholderText().color();
    };
    FToClose->GL()->DisableDownKeyAppend = true;
    FToClose->SetEditable(true);
    FToClose->GL()->SetEmptyText("Wybierz zlecenia na liście czynnych (F8)");
    FToClose->Read("SELECT 1 AS Checked, CAST('' AS char(80)) AS Id, CAST('' AS char(38)) AS PodzlecGUID, "
                   "CAST('' AS char(38)) AS divGUID, CAST('' AS char(64)) AS NrWewn, "
                   "CAST('' AS char(100)) AS Wydzial, CURRENT_DATE AS DateClose "
                   "FROM DUAL "
                   "WHERE FALSE");
    FZ01->GL()->SetEmptyText("Nad zleceniem nikt jeszcze nie pracował");
}

void TEAnalizaZamykaniaZlecDlg::AddCommands()
{
    const auto button = [this](TCommand command, std::function<bool()> enabled = {}) {
        command.Enabled = std::move(enabled);
        auto *const action = new TActionCore(this, command);
        QPushButton *const side = AddSideButton(command.Caption, [action] { action->trigger(); });
        connect(action, &QAction::changed, side, [action, side] { side->setEnabled(action->isEnabled()); });
    };
    button({"F5  Odśwież", "F5", {}, [this] { Refresh(); }});
    const Right closes{ClosingRight, rlEdit};
    button({"F8  Przekaż zlecenia do \"Zamknięcia\"", "F8", closes, [this] { MarkForClosing(); }},
           [this] { return IsOnRow(); });
    button({"F9   Zamknij zaznaczone zlecenia", "F9", closes, [this] { CloseMarked(); }},
           [this] { return FToClose->Rows.HasRecords(); });
}

void TEAnalizaZamykaniaZlecDlg::AddMenus()
{
    const auto menu = [this](const QString &caption, const QString &icon, const QList<TCommand> &commands) {
        auto *const lines = new QMenu(this);
        for (const TCommand &command : commands)
            lines->addAction(new TActionCore(this, command));
        AddSideMenu(caption, lines, icon);
    };
    const Right closes{ClosingRight, rlEdit};
    const auto onList = [this] { return IsOnRow(); };
    const auto band = [this](const QString &caption, const QString &name) {
        return TCommand{.Caption = caption,
                        .Execute = [this, name] { ToggleBand(name); },
                        .Checked = [this, name] { return IsBandShown(name); }};
    };
    menu("Zlecenie", "document-edit",
         {{.Caption = "Ponownie otwórz zlecenie na wydziale",
           .Needs = closes,
           .Execute = [this] { Reopen(); },
           .Enabled = [this] { return IsOnRow() && FList.Group() == TShellLista_Zlecen_Czynnych::Closed; }},
          {"Zmień zlecenie", "Shift+F5", {}, [this] { ChooseCase(); }},
          {"Zamykanie na podstawie przekazów",
           {},
           closes,
           [this] {
               if (ExecuteZamykanieNaPodsPW(bcClose))
                   ReadList(false);
           }},
          {"Otwieranie na podstawie przekazów", {}, closes, [this] {
               if (ExecuteZamykanieNaPodsPW(bcOpen))
                   ReadList(false);
           }}});
    menu("Widok", "view-visible",
         {band("Pokaż \"Akord / dniówka\"", DayWageBand),
          band("Pokaż \"Godziny zewnętrzni\"", OutsideBand),
          band("Pokaż \"Materiały hutnicze\"", SteelBand),
          {"Pokaż wszystkie ", {}, {}, [this] {
               for (const QString &name : {DayWageBand, OutsideBand})
                   if (!IsBandShown(name))
                       ToggleBand(name);
           }}});
    menu("Wydruk", "document-print",
         {{.Caption = "Wydruk bieżącego widoku", .Execute = [this] { PrintList(pkPrint); }, .Enabled = onList},
          {.Caption = "Podgląd bieżącego widoku", .Execute = [this] { PrintList(pkPreview); }, .Enabled = onList}});
}

// What is shown

bool TEAnalizaZamykaniaZlecDlg::BeforeExecute()
{
    FList.OpenLastUsedFilters();
    ReadList(true);
    return true;
}

void TEAnalizaZamykaniaZlecDlg::ReadList(bool ask)
{
    const QVariant current = FList.HasRecords() ? FList.KeyValue() : QVariant();
    FList.Reopen(ask);
    if (FList.Cancelled)
        return;
    const TDataSet &marked = *FToClose->Rows.GetDataSet();
    for (int row = 0; row < marked.RecordCount(); ++row)
        if (marked.ValueAt(row, marked["Checked"]).toBool())
            ShowMark(marked.ValueAt(row, marked["PodzlecGUID"]).toString(),
                     marked.ValueAt(row, marked["divGUID"]).toString(), true);
    FList.LocateKey(current);
    FGrid->GL()->setFocus();
}

void TEAnalizaZamykaniaZlecDlg::ReadZ01()
{
    auto rows = std::make_unique<TShellZestPrint>(StatementById("PR_ZEST_Z01"), FCaseGUID);
    const auto hours = [](const char *name, const char *label) { return Money(name, label, 9).ZeroAs("-").Sum(); };
    rows->FieldDefs() = {Col("nrzlecenia", "Zlecenie", 12),
                         Col("wydzial_pr", "Wydział", 8),
                         Col("nazwa_zlec", "Nazwa zlecenia", 22),
                         Money("masa_zlec", "Masa|Masa zlec", 11),
                         hours("masa_pmw", "Masa|Masa wykonana"),
                         Money("masa_pmw_zlec", "Masa|Gotowe zlecenia", 11),
                         hours("karty_godz_techn", "Godziny technologiczne|Dokumentacja"),
                         hours("karty_godz_techn_obun", "Godziny technologiczne|Karty odstępstw"),
                         hours("karty_godz_techn_razem", "Godziny technologiczne|Razem"),
                         hours("karty_godz", "Godziny zrealizowane|Z kart pracy"),
                         hours("drp_godz", "Godziny zrealizowane|Z rap. dziennych"),
                         hours("karty_wart_techn", "Wartość technologiczna|Dokumentacja"),
                         hours("karty_wart_techn_obun", "Wartość technologiczna|Karty odstępstw"),
                         hours("karty_wart_techn_razem", "Wartość technologiczna|Razem"),
                         hours("karty_wart", "Wartość zrealizowana|Z kart pracy"),
                         hours("drp_wart", "Wartość zrealizowana|Z rap. dziennych"),
                         Money("procent_czas", "Wskaźniki|Czasowe", 9),
                         Money("procent_wart", "Wskaźniki|Finansowe", 9),
                         hours("godz_n", "Nadgodziny|Godziny"),
                         hours("wart_n", "Nadgodziny|Wartość"),
                         Money("procent_real", "Proc. realiz.", 9)};
    rows->Reopen(true);
    if (rows->Cancelled)
        return;
    FZ01->SetShell(&*rows);
    FZ01Rows = std::move(rows);
}

void TEAnalizaZamykaniaZlecDlg::Refresh()
{
    if (FPage == pgZ01)
        ReadZ01();
    else
        ReadList(FPage == pgList);
}

void TEAnalizaZamykaniaZlecDlg::ChooseCase()
{
    QVariant key = FCaseGUID;
    if (!ChooseFromChoiceList(key, "P", "Wybierz podzlecenie") || key == FCaseGUID)
        return;
    FCaseGUID = key.toString();
    if (FPage == pgZ01)
        return ReadZ01();
    ReadList(false);
    FList.LocateKey(key);
}

// Closing

void TEAnalizaZamykaniaZlecDlg::ShowMark(const QString &caseGUID, const QString &divGUID, bool marked)
{
    if (divGUID != FList.DepartmentGUID())
        return;
    const QVariant current = FList.KeyValue();
    if (FList.LocateKey(caseGUID) && FList.Group() != TShellLista_Zlecen_Czynnych::Closed)
        FList.GetDataSet()->MarkRow(
            "Grupa", int(marked ? TShellLista_Zlecen_Czynnych::ToBeClosed : TShellLista_Zlecen_Czynnych::Open));
    FList.LocateKey(current);
}

void TEAnalizaZamykaniaZlecDlg::MarkForClosing()
{
    const QVariantList chosen = FList.ChosenKeys();
    const QString division = FList.DepartmentGUID();
    if (division.isEmpty())
        return DBScreenApp->ShowWarning("Wybierz najpierw wydział, na którym zlecenie ma być zamknięte (F5).");
    for (const QVariant &order : chosen)
        if (FList.LocateKey(order) && FList.Group() != TShellLista_Zlecen_Czynnych::Closed)
            MarkOrder(division);
}

/// The current one.
void TEAnalizaZamykaniaZlecDlg::MarkOrder(const QString &division)
{
    TClientDataSet &rows = *FToClose->Rows.GetDataSet();
    const QString id = FList.KeyValueAsString() + division;
    if (!rows.Locate("Id", id)) {
        rows.Append();
        rows.SetFieldValues(
            "Id;PodzlecGUID;divGUID;NrWewn;Wydzial;DateClose",
            QVariantList{id, FList.KeyValue(), division, FList["NrWewn"]->Value(),
                         SqlWork->GetValue({"SELECT Symbol FROM erp_division_schema WHERE GUID = ?", division}),
                         QDate::currentDate()});
        rows["Checked"]->SetValue(1);
        rows.Post();
    } else if (!rows["Checked"]->AsBoolean()) {
        rows.Edit();
        rows["Checked"]->SetValue(1);
        rows.Post();
    }
    ShowMark(FList.KeyValueAsString(), division, true);
}

/// Each in a save of its own. Those that were refused stay, and the reasons are told together.
void TEAnalizaZamykaniaZlecDlg::CloseMarked()
{
    TClientDataSet &rows = *FToClose->Rows.GetDataSet();
    QStringList refusals;
    int closed = 0;
    ForEachRow(rows, [&] {
        if (!rows["Checked"]->AsBoolean())
            return;
        try {
            CloseAtDepartment(rows["PodzlecGUID"]->AsString(), rows["divGUID"]->AsString(),
                              rows["DateClose"]->AsDateTime().date());
            rows.Delete();
            ++closed;
        } catch (const EDatabaseError &error) {
            refusals += error.Message();
        }
    });
    if (closed == 0 && refusals.isEmpty())
        return DBScreenApp->ShowWarning("Nie zaznaczono żadnego zlecenia do zamknięcia.");
    ReadList(false);
    if (!refusals.isEmpty())
        throw EError(refusals.join('\n'));
}

void TEAnalizaZamykaniaZlecDlg::Reopen()
{
    if (!EndSearches(*FGrid))
        return;
    const QString division = FList.DepartmentGUID();
    if (division.isEmpty())
        return DBScreenApp->ShowWarning("Wybierz najpierw wydział, na którym zlecenie ma być otwarte (F5).");
    ReopenAtDepartment(FList.KeyValueAsString(), division);
    ReadList(false);
}

// Columns and paper

static bool IsInBand(const TField &column, const QString &band)
{
    return column.DisplayLabel().split(u'|').contains(band);
}

bool TEAnalizaZamykaniaZlecDlg::IsBandShown(const QString &band) const
{
    const QList<TField *> &columns = FList.GetDataSet()->Fields();
    return std::ranges::any_of(columns,
                               [&](const TField *column) { return IsInBand(*column, band) && column->Visible(); });
}

void TEAnalizaZamykaniaZlecDlg::ToggleBand(const QString &band)
{
    const bool show = !IsBandShown(band);
    for (TField *const column : FList.GetDataSet()->Fields())
        if (IsInBand(*column, band))
            column->SetVisible(show);
}

void TEAnalizaZamykaniaZlecDlg::PrintList(TPrintKind kind)
{
    FGrid->PrintDataSet(Captions[pgList], kind);
}

} // namespace

bool ExecuteAnalizaZamykaniaZlec(QString &caseGUID)
{
    TEAnalizaZamykaniaZlecDlg dialog(caseGUID);
    if (!dialog.Execute())
        return false;
    caseGUID = dialog.CaseGUID();
    return true;
}
