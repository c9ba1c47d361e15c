#include "F_DBCZamowienia.h"

#include "C_NgPoZamow.h"
#include "C_OfferSource.h"
#include "C_Zamowienia.h"
#include "E_Realizacja.h"
#include "documents/guards/C_DocumentStatus.h"
#include "documents/register/C_Operacje.h"
#include "documents/register/C_OperacjeCommands.h"
#include "documents/turnover/C_PlacesZObrotyTowaru.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDetailList.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/C_Attachments.h"

TFDBCZamowienia::TFDBCZamowienia(TShellZamowienia &list)
    : TFDBCPeriodRegister("FDBCZamowienia", siZamowienia, list, "Wydruk zamówienia"), FList(list)
{
    SetViews(TShellZamowienia::Views());
    FGL()->OnGetCellParams = [this](TCellParams &cell) { MarkRow(cell); };
    AddDetail(FList.Positions, "Pozycje zamówienia");
    findChild<TFDetailList *>()->OnGetCellParams = [this](TCellParams &cell) { MarkPosition(cell); };
    AddStatusCommands();
    AddProductionCommands();
    AddRelatedCommands();
    AddSeriesCommands();
}

/// Provisional orders are pale, and what is overdue is red.
void TFDBCZamowienia::MarkRow(TCellParams &cell) const
{
    if (FList["Tymczasowa"]->AsInteger() != 0)
        cell.Color = palette().color(QPalette::PlaceholderText);
    const QString column = cell.Field->FieldName();
    if (column == "Realizacja")
        cell.Icon = OrderStatePicture(FList["ilepozzreal"]->AsDecimal(), FList["ilepoz"]->AsDecimal());
    else if (column == "IleDoc" && cell.Field->AsInteger() > 0)
        cell.Icon = QIcon::fromTheme("mail-attachment");
    else if (column == "pozostalodni" && cell.Field->AsInteger() < 0)
        cell.Color = QColor(Qt::red).darker(130);
}

/// By what the server says of a position.
static const QHash<QString, QString> StateIcons{
    {"całość", "dialog-ok"}, {"część", "dialog-warning"}, {"brak", "dialog-warning"}};

void TFDBCZamowienia::MarkPosition(TCellParams &cell) const
{
    const TDataSet &position = *FList.Positions.GetDataSet();
    // Of a production order the products, among their materials.
    cell.Bold =
        position["rodzaj"]->AsInteger() == dkZlecenieProdukcyjne && position["MagTyp"]->AsInteger() == mtReceipt;
    if (cell.Field->FieldName() == "stan_txt")
        cell.Icon = QIcon::fromTheme(StateIcons.value(cell.Field->AsString()));
    else if (cell.Field->FieldName() == "zrealizowano")
        cell.Icon = OrderStatePicture(position["zrealizowano"]->AsDecimal(), position["ilosc"]->AsDecimal());
}

/// The list's own right only lets people in; what they may do there goes by that of orders.
bool TFDBCZamowienia::GetPresentVisible(TGUIPresentType type) const
{
    if (type != vprNew && type != vptDelete)
        return TFDBCPeriodRegister::GetPresentVisible(type);
    return !KindsWithRight({dgOrders}, type == vprNew ? rlCreate : rlDelete).isEmpty();
}

// Commands

/// Documents realise neither provisional orders nor those that were called off.
bool TFDBCZamowienia::IsAwaited() const
{
    return FList["Tymczasowa"]->AsInteger() == 0 && FList["status"]->AsInteger() != CancelledDocumentStatus;
}

/// A colleague may have called the order off since the list was read.
void TFDBCZamowienia::Realise(const std::function<bool(const QString &order)> &make)
{
    const QString order = FList.KeyValueAsString();
    FList.RefreshRow(order);
    if (FList.KeyValueAsString() != order || !IsAwaited())
        return DBScreenApp->ShowInfo("To zamówienie ktoś w międzyczasie anulował albo usunął.");
    if (make(order)) {
        FList.RefreshRow(order);
        FList.Positions.ReopenKeepPosition();
    }
}

