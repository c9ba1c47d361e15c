#include "F_DBCTob_Obun.h"

#include "R_Obun.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "shell/places/SysIds.h"

enum TDeviationReport { drCard = 124, drForConstructors };

TFDBCTob_Obun::TFDBCTob_Obun(TShell_Obun &list) : TFDBChild("FDBCTob_Obun", siObun, &list), FList(list)
{
    AddAction({"Wybierz podzlecenie", "F9", {}, [this] { FList.ChooseCase(); }, "document-open"});
    connect(&list, &TShell_Obun::Reopened, this, [this] { ShowCase(); });
}

void TFDBCTob_Obun::InitView()
{
    TFDBChild::InitView();
    ShowCase();
}

void TFDBCTob_Obun::ShowCase()
{
    FOrder.SetZlecGUID(FList.CaseGUID());
    SetCaptionSuffix(FOrder.GetCaption());
    FGL()->GL()->SetEmptyText(FList.CaseGUID().isEmpty() ? "Wybierz podzlecenie (F9)"
                                                         : "To zlecenie nie ma kart odstępstw.");
}

void TFDBCTob_Obun::DoNew()
{
    TPlaces::Place(siObun)->ModifyItem({}, omNew, FList.Context);
}

void TFDBCTob_Obun::LoadReportMenu()
{
    PresenterItems().AddReport({" Karty OBUN ", drCard});
    PresenterItems().AddReport({" Karta odstępstw konstrukcyjnych ", drForConstructors});
}

void TFDBCTob_Obun::PresentReport(int number, TPrintKind kind)
{
    if (number != drCard && number != drForConstructors)
        return TFDBChild::PresentReport(number, kind);
    if (FList.HasRecords())
        PrintDeviationCard(number == drCard ? DeviationPaper : ConstructionDeviationPaper, FList.CaseGUID(),
                           FList.KeyValueAsString(), kind);
}
