#include "E_MultiCeny.h"

#include <QComboBox>
#include <QDockWidget>
#include <QHeaderView>
#include <QTreeWidget>
#include <QVBoxLayout>

#include "C_CenyRabaty.h"
#include "framework/data/Columns.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "platform/data/EachRow.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TTypedList.h"
#include "platform/forms/TypedRow.h"
#include "platform/forms/TypedWork.h"
#include "shell/places/SysIds.h"

static const char PriceKind[] = "czyzakup;klasa;waluta";

TEMultiCeny::TEMultiCeny(TShlEECeny &prices)
    : TEData("EMultiCeny"), FPrices(prices), FPanel(new QDockWidget(" Pokaż tylko...", this)),
      FSide(new QComboBox(this)), FGoods(new TTypedList<QTreeWidget>(this)), FShowsPanel(prices.Goods.size() != 1)
{
    if (!FPrices.HasRecords() && FPrices.Goods.size() != 1) // the first one is typed on the card of its goods
        FPrices.Permissions &= ~TShellPermissions(spInsert);
    SetSysId(siCeny);
    SetDisplayField("TowarNazwa");
    EnablePresent(vptDelete);
    AddAction({.Caption = "&Nalicz ceny",
               .Key = "F12",
               .Execute = [this] { ChargePrices(); },
               .Icon = "accessories-calculator",
               .Enabled = [this] { return CanModify() && IsPurchase(); }});
    AddAction({.Caption = "Pokaż lewy panel",
               .Execute = [this] { FPanel->setVisible(FShowsPanel = !FShowsPanel), ApplyGoodsFilter(); },
               .Icon = "view-filter",
               .Checked = [this] { return FShowsPanel; }});
    AddAction({.Caption = "Przelicznik aktywny",
               .Execute = [this] { FPrices.ConverterActive = !FPrices.ConverterActive; },
               .Icon = "view-refresh",
               .Checked = [this] { return FPrices.ConverterActive; }});
    QWidget *const menu = Menu("&Dane");
    for (const auto &[caption, order] : {std::pair("Sortuj towary po klasyfikacji", gcPath),
                                         {"Sortuj towary po symbolu", gcSymbol},
                                         {"Sortuj towary po dostawcy", gcSupplier}})
        TPersistForm::AddAction(
            {.Caption = caption,
             .Execute = [this, order = order] { FGoods->sortItems(FOrder = order, Qt::AscendingOrder); },
             .Enabled = [this] { return FShowsPanel; },
             .Checked = [this, order = order] { return FOrder == order; }},
            menu);
    TPersistForm::AddAction({.Caption = "&1 Panel lewy",
                             .Key = "Alt+1",
                             .Execute = [this] { FGoods->setFocus(); },
                             .Enabled = [this] { return FShowsPanel; }},
                            menu);
    TPersistForm::AddAction({.Caption = "&2 Lista główna",
                             .Key = "Alt+2",
                             .Execute =
                                 [this] {
                                     if (EndSearches(*this))
                                         Tables().first()->setFocus();
                                 }},
                            menu);
    BuildLeftPanel();
    FPanel->setVisible(FShowsPanel);
    ListGoods();
}

void TEMultiCeny::ListGoods()
{
    FGoods->setHeaderLabels({"Symbol", "Towar", "", ""});
    FGoods->header()->setSectionResizeMode(gcSymbol, QHeaderView::ResizeToContents);
    FGoods->setRootIsDecorated(false);
    FGoods->setUniformRowHeights(true);
    FGoods->hideColumn(gcPath);
    FGoods->hideColumn(gcSupplier);
    QString last;
    ReadEachRow(*FPrices.GetDataSet(), [&] {
        const QString goods = FPrices["idntowr"]->AsString(), symbol = FPrices["TowarSymbol"]->AsString();
        if (std::exchange(last, goods) != goods)
            (new QTreeWidgetItem(FGoods, {symbol, FPrices["TowarNazwa"]->AsString(),
                                          FPrices["treenode"]->AsString() + ' ' + symbol,
                                          FPrices["DostawcaSymb"]->AsString() + ' ' + symbol}))
                ->setData(gcSymbol, Qt::UserRole, goods);
    });
    auto *const all =
        new QTreeWidgetItem({QString(), QString(" <Wszystkie towary> (%1) ").arg(FGoods->topLevelItemCount())});
    FGoods->insertTopLevelItem(0, all);
    FGoods->setCurrentItem(FShown = all);
    connect(FGoods, &QTreeWidget::currentItemChanged, this, [this] {
        TDataSet &rows = *FPrices.GetDataSet();
        const bool isTyped = FBegun.isValid() || rows.IsEditing() || rows.UpdateStatus() != usUnmodified;
        const QVariant begun = FBegun.isValid() ? FBegun : KindOfPrice();
        ApplyGoodsFilter();
        FBegun = QVariant();
        if (begun.isValid() && rows.Locate(PriceKind, begun)) // the paper has the same prices of all goods
            return;
        GoToSalePrice();
        if (!isTyped || !FPrices.HasRecords())
            return;
        const QScopedValueRollback asTheLast(FPrices.NewKind, begun.toList()); // these goods have none of it yet
        rows.Append();
    });
}