void TFDBCZamowienia::AddStatusCommands()
{
    const QString menu = "Status";
    const auto circulation = [this] {
        if (const QVariantList orders = FList.ChosenKeys(); ChangeCirculationStatus(orders, siZamowienia, true))
            FList.RefreshRowsByKeys(orders);
    };
    const auto status = [this] { ChangeDocumentStatus(FList, siZamowienia); };
    const auto realise = [this] { Realise([](const QString &order) { return RealizeOrderPositions(order); }); };
    const auto isOpen = [this] { return RealisedKinds.contains(FList["rodzaj"]->AsInteger()) && IsAwaited(); };
    const auto order = [this] {
        const QString offer = FList.KeyValueAsString();
        if (!HasCustomerAccepted(offer))
            return;
        const QString made = OrderListedOffer(offer);
        TPlaces::Place(siZamowienia)->ModifyItem(made, omEdit);
        FGL()->ShowSaved(made);
    };
    const auto isOffer = [this] { return FList["rodzaj"]->AsInteger() == dkOferta; };
    Tasks()->AddTaskButtons({AddAction(WithDocument(
        {.Caption = "Realizuj", .Key = "F9", .Execute = realise, .Icon = "dialog-ok-apply", .ForOne = true}, isOpen))});
    AddAction(WithDocument({.Caption = "Utwórz zamówienie z oferty",
                            .Needs = {OrderOfferRight},
                            .Execute = order,
                            .Icon = "document-new",
                            .Visible = [this] { return GetPresentVisible(vprNew); },
                            .ForOne = true},
                           isOffer));
    const auto changes = [this](TCommand command) { // each order is asked, too: his own he may change with less
        command.Visible = [] { return !KindsWithRight({dgOrders}, rlEditOwn).isEmpty(); };
        return ForChosen(command);
    };
    Tasks()->AddTaskButtons({AddAction(changes({"Zmień status...", "F6", {}, status, "flag"}), menu)});
    AddAction(changes({"Zmień status obiegu...", "Shift+F6", {}, circulation}), menu);
}

/// The two ways of a production order: materials leave the warehouse, products enter it.
void TFDBCZamowienia::AddProductionCommands()
{
    const QString menu = "Zlecenie produkcyjne";
    const auto realise = [this](TMagTyp direction) {
        Realise([=](const QString &order) { return RealizeOrderPositions(order, direction); });
    };
    const auto isProduction = [this] { return FList["rodzaj"]->AsInteger() == dkZlecenieProdukcyjne; };
    const auto isOpen = [=, this] { return isProduction() && IsAwaited(); };
    AddAction(WithDocument({.Caption = "Wydaj materiały (RW)",
                            .Key = "Alt+F9",
                            .Execute = [=] { realise(mtIssue); },
                            .Icon = "archive-remove",
                            .ForOne = true},
                           isOpen),
              menu);
    AddAction(WithDocument({.Caption = "Przyjmij wyroby (PW)",
                            .Key = "Shift+F9",
                            .Execute = [=] { realise(mtReceipt); },
                            .Icon = "archive-insert",
                            .ForOne = true},
                           isOpen),
              menu);
    AddAction(WithDocument({.Caption = "Wydaj materiały według receptur (RW)",
                            .Needs = {"receptury|poziom"},
                            .Execute = [this] { Realise(IssueMaterialsByRecipes); },
                            .Icon = "archive-remove",
                            .ForOne = true},
                           [this] {
                               const int kind = FList["rodzaj"]->AsInteger();
                               return (kind == dkZamowienieOdbiorcy || kind == dkZamowienieEksportowe) && IsAwaited();
                           }),
              menu);
    AddAction(WithDocument({.Caption = "Dokumenty realizujące zlecenie",
                            .Needs = {"Obroty_Towaru"},
                            .Execute =
                                [this] {
                                    static_cast<TDBPlacesZObrotyTowaru *>(TPlaces::Place(siObrotyTowaru))
                                        ->ShowForProductionOrder(FList.KeyValueAsString(), true);
                                },
                            .Icon = "view-list-details",
                            .Visible = [] { return TPlaces::CanOpen(siObrotyTowaru); }},
                           isProduction),
              menu);
}

void TFDBCZamowienia::AddRelatedCommands()
{
    const QString menu = "Powiązane";
    Tasks()->AddExtraButtons({
        AddAction(OpensCard("Karta kontrahenta", "view-pim-contacts", siKontrahent,
                            [this] { return FList["KontrGUID"]->AsString(); }),
                  menu),
        AddAction(OpensCard("Karta towaru z pozycji", "package", siTowary,
                            [this] {
                                return FList.Positions.HasRecords() ? FList.Positions["idntowr"]->AsString()
                                                                    : QString();
                            }),
                  menu),
        AddAction(WithDocument({.Caption = "Załączniki zamówienia",
                                .Key = "Ctrl+O",
                                .Execute = [this] { ShowAttachments("zmng", FList.KeyValueAsString()); },
                                .Icon = "mail-attachment",
                                .Visible = CanSeeAttachments}),
                  menu),
    });
    AddAction({.Caption = "Pokaż LOG systemowy dla tego zamówienia",
               .Execute = [this] { EventLog->ShowLog(siZamowienia, FList.KeyValueAsString()); },
               .Icon = "view-history",
               .Visible = [] { return EventLog != nullptr; },
               .Enabled = [this] { return FList.HasRecords(); }},
              menu);
}
