#include "E_CorrectedPositions.h"

#include <QStatusBar>

#include "documents/engine/C_ShlOperacje.h"
#include "documents/engine/C_SubOperPozycje.h"
#include "documents/positions/E_KeltUwagi.h"
#include "documents/positions/E_Positions.h"
#include "documents/positions/G_PositionKeys.h"
#include "documents/turnover/C_PlacesZObrotyTowaru.h"
#include "documents/values/C_PositionFields.h"
#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedRow.h"
#include "shell/places/SysIds.h"

TECorrectedPositions::TECorrectedPositions(const QString &name, const QString &title, TShlOperacje &changes,
                                           const TDataSet &header, const TCorrectionNames &names)
    : TEData(name), FTitle(title), FPositions(changes), FHeader(header), FNames(names)
{
    SetSysId(siSprzedaz);
    OwnsUpdates = CanAppend = false;
    ShowPresent(vprNew, false);
    EnablePresent(vptDelete);
    resize(QSize(88, 44) * fontMetrics().height()); // as far as the screen allows
    RenameSaveCommands(*this);
}

TECorrectedPositions::~TECorrectedPositions()
{
    DS()->disconnect(this);
    if (TField *const quantity = DataSet()->FindField(FNames.Is("ilosc")))
        quantity->OnSetText = FTakesQuantity;
}

TGridList &TECorrectedPositions::GL() const
{
    return *Tables().first()->GL();
}

const TDocKindRec &TECorrectedPositions::Kind() const
{
    return DocKinds(FHeader["rodzaj"]->AsInteger());
}

bool TECorrectedPositions::HasPosition() const
{
    return CanModify() && FPositions.HasRecords();
}

// What is seen

void TECorrectedPositions::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle(FTitle);
}

std::vector<TFormElement> TECorrectedPositions::Columns(bool foreignCurrency) const
{
    std::vector<TFormElement> columns =
        CorrectionColumns(*FPositions.GetDataSet(), FNames, foreignCurrency, SeesPricesOf(Kind()));
    for (TFormElement &column : columns)
        column.P.InTable.ImmediatePost = true; // all else follows, and Esc takes back nothing that was entered
    return columns;
}

TFormElement TECorrectedPositions::Sums() const
{
    const auto text = [this] {
        const TTotal total = Total();
        const auto money = [](const TDecimal &amount) { return FormatNumber(MoneyFormat, amount); };
        return QString("Zmiana netto: %1      VAT: %2      brutto: %3")
            .arg(money(total.Net), money(total.Vat), money(total.Gross));
    };
    return Text(text).Heading().Visible([this] { return SeesPricesOf(Kind()); });
}

TFormElement TECorrectedPositions::WayOfCalculating() const
{
    return Field(FNames.Is("Rodzaj_Przeliczenia"), "Rodzaj przeliczenia:").Choices(CorrectionModes).Visible([this] {
        return Kind().Group != dgWarehouse;
    });
}

void TECorrectedPositions::AfterFormShow()
{
    TEData::AfterFormShow();
    statusBar()->hide();
    GL().SetFooterRowCount(0);
    GL().Paper.LeadsDown = true;                       // all rows are there, and what changes is the same in each
    GL().Paper.EnterStays = true;                      // the field below reckons the row in another way
    GL().Paper.TabStays = Kind().Group == dgWarehouse; // whoever types a price finds none to change
    // As positions are typed. A price that one row doesn't take is not its discount.
    const int price = GL().ColumnIndexOfField(FNames.Is(FigureOfMost(*DataSet(), FNames.Is("Rodzaj_Przeliczenia")))),
              discount = GL().ColumnIndexOfField(FNames.Is("rabat"));
    QStringList followed{GL().Model()->Column(GL().ColumnIndexOfField(FNames.Is("ilosc"))).Name};
    for (const int column : {price, discount})
        if (price >= 0 && column >= price)
            followed += GL().Model()->Column(column).Name;
    if (Kind().Group != dgWarehouse)
        GL().Paper.Followed = followed;
    TField &quantity = *FPositions[FNames.Is("ilosc")];
    FTakesQuantity = quantity.OnSetText;
    quantity.OnSetText = [this](TField *field, const QString &text) {
        if (IsPriceAbove(text))
            return;
        const QScopedValueRollback usual(field->OnSetText, FTakesQuantity);
        field->SetText(text);
    };
    GL().Model()->OnGetCellParams = [this](TCellParams &cell) {
        const QString name = cell.Field->FieldName();
        // What it was is called by the same name, with something before it or behind.
        const bool tellsWhatWas = name.startsWith(u"b_") || name.endsWith(u"_Bylo", Qt::CaseInsensitive);
        cell.Bold = IsChanged() && !tellsWhatWas;
    };
    connect(DS(), &TDataSource::DataChange, this, [this] {
        LockColumns();
        View()->Refresh();
    });
    LockColumns();
    GL().FocusFieldColumn(FNames.Is("ilosc"));
}

