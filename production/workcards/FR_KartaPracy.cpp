#include "FR_KartaPracy.h"

#include "crm/contracts/FR_ZlecInfo.h"
#include "framework/data/Columns.h"
#include "platform/forms/TFormView.h"

static TSqlText CardStatement(int idn, bool onlyLive)
{
    return {"CALL pr_KartyPracy_View(?, '', ?)", idn, onlyLive};
}

static constexpr char CardHours[] = "#,##0.##";

/// The card's dataset stands open on no card while the form is made.
static TFormElement FactsOfCard(const TClientDataSetBrowseShell &card)
{
    const auto isClosed = [&card] { return card.HasRecords() && !card["Div_status"]->AsString().isEmpty(); };
    return Form{
        Row{Shown("idn", "Id:").Width(8), Shown("nrwewn", "Nr wewn.:").Width(20),
            Shown("Obun", "Odstępstwo:").Width(12)},
        Shown("Temat", "Temat:").Wide(),
        Shown("WydzialMiejsce", "Wydział miejsce:").Wide(),
        Shown("Operacje", "Operacje:").Wide(),
        Row{Shown("PriorytetLK", "Priorytet:").Width(14), Shown("StatusStr", "Status:").Width(18),
            Shown("Progress", "Realizacja:").Width(9).Format("##0.##\"%\"")},
        Row{Shown("Duration", "Założone godz techn.:").Width(10).Format(CardHours),
            Shown("Work_Duration", "Wykonane godz techn.:").Width(10).Format(CardHours),
            Shown("Edit_pozostalo", "Pozostało:").Width(10).Format(CardHours)},
        Row{Shown("Div_status", "na wydziale...").Width(12), Shown("Div_Date_close", "Ost. dzień:").Width(12)}.Visible(
            isClosed)};
}

TFRKartaPracy::TFRKartaPracy()
    : FOrder(new TFRZlecInfo), FView([this] {
          FCard.SetupShell(kmList, {}, {});
          FCard.Permissions = {};
          FCard.DefaultSQL = CardStatement(0, true);
          FCard.Reopen();
          return new TFormView(FactsOfCard(FCard), nullptr, ValuesOf(FCard.DS()));
      }())
{
    FView->SetReadOnly(true);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(FOrder);
    column->addWidget(FView);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setMinimumWidth(fontMetrics().averageCharWidth() * 96);
}

void TFRKartaPracy::Read(const TSqlText &rows)
{
    FCard.Close();
    FCard.DefaultSQL = rows;
    FCard.Reopen();
    FOrder->ShowKey(HasCard() ? FCard["Case_GUID"]->AsString() : "");
    FView->Refresh();
}

void TFRKartaPracy::ShowCard(int idn, bool onlyLive)
{
    Read(CardStatement(idn, onlyLive));
}

void TFRKartaPracy::ShowTransfer(int idn)
{
    Read({"SELECT C.idn, C.nrwewn, 'Nie dotyczy' AS Obun, C.Temat, C.Rodzaj, C.PodRodzaj, C.`Status` AS `status`, "
          "C.Progress, C.GUID, C.Duration, C.Work_Duration, (SELECT MIN(CONCAT_WS(' / ', z.Symbol, d.Symbol)) "
          "FROM pr_przesuniecie_mw w JOIN erp_division_schema z ON z.GUID = w.DivisionGUIDFrom "
          "JOIN erp_division_schema d ON d.GUID = w.DivisionGUIDTo WHERE w.GUID_Ng = C.GUID) AS WydzialMiejsce, "
          "SE.sevName AS PriorytetLK, S.statusName AS StatusStr, "
          "GROUP_CONCAT(DISTINCT top.towrsymb ORDER BY top.towrsymb SEPARATOR ' - ') AS Operacje, "
          "C.case_guid AS Case_GUID, C.Duration - C.Work_Duration AS Edit_pozostalo, "
          "'' AS Div_status, CAST(NULL AS date) AS Div_Date_close "
          "FROM v_pr_transfers C LEFT JOIN `status` S ON C.`Status` = S.statusID "
          "LEFT JOIN severity SE ON C.Priorytet = SE.sevID LEFT JOIN zmpo top ON top.Commision_GUID = C.GUID "
          "WHERE C.idn = ? AND C.deleted = 0 GROUP BY C.GUID",
          idn});
}

bool TFRKartaPracy::IsFinished() const
{
    constexpr int finished = 3;
    return HasCard() && FCard["status"]->AsInteger() == finished;
}
