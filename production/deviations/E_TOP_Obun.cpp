#include "E_TOP_Obun.h"

#include "R_Obun.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "crm/contracts/FR_ZlecInfo.h"
#include "framework/data/TLookupSql.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormView.h"
#include "production/technology/C_DefTOPOper.h"
#include "production/technology/FR_ETOPZmpo.h"
#include "shell/places/TDBPlaces.h"

static const TLookupSql DeviationReasons(
    "SELECT `Value`, DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = 'OBUN_POWODY' ORDER BY `Value`", "Value",
    "DisplayValue;Value");

TETOP_Obun::TETOP_Obun(TShellE_Obun &card) : TEData("ETOP_Obun"), FCard(card), FOperations(card.Operations)
{
    EnablePresent(vptDelete);
    AddCommands();
}

void TETOP_Obun::AddCommands()
{
    const auto isThere = [this] { return FOperations.HasRecords(); };
    if (CanMailDeviationCard())
        AddAction({.Caption = "Przygotuj e-&mail", .Execute = [this] { Mail(); }, .Icon = "mail-send"});
    AddAction({.Caption = "Kopiuj operacje do schowka",
               .Execute = [this] { CopyOperations(false); },
               .Icon = "edit-copy",
               .Enabled = isThere});
    TPersistForm::AddAction({.Caption = "Kopiuj wszystkie operacje do schowka",
                             .Execute = [this] { CopyOperations(true); },
                             .Enabled = isThere},
                            Menu("&Dane"));
    AddAction({.Caption = "Wklej operacje",
               .Execute = [this] { PasteOperations(); },
               .Icon = "edit-paste",
               .Enabled = [this] { return CanModify(); }});
}

void TETOP_Obun::Describe(TEditorPages &pages)
{
    pages.Head = {Control(new TFRZlecInfo(FCard.CaseGUID()))};
    pages.Page(
        "  &1 Dane ogólne  Karty Odstępstw",
        Row{Field("nr_zmiany", "Nr zmiany:").Width(16), Field("Typ_Zmiany", "Typ zmiany:").Choices(DeviationKinds()),
            Field("date_loco", "Data zmiany:").As(ekDate)},
        Field("Nazwa", "Nazwa:").Wide(),
        Row{Field("ParamA", "Nr rysunku:").Width(24), Lookup("ParamB", "Obciążyć (kod):", DeviationReasons).Width(24)},
        Group{"Zamiany konstrukcyjne", Field("Uwagi").Lines(5).Wide()},
        Group{"Zmiany materiałowe", Field("uwagi_techn").Lines(4).Wide()},
        Shown("osoba", "Kartę wprowadził:").Width(30));
    pages.Page("&2 Lista technologii", Grid(FOperations.DS()), TFRETOPZmpo(FOperations, true));
}

void TETOP_Obun::AfterFormShow()
{
    TEData::AfterFormShow();
    connect(FOperations.DS(), &TDataSource::DataChange, Tables().first(), [this] { UpdateOperationColumns(); });
    UpdateOperationColumns();
}

/// What stands on a work card keeps its work and its hours.
void TETOP_Obun::UpdateOperationColumns()
{
    if (!Tables().isEmpty() && FOperations.IsActive())
        FitOperationColumns(FOperations, *Tables().first()->GL());
}

void TETOP_Obun::UpdateCaption()
{
    TZlecTIP order;
    order.SetZlecGUID(FCard.CaseGUID());
    setWindowTitle("Karta odstępst - " + order.GetCaption());
}

/// On the first page the card itself, which goes only without work cards.
void TETOP_Obun::DoDelete()
{
    if (Tables().first()->isVisible())
        return TEData::DoDelete();
    if (Mode() == emNew || !TPlaces::Place(siObun)->ModifyItem(FCard.KeyValue(), omDelete))
        return;
    FCard.CancelChanges();
    CloseWith(mrCancel);
}

// Operations

void TETOP_Obun::CopyOperations(bool all)
{
    if ((!HasChanges() || CloseQuery()) && FOperations.HasRecords())
        FOperations.CopyOperationsToClipboard(all);
}

void TETOP_Obun::PasteOperations()
{
    View()->GoTo(Tables().first());
    Tables().first()->FinishRow();
    if (FOperations.PasteOperationsFromClipboard() == 0)
        DBScreenApp->ShowInfo("W schowku nie ma operacji.");
    Tables().first()->GL()->PassSubject();
}

/// The letter tells what is saved.
void TETOP_Obun::Mail()
{
    if (!HasChanges() || CloseQuery())
        MailDeviationCard(FCard.KeyValueAsString());
}
