#include "F_Waluty.h"

#include "C_Waluty.h"
#include "D_Waluty.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDetailList.h"
#include "framework/props/IUser.h"
#include "platform/data/TSqlResult.h"
#include "shell/places/SysIds.h"

TLWalutyKursy::TLWalutyKursy(TShlWaluty &currencies) : TFDBCSlowniki(currencies), FCurrencies(currencies)
{
    TShlKursy &rates = currencies.Kursy;
    AddDetail(rates, "Historia kursów ...");
    findChild<TFDetailList *>()->OnGetCellParams = [&rates](TCellParams &cell) {
        rates.Dictionary().Cells(cell, *rates.GetDataSet());
    };
    const auto hasRates = [&currencies] { return currencies.KeyValue().toInt() != 0; };
    const auto hasRate = [hasRates, &rates] { return hasRates() && rates.HasRecords(); };
    const auto may = [](int level) { return [level] { return TPlaces::Place(siKursy)->GetLevel() >= level; }; };
    connect(findChild<TFDetailList *>()->GL(), &QAbstractItemView::activated, this, [this] { FEditRate->trigger(); });
    const auto modify = [&rates](TOpenMode mode) {
        return [&rates, mode] {
            const QVariantList chosen = mode == omDelete ? rates.ChosenKeys() : QVariantList{rates.KeyValue()};
            for (const QVariant &rate : mode == omNew ? QVariantList{QVariant()} : chosen)
                if (!TPlaces::Place(siKursy)->ModifyItem(rate, mode, QVariant::fromValue(rates.Whose())))
                    return;
        };
    };
    FNewRate = AddAction({.Caption = "Nowy kurs...",
                          .Key = "Ctrl+K",
                          .Execute = modify(omNew),
                          .Icon = "list-add",
                          .Visible = may(rlCreate),
                          .Enabled = hasRates});
    FEditRate = AddAction(
        {.Caption = "Edytuj kurs...", .Execute = modify(omEdit), .Icon = "document-edit", .Enabled = hasRate});
    FDeleteRate = AddAction({.Caption = "Usuń kurs",
                             .Execute = modify(omDelete),
                             .Icon = "edit-delete",
                             .Visible = may(rlDelete),
                             .Enabled = hasRate});
    AddAction({.Caption = "Przejdź do aktualnego kursu",
               .Execute = [this] { GoToCurrentRate(); },
               .Icon = "go-jump",
               .Enabled = hasRates});
    AddTables();
}

/// Most companies have one, and nothing to choose.
void TLWalutyKursy::AddTables()
{
    const auto rows = SqlWork->GetConnection()->Select("SELECT idn, nazwa FROM tabele_kursowe ORDER BY idn");
    if (rows->RowCount() < 2)
        return;
    auto *const tables = new QComboBox;
    for (int row = 0; row < rows->RowCount(); ++row)
        tables->addItem(rows->Value(row, "nazwa").toString(), rows->Value(row, "idn"));
    tables->setCurrentIndex(tables->findData(FCurrencies.GetTable()));
    tables->setFocusPolicy(Qt::TabFocus);
    ToolBar()->addSeparator();
    ToolBar()->addWidget(new QLabel("Tabelka kursów: "));
    ToolBar()->addWidget(tables);
    connect(tables, &QComboBox::activated, this,
            [this, tables] { FCurrencies.SetTable(tables->currentData().toInt()); });
}

bool TLWalutyKursy::IsAmongRates() const
{
    return findChild<TFDetailList *>()->isAncestorOf(focusWidget());
}

void TLWalutyKursy::DoNew()
{
    IsAmongRates() ? FNewRate->trigger() : TFDBCSlowniki::DoNew();
}

void TLWalutyKursy::DoEdit()
{
    IsAmongRates() ? FEditRate->trigger() : TFDBCSlowniki::DoEdit();
}

void TLWalutyKursy::DoDelete()
{
    IsAmongRates() ? FDeleteRate->trigger() : TFDBCSlowniki::DoDelete();
}

void TLWalutyKursy::GoToCurrentRate()
{
    const QDate yesterday = QDate::currentDate().addDays(-1);
    if (!FCurrencies.Kursy.Locate("data", yesterday) &&
        DWaluty->GetPreviousDayRate(FCurrencies["IDN"]->AsInteger(), FCurrencies.GetTable()))
        FCurrencies.Kursy.Locate("data", yesterday);
}
