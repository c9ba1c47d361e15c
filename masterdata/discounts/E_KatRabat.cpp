#include "E_KatRabat.h"

#include <QHeaderView>
#include <QPushButton>
#include <QTableWidget>

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLDataSet.h"

TEKatRabat::TEKatRabat(TShlTabRabat &table) : TFormDialog("Kategorie rabatu..."), FTable(table), FGrid(new QTableWidget)
{
    setObjectName("EKatRabat");
    FGrid->setSelectionMode(QAbstractItemView::SingleSelection);
    FGrid->setTabKeyNavigation(false);
    FGrid->horizontalHeader()->setSectionResizeMode(QHeaderView::ResizeToContents);
    FGrid->setMinimumSize(fontMetrics().averageCharWidth() * 90, fontMetrics().height() * 14);
    const auto showsInfo = [this] { return FShowsInfo; };
    SetForm(Form{Group("Matryca rabatów... ", Control(FGrid)),
                 Group("Cennik... ", Row{Shown("procent", "Wartość rabatu:").Width(9),
                                         Lookup("cennik", "Cennik:", Lookups::PriceClasses).Width(30).Required()}),
                 Input(FShowsInfo, "Pokaż zbiorcze informacje"),
                 Group("Kontrahenci i towary o danej klasie rabatowej.",
                       Text([this] { return CountOf(FContractors, "Kontrahentów: %1"); }),
                       Text([this] { return CountOf(FGoods, "Towarów: %1"); }))
                     .Visible(showsInfo)},
            ValuesOf(FTable.DS()));
    AddSideButton("Kopiuj kolumnę", [this] { CopyClass(FContractors, "Dodanie nowej klasy rabatowej kontrahenta"); });
    AddSideButton("Kopiuj wiersz", [this] { CopyClass(FGoods, "Dodanie nowej klasy rabatowej towaru"); });
    for (const auto &[caption, key, side, title] :
         {std::tuple("Lista kontrahentów", Qt::Key_F11, &FContractors, "Kontrahenci o klasie '%1'"),
          {"Lista towarów", Qt::Key_F12, &FGoods, "Towary o klasie \"%1\""}}) {
        const auto show = [this, side = side, title = title] { ShowMembers(*side, title); };
        AddSideButton(caption, show)->setToolTip(QKeySequence(key).toString());
        addAction(caption, QKeySequence(key), this, show);
    }
    AddButton("OK", mrOk);
    AddButton("Anuluj", mrCancel);
    connect(FGrid, &QTableWidget::currentCellChanged, this, [this](int row, int column) {
        LocateCell(row, column);
        View()->Refresh();
    });
    connect(FGrid, &QTableWidget::cellChanged, this, &TEKatRabat::CellEdited);
    // Discounts are typed down their column.
    connect(FGrid->itemDelegate(), &QAbstractItemDelegate::closeEditor, this, [this](QWidget *, auto hint) {
        if (hint == QAbstractItemDelegate::SubmitModelCache && FGrid->currentRow() + 1 < FGrid->rowCount())
            FGrid->setCurrentCell(FGrid->currentRow() + 1, FGrid->currentColumn());
    });
    BuildGrid();
}

void TEKatRabat::BuildGrid()
{
    const int row = qMax(0, FGrid->currentRow()), column = qMax(0, FGrid->currentColumn());
    for (TSide *const side : {&FGoods, &FContractors}) {
        side->Keys.clear();
        side->Names.clear();
        const auto classes = SqlWork->OpenQuery(
            {"SELECT idn, nazwa FROM klasyrabatowe WHERE typ = ? ORDER BY nazwa", QString(side->Type)});
        for (; !classes->Eof(); classes->Next()) {
            side->Keys += (*classes)["idn"]->AsInteger();
            side->Names += (*classes)["nazwa"]->AsString();
        }
    }
    const QSignalBlocker silent(FGrid);
    FGrid->setRowCount(FGoods.Keys.size());
    FGrid->setColumnCount(FContractors.Keys.size());
    FGrid->setVerticalHeaderLabels(FGoods.Names);
    FGrid->setHorizontalHeaderLabels(FContractors.Names);
    for (int r = 0; r < FGrid->rowCount(); ++r)
        for (int c = 0; c < FGrid->columnCount(); ++c) {
            auto *const cell = new QTableWidgetItem(LocateCell(r, c) ? FTable["procent"]->DisplayText() : QString());
            cell->setTextAlignment(Qt::AlignRight | Qt::AlignVCenter);
            FGrid->setItem(r, c, cell);
        }
    FGrid->setCurrentCell(row, column);
    LocateCell(row, column);
    View()->Refresh();
}

