#include "F_DBCRozrachunki.h"

#include <QComboBox>

#include "C_PlacesRozrachunki.h"
#include "C_Rozrachunki.h"
#include "D_Rozlicz.h"
#include "D_Rozrachunki.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"

TFDBCRozrachunki::TFDBCRozrachunki(TShellRozrachunki &list)
    : TFDBChild("FDBCRozrachunki", siRozrachunki, &list), FList(list)
{
    SetViews(TShellRozrachunki::Views());
    FGL()->SetCheckMarks(true);
    FGL()->OnGetCellParams = [this](TCellParams &cell) { // drafts are pale, and what others owe too long is red
        if (FList["Tymczasowa"]->AsInteger() != 0)
            cell.Color = FGL()->GL()->palette().color(QPalette::PlaceholderText);
        else if (FList["Dni"]->AsInteger() > 0 && FList["CPozostalo"]->AsDecimal() > 0)
            cell.Color = QColor(Qt::red).darker(130);
    };
    AddDetail(FList.Settlements, "Rozliczono z");
    AddSettlingCommands();
    AddRelatedCommands();
}

/// A contractor's list begins with what is late, or with all that is open when nothing is.
void TFDBCRozrachunki::InitView()
{
    if (!FList.Context.toString().isEmpty() && !FList.IsActive()) {
        FList.SetOpenParam(rvOverdue, false);
        FList.Reopen();
        if (!FList.HasRecords())
            FList.SetOpenParam(rvOpen, true);
        ToolBar()->findChild<QComboBox *>("Views")->setCurrentIndex(FList.GetOpenParam());
        SetCaptionSuffix(TPlaces::Place(siKontrahent)->GetDisplayText(FList.Context));
    }
    TFDBChild::InitView();
}

void TFDBCRozrachunki::LoadReportMenu()
{
    LoadSysMenuReports(FList.GetBrowserCode());
}

bool TFDBCRozrachunki::IsOpen() const
{
    return FList["nierozliczony"]->AsInteger() != 0;
}

TCommand TFDBCRozrachunki::WithDocument(TCommand command, const std::function<bool()> &fits) const
{
    command.Enabled = [=, this] { return FList.HasRecords() && (!fits || fits()); };
    return command;
}

void TFDBCRozrachunki::AddSettlingCommands()
{
    const auto payForChosen = [this] {
        const auto payerOf = [this](int row) { return FList.GetDataSet()->ValueAt(row, FList["platnikGUID"]); };
        const QList<int> rows = FList.ChosenRows();
        const QVariant payer = payerOf(rows.constFirst());
        for (const int row : rows)
            if (payerOf(row) != payer)
                return DBScreenApp->ShowWarning(
                    "Zaznaczono dokumenty kilku płatników.\nKP wystawia się jednemu z nich.");
        DBPlacesRozrachunki()->ShowCashForInvoices(payer, FList.ChosenKeys());
    };
    const auto isPurchase = [this] {
        const TDocGroup group = FList.GroupOfCurrent();
        return group == dgPurchases || group == dgOtherPurchases;
    };
    Tasks()->AddTaskButtons({
        AddAction(WithDocument({.Caption = "Rozlicz dokument...",
                                .Key = "F8",
                                .Execute = [this] { DRozlicz->SettleDocument(FList.KeyValueAsString()); },
                                .Icon = "view-financial-transfer-reconcile",
                                .Visible = TDRozlicz::MaySettle,
                                .ForOne = true})),
        AddAction(WithDocument({.Caption = "Wystaw KP za faktury...",
                                .Key = "F9",
                                .Needs = {"opng|rodzaj|KS", rlCreate},
                                .Execute = payForChosen,
                                .Icon = "wallet-open",
                                .ForMany = true},
                               [this] {
                                   return std::ranges::all_of(FList.ChosenRows(), [this](int row) {
                                       return FList.GetDataSet()->ValueAt(row, FList["CPozostalo"]).value<TDecimal>() >
                                              0;
                                   });
                               })),
        AddAction(WithDocument({.Caption = "Rozlicz zaliczkę pracownika...",
                                .Needs = {"opng|rodzaj|RO", rlCreate},
                                .Execute = [this] { DBPlacesRozrachunki()->SettleAdvance(FList.KeyValueAsString()); },
                                .Icon = "system-users",
                                .ForOne = true},
                               [=, this] { return IsOpen() && isPurchase(); })),
    });
    AddAction(WithDocument({.Caption = "Usuń dokument rozrachunkowy",
                            .Needs = {"opng|rodzaj|RO", rlDelete},
                            .Execute = [this] { DeleteDocument(); },
                            .Icon = "list-remove",
                            .ForMany = true},
                           [this] { return std::ranges::any_of(FList.ChosenRows(), IsSettlement()); }));
}

/// Balances are confirmed, and a year is closed, when later payments have come already.
void TFDBCRozrachunki::AskForDay()
{
    const QDate today = QDate::currentDate();
    QDate day = FList.Day().isValid() ? FList.Day() : today.addDays(-today.day()); // the end of last month
    if (DBScreenApp->EditDate("Rozrachunki na dzień", day))
        ShowDay(day);
}

void TFDBCRozrachunki::ShowDay(QDate day)
{
    FList.ShowDay(day);
    const QString contractor =
        FList.Context.toString().isEmpty() ? QString() : TPlaces::Place(siKontrahent)->GetDisplayText(FList.Context);
    const QString shown = FList.Day().isValid() ? "na dzień " + FList.Day().toString("dd.MM.yyyy") : QString();
    SetCaptionSuffix(contractor.isEmpty() || shown.isEmpty() ? contractor + shown : contractor + ", " + shown);
}

void TFDBCRozrachunki::AddRelatedCommands()
{
    Tasks()->AddExtraButtons({
        AddAction({.Caption = "Stan na dzień...", .Execute = [this] { AskForDay(); }, .Icon = "view-calendar-day"}),
        AddAction({.Caption = "Stan bieżący",
                   .Execute = [this] { ShowDay({}); },
                   .Icon = "view-refresh",
                   .Visible = [this] { return FList.Day().isValid(); }}),
        AddAction(WithDocument(
            {.Caption = "Karta kontrahenta",
             .Execute = [this] { TPlaces::Place(siKontrahent)->ModifyItem(FList["platnikGUID"]->Value(), omEdit); },
             .Icon = "view-pim-contacts",
             .Visible = [] { return TPlaces::CanOpen(siKontrahent); }},
            [this] { return !FList["platnikGUID"]->AsString().isEmpty(); })),
    });
}

std::function<bool(int row)> TFDBCRozrachunki::IsSettlement() const
{
    return [this](int row) {
        return KindGroup(FList.GetDataSet()->ValueAt(row, FList["rodzaj"]).toInt()) == dgSettlements;
    };
}

void TFDBCRozrachunki::DeleteDocument()
{
    if (!std::ranges::all_of(FList.ChosenRows(), IsSettlement()))
        return DBScreenApp->ShowWarning("Usunąć można tu tylko dokumenty rozrachunkowe.");
    for (const QVariant &document : FGL()->AskAboutChosen(
             "Czy chcesz usunąć ten dokument?", "Liczba dokumentów do usunięcia: %1.\nCzy chcesz usunąć te dokumenty?"))
        if (TDRozrachunki::DeleteRO(document.toString()))
            FList.RefreshRow(document);
}
