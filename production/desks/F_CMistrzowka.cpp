#include "F_CMistrzowka.h"

#include <QKeyEvent>
#include <QMenu>

#include "DeskPanels.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "production/construction/D_TOB.h"
#include "production/execution/E_KRzRozlicz.h"
#include "production/shipping/C_Kolie.h"
#include "production/shipping/E_KolieToPrzekazy_Wizard.h"
#include "production/statements/C_PrintZest.h"
#include "production/statements/F_DBC_TOBViews.h"
#include "production/taskcards/E_KartyZadaniowe.h"
#include "production/transfers/C_PrzekazyMW.h"
#include "production/transfers/E_Kontrola_KompletnosciDlg.h"
#include "production/transfers/E_PrzekazyMWWizard.h"
#include "production/transfers/F_DBCPrzekazyMW.h"
#include "production/transfers/R_ShopFloorPapers.h"
#include "production/workcards/E_KartyPracyRozliczDlg.h"
#include "production/workcards/E_Karty_Pracy_Wizard.h"
#include "production/workcards/E_PokryciaAntykorozyjneWizard.h"
#include "reports/querysets/TSQBStrings.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

TFCMistrzowka::TFCMistrzowka() : TFChild("CMistrzowka")
{
    SetSysId(siMistrzowka);
    auto *const panels = new TDeskPanels(*this);
    SetClient(panels);
    AddTransfers(*panels);
    AddCards(*panels);
    AddShipping(*panels);
    AddStatements(*panels);
    auto *const queries = new QMenu("Zestawienia...", this);
    TSQBStrings().FillMenu(*queries);
    Menu("&Edycja")->addMenu(queries)->setVisible(!queries->isEmpty());
}

bool TFCMistrzowka::ChooseCase()
{
    QVariant key = FCaseGUID;
    if (!ChooseFromChoiceList(key, "P", "Wybierz podzlecenie"))
        return false;
    FCaseGUID = key.toString();
    return true;
}

/// What runs may go on to another sub-order, which is remembered.
std::function<void()> TFCMistrzowka::ForCase(std::function<void(QString &caseGUID)> run, bool ask)
{
    return [this, run, ask] {
        if (!ask || ChooseCase())
            run(FCaseGUID);
    };
}

QList<TCommand> TFCMistrzowka::TransferPrints(TPrintKind kind)
{
    const auto print = [this, kind](const char *caption, const char *scenario) {
        return TCommand{caption, {}, {}, ForCase([scenario, kind](QString &caseGUID) {
                            PresentShopFloorPaper(scenario, caseGUID, kind);
                        })};
    };
    return {print("PMW detale", "PR_PMW2Z"), print("PMW elementy", "PR_PMW1Z")};
}

void TFCMistrzowka::AddTransfers(TDeskPanels &panels)
{
    const Right makes{TransfersRight, rlCreate}, confirms{TransfersRight, rlEditOwn}, looks{TransfersRight};
    panels.AddPanel(
        "Przekazy międzywydziałowe",
        {{{"Nowy przekaz",
           {},
           makes,
           ForCase([](QString &order) { ExecutePrzekazyMWWizard(order); }, false),
           "document-export"}},
         {{"Zatwierdź przekaz",
           {},
           confirms,
           ForCase([](QString &order) { ExecuteKartyPracyWizard(order, woConfirmTransfers); }, false),
           "checkmark"}},
         {{"Korekta mas",
           {},
           makes,
           ForCase([](QString &order) { ExecuteKorektaMasWizard(order); }, false),
           "document-edit"}},
         {{"Edycja przekazów",
           {},
           looks,
           ForCase([](QString &order) { ShowPrzekazyMWList(order); }),
           "view-list-details"}},
         {{"Pokr. antykor.", {}, makes, [] { CoatingWizard(); }, "color-fill"}},
         {{"Analiza przekazów",
           {},
           looks,
           ForCase([](QString &order) { ExecuteKontrola_Kompletnosci(order); }),
           "view-statistics"}},
         {{.Caption = "Podgląd", .Needs = looks, .Icon = "document-print-preview"}, TransferPrints(pkPreview)},
         {{.Caption = "Drukuj ...", .Needs = looks, .Icon = "document-print"}, TransferPrints(pkPrint)}});
}