bool TEKatRabat::LocateCell(int row, int column)
{
    FTable.PostIfEditing();
    return FTable.LocatePair(FGoods.Keys.value(row, -1), FContractors.Keys.value(column, -1));
}

void TEKatRabat::CellEdited(int row, int column)
{
    if (!LocateCell(row, column))
        return;
    QTableWidgetItem *const cell = FGrid->item(row, column);
    const QString typed = cell->text().remove(u'%').trimmed();
    const auto percent = ParseNumber(typed);
    const bool sound = percent && *percent <= TDecimal(100);
    if (sound) {
        FTable.EditIfNeeded();
        FTable["procent"]->SetValue(QVariant::fromValue(*percent));
        FTable.Post();
    }
    {
        const QSignalBlocker silent(FGrid);
        cell->setText(FTable["procent"]->DisplayText());
    }
    if (!sound && !typed.isEmpty())
        DBScreenApp->ShowError(percent ? "Rabat nie może przekraczać 100%." : "Wartość nie jest liczbą");
}

int TEKatRabat::CurrentOf(const TSide &side) const
{
    return &side == &FGoods ? FGrid->currentRow() : FGrid->currentColumn();
}

void TEKatRabat::CopyClass(const TSide &side, const QString &caption)
{
    QString name;
    if (CurrentOf(side) < 0 || !DBScreenApp->InputQuery(caption, "Podaj nazwę klasy:", name))
        return;
    const int source = side.Keys[CurrentOf(side)];
    FTable.CopyDiscountClassValues(side.Type, source, FTable.AddDiscountClass(side.Type, name));
    BuildGrid();
}

TSqlText TEKatRabat::MembersOf(const TSide &side) const
{
    return " FROM " + TSqlText::Name(side.Table) +
           TSqlText(" K WHERE K.klasarabatowa = ? AND K.deleted = 0 AND ", side.Keys.value(CurrentOf(side), -1)) +
           (&side == &FContractors ? VisibleContractors("K") : InUsersGroups("K"));
}

QString TEKatRabat::CountOf(const TSide &side, const QString &text) const
{
    if (!FShowsInfo)
        return {};
    return side.Names.value(CurrentOf(side)) + " – " +
           text.arg(SqlWork->GetIntegerValue("SELECT COUNT(*)" + MembersOf(side)));
}

void TEKatRabat::ShowMembers(const TSide &side, const QString &caption)
{
    const auto members = SqlWork->OpenClientDataSet("SELECT Symbol, Nazwa" + MembersOf(side) + " ORDER BY Symbol");
    TDataSource source(nullptr, members.get());
    TFormDialog list(caption.arg(side.Names.value(CurrentOf(side))));
    list.SetForm(Form{
        Grid(&source, {Field("Symbol", "Symbol").Width(18), Field("Nazwa", "Nazwa").Width(60)}).Lines(16).ReadOnly()});
    list.AddButton("Zamknij", mrCancel);
    list.exec();
}

bool TEKatRabat::CanAccept()
{
    FGrid->setFocus(); // what is being typed into a cell is taken
    FTable.PostIfEditing();
    return FTable.ApplyChanges();
}

void TEKatRabat::reject()
{
    setProperty("typed", FTable.GetChangeCount() > 0 || FTable.IsEditing());
    TFormDialog::reject();
}

bool EditDiscountTable()
{
    SynchroniseDiscountTable();
    TShlTabRabat table;
    table.Reopen();
    return TEKatRabat(table).exec() == mrOk;
}