/// What no goods on the left begin with may have been a price.
bool TEMultiCeny::ApplyUpdates()
{
    return EndSearches(*FPanel) && TEData::ApplyUpdates();
}

QVariant TEMultiCeny::KindOfPrice() const
{
    return FPrices.HasRecords() ? FPrices.GetDataSet()->FieldValues(PriceKind) : QVariant();
}

/// Some goods have a purchase price before it: who types new prices from a list types the same one for all.
void TEMultiCeny::GoToSalePrice()
{
    FPrices.First();
    FPrices.GetDataSet()->Locate("czyzakup", 0);
}

void TEMultiCeny::BuildLeftPanel()
{
    auto *const body = new QWidget;
    auto *const layout = new QVBoxLayout(body);
    layout->addWidget(FSide);
    layout->addWidget(FGoods);
    FSide->addItem("Pokaż wszystkie");
    FSide->addItem("Pokaż ceny zakupu", 1);
    FSide->addItem("Pokaż ceny sprzedaży", 0);
    connect(FSide, &QComboBox::currentIndexChanged, this, &TEMultiCeny::ApplyGoodsFilter);
    FPanel->setObjectName("PanelLewy");
    FPanel->setFeatures(QDockWidget::NoDockWidgetFeatures);
    FPanel->setWidget(body);
    addDockWidget(Qt::LeftDockWidgetArea, FPanel);
}

void TEMultiCeny::AfterFormShow()
{
    TEData::AfterFormShow();
    FPanel->setVisible(FShowsPanel);
    FPrices.GetDataSet()->SetIndexFieldNames({}); // as they stand on paper, however others were sorted
    GoToSalePrice();
    connect(View(), &TFormView::Changed, this, &TEMultiCeny::NoteBegun);
}

void TEMultiCeny::NoteBegun()
{
    if (!FBegun.isValid())
        FBegun = KindOfPrice();
}

QString TEMultiCeny::WantedField() const
{
    return FPrices.HasRecords() ? "cena" : "";
}

void TEMultiCeny::ApplyGoodsFilter()
{
    // A price that is refused stays, and so does the mark on its goods.
    auto refused = qScopeGuard([this] {
        Later(FGoods, [this] {
            const QSignalBlocker quietly(FGoods);
            FGoods->setCurrentItem(FShown);
        });
    });
    if (IsNewAndEmpty(FPrices.GetDataSet()) && !View()->IsTyping())
        FPrices.GetDataSet()->Cancel();
    FPrices.PostIfEditing();
    refused.dismiss();
    FShown = FGoods->currentItem();
    QStringList conditions;
    if (const QTreeWidgetItem *const goods = FGoods->currentItem();
        goods && goods->data(gcSymbol, Qt::UserRole).isValid())
        conditions +=
            QString("(idntowr = '%1')").arg(goods->data(gcSymbol, Qt::UserRole).toString().replace("'", "''"));
    if (FSide->currentData().isValid())
        conditions += QString("(czyzakup = %1)").arg(FSide->currentData().toInt());
    FPrices.GetDataSet()->SetFilter(conditions.join(" and "));
    FPrices.GetDataSet()->SetFiltered(FShowsPanel && !conditions.isEmpty());
    View()->Refresh();
}

bool TEMultiCeny::IsPurchase() const
{
    return FPrices.HasRecords() && FPrices["czyzakup"]->AsBoolean();
}

bool TEMultiCeny::ShowsOneGoods() const
{
    return FGoods->topLevelItemCount() <= 2 || (FShowsPanel && FShown->data(gcSymbol, Qt::UserRole).isValid());
}

/// Whoever types new sale prices of several goods has no purchase prices on his paper, and the other way round.
bool TEMultiCeny::CanShow(const TDataSet &rows, int place) const
{
    return ShowsOneGoods() || rows.ValueAt(place, FPrices["czyzakup"]).toBool() == IsPurchase();
}

