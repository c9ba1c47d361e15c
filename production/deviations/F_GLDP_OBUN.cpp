#include "F_GLDP_OBUN.h"

#include "R_Obun.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

TFGLDP_OBUN::TFGLDP_OBUN() : TFRGridView("FGLDP_OBUN")
{
    Cards.PlaceId = siObun;
    Cards.Permissions = {};
    SetShell(&Cards);
    SetCheckMarks(false);
    GL()->SetEmptyText("To zlecenie nie ma kart odstępstw.");
    connect(GL(), &QAbstractItemView::doubleClicked, this, [this] { TApplication::Safely([this] { Edit(); }); });
    AddCommands();
}

void TFGLDP_OBUN::AddCommands()
{
    const auto isThere = [this] { return Cards.HasRecords(); };
    const auto print = [this](const char *caption, const char *scenario, TPrintKind kind) {
        return new TActionCore(
            this, {.Caption = caption,
                   .Execute = [this, scenario,
                               kind] { PrintDeviationCard(scenario, FCaseGUID, Cards.KeyValueAsString(), kind); },
                   .Enabled = [this] { return Cards.HasRecords(); }});
    };
    AddMenuActions(
        {new TActionCore(this, {.Caption = "Nowa karta OBUN",
                                .Needs = {DeviationsRight, rlCreate},
                                .Execute = [this] { TPlaces::Place(siObun)->ModifyItem({}, omNew, FCaseGUID); },
                                .Icon = "document-new",
                                .Enabled = [this] { return !FCaseGUID.isEmpty(); }}),
         new TActionCore(this, {.Caption = "Edycja karty OBUN",
                                .Execute = [this] { Edit(); },
                                .Icon = "document-edit",
                                .Enabled = isThere}),
         print("Podgląd: Karty OBUN", DeviationPaper, pkPreview),
         print("Podgląd: Karta odstępstw konstrukcyjnych", ConstructionDeviationPaper, pkPreview),
         print("Drukuj: Karty OBUN", DeviationPaper, pkPrint),
         print("Drukuj: Karta odstępstw konstrukcyjnych", ConstructionDeviationPaper, pkPrint)});
}

void TFGLDP_OBUN::Edit()
{
    if (Cards.HasRecords())
        TPlaces::Place(siObun)->ModifyItem(Cards.KeyValue(), omEdit, FCaseGUID);
}

void TFGLDP_OBUN::ShowOrder(const QString &caseGUID)
{
    if (std::exchange(FCaseGUID, caseGUID) == caseGUID)
        return;
    Cards.Close();
    if (isVisible())
        Read();
}

void TFGLDP_OBUN::showEvent(QShowEvent *event)
{
    TFRGridView::showEvent(event);
    if (!event->spontaneous() && !Cards.IsActive())
        TApplication::Safely([this] { Read(); });
}

void TFGLDP_OBUN::Read()
{
    if (FCaseGUID.isEmpty())
        return;
    Cards.Context = FCaseGUID;
    Cards.Reopen();
}
