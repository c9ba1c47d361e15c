#include "E_Kontrola_KompletnosciDlg.h"

#include <QMenu>
#include <QPushButton>

#include "C_PrzekazyMW.h"
#include "E_PrzekazyMWWizard.h"
#include "FR_Kompletnosc.h"
#include "R_ShopFloorPapers.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "crm/contracts/FR_ZlecInfo.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "platform/forms/Later.h"
#include "platform/forms/TApplication.h"
#include "production/construction/C_TOBColumns.h"
#include "shell/places/SysIds.h"

namespace {

class TEKontrola_KompletnosciDlg : public TEOkCancelDlg
{
public:
    TEKontrola_KompletnosciDlg(const QString &caseGUID, TCompletenessStart start, const QString &transferGUID);

    const QString &CaseGUID() const { return FCaseGUID; }

private:
    enum TPage { pgRealisation, pgList, pgElements, pgDetails, pgTransfers, pgElementTransfers };

    void Describe();
    void PageShown();
    void AddCommands();
    void AddPrints();
    void SetCase(const QString &caseGUID);
    bool ChooseCase();
    bool BeforeExecute() override;

    void Read(int page, bool ask = false);
    void ReadTransfers();
    void GoToTransfer();
    bool HasTransfer() const { return FPage == pgTransfers && FTransfers->Rows.HasRecords(); }
    void EditTransfer();
    void DeleteTransfer();
    void PrintPaper(bool ofOrder, TPrintKind kind);
    void PrintView(TPrintKind kind);

    QString FCaseGUID;
    const QString FTransferGUID;
    const bool FTransfersOnly;
    int FPage, FCompleteness = 2, FDetailMode = 4, FStatus = 0, FElementState = TShellPrzekazyElem::Done;
    QString FKind = "E", FTransferKind = "E";

