#include "F_DBC_TOB.h"

#include <QToolBar>
#include <QUrl>

#include "D_TOB.h"
#include "FR_TOB.h"
#include "GUI_TOB.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "integration/erp/D_Xpertis.h"
#include "masterdata/C_Attachments.h"
#include "production/deviations/F_GLDP_OBUN.h"
#include "production/nesting/C_AsterWizard.h"
#include "production/statements/C_Statements.h"
#include "production/statements/F_DBC_TOBViews.h"
#include "production/transfers/C_PrzekazyMW.h"
#include "production/workcards/E_PokryciaAntykorozyjneWizard.h"
#include "shell/login/TDMain.h"

static const TSetting<QString> ImportAddress("", "TesmarImportWWW", "");
static const TSetting<QString> TechnologistsGroup("Tesmar", "Grupa_technologow",
                                                  "{E331D395-E4C7-4656-AB98-7D73DA2C8AFD}");

QString DocumentationImportAddress(const QString &pattern, const QString &sessionKey)
{
    const QString address = pattern.trimmed().replace("%s", QString::fromLatin1(QUrl::toPercentEncoding(sessionKey)));
    const QUrl url(address);
    return (url.scheme() == "http" || url.scheme() == "https") && !url.host().isEmpty() ? address : QString();
}

static void ImportDocumentation()
{
    const QString key = SqlWork->GetStringValue("SELECT Get_Var_Connection('Session.GUID.Posolony', '', '', '')");
    const QString address = DocumentationImportAddress(ImportAddress(), DMain->JConnection.ReadAnswer(key));
    if (address.isEmpty())
        throw EError("Ustawienie \"TesmarImportWWW\" nie jest adresem strony (http albo https).");
    if (!DBScreenApp->ShellOpen(address))
        throw EError("Nie udało się otworzyć strony importu dokumentacji.");
}

/// The key of the row chosen; none when the user chose none.
static QVariant ChooseAmong(const QString &caption, const TSqlText &rows, const TFieldDefsCollection &columns,
                            const QVariant &current)
{
    TClientDataSetBrowseShell list;
    list.SetupShell(kmList, {}, "Id");
    list.DefaultSQL = rows;
    list.FieldDefs() = columns;
    list.Reopen();
    list.LocateKey(current);
    return EDBChoiceExecute(caption, list) ? list.KeyValue() : QVariant();
}

TFDBC_TOB::TFDBC_TOB(TShellTOB_ &tree) : TFDBC_TOB("FDBCTOB", siTOB, tree)
{
    FDetailList = AddDetail(FDetails.emplace(tree), "Detale");
    connect(FDetailList->GL(), &QAbstractItemView::doubleClicked, this, [this] { ExecutePresent(vptEdit); });
    AddDeviations();
}

TFDBC_TOB::TFDBC_TOB(const QString &name, int sysId, TShellTOB_ &tree) : TFDBChild(name, sysId, &tree), FTree(tree)
{
    GoesToSaved = false;
    BuildClient();
    AddEditingCommands();
    AddTechnologyCommands();
    AddOperationCommands();
    AddToolCommands();
    AddObjectCommands();
    AddStatementMenus();
    connect(&FTree, &TShellTOB_::Reopened, this, &TFDBC_TOB::ShowCase);
}

TFDBC_TOB::~TFDBC_TOB()
{
    // Before the rows that they show.
    delete FSearch;
    qDeleteAll(DetailPanel()->findChildren<TFGridList *>());
}

void TFDBC_TOB::AddDeviations()
{
    if (TPlaces::CanOpen(siObun))
        AddDetail(FDeviations = new TFGLDP_OBUN, "Karty odstępstw");
}

