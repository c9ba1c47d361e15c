#include "F_DBCCase_Zlecenia.h"

#include <QComboBox>
#include <QMenu>
#include <QToolBar>
#include <QToolButton>

#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_Commisions.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEData.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/forms/Later.h"
#include "platform/forms/TApplication.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/closing/E_AnalizaZamykaniaZlecDlg.h"
#include "production/construction/D_TOB.h"
#include "production/deviations/C_Obun.h"
#include "production/shipping/C_Kolie.h"
#include "production/shipping/C_Spedycja.h"
#include "production/technology/GUI_TOP.h"
#include "production/tools/E_OsobyOdpowPodZlec.h"
#include "production/tools/E_Ustaw_Nawy_w_Rysunkach.h"
#include "production/transfers/C_PrzekazyMW.h"
#include "production/transfers/E_Kontrola_KompletnosciDlg.h"
#include "production/transfers/E_PrzekazyMWWizard.h"
#include "production/transfers/R_ShopFloorPapers.h"
#include "production/workcards/C_KartyPracy.h"
#include "production/workcards/E_KartyPracyRozliczDlg.h"
#include "production/workcards/E_Karty_Pracy_Wizard.h"
#include "production/workcards/E_Kp_OBUN_Hurt_Wizard.h"
#include "production/workcards/GUI_KartyPracy.h"
#include "production/workcards/R_KartyPracy.h"
#include "shell/places/SysIds.h"

TFDBCCase_Zlecenia::TFDBCCase_Zlecenia(TShellCase_zlecenia &list)
    : TFDBChild("FDBCCase_zlecenia", siCase_Zlecenia, &list), FList(list)
{
    FGL()->SetCheckMarks(false);
    EnablePresent(vprNew, false);
    EnablePresent(vptEdit);
    EnablePresent(vptDelete);
    SetViews({"Karty pracy", "Przekazy MW", "Spedycje", "Wszystkie"});
    AddStatusSelector();
    ToolBar()->addSeparator();
    AddAction({"Wybierz podzlecenie", "F9", {}, [this] { FList.ChooseCase(); }, "document-open"});
    AddWorkCardCommands();
    AddTransferCommands();
    AddShippingCommands();
    AddOrderCommands();
    AddPapers("Wydruk", pkPrint);
    AddPapers("Podgląd wydruku", pkPreview);
    AddCommandMenu("Zestawienia", ZestCommands(StatementOrder()));
    connect(&list, &TShellCase_zlecenia::Reopened, this, &TFDBCCase_Zlecenia::ShowCase);
    FGL()->OnGetCellParams = [&list](TCellParams &cell) {
        // A transfer that was printed is on its way.
        const int status = list["Status"]->AsInteger();
        PaintCommisionCell(cell);
        SetCommisionFontByValues(list["Rodzaj"]->AsInteger(), status == 9 ? 2 : status, true, cell);
    };
}

void TFDBCCase_Zlecenia::AddStatusSelector()
{
    auto *const states = new QComboBox;
    states->setObjectName("States");
    states->addItems({"Wszystkie", "Otwarte", "W realizacji", "Zrealizowane"});
    states->setToolTip("Status");
    states->setFocusPolicy(Qt::TabFocus);
    QAction *const behindViews = ToolBar()->actions().value(1);
    ToolBar()->insertWidget(behindViews, states);
    connect(states, &QComboBox::activated, this, [this](int state) {
        FList.SetState(TShellCase_zlecenia::TState(state));
        FocusView();
    });
}

/// Commands without a caption separate the others.
QAction *TFDBCCase_Zlecenia::AddCommandMenu(const QString &caption, const QList<TCommand> &commands)
{
    auto *const menu = new QMenu(caption, this);
    for (TCommand command : commands) {
        if (command.Caption.isEmpty()) {
            menu->addSeparator();
            continue;
        }
        command.Enabled = [this, also = command.Enabled] { return !FList.CaseGUID().isEmpty() && (!also || also()); };
        menu->addAction(new TActionCore(this, command));
    }
    ToolBar()->addAction(menu->menuAction());
    Menu("&Dane")->addMenu(menu);
    static_cast<QToolButton *>(ToolBar()->widgetForAction(menu->menuAction()))->setPopupMode(QToolButton::InstantPopup);
    return menu->menuAction();
}