/// Behind a first purchase price only he knows whether the sale prices of the same goods follow, if there are any. And
/// whoever has been led past one, and goes on without a value, may have counted it.
void TEMultiCeny::Navigate(TNavigate where)
{
    const bool isFirst = IsPurchase() && !FWasPurchase;
    const bool hasTyped = !View()->TypedFields().isEmpty(), isMiscounted = FIsLedPast && !hasTyped && where == nvNext;
    const int place = FPrices.GetDataSet()->RecNo();
    FWasPurchase = IsPurchase();
    TEData::Navigate(where);
    const int steps = qAbs(FPrices.GetDataSet()->RecNo() - place);
    FIsLedPast = isMiscounted || (hasTyped && where == nvNext && steps > 1);
    if ((isFirst && steps > 1) || isMiscounted)
        View()->HoldTyping(true);
}

TFormElement TEMultiCeny::PriceFields()
{
    const auto sale = [this] { return !IsPurchase(); };
    const auto promotions = [] { return PromotionsActive(); };
    return Group("Cena",
                 Row{Field("czyzakup", "&Typ:").Choices(TChoices{{0, "cena sprzedaży"}, {1, "cena zakupu"}}),
                     Lookup("klasa", "Klasa cenowa", Lookups::PriceClasses)
                         .Width(22)
                         .Enabled(sale)
                         .Choose(FromPlace(siKlasyCen, "klasa", "Wybierz klasę"), "Wybierz klasę"),
                     Lookup("waluta", "Waluta", Lookups::Currencies)
                         .Width(6)
                         .Choose(FromPlace(siWaluty, "waluta", "Wybierz walutę"), "Wybierz walutę")},
                 Row{Field("cena", "&Cena").Width(11), Field("marza_calc", "Marża").Width(8).Enabled(sale),
                     Field("narzut_calc", "Narzut").Width(11).Enabled(sale)},
                 Row{Field("Cena_promocyjna", "Cena promocyjna").Width(11).Enabled(sale),
                     Field("marza_promocja", "Marża").Width(8).Enabled(sale).Visible(promotions),
                     Field("narzut_promocja", "Narzut").Width(11).Enabled(sale).Visible(promotions)},
                 Row{Field("waznoscod", "W&ażna od..."), Field("waznoscdo", "do..."),
                     Field("wsp", "Współczynnik:").Width(11).Enabled(sale)},
                 Shown("cenazkpnet", "Ost.cena zakupu:").Format(MoneyFormat), Text([this] {
                     return ShowsOneGoods() ? QString()
                                            : QString("Ctrl+↓ prowadzi do następnej ceny %1, a ceny %2 pomija.")
                                                  .arg(IsPurchase() ? "zakupu" : "sprzedaży",
                                                       IsPurchase() ? "sprzedaży" : "zakupu");
                 }));
}

void TEMultiCeny::Describe(TEditorPages &pages)
{
    pages.Page("Dane ogólne", Grid(DS()).ReadOnly(), PriceFields().Enabled([this] { return FPrices.HasRecords(); }));
}

void TEMultiCeny::DoNew()
{
    if (!EndSearches(*this) || !GiveWayToNew()) // it is the price of the goods that were sought
        return;
    FPrices.Append();
    View()->Refresh();
    View()->GoTo("klasa");
}

void TEMultiCeny::DoDelete()
{
    if (!FPrices.HasRecords())
        return;
    const QVariant kind = FBegun.isValid() ? FBegun : KindOfPrice();
    const QString name = FPrices[IsPurchase() ? "TypStr" : "KlasaStr"]->AsString();
    if (!FPrices.ConfirmDelete(
            QString("Czy chcesz usunąć tę pozycję?\n\n\"%1: %2\"").arg(FPrices["TowarSymbol"]->AsString(), name)))
        return;
    FBegun = kind;
}

void TEMultiCeny::ChargePrices()
{
    if (HasChanges() &&
        !(DBScreenApp->AskYesNo("Ceny nalicza się z zapisanego cennika. Czy zapisać zmiany?") && ApplyUpdates()))
        return;
    const QList<int> classes = ChooseSalePriceClasses();
    if (classes.isEmpty())
        return;
    const bool finished = WriteSalePrices(FPrices["TowarNazwa"]->AsString(), FPrices["idntowr"]->AsString(),
                                          FPrices["waluta"]->AsInteger(), classes);
    FPrices.CloseReopenKeepPosition();
    if (finished)
        DBScreenApp->ShowInfo("Ceny Naliczone\n\nCennik jest już zapisany.");
}