/// Enter has led him down, and he may have typed the price that stands beside the quantity above.
bool TECorrectedPositions::IsPriceAbove(const QString &text)
{
    const TField &quantity = *FPositions[FNames.Is("ilosc")];
    const QPersistentModelIndex here = GL().currentIndex();
    const int column = GL().ColumnIndexOfField(GL().Paper.Followed.value(1));
    const QPersistentModelIndex price = GL().RowBeside(here, -1).siblingAtColumn(column);
    const TDecimal typed = NumberTypedInto(quantity, text);
    if (FHasQuantitiesAlone || column < 0 || !price.isValid() || GL().TypedDown().Rows < 2 ||
        GL().Model()->FieldAt(here.column()) != &quantity || IsNear(typed, quantity.AsDecimal()) ||
        !IsNear(typed, ToDecimal(price.data(Qt::EditRole)).value_or(0)))
        return false;
    const TModalResult answer = AskWhichFigure(text, price, here, false, FNames.Is("towrsymb"));
    FHasQuantitiesAlone = answer == mrNo;
    if (answer == mrYes)
        Later(this, [this, here, price, text] { // then he goes on where he was
            GL().HoldTyping({});                // behind the last row
            GL().setCurrentIndex(price);
            if (!GL().TypeIn(text))
                TellUnplaced(GL(), text);
            else if (!GL().FinishCell())
                return;
            GL().setCurrentIndex(here);
            GL().TypeDown(true);
        });
    else if (answer == mrCancel)
        TellUnplaced(GL(), text);
    return answer != mrNo;
}

void TECorrectedPositions::LockColumns()
{
    QStringList free;
    if (CanBeTyped()) {
        free += "ilosc";
        if (Kind().Group != dgWarehouse)
            free += QStringList{"rabat", "idnvat", "pkwiu", "towrnazwa", "kurs"} + EditableFigures();
    }
    for (const char *const name : {"ilosc", "rabat", "idnvat", "pkwiu", "towrnazwa", "kurs", "cenanet", "cenabrt",
                                   "wartnetWal", "wartnet", "wartvat", "wartbrt", "CenaNetWalzRab"})
        GL().DisableColumnEdit(FNames.Is(name), !free.contains(name));
}

bool TECorrectedPositions::CloseQuery()
{
    if (!View()->TakeOver())
        return false;
    GL().TellGivenUp();
    FPositions.PostIfEditing();
    return true;
}

// Commands

void TECorrectedPositions::AddPositionCommands()
{
    const auto hasPosition = [this] { return HasPosition(); };
    AddAction({.Caption = "Dodaj uwagi i uwagi2",
               .Key = "Ctrl+W",
               .Execute = [this] { EditNotes(); },
               .Icon = "note-new",
               .Enabled = hasPosition});
    AddAction({.Caption = "Podłącz dostawę",
               .Execute = [this] { ConnectDelivery(); },
               .Icon = "link",
               .Visible = [this] { return Kind().StockDir != sdNone; },
               .Enabled = [this] { return HasPosition() && IssuesMore(); }});
    const auto enterQuantity = [this] {
        TDBPlacesTowary::EnterQuantityInAuxUnit(&GL(), FPositions[FNames.Is("idntowr")]->Value(),
                                                FPositions[FNames.Is("ilosc")]);
    };
    TPersistForm::AddAction({.Caption = "Ilość w jednostce pomocniczej",
                             .Key = "Alt+Down",
                             .Execute = enterQuantity,
                             .Enabled = hasPosition},
                            Menu("P&ozycje"));
}

void TECorrectedPositions::EditNotes()
{
    const QString first = FNames.Is("uwagi"), second = FNames.Is("uwagi2");
    QString note = FPositions[first]->AsString(), more = FPositions[second]->AsString();
    if (!EditPositionNotes(note, more))
        return;
    FPositions.Set(first, note);
    if (PositionsHaveSecondNote())
        FPositions.Set(second, more);
    FPositions.PostIfEditing();
}

void TECorrectedPositions::ConnectDelivery()
{
    FPositions.PostIfEditing();
    const int warehouse = std::max(FHeader["domagazynu"]->AsInteger(), FHeader["zmagazynu"]->AsInteger());
    QString delivery = Delivery(), goods = FPositions[FNames.Is("idntowr")]->AsString();
    TDecimal all;
    if (TDBPlacesZObrotyTowaru::ChooseDeliveryForIssue(warehouse, delivery, all, dkFaktura, goods, "Podłącz dostawę"))
        SetDelivery(delivery);
}