/// The wizards may go on to another sub-order; the list stays with its own.
void TFDBCCase_Zlecenia::RunForCase(const std::function<void(QString &caseGUID)> &run)
{
    QString caseGUID = FList.CaseGUID();
    run(caseGUID);
    FList.ReopenKeepPosition();
}

void TFDBCCase_Zlecenia::AddWorkCardCommands()
{
    const Right issues{WorkCardsRight, rlCreate}, settles{WorkCardsRight, rlEditOwn}, closes{ClosingRight, rlEdit};
    const auto wizard = [this](TCardsMethod method) {
        return [this, method] {
            RunForCase([method](QString &caseGUID) {
                ExecuteWorkCardsWizard(caseGUID, method, method != cmClassic); // there are two ways of issuing many
            });
        };
    };
    const auto assistant = [this](TWorkCardOperation operation) {
        return [this, operation] {
            RunForCase([operation](QString &caseGUID) { ExecuteKartyPracyWizard(caseGUID, operation); });
        };
    };
    FWorkCards = AddCommandMenu(
        "Karty pracy",
        {{"Stwórz karty pracy", {}, issues, wizard(cmClassic)},
         {"Rozliczanie kart pracy",
          {},
          settles,
          [this] { RunForCase([](QString &) { ShowKartyPracyRozlicz(rmWorkCard); }); }},
         {"Sz&ukaj kartę pracy",
          "Ctrl+F3",
          {},
          [this] { DBPlacesKartyPracy()->FindAndEditWorkCard(FList.IsWorkCard() ? FList["idn"]->AsInteger() : 0); }},
         {"Hurtowe tworzenie kart pracy", {}, issues, wizard(cmDeviationsInBulk)},
         {},
         {"Analiza zamykania zleceń",
          {},
          {},
          [this] { RunForCase([](QString &caseGUID) { ExecuteAnalizaZamykaniaZlec(caseGUID); }); }},
         {"Zamknięcie zlecenia na wydziale", {}, closes, assistant(woCloseAtDepartment)},
         {"Otwórz ponownie zlec na wydziale", {}, closes, assistant(woReopenAtDepartment)}});
    AddAction({"Rozliczenie", {}, settles, assistant(woChosenByUser)});
}

void TFDBCCase_Zlecenia::AddTransferCommands()
{
    const Right makes{TransfersRight, rlCreate}, confirms{TransfersRight, rlEditOwn};
    FTransfers = AddCommandMenu(
        "Przekazy", {{"Stwórz przekaz międzywydziałowy", {}, makes, [this] { RunForCase(ExecutePrzekazyMWWizard); }},
                     {"Zatwierdź przekaz międzywydziałowy",
                      {},
                      confirms,
                      [this] { RunForCase([](QString &) { ShowKartyPracyRozlicz(rmTransfer); }); }},
                     {"Korekta mas MGW", {}, makes, [this] { RunForCase(ExecuteKorektaMasWizard); }},
                     {},
                     {"Analiza przekazów", {}, {}, [this] {
                          RunForCase([](QString &caseGUID) { ExecuteKontrola_Kompletnosci(caseGUID); });
                      }}});
    TCommand completeness{"Kontrola kompletności", {}, {}, [this] {
                              const QString transfer = FList.KeyValueAsString();
                              RunForCase([&transfer](QString &caseGUID) {
                                  ExecuteKontrola_Kompletnosci(caseGUID, csTransfer, transfer);
                              });
                          }};
    completeness.Enabled = [this] { return FList.IsTransfer() && FList.SubKind() != tkMassCorrection; };
    FGL()->AddMenuActions({new TActionCore(this, completeness)});
}

