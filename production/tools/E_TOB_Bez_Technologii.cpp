#include "E_TOB_Bez_Technologii.h"

#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "production/construction/C_TOB.h"
#include "production/construction/D_TOB.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TETOB_Bez_Technologii : public TEOkCancelDlg
{
public:
    TETOB_Bez_Technologii(const QString &caseGUID, TMissingPage page);

    TFRWizardRows &ListShown() const { return FPage == mpStatuses ? *FByStatus : *FMissing; }

private:
    void Read();
    void ExcludeFromTechnology();

    const QString FCaseGUID;
    int FPage, FStatus = 0;
    QString FKind = "";
    TFRWizardRows *const FMissing = new TFRWizardRows("ETOB_Bez_Technologii", "GUID",
                                                      {Col("Symbol", "Symbol", 16), Col("Nazwa", "Nazwa", 32),
                                                       Col("Def_ObjNazwa", "Typ obiektu", 12),
                                                       Col("Rysunek", "Rysunek", 10), Col("Element", "Element", 10)});
    TFRWizardRows *const FByStatus =
        new TFRWizardRows("ETOB_Bez_Technologii_Statusy", "GUID",
                          {Col("typ", "Typ", 10), Col("symbolnazwa", "Symbol/Nazwa", 28), Col("Rysunek", "Rysunek", 9),
                           Col("Element", "Element", 9), Col("Status_tob_str", "Status TOB", 12),
                           Col("Status_top_str", "Status TOP", 12)});
};

TETOB_Bez_Technologii::TETOB_Bez_Technologii(const QString &caseGUID, TMissingPage page)
    : TEOkCancelDlg("TOB-y bez technologii / statusy"), FCaseGUID(caseGUID), FPage(page)
{
    setObjectName("ETOB_Bez_Technologii");
    Read();
    FMissing->GL()->SetEmptyText("Wszystkie obiekty mają technologię");
    FByStatus->NotSought({"typ"});
    const TChoices statuses{{0, "Rejestrowane "}, {1, "Opracowane "}, {2, "Oczekujące "}, {3, "Sklonowane"}};
    const TChoices kinds{{"", "Wszystkie"}, {"D", "Detale"}, {"E", "Elementy"}};
    const auto read = [this] { Read(); };
    SetForm(Form{Pages{Page{"   &1 TOB-y bez technologiii", Control(FMissing)},
                       Page{"   &2 Statusy",
                            Row{Input(FStatus, "Status:").Choices(statuses).OnChange(read),
                                Input(FKind, "Typ:").Choices(kinds).OnChange(read)},
                            Control(FByStatus)}}
                     .Current(FPage)});
    const QString exclude = "Wyłącz technologie";
    const bool mayExclude = User->GetLevel(TechnologyRight) >= rlEdit;
    if (mayExclude)
        AddSideButton(exclude, [this] { ExcludeFromTechnology(); });
    for (TFRWizardRows *const list : {FMissing, FByStatus}) {
        connect(list->GL(), &QAbstractItemView::doubleClicked, this, [this] { Accept(); });
        if (mayExclude)
            list->AddMenuActions({new TActionCore(this, {exclude, {}, {}, [this] { ExcludeFromTechnology(); }})});
    }
}

void TETOB_Bez_Technologii::Read()
{
    FMissing->Read({"CALL pr_TOP_GetTOB_BezTechnologii(?)", FCaseGUID});
    FByStatus->Read({"CALL pr_TOBTOP_Status_GetForStatus(?, ?, 0, IFNULL(?, ''))", FCaseGUID, FStatus, FKind});
}

void TETOB_Bez_Technologii::ExcludeFromTechnology()
{
    if (!ListShown().IsRowMeant())
        return;
    SqlWork->ExecSQL({"UPDATE pr_tob SET no_technology = 1 WHERE GUID = ?", ListShown().Key()});
    ListShown().Rows.Next();
    Read();
    TobChanged();
}

} // namespace

QString ChooseWithoutTechnology(const QString &caseGUID, TMissingPage page)
{
    TETOB_Bez_Technologii dialog(caseGUID, page);
    return dialog.Execute() ? dialog.ListShown().Key() : QString();
}
