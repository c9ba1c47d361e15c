#include "F_DBCZObrotyTowaru.h"

#include "C_ZObrotyTowaru.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IEventLog.h"
#include "masterdata/C_Attachments.h"
#include "reports/print/TRAutoPresentRep.h"
#include "shell/places/SysIds.h"

constexpr int LabelsOfDocument = 1;

TFDBCZObrotyTowaru::TFDBCZObrotyTowaru(TShellZObrotyTowaru &list)
    : TFDBChild("FDBCZObrotyTowaru", siObrotyTowaru, &list), FList(list)
{
    SetViews(TShellZObrotyTowaru::Views());
    Tasks()->setToolTip("Kartoteka zawierająca obroty towarów. ");
    FViewChoice = ToolBar()->findChild<QComboBox *>("Views");
    connect(FViewChoice, &QComboBox::currentIndexChanged, this, [this] { FIsOtherView = true; });
    connect(FViewChoice, &QComboBox::activated, this, [this](int view) {
        if (!std::exchange(FIsOtherView, false) && view == tvOfWarehouse)
            FList.ChangeWarehouse();
    });
    connect(&FList, &TShellZObrotyTowaru::Reopened, this, &TFDBCZObrotyTowaru::ShowView);
    connect(&FList, &TShellZObrotyTowaru::ViewRefused, this, &TFDBCZObrotyTowaru::ShowView);
    FGL()->OnGetCellParams = [this](TCellParams &cell) {
        if (FList["tymczasowa"]->AsInteger() != 0)
            cell.Color = FGL()->GL()->palette().color(QPalette::PlaceholderText);
    };
    FList.FollowColumnsOf(*FGL());
    AddDetail(FList.Related, "Pozycje operacji powiązanych");
    AddPositionCommands();
}

void TFDBCZObrotyTowaru::HideViews()
{
    for (QAction *const action : ToolBar()->actions())
        if (ToolBar()->widgetForAction(action) == FViewChoice)
            action->setVisible(false);
}

void TFDBCZObrotyTowaru::ShowView()
{
    const QSignalBlocker byItself(FViewChoice);
    FViewChoice->setCurrentIndex(FList.GetOpenParam());
    SetCaptionSuffix(FList.Warehouse() > 0 ? TPlaces::Place(siMagazyny)->GetDisplayText(FList.Warehouse()) : QString());
}

void TFDBCZObrotyTowaru::InitView()
{
    if (FList.GetOpenParam() == tvOfWarehouse) // who chooses none gets all of them
        FList.OpenIfClosed();
    TFDBChild::InitView();
    FList.ReadShownColumns();
    ShowView();
}

// Commands

TCommand GoesFrom(TFDBChild &window, const QString &caption, const QString &icon, int place, const QString &column)
{
    const auto key = [&window, column] {
        return window.Shell()->HasRecords() ? window.Shell()->FieldByName(column)->AsString() : QString();
    };
    const auto go = [=, &window] {
        const QString goal = key();
        if (window.IsModal())
            window.CloseWith(mrCancel);
        TPlaces::Place(place)->GoToItem(goal);
    };
    return {.Caption = caption,
            .Execute = go,
            .Icon = icon,
            .Visible = [=] { return TPlaces::CanOpen(place); },
            .Enabled = [=] { return !key().isEmpty(); }};
}

void TFDBCZObrotyTowaru::AddPositionCommands()
{
    const auto hasPosition = [this] { return FList.HasRecords(); };
    Tasks()->AddExtraButtons({
        AddAction(GoesFrom(*this, "Przejdź do operacji", "view-financial-list", siSprzedaz, "idnoper")),
        AddAction(GoesFrom(*this, "Przejdź do karty towarowej", "package", siTowary, "idntowr")),
        AddAction(GoesFrom(*this, "Przejdź do karty kontrahenta", "view-pim-contacts", siKontrahent, "kontrGUID")),
        AddAction({.Caption = "Dokumenty związane z tą operacją",
                   .Key = "Ctrl+O",
                   .Execute = [this] { ShowAttachments("opng", FList["idnoper"]->AsString()); },
                   .Icon = "mail-attachment",
                   .Visible = CanSeeAttachments,
                   .Enabled = hasPosition}),
    });
    AddAction({.Caption = "Pokaż LOG systemowy dla tej operacji",
               .Execute = [this] { EventLog->ShowLog(siSprzedaz, FList["idnoper"]->AsString()); },
               .Icon = "view-history",
               .Visible = [] { return EventLog != nullptr; },
               .Enabled = hasPosition});
}

// Printouts

void TFDBCZObrotyTowaru::LoadReportMenu()
{
    PresenterItems().AddReport({"Wydruk nalepek", LabelsOfDocument});
}

void TFDBCZObrotyTowaru::PresentReport(int number, TPrintKind kind)
{
    if (number != LabelsOfDocument)
        return TFDBChild::PresentReport(number, kind);
    RAutoPresentRep->PresentObject("TOWR_NALEPKI", FList["GUIDoper"]->Value(), {}, "GUIDOper", {},
                                   TPresentMode(PrintKindToReportMode(kind)));
}
