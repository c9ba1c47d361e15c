#include "F_Waluty.h"

#include "D_Waluty.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TSqlResult.h"
#include "shell/places/SysIds.h"

TLWalutyKursy::TLWalutyKursy() : TFDBCSlowniki(DWaluty->ShlWaluty)
{
    AddDetail(DWaluty->ShlKursy, "Historia kursów ...");
    const auto hasRates = [] { return DWaluty->ShlWaluty.HasRecords() && DWaluty->ShlWaluty["IDN"]->AsInteger() != 0; };
    const auto rate = [](TOpenMode mode) { return [mode] { TPlaces::Place(siKursy)->ModifyItem({}, mode); }; };
    AddAction(
        {.Caption = "Nowy kurs...", .Key = "Ctrl+K", .Execute = rate(omNew), .Icon = "list-add", .Enabled = hasRates});
    AddAction({.Caption = "Edytuj kurs...", .Execute = rate(omEdit), .Icon = "document-edit", .Enabled = [hasRates] {
                   return hasRates() && DWaluty->ShlKursy.HasRecords();
               }});
    AddAction({.Caption = "Usuń kurs", .Execute = rate(omDelete), .Icon = "edit-delete", .Enabled = [hasRates] {
                   return hasRates() && DWaluty->ShlKursy.HasRecords();
               }});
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
    tables->setCurrentIndex(tables->findData(DWaluty->ShlWaluty.GetTable()));
    tables->setFocusPolicy(Qt::TabFocus);
    ToolBar()->addSeparator();
    ToolBar()->addWidget(new QLabel("Tabelka kursów: "));
    ToolBar()->addWidget(tables);
    connect(tables, &QComboBox::activated, this,
            [tables] { DWaluty->ShlWaluty.SetTable(tables->currentData().toInt()); });
}

void TLWalutyKursy::GoToCurrentRate()
{
    const TShlWaluty &currencies = DWaluty->ShlWaluty;
    const QDate yesterday = QDate::currentDate().addDays(-1);
    if (!DWaluty->ShlKursy.Locate("data", yesterday) &&
        DWaluty->GetPreviousDayRate(currencies["IDN"]->AsInteger(), currencies.GetTable()))
        DWaluty->ShlKursy.Locate("data", yesterday);
}