void TFDBCCase_Zlecenia::AddShippingCommands()
{
    FShipping = AddCommandMenu(
        "Spedycja/Kolie...",
        {{"Stwórz spedycje", {}, Right{ShipmentsRight, rlCreate}, [this] { CreateShipment(); }},
         {"Kolie", {}, Right{ParcelsRight}, [this] { TPlaces::Place(siKolie)->Browse(FList.OrderGUID()); }}});
}

void TFDBCCase_Zlecenia::AddOrderCommands()
{
    AddCommandMenu(
        "Operacje...",
        {{"Karty Odstępstw", {}, Right{DeviationsRight}, [this] { TPlaces::Place(siObun)->Browse(FList.CaseGUID()); }},
         {},
         {"Transport/LEP/RS na nawy wg. rysunków",
          {},
          Right{TechnologyRight, rlEdit},
          [this] { ExecuteHallBays(FList.CaseGUID()); }},
         {.Caption = "Osoby dokumentacji",
          .Execute = [this] { ExecuteResponsiblePersons(FList.CaseGUID()); },
          .Visible =
              [] {
                  return User->GetLevel(ConstructionRight) >= rlEdit || User->GetLevel(TechnologyRight) >= rlEdit;
              }}});
}

// Papers

TZestOrder TFDBCCase_Zlecenia::StatementOrder() const
{
    return [this](const TStatement &) { return std::optional(FList.CaseGUID()); };
}

/// Papers of another view are hidden, those of another kind of record greyed.
void TFDBCCase_Zlecenia::AddPapers(const QString &caption, TPrintKind kind)
{
    using enum TShellCase_zlecenia::TView;
    QList<TCommand> commands;
    const auto add = [&](const QString &title, TShellCase_zlecenia::TView view, const std::function<bool()> &fits,
                         const std::function<void(const QString &key)> &print) {
        commands += {.Caption = title.trimmed(),
                     .Execute = [=, this] { PrintChosen(fits, print); },
                     .Visible = [this, view] { return FList.View() == view || FList.View() == cvAll; },
                     .Enabled = fits};
    };
    for (const TWorkCardPaper &paper : WorkCardPapers())
        add(
            paper.Caption, cvWorkCards, [this] { return FList.IsWorkCard(); },
            [this, kind, scenario = QString(paper.Scenario)](const QString &card) {
                PrintWorkCard(card, kind, scenario);
                FList.RefreshRow(card);
            });
    commands += TCommand{};
    for (const TShopFloorPaper &paper : TransferPapers()) {
        const int subKind = paper.Scenario.startsWith(u"PR_PMW1")   ? tkElements
                            : paper.Scenario.startsWith(u"PR_PMW2") ? tkDetails
                                                                    : tkMassCorrection;
        add(
            paper.Caption, cvTransfers, [this, subKind] { return FList.IsTransfer() && FList.SubKind() == subKind; },
            [kind, scenario = paper.Scenario](const QString &transfer) {
                if (PresentShopFloorPaper(scenario, transfer, kind))
                    ChangeTransfer("PRINTED", transfer);
            });
        if (paper.Scenario.endsWith(u'Z')) // it is of the whole order
            commands.last().Execute = [this, kind, scenario = paper.Scenario] {
                PresentShopFloorPaper(scenario, FList.CaseGUID(), kind);
            };
    }
    commands += TCommand{};
    for (const TShopFloorPaper &paper : ShipmentPapers())
        add(
            paper.Caption, cvShipments, [this] { return FList.IsShipment(); },
            [kind, scenario = paper.Scenario](const QString &shipment) {
                PresentShopFloorPaper(scenario, shipment, kind);
            });
    commands += TCommand{};
    for (TCommand statement : ZestCommands(StatementOrder(), kind)) {
        statement.Visible = [this] { return FList.View() == cvShipments || FList.View() == cvAll; };
        commands += statement;
    }
    AddCommandMenu(caption, commands);
}

