#include "F_CNadzor.h"

#include "DeskPanels.h"
#include "F_Analiza_GNIAZDA_Stan.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "production/brigades/E_AgregatorWizard.h"
#include "production/closing/E_AnalizaZamykaniaZlecDlg.h"
#include "production/execution/C_KRz.h"
#include "production/execution/D_KRz.h"
#include "production/statements/C_PrintZest.h"
#include "production/taskcards/E_KartyZadaniowe.h"
#include "production/transfers/E_Kontrola_KompletnosciDlg.h"
#include "shell/places/SysIds.h"

static std::optional<QString> ChooseSubOrder()
{
    QVariant key;
    return ChooseFromChoiceList(key, "P", "Wybierz podzlecenie") ? std::optional(key.toString()) : std::nullopt;
}

TFCNadzor::TFCNadzor() : TFChild("CNadzor")
{
    SetSysId(siNadzorProd);
    auto *const panels = new TDeskPanels(*this);
    SetClient(panels);
    // The list of elements is that of one sub-order, all others are about many.
    const TZestOrder order = [](const TStatement &statement) {
        return statement.Table.Code == "Z17" ? ChooseSubOrder() : std::optional<QString>("");
    };
    const auto lock = [](const char *caption, const char *mode) {
        return TCommand{caption, {}, Right{LockRight}, [mode] { ExecuteKRzStatusLockWizard(mode); }};
    };
    panels->AddPanel(
        "Analiza",
        {{{"Aktualny stan gniazd z kart realizacji", {}, {}, [] { ShowAnaliza_GNIAZDA(caState); }, "view-statistics"}},
         {{"Gniazda w okresie", {}, {}, [] { ShowAnaliza_GNIAZDA(caPeriod); }, "view-calendar-month"}},
         {{"Analiza zamykania zleceń",
           {},
           {},
           [] {
               QString caseGUID;
               ExecuteAnalizaZamykaniaZlec(caseGUID);
           },
           "view-calendar-tasks"}},
         {{"Analiza przekazów",
           {},
           {},
           [] {
               if (std::optional<QString> caseGUID = ChooseSubOrder())
                   ExecuteKontrola_Kompletnosci(*caseGUID);
           },
           "document-export"}},
         {{"Agregator", {}, Right{"Agregator_3"}, [] { ExecuteAggregatorWizard(amSumUp); }, "office-chart-bar"}},
         {{"Zmiana statusu", {}, {}, [] { ExecuteAggregatorWizard(amChangeState); }, "view-calendar-month"}},
         {{.Caption = "Edycja blokady rozliczeń KRZ", .Needs = Right{LockRight}, .Icon = "lock"},
          {lock("Odblokuj edycje KRZ", "unLOCK"), lock("Zablokuj edycje KRZ", "LOCK")}},
         {{.Caption = "Praca na kartach zadaniowych",
           .Execute = ShowKartyZadaniowe,
           .Icon = "player-time",
           .Visible = CanShowKartyZadaniowe}},
         {{.Caption = "Zestawienia", .Icon = "office-chart-bar"}, ZestCommands(order)},
         XpertisImportButton()});
}