void TFDBC_TOB::BuildClient()
{
    FGL()->SetCheckMarks(false);
    ShowAsTobObjects(*FGL());
    FGL()->GL()->Model()->SetTree("GUID", IsTechnology() ? "ParentGUID_tech" : "ParentGUID");

    FSearch = new TFRTOBSearch(FTree, [this](const QString &guid) {
        FTree.LocateKey(guid);
        FocusView();
    });
    FindNextAction(this)->setShortcut({});
    TFChild::AddAction({"Szukaj w TOB", "F3", {}, [this] { FSearch->Begin(); }, "edit-find"}, Menu("&Widok"));

    auto *const choose = new QToolButton;
    choose->setFocusPolicy(Qt::NoFocus);
    choose->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    choose->setDefaultAction(
        AddAction({"Wybierz podzlecenie", "F9", {}, [this] { FTree.ChooseCase(); }, "document-open"}));
    auto *const client = new QWidget;
    auto *const grid = new QGridLayout(client);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->addWidget(choose, 0, 0);
    grid->addWidget(FSearch, 0, 2);
    grid->addWidget(FGL(), 1, 0, 1, 3);
    grid->setColumnStretch(1, 1);
    grid->setRowStretch(1, 1);
    SetClient(client);
}

/// The one that was chosen last, also in the other documentation.
void TFDBC_TOB::InitView()
{
    if (const QString last = FTree.LastCase();
        FTree.CaseGUID().isEmpty() || (!last.isEmpty() && last != FTree.CaseGUID())) {
        FTree.Close();
        FTree.Context = last;
    }
    const bool opens = !FTree.IsActive();
    TFDBChild::InitView();
    if (opens)
        FShownCase.reset();
    ShowCase();
}

TShellTOBPersist_ &TFDBC_TOB::Current()
{
    const bool isDetail = FDetailList && FDetails->HasRecords() && FDetailList->isAncestorOf(focusWidget());
    return isDetail ? static_cast<TShellTOBPersist_ &>(*FDetails) : FTree;
}

void TFDBC_TOB::ShowCase()
{
    if (std::exchange(FShownCase, FTree.CaseGUID()) == FTree.CaseGUID())
        return;
    FOrder.SetZlecGUID(FTree.CaseGUID());
    SetCaptionSuffix(FOrder.GetCaption());
    if (FDeviations)
        FDeviations->ShowOrder(FTree.CaseGUID());
    FGL()->GL()->SetEmptyText(FTree.CaseGUID().isEmpty()
                                  ? "Wybierz podzlecenie (F9)"
                                  : "To zlecenie nie ma dokumentacji. Wybierz podzlecenie (F9).");
    // The drawings with their elements; details stay folded.
    constexpr int levels = 2;
    FGL()->GL()->Model()->SetOpenLevels(levels);
    FTree.Locate("ParentGUID", QString(""));
}

TActionCore *TFDBC_TOB::AddRowAction(TCommand command, const QString &submenu)
{
    command.Enabled = [this, also = command.Enabled] { return FTree.HasRecords() && (!also || also()); };
    TActionCore *const action = AddAction(command, submenu);
    if (submenu.isEmpty() || FSubmenus.contains(submenu))
        return action;
    FSubmenus += submenu;
    for (QMenu *const menu : Menu("&Dane")->findChildren<QMenu *>())
        if (menu->title() == submenu) {
            ToolBar()->addAction(menu->menuAction());
            auto *const button = static_cast<QToolButton *>(ToolBar()->widgetForAction(menu->menuAction()));
            button->setPopupMode(QToolButton::InstantPopup);
        }
    return action;
}