void TFDBCCase_Zlecenia::PrintChosen(const std::function<bool()> &suits,
                                     const std::function<void(const QString &key)> &print)
{
    const QVariantList keys = FList.KeysAt(ChosenThat(suits));
    if (keys.size() < 2 ||
        DBScreenApp->AskYesNo(QString("Liczba dokumentów do wydrukowania: %1.\nCzy kontynuować?").arg(keys.size())))
        for (const QVariant &key : keys)
            print(key.toString());
}

// What is shown

void TFDBCCase_Zlecenia::InitView()
{
    TFDBChild::InitView();
    ShowCase();
    // Once the window is there; who gives up finds the command in the list.
    if (FList.CaseGUID().isEmpty() && !std::exchange(FAsked, true))
        Later(this, [this] { FList.ChooseCase(); });
}

void TFDBCCase_Zlecenia::ShowCase()
{
    if (std::exchange(FShownCase, FList.CaseGUID()) != FList.CaseGUID()) {
        FOrder.SetZlecGUID(FList.CaseGUID());
        SetCaptionSuffix(FOrder.GetCaption());
    }
    const bool hasCards = FList.View() == TShellCase_zlecenia::TView::cvWorkCards;
    FGL()->GL()->SetEmptyText(
        FList.CaseGUID().isEmpty()
            ? "Wybierz podzlecenie (F9)"
            : QString("Zlecenie nie ma takich zapisów. Wybierz inne podzlecenie (F9)") +
                  (hasCards ? "\nKarty realizacji pracy są w „Produkcja | Karty realizacji pracy”." : ""));
    FGL()->GL()->SetInactiveText("Wybierz podzlecenie (F9)");
    if (std::exchange(FShownView, FList.View()) != FList.View()) {
        static const char *const layouts[]{"FDBCCase_zleceniaKartyPr", "FDBCCase_zleceniaPrzek",
                                           "FDBCCase_zleceniaSped", "FDBCCase_zleceniaAll"};
        FGL()->SetStoredId(layouts[FShownView]);
        FGL()->LoadLayout();
        ShowButtons();
    }
}

void TFDBCCase_Zlecenia::ShowButtons()
{
    using enum TShellCase_zlecenia::TView;
    const auto view = FList.View();
    FWorkCards->setVisible(view == cvWorkCards || view == cvAll);
    FTransfers->setVisible(view == cvTransfers || view == cvAll);
    FShipping->setVisible(view == cvShipments || view == cvAll);
}

// Records

void TFDBCCase_Zlecenia::DoEdit()
{
    if (!FList.HasRecords())
        return;
    const int place = FList.IsTransfer() ? siPrzekazyMW : FList.IsWorkCard() ? siKartyPracy : siSpedycja;
    TPlaces::Place(place)->ModifyItem(FList.KeyValue(), omEdit);
    FList.ReopenKeepPosition();
}

void TFDBCCase_Zlecenia::CreateShipment()
{
    const QString shipment = CreateShipmentCommission(FList.OrderGUID());
    if (shipment.isEmpty())
        return;
    FList.ReopenKeepPosition();
    FList.LocateKey(shipment);
    TEData::JustMade = shipment;
    if (!TPlaces::Place(siSpedycja)->ModifyItem(shipment, omEdit))
        DeleteShipmentCommission(shipment); // given up before anything was said of it
    FList.ReopenKeepPosition();
}

/// Whoever may delete one kind of record finds the command, whatever this window's own right says.
bool TFDBCCase_Zlecenia::GetPresentVisible(TGUIPresentType type) const
{
    return type == vptDelete
               ? User->GetLevel(WorkCardsRight) >= rlCreate || User->GetLevel(TransfersRight) >= rlDelete ||
                     User->GetLevel(ShipmentsRight) >= rlDelete
               : TFDBChild::GetPresentVisible(type);
}

