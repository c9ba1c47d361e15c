#include "FR_Vat.h"

#include <QVBoxLayout>

#include "C_VatRows.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "platform/data/Formats.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"

TFRVat::TFRVat(TVatRows &table, QWidget *owner) : QWidget(owner), FTable(table)
{
    const auto recalculable = [this] { return FTable.FollowsPositions && FTable.IsTyped(); };
    FView = new TFormView(
        Form{Grid(table.DS()).Lines(3),
             Row{Button("Edytuj tabelke VAT", [this] { EditElsewhere ? EditElsewhere() : BeginTyping(); })
                     .Visible([this] { return FShowsEditButton && FReadOnly; }),
                 Button("Przelicz tabelke ...", [this] { ActionPrzeliczTabelkeVatExecute(); })
                     .Visible(recalculable)
                     .Enabled([this] { return CanChange(); }),
                 Text("Edytowany przez użytkownika").Visible(recalculable)},
             Text([this] { return FTable.TakenAbove(); }).Visible([this] { return !FTable.TakenAbove().isEmpty(); })},
        this);
    auto *const layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(FView);

    auto *const grid = FView->findChild<TDBGridMT *>();
    if (auto *const list = qobject_cast<TGridList *>(grid))
        list->SetEmptyText("Dokument nie ma jeszcze kwot");
    grid->SetOption(dgNewItemRow, false);
    grid->SetOption(dgIndicator, false);
    grid->SetOption(dgFooter, true);
    grid->AllowDelete = false;
    grid->DisableDownKeyAppend = true;
    grid->Paper.LeadsDown = true; // the amounts beside it follow from it
    grid->SetAutoFitColWidths(true);
    grid->SetFooterRowCount(1);
    grid->OnFooterText = [this](TField *column, int) { return FooterText(*column); };

    connect(qApp, &QApplication::focusChanged, grid, [this, grid](const QWidget *before, const QWidget *now) {
        const bool comes = now == grid && before && before->window() == grid->window() && !grid->isAncestorOf(before);
        if (comes && !QGuiApplication::mouseButtons() && IsBesideSum())
            grid->HoldTyping("Wskaż stawkę, której dotyczy ta kwota.");
    });

    table.OfferAllRates(true);
    connect(&table, &TVatRows::TableChanged, this, &TFRVat::ShowColumns);
    connect(table.Header(), &TDataSet::AfterPost, this, &TFRVat::ShowColumns);
    connect(table.GetDataSet(), &TDataSet::AfterPost, FView, &TFormView::Refresh);
    ShowColumns();
}

void TFRVat::SetReadOnly(bool readOnly)
{
    if (readOnly == FReadOnly)
        return;
    FReadOnly = readOnly;
    FTable.OfferAllRates(!readOnly);
    ShowColumns();
}

void TFRVat::ShowEditButton(bool show)
{
    FShowsEditButton = show;
    FView->Refresh();
}

void TFRVat::BeginTyping()
{
    SetReadOnly(false);
    FView->FocusFirst();
    if (FTable.FollowsPositions && !FTable.GetDataSet()->Aggregate("Sum(Netto)").value<TDecimal>().IsZero())
        FView->findChild<TDBGridMT *>()->FocusFieldColumn("Vat");
}

void TFRVat::ActionPrzeliczTabelkeVatExecute()
{
    FTable.FollowPositionsAgain();
    if (FShowsEditButton)
        SetReadOnly(true);
}

QString TFRVat::FooterText(const TField &column) const
{
    if (column.DisplayFormat() != MoneyFormat)
        return column.IsText() ? "Razem" : "";
    return FormatNumber(MoneyFormat,
                        FTable.GetDataSet()->Aggregate("Sum(" + column.FieldName() + ")").value<TDecimal>());
}

/// Whoever comes back to a rate without a sum may mean the one that he has typed at another.
bool TFRVat::IsBesideSum() const
{
    return !FTable.FollowsPositions && FTable.IsActive() && FTable["Brutto"]->AsDecimal().IsZero() &&
           !FTable.GetDataSet()->Aggregate("Sum(Brutto)").value<TDecimal>().IsZero();
}

void TFRVat::ShowColumns()
{
    if (!FTable.IsActive() || DataSetIsEmpty(FTable.Header()))
        return;
    const TDataSet &header = *FTable.Header();
    const bool foreign = IntegerOrZero(header, "Waluta") != 0;
    const TField *const symbol = header.FindField("WalutaSymbol");
    const QString currency = "Waluta: " + (symbol ? symbol->AsString() : QString());
    QString zloty = "Kwoty w PLN";
    if (foreign)
        zloty += QString("    <Kurs: %1>").arg(FormatNumber("0.0000##", header["kurs"]->AsDecimal()));
    for (const QString name : {"Netto", "Vat", "Brutto"}) {
        TField *const home = FTable[name], *const inCurrency = FTable[name + "Wal"];
        home->SetDisplayLabel(zloty + '|' + name);
        home->SetReadOnly(FReadOnly);
        inCurrency->SetDisplayLabel(currency + '|' + name);
        inCurrency->SetReadOnly(FReadOnly);
        inCurrency->SetVisible(foreign);
    }
    auto *const grid = FView->findChild<TDBGridMT *>();
    grid->Paper.BeginsWith = foreign ? "NettoWal" : "Netto"; // as the paper has it
    if (std::exchange(FIsForeign, foreign) != foreign) {     // the sums are typed anew
        FTable.First();
        grid->BeginRow();
    }
    // The columns share what width there is, and would not ask for more when three are added.
    setMinimumWidth(fontMetrics().horizontalAdvance('0') * (foreign ? 86 : 50));
    FTable["Fixed"]->SetVisible(FTable.FollowsPositions && FTable.IsTyped());
    FView->Refresh();
}