    TFRZlecInfo *const FOrder = new TFRZlecInfo;
    TFRRealizacjaPrzekazow *const FRealisation = new TFRRealizacjaPrzekazow;
    TFRWizardRows *const FList = new TFRWizardRows(
        "Lista - stan realizacji przekazów zlecenia", "LP",
        {Col("TobNazwaSymbol", "Element/Detal", 24), Col("RysunekElementSymbol", "Rysunek", 14),
         Col("DivSymbol", "Wydział", 7), Quantity("W_T", "Sztuk", 7), Quantity("ILE", "Przekazano", 9),
         Quantity("W_F", "Zostało", 8), Col("W_D", "Data", 9).Format("yyyy-mm-dd"),
         Col("Masa_Total", "Masa całk.", 12).Format(MassFormat),
         Col("Masa", "Masa przek.", 12).Format(MassFormat).Sum(), Col("Route", "Marszruta", 18), Unseen("Def_Obj")});
    TFRKompletacja *const FElements = new TFRKompletacja;
    TFRWizardRows *const FDetails = NewDetailList("Przekazy Detali z W-1", true);
    TFRWizardRows *const FTransfers = new TFRWizardRows(
        "Przekazy zarejestrowane", "GUID",
        {Col("IDN", "Id", 6), Col("nrwewn", "Nr przekazu", 9), Col("Data", "Data", 9).Format("yyyy-mm-dd"),
         Col("NameStatus", "Status", 11), Col("Z_Wydzialu", "Z wydz.", 6), Col("Do_Wydzialu", "Do wydz.", 6),
         Col("rysunek", "Rysunek", 8), Col("Element_Symbol", "Element", 8), Col("symbol", "Symbol/Nr poz.", 8),
         Col("Tob_Nazwa", "Nazwa", 18), Col("asortyment_nazwa", "Asortyment", 12),
         Col("Gat_Stali_Atest", "Gatunek / atest", 14), Quantity("ilosc", "Ilość", 7),
         Col("masa", "Masa", 11).Format(MassFormat).Sum(), Col("opis", "Opis", 14), Unseen("Def_Obj"),
         Unseen("crm_GUID")});
    TFRPrzekazyElem *const FElementTransfers = new TFRPrzekazyElem;
};

const QStringList PageCaptions{"Realizacja przekazów na wydziałach",
                               "Lista - stan realizacji przekazów zlecenia",
                               "Kompletacja Elementów na W-1",
                               "Przekazy Detali z W-1",
                               "Przekazy zarejestrowane",
                               "Przekazy elementów"};

const TChoices CompletenessModes{{1, "Kompletne"}, {2, "Niekompletne"}, {0, "Wszystkie"}};
const TChoices DetailModes{
    {3, "Detale przekazane przez W-1"}, {4, "Detale nie przekazane przez W-1"}, {5, "Wszystkie detale"}};
const TChoices TransferKinds{
    {"E", "Przekazy Elementów"}, {"D", "Przekazy Detali"}, {"", "Wszystkie przekazy"}, {"M", "Korekty mas"}};

TEKontrola_KompletnosciDlg::TEKontrola_KompletnosciDlg(const QString &caseGUID, TCompletenessStart start,
                                                       const QString &transferGUID)
    : TEOkCancelDlg("Kontrola kompletności..."), FCaseGUID(caseGUID), FTransferGUID(transferGUID),
      FTransfersOnly(start == csTransfer), FPage(start == csTransfer ? pgTransfers : pgRealisation)
{
    setObjectName("EKontrola_KompletnosciDlg");
    FTransfers->GL()->SetEmptyText("Nie ma takich przekazów");
    for (auto &column : FTransfers->Rows.FieldDefs())
        column->Version = LayoutsKnowNeeds;
    FList->GL()->SetEmptyText("Zlecenie nie ma takich pozycji");
    FRealisation->setMinimumWidth(fontMetrics().averageCharWidth() * 150);
    connect(FTransfers->GL(), &QAbstractItemView::doubleClicked, this,
            [this] { TApplication::Safely([this] { EditTransfer(); }); });
    Describe();
    AddCommands();
    AddPrints();
}

void TEKontrola_KompletnosciDlg::Describe()
{
    const auto readsAgain = [this] { Read(FPage); };
    const auto usual = [this] { return !FTransfersOnly; };
    SetForm(Form{
        Control(FOrder),
        Pages{Page{PageCaptions[pgRealisation], Control(FRealisation)}.Visible(usual),
              Page{PageCaptions[pgList],
                   Input(FKind, "Analizuj:").Choices({{"E", "Elementy"}, {"D", "Detale"}}).OnChange(readsAgain),
                   Column{Control(FList)}}
                  .Visible(usual),
              Page{PageCaptions[pgElements],
                   Input(FCompleteness, "Pokazuj:").Choices(CompletenessModes).OnChange(readsAgain),
                   Column{Control(FElements)}}
                  .Visible(usual),
              Page{PageCaptions[pgDetails], Input(FDetailMode, "Pokazuj:").Choices(DetailModes).OnChange(readsAgain),
                   Column{Control(FDetails)}}
                  .Visible(usual),
              Page{PageCaptions[pgTransfers],
                   Row{Input(FTransferKind, "Pokazuj:").Choices(TransferKinds).OnChange(readsAgain),
                       Input(FStatus, "Status dowodu przekazu:")
                           .Choices({{0, "Wszystkie przekazy"},
                                     {1, "Przekazy nie zatwierdzone"},
                                     {2, "Przekazy zatwierdzone"}})
                           .OnChange(readsAgain)},
                   Column{Control(FTransfers)}},
              Page{PageCaptions[pgElementTransfers],
                   Input(FElementState, "Pokazuj: ")
                       .Choices({{TShellPrzekazyElem::Done, "Przekazane"},
                                 {TShellPrzekazyElem::NotDone, "Nie przekazane"},
                                 {TShellPrzekazyElem::All, "Wszystkie"}})
                       .OnChange(readsAgain),
                   Column{Control(FElementTransfers)}}}
            .Current(FPage)
            .OnChange([this] { PageShown(); })});
}

/// The last page asks whose transfers are wanted.
void TEKontrola_KompletnosciDlg::PageShown()
{
    if (FPage == pgElementTransfers && !FElementTransfers->Rows.IsActive())
        Later(this, [this] { Read(pgElementTransfers, true); });
}

void TEKontrola_KompletnosciDlg::AddCommands()
{
    const auto button = [this](const TCommand &command) {
        auto *const action = new TActionCore(this, command);
        addAction(action);
        AddSideButton(command.Caption, [action] { action->trigger(); });
    };
    button({"F5  Odśwież", "F5", {}, [this] { Read(FPage, true); }});
    button({"F9   Stwórz przekaz międzywydziałowy", "F9", Right{TransfersRight, rlCreate}, [this] {
                QString order = FCaseGUID;
                if (ExecutePrzekazyMWWizard(order))
                    SetCase(order);
            }});
    button({"Zmień zlecenie", "Shift+F5", {}, [this] { ChooseCase(); }});
    const auto onTransfer = [this] { return HasTransfer(); };
    TCommand edit{"Edytuj przekaz", "Ctrl+E", Right{TransfersRight}, [this] { EditTransfer(); }};
    TCommand remove{"Usuń przekaz", "Ctrl+D", Right{TransfersRight, rlDelete}, [this] { DeleteTransfer(); }};
    edit.Enabled = remove.Enabled = onTransfer;
    FTransfers->AddMenuActions({new TActionCore(this, edit), new TActionCore(this, remove)});
}

void TEKontrola_KompletnosciDlg::AddPrints()
{
    auto *const menu = new QMenu(this);
    const auto add = [&](const QString &caption, const std::function<void()> &print,
                         const std::function<bool()> &enabled) {
        TCommand command{caption, {}, {}, print};
        command.Enabled = enabled;
        menu->addAction(new TActionCore(this, command));
    };
    const auto one = [this] { return HasTransfer(); };
    const auto many = [this] {
        return HasTransfer() && !TransferPaper(FTransfers->Rows["Def_Obj"]->AsInteger(), true).isEmpty();
    };
    add(
        "Wydruku przekazu", [this] { PrintPaper(false, pkPrint); }, one);
    add(
        "Podgląd wydruku przekazu", [this] { PrintPaper(false, pkPreview); }, one);
    add(
        "Wydruk listy przekazów", [this] { PrintPaper(true, pkPrint); }, many);
    add(
        "Podgląd listy przekazów", [this] { PrintPaper(true, pkPreview); }, many);
    menu->addSeparator();
    const auto hasView = [this] { return FPage != pgElementTransfers; };
    add(
        "Wydruk bieżącego widoku", [this] { PrintView(pkPrint); }, hasView);
    add(
        "Podgląd bieżącego widoku", [this] { PrintView(pkPreview); }, hasView);
    AddSideMenu("Wydruk", menu, "document-print");
}

// The sub-order

bool TEKontrola_KompletnosciDlg::BeforeExecute()
{
    if (FCaseGUID.isEmpty())
        ChooseCase();
    else
        SetCase(FCaseGUID);
    if (FTransfersOnly)
        GoToTransfer();
    return true;
}

bool TEKontrola_KompletnosciDlg::ChooseCase()
{
    QVariant key = FCaseGUID;
    if (!ChooseFromChoiceList(key, "P", "Wybierz podzlecenie"))
        return false;
    SetCase(key.toString());
    return true;
}

void TEKontrola_KompletnosciDlg::SetCase(const QString &caseGUID)
{
    FCaseGUID = caseGUID;
    FOrder->ShowKey(caseGUID);
    for (const int page : {pgRealisation, pgList, pgElements, pgDetails})
        if (!FTransfersOnly)
            Read(page);
    Read(pgTransfers);
}

void TEKontrola_KompletnosciDlg::Read(int page, bool ask)
{
    if (page != pgElementTransfers && FCaseGUID.isEmpty())
        return;
    switch (page) {
    case pgRealisation:
        return FRealisation->ReadCase(FCaseGUID);
    case pgList:
        return FList->Read({"CALL pr_przesunieciaMW_Create_Temp_Zestawienie(1, ?, ?, '')", FCaseGUID, FKind});
    case pgElements:
        return FElements->ReadCase(FCaseGUID, FCompleteness);
    case pgDetails:
        SqlWork->ExecSQL({"CALL pr_Kompletacja_GetView(?, 0, ?, '', '', '')", FDetailMode, FCaseGUID});
        return FDetails->Read("SELECT D.* FROM temp_pr_kompletacja_detale D "
                              "ORDER BY Rysunek_Symbol, NATURAL_SORT_KEY(Element_Symbol), LPAD(Detal_Symbol, 20, ' ')");
    case pgTransfers:
        return ReadTransfers();
    default:
        return FElementTransfers->Rows.Read(TShellPrzekazyElem::TState(FElementState), ask, FCaseGUID);
    }
}

// Registered transfers

void TEKontrola_KompletnosciDlg::ReadTransfers()
{
    FTransfers->Read({"CALL pr_przesunieciaMW_GetView(0, ?, IFNULL(?, ''), ?)", FCaseGUID, FTransferKind, FStatus});
    const bool ofDetails = FTransferKind == "D", ofMasses = FTransferKind == "M";
    // What was handed on stands below a title of its own.
    static const QHash<QString, std::pair<QString, QString>> titles{
        {"E", {"E l e m e n t", "Symbol"}},
        {"D", {"D e t a l", "Nr poz."}},
        {"M", {"K o r e k t a ", "Nr"}},
        {"", {"E l e m e n t / D e t a l", "Symbol/Nr poz."}}};
    const auto [band, symbol] = titles[FTransferKind];
    const std::tuple<const char *, QString, bool> columns[] = {{"rysunek", "Rysunek", ofDetails},
                                                               {"Element_Symbol", "Element", ofDetails},
                                                               {"symbol", symbol, !ofMasses},
                                                               {"Tob_Nazwa", "Nazwa", !ofDetails && !ofMasses},
                                                               {"asortyment_nazwa", "Asortyment", ofDetails},
                                                               {"Gat_Stali_Atest", "Gatunek / atest", ofDetails},
                                                               {"ilosc", "Ilość", !ofMasses},
                                                               {"masa", "Masa", true},
                                                               {"opis", "Opis", true}};
    for (const auto &[name, caption, shown] : columns) {
        FTransfers->Rows[name]->SetDisplayLabel(band + u'|' + caption);
        ShowWhileNeeded(*FTransfers->Rows[name], shown);
    }
}

void TEKontrola_KompletnosciDlg::GoToTransfer()
{
    if (FTransferGUID.isEmpty())
        return;
    FTransferKind = "";
    ReadTransfers();
    if (FTransfers->Rows.Locate("crm_GUID", FTransferGUID))
        setWindowTitle(FTransfers->Rows["IDN"]->AsString());
    FTransfers->GL()->setFocus();
}

void TEKontrola_KompletnosciDlg::EditTransfer()
{
    if (!HasTransfer() || !FTransfers->IsRowMeant())
        return;
    TPlaces::Place(siPrzekazyMW)->ModifyItem(FTransfers->Rows["crm_GUID"]->Value(), omEdit);
    ReadTransfers();
}

void TEKontrola_KompletnosciDlg::DeleteTransfer()
{
    const TClientDataSetBrowseShell &transfers = FTransfers->Rows;
    QStringList names, keys;
    for (const int row : transfers.ChosenRows()) {
        const auto text = [&](const char *field) {
            return transfers.GetDataSet()->ValueAt(row, transfers[field]).toString();
        };
        if (text("status").toInt() == 3)
            return DBScreenApp->ShowWarning("Przekaz jest juz zatwierdzony i nie można go usunąć");
        names += QString("Nr %1, %2 → %3").arg(text("nrwewn"), text("Z_Wydzialu"), text("Do_Wydzialu"));
        keys += text("crm_GUID");
    }
    names.removeDuplicates();
    keys.removeDuplicates();
    if (!DBScreenApp->AskYesNo((keys.size() > 1 ? "Czy usunąć przekazy?\n\n" : "Czy usunąć przekaz?\n\n") +
                                   NamesInLines(names.size(), [&](qsizetype i) { return names[i]; }),
                               false))
        return;
    for (const QString &transfer : std::as_const(keys))
        ChangeTransfer("DELETE", transfer);
    ReadTransfers();
}

// Paper

void TEKontrola_KompletnosciDlg::PrintPaper(bool ofOrder, TPrintKind kind)
{
    if (!FTransfers->IsRowMeant())
        return;
    const QString scenario = TransferPaper(FTransfers->Rows["Def_Obj"]->AsInteger(), ofOrder);
    PresentShopFloorPaper(scenario, ofOrder ? FCaseGUID : FTransfers->Rows["crm_GUID"]->AsString(), kind);
}

void TEKontrola_KompletnosciDlg::PrintView(TPrintKind kind)
{
    const auto shown = [](const TChoices &choices, const QVariant &value) {
        const auto found = std::ranges::find_if(choices, [&](const TChoice &choice) { return choice.Value == value; });
        return found == choices.end() ? QString() : found->Text;
    };
    TFGridList *const lists[] = {FRealisation, FList, FElements->Elements, FDetails, FTransfers};
    const QString details[] = {{},
                               {},
                               " - elem. " + shown(CompletenessModes, FCompleteness),
                               " -  " + shown(DetailModes, FDetailMode),
                               " -  " + shown(TransferKinds, FTransferKind)};
    TZlecTIP order;
    order.SetZlecGUID(FCaseGUID);
    lists[FPage]->PrintDataSet(PageCaptions[FPage] + details[FPage], kind, order.GetCaption());
}

} // namespace

bool ExecuteKontrola_Kompletnosci(QString &caseGUID, TCompletenessStart start, const QString &transferGUID)
{
    TEKontrola_KompletnosciDlg dialog(caseGUID, start, transferGUID);
    if (!dialog.Execute())
        return false;
    caseGUID = dialog.CaseGUID();
    return true;
}