QList<int> TFDBCCase_Zlecenia::ChosenThat(const std::function<bool()> &suits) const
{
    QList<int> rows = FList.ChosenRows();
    rows.removeIf([&](int row) {
        bool fits = false;
        FList.GetDataSet()->ReadRow(row, [&] { fits = suits(); });
        return !fits;
    });
    return rows;
}

/// One card or transfer goes without a question, as long as nobody has worked on it.
bool TFDBCCase_Zlecenia::AskWhetherToDelete(const QVariantList &shipments, bool hasBegun) const
{
    const int parcels =
        shipments.isEmpty()
            ? 0
            : SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM pr_kolie_ng WHERE GUID_WZ IN (?)", shipments});
    if (parcels > 0)
        DBScreenApp->ShowWarning(QString("Nie można usunąć. Spedycja zawiera %1 kolii.").arg(parcels));
    if (parcels > 0 || (hasBegun && !CheckOperation(roDelete, User->GetLevel(WorkCardsRight), WorkCardsRight)))
        return false;
    if (FList.ChosenRows().size() > 1)
        return !AskWhatToDelete(false).isEmpty();
    const QString question = hasBegun               ? "Czy na pewno usunąć kartę pracy"
                             : !shipments.isEmpty() ? "Czy na pewno usunąć Spedycję?"
                                                    : "";
    return question.isEmpty() || !FGL()->AskAboutChosen(question).isEmpty();
}

bool TFDBCCase_Zlecenia::DeleteWorkCards(const QVariantList &numbers, bool areBegun)
{
    if (numbers.isEmpty())
        return true;
    TDBPlacesKartyPracy &cards = *DBPlacesKartyPracy();
    cards.PrepareWorkCardDelete(0);
    for (const QVariant &number : numbers)
        cards.PrepareWorkCardDelete(number.toInt());
    const bool done = cards.RunWorkCardDelete(areBegun ? TDBPlacesKartyPracy::anyCards : TDBPlacesKartyPracy::fromList);
    if (done)
        cards.EndWorkCardDelete(0);
    return done;
}

/// Under the rights of what is deleted. The second press of a double click would take a neighbour, mostly unasked.
void TFDBCCase_Zlecenia::DoDelete()
{
    if (FDeleted.isValid() && !FDeleted.hasExpired(QApplication::doubleClickInterval()))
        return;
    const QList<int> cards = ChosenThat([this] { return FList.IsWorkCard(); });
    const QVariantList transfers = FList.KeysAt(ChosenThat([this] { return FList.IsTransfer(); })),
                       shipments = FList.KeysAt(ChosenThat([this] { return FList.IsShipment(); }));
    const bool hasBegun =
        !ChosenThat([this] { return FList.IsWorkCard() && FList["Status"]->AsInteger() != 1; }).isEmpty();
    QVariantList numbers;
    for (const int row : cards)
        numbers += FList.GetDataSet()->ValueAt(row, FList["idn"]);
    const auto may = [](bool concerns, TRightOperation operation, const char *right) {
        return !concerns || CheckOperation(operation, User->GetLevel(right), right);
    };
    if (!may(!cards.isEmpty(), roNew, WorkCardsRight) || !may(!transfers.isEmpty(), roDelete, TransfersRight) ||
        !may(!shipments.isEmpty(), roDelete, ShipmentsRight) || !AskWhetherToDelete(shipments, hasBegun))
        return;
    const auto refresh = qScopeGuard([this] {
        TApplication::Safely([this] { FList.ReopenKeepPosition(); });
        FDeleted.start();
    });
    if (!DeleteWorkCards(numbers, hasBegun))
        return;
    for (const QVariant &transfer : transfers)
        ChangeTransfer("DELETE", transfer.toString());
    for (const QVariant &shipment : shipments)
        DeleteShipmentCommission(shipment.toString());
}