void TFCMistrzowka::AddCards(TDeskPanels &panels)
{
    panels.AddPanel("Karty realizacji pracy,  raporty brygad",
                    {{{.Caption = "Przegląd kart",
                       .Execute = [] { AppCenter->ExecuteSysId(siKRz); },
                       .Icon = "view-task",
                       .Visible = [] { return IsNodeVisible(siKRz); }}},
                     {{"Realizuj pozycje karty",
                       {},
                       Right{ExecutionCardsRight, rlEditOwn},
                       [] { ShowKRzRozlicz({}, ksSettle, klPositions, true); },
                       "view-barcode"}},
                     {{.Caption = "Raporty brygady",
                       .Execute = [] { AppCenter->ExecuteSysId(siAkordDRP); },
                       .Icon = "user-group-properties",
                       .Visible = [] { return IsNodeVisible(siAkordDRP); }}},
                     XpertisImportButton()});
    panels.AddPanel("Praca na kartach zadaniowych", {{{.Caption = "Praca na kartach zadaniowych",
                                                       .Execute = ShowKartyZadaniowe,
                                                       .Icon = "player-time",
                                                       .Visible = CanShowKartyZadaniowe}}});
}

void TFCMistrzowka::AddShipping(TDeskPanels &panels)
{
    panels.AddPanel(
        "Spedycje, kolie",
        {{{"Kolie elementów", {}, Right{ParcelsRight}, [] { TPlaces::Place(siKolie)->Browse(); }, "package"}},
         {{"Tworzenie przekazów dla kolii",
           {},
           Right{TransfersRight, rlCreate},
           [] { ExecuteKolieToPrzekazyWizard(); },
           "document-export"}}});
}

void TFCMistrzowka::AddStatements(TDeskPanels &panels)
{
    const auto statements = [](const QStringList &codes) {
        QList<TCommand> commands;
        for (const QString &code : codes)
            commands += ZestCommand(StatementById("PR_ZEST_" + code),
                                    [](const TStatement &) { return std::optional<QString>(""); });
        return commands;
    };
    QList<TCommand> construction = StatementCommands(ConstructionStatementList(), [this] { return FCaseGUID; });
    for (TCommand &command : construction)
        command.Execute = [this, show = command.Execute] {
            if (ChooseCase())
                show();
        };
    const auto menu = [](const char *caption, const char *icon, const QList<TCommand> &commands) {
        return TDeskButton{{.Caption = caption, .Icon = icon}, commands};
    };
    panels.AddPanel("Wydruki, Zestawienia",
                    {menu("Zestawienia  TOB", "draw-cuboid", construction),
                     menu("Raporty okresowe wydziału", "view-calendar-month", statements({"Z12", "Z13", "Z35", "Z40"})),
                     menu("Zestawienia mas wykonanych", "office-chart-bar", statements({"Z14", "Z15"}))});
}

/// Work cards and transfers bear the numbers of events, the other kind of cards numbers and positions of their own.
static void OpenScanned(const QString &code)
{
    bool isNumber;
    const int number = code.toInt(&isNumber);
    const int kind =
        !isNumber ? 0
                  : SqlWork->GetIntegerValue({"SELECT PodRodzaj FROM crm_commisions WHERE idn = ? AND Rodzaj = 14 "
                                              "AND PodRodzaj IN (4, 6, 7, 8, 9) AND deleted = 0 "
                                              "AND NOT EXISTS (SELECT 1 FROM pr_krpo WHERE IDN = ?)",
                                              number, number});
    if (kind)
        ShowKartyPracyRozlicz(kind == 6 || kind == 7 ? rmWorkCard : rmTransfer, number, true);
    else if (User->GetLevel(ExecutionCardsRight) >= rlEditOwn)
        ShowKRzRozlicz(code, ksSettle, klPositions, false);
    else
        ShowPermissionMessage(rlEditOwn, ExecutionCardsRight);
}

/// A scanner types the number of the card and Enter, with Shift for capital letters.
void TFCMistrzowka::keyPressEvent(QKeyEvent *event)
{
    // What was typed long ago is no part of this code.
    if (FSinceKey.isValid() && FSinceKey.hasExpired(5000))
        FScanned.clear();
    FSinceKey.start();
    const QString text = event->text();
    const bool ends = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (ends && !FScanned.isEmpty()) {
        OpenScanned(std::exchange(FScanned, {}));
    } else if (ends) {
        if (auto *const button = qobject_cast<QAbstractButton *>(focusWidget()))
            button->click();
    } else if (text.size() == 1 && text[0].isPrint() && !text[0].isSpace() &&
               !(event->modifiers() & (Qt::AltModifier | Qt::ControlModifier))) {
        FScanned += text.toUpper();
    } else {
        if (!text.isEmpty()) // a scanner holds Shift for a capital letter
            FScanned.clear();
        TFChild::keyPressEvent(event);
    }
}