void TFDBC_TOB::AddEditingCommands()
{
    ToolBar()->addSeparator();
    QList<QAction *> actions;
    if (!IsTechnology()) {
        actions += AddRowAction({"Edycja dok.konstr.", "F8", {}, [this] { DoEdit(); }, "draw-cuboid"});
        actions += AddRowAction({"Edycja struktury",
                                 {},
                                 Right{ConstructionRight},
                                 [this] { DBPlacesTOB()->EditTOBTree(FTree.CaseGUID(), Current().GUID()); },
                                 "view-list-tree"});
    }
    actions += AddRowAction({.Caption = "Technologia obiektu   ",
                             .Execute = [this] { EditTechnologyOf(*Current().GetDataSet()); },
                             .Icon = "tools",
                             .Visible = CanEditTechnology},
                            TechnologyMenu);
    actions +=
        AddRowAction({"Edycja struktury dokumentacji", IsTechnology() ? "F8" : "", Right{ConstructionRight},
                      [this] { DBPlacesTOB()->EditTOPTree(FTree.CaseGUID(), Current().GUID()); }, "object-group"},
                     TechnologyMenu);
    Tasks()->AddExtraButtons(actions);
}

void TFDBC_TOB::AddTechnologyCommands()
{
    for (const bool isExport : {true, false})
        AddRowAction({.Caption = isExport ? "Aster export" : "Aster import ",
                      .Needs = Right{AsterRight},
                      .Execute = [this, isExport] { ExecuteAsterWizard(isExport, FTree.CaseGUID()); },
                      .Icon = isExport ? "document-export" : "document-import",
                      .Visible = HasAsterDatabase},
                     TechnologyMenu);
    AddRowAction({.Caption = "Karty Odstępstw",
                  .Execute = [this] { TPlaces::Place(siObun)->Browse(FTree.CaseGUID()); },
                  .Visible = [] { return TPlaces::CanOpen(siObun); }},
                 TechnologyMenu);
    AddRowAction({"Pokrycia antykorozyjne", {}, Right{TransfersRight, rlCreate}, [] { CoatingWizard(); }, "color-fill"},
                 TechnologyMenu);
    AddRowAction(
        {"Usuwanie operacji", {}, Right{TechnologyRight, rlEdit}, [this] { DeleteOperations(Current().GUID(), true); }},
        TechnologyMenu);
    if (IsTechnology())
        return;
    AddRowAction(
        {.Caption = "Uzupełnianie towarów wg asortymentu TOB",
         .Execute = [this] { TPlaces::Place(siTOBFillTowrNg)->ModifyItem(FTree.Context, omEdit, FTree.Context); },
         .Visible = [] { return TPlaces::CanOpen(siTOBFillTowrNg); }},
        ConstructionMenu);
    AddRowAction({.Caption = "Notatnik zapotrzebowań TOB",
                  .Execute = [this] { TPlaces::Place(siNotatnikZapotrzebowanTOB)->GoToItem(FTree.Context); },
                  .Visible = [] { return TPlaces::CanOpen(siNotatnikZapotrzebowanTOB); }},
                 ConstructionMenu);
    AddRowAction({.Caption = "Wyślij zapotrzebowanie materiałowe",
                  .Needs = {ConstructionRight, rlEdit},
                  .Execute = [this] { TDXpertis().SendMaterials(FTree.CaseGUID()); },
                  .Visible = TDXpertis::IsUsed},
                 ConstructionMenu);
}

void TFDBC_TOB::AddObjectCommands()
{
    const Right mayChange{IsTechnology() ? TechnologyRight : ConstructionRight, rlEdit};
    AddRowAction({"Zmień wyróżnik dokumentu", {}, mayChange, [this] { ChooseMarker(); }, "flag"});
    ToolBar()->addAction(AddRowAction({.Caption = "Dokumenty",
                                       .Execute = [this] { ShowAttachments("pr_tob", Current().GUID()); },
                                       .Icon = "mail-attachment",
                                       .Visible = CanSeeAttachments}));
    AddAction({.Caption = "Import dokumentacji",
               .Needs = {ConstructionRight, rlCreate},
               .Execute = ImportDocumentation,
               .Icon = "document-import",
               .Visible = [] { return !ImportAddress().isEmpty(); }});
}

void TFDBC_TOB::AddStatementMenus()
{
    const auto order = [this] { return FTree.CaseGUID(); };
    for (const TCommand &command : StatementCommands(ConstructionStatementList(), order))
        AddRowAction(command, ConstructionStatements);
    for (const TCommand &command : StatementCommands(TechnologyStatementList(), order))
        AddRowAction(command, TechnologyStatements);
}

void TFDBC_TOB::ChooseMarker()
{
    const QVariant marker =
        ChooseAmong("Zmiana wyróżnika dokumentu",
                    "SELECT CAST(`Value` AS INT) AS Id, DisplayValue AS Nazwa FROM slowniki_pierwotne "
                    "WHERE Slownik_GUID = 'PR_ZNACZNIK_TOB' ORDER BY Id",
                    {Col("Nazwa", "Nazwa", 30)}, Current()["znacznik_tob"]->Value());
    if (!marker.isValid())
        return;
    const QVariantList objects = Current().ChosenKeys(); // he may be asked which are meant
    TSaveScope save(*SqlWork->GetConnection());
    for (const QVariant &object : objects)
        SqlWork->ExecSQL({"CALL pr_wyrozniki_Set(0, ?, ?)", object, marker});
    save.Commit();
    TobChanged();
}

void TFDBC_TOB::DoNew()
{
    DBPlacesTOB()->ModifyItem(FTree.KeyValue(), omNew, FTree.Context);
}

void TFDBC_TOB::DoEdit()
{
    DBPlacesTOB()->ModifyItem(Current().KeyValue(), omEdit);
}

void TFDBC_TOB::DoDelete()
{
    for (const QVariant &object : AskWhatToDelete(&Current() == &FTree ? *FGL() : *FDetailList, false))
        if (!DBPlacesTOB()->DeleteConfirmed(object))
            return;
}

bool TFDBC_TOB::GetPresentEnabled(TGUIPresentType type) const
{
    return TFDBChild::GetPresentEnabled(type) && (type != vprNew || FTree.HasRecords());
}

// The technologist's window

TFDBC_TOP::TFDBC_TOP(TShellTOB_ &tree) : TFDBC_TOB("FDBCTOP", siTOP, tree)
{
    EnablePresent(vprNew);
    EnablePresent(vptDelete);
    AddDeviations();
    AddRowAction({.Caption = "Technolog opracowujący rysunek",
                  .Needs = {TechnologyRight, rlEdit},
                  .Execute = [this] { ChooseTechnologist(); },
                  .Icon = "user-identity",
                  .Enabled = [this] { return FTree.DefObj() == tobDrawing; }});
}

void TFDBC_TOP::DoEdit()
{
    EditTechnologyOf(*FTree.GetDataSet());
}

/// Objects are those of the construction, and are made and deleted under its right.
bool TFDBC_TOP::GetPresentVisible(TGUIPresentType type) const
{
    if (type == vprNew || type == vptDelete)
        return TPlaces::CanOpen(siTOB) && User->GetLevel(ConstructionRight) >= (type == vprNew ? rlCreate : rlDelete);
    return (type != vptEdit || CanEditTechnology()) && TFDBC_TOB::GetPresentVisible(type);
}

void TFDBC_TOP::ChooseTechnologist()
{
    const QVariant person = ChooseAmong(
        "Wybór technologa",
        {"SELECT O.GUID AS Id, O.idnuser, CONCAT(O.nazwisko, ' ', O.imiona) AS technolog FROM osoby O "
         "JOIN grupy_osob G ON G.osobaGUID = O.GUID WHERE G.grupaGUID = ? AND O.rodzaj = 1 AND O.deleted = 0 "
         "ORDER BY O.nazwisko, O.imiona",
         TechnologistsGroup()},
        {Col("idnuser", "login", 20), Col("technolog", "Technolog", 30)}, FTree["OsobaGUID"]->Value());
    if (!person.isValid())
        return;
    SqlWork->ExecSQL({"UPDATE pr_tob SET OsobaGUID = ? WHERE GUID IN (?) AND Def_Obj = ?", person, FTree.ChosenKeys(),
                      int(tobDrawing)});
    TobChanged();
}
