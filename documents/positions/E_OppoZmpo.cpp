#include "E_OppoZmpo.h"

#include <QMenuBar>
#include <QStatusBar>

#include "C_CollectorsEvid.h"
#include "C_PositionColumns.h"
#include "C_TypedGoods.h"
#include "E_HistCenZakupOferta.h"
#include "E_ZmpoToOsoba.h"
#include "FR_GoodsPanels.h"
#include "FR_LinkedOrders.h"
#include "G_PositionKeys.h"
#include "documents/engine/C_NgPo.h"
#include "documents/guards/C_SeenPrices.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/stock/D_OperDelta.h"
#include "documents/turnover/C_PlacesZObrotyTowaru.h"
#include "documents/turnover/C_PlacesZObrotyZamowien.h"
#include "documents/turnover/C_ZObrotyZamowien.h"
#include "documents/values/C_PositionFields.h"
#include "documents/vat/C_ShellVatTable.h"
#include "documents/vat/D_VatRates.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TUpodobania.h"
#include "masterdata/contractors/C_TradeTerms.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/prices/C_PriceFloor.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"

static const TSetting<bool> LimitOnRWNeedsRight("", "PrzekroczIlosciZeZlecProdNaDokRW", false);

static const char PanelsShown[] = "StanTowaruWMag_dolny";

void ShowOppoZmpo(TINgPoCOM &document, const QString &columns)
{
    TEOppoZmpo(document, columns).OpenRecord(*document.GetPoShell());
}

TEOppoZmpo::TEOppoZmpo(TINgPoCOM &document, const QString &columns)
    : TEData("EOppoZmpo"), FDocument(document), FColumns(columns), FPosition(document), FMany(document, FPosition),
      FLook(std::make_unique<TUpodobania>(2201, "FGLTowrPoPC1"))
{
    const int kind = document.Kind().Kind;
    SetSysId(!FPosition.IsOrder() ? siSprzedaz : kind == dkZlecenieProdukcyjne ? siStatusZlecProd : siEdycjaZamowien);
    SetStoredId(QString("TEOppoZmpo_rodzaj_%1").arg(kind) + (document.IsForeignCurrency() ? "_waluta" : ""));
    OwnsUpdates = false;
    resize(QSize(88, 48) * fontMetrics().height()); // as far as the screen allows
    EnablePresent(vptDelete);
    if (ProfileStore)
        ProfileStore->LoadStored(*FLook);
    FShowsPanels = FLook->ReadBool(PanelsShown, true);
    FMayRaiseLimit = kind != dkRW || !LimitOnRWNeedsRight() || User->HasRight("PrzekroczIlosciZeZlecProdNaDokRW");
    RenameSaveCommands(*this);
    AddGoodsCommands();
    AddPositionCommands();
    AddDocumentCommands();
    AddManyCommands();
    AddOrderCommands();
    AddViewCommands();
}

TEOppoZmpo::~TEOppoZmpo()
{
    DS()->disconnect(this);
    for (const QString &name : std::as_const(FTakenFields))
        (*this)[name]->OnSetText = {};
}

TGridList &TEOppoZmpo::GL() const
{
    return *Tables().first()->GL();
}

bool TEOppoZmpo::IsStockTaking() const
{
    return FDocument.Kind().IsOneOf({dkInwentaryzacja, dkNadwyzka, dkNiedobor});
}

bool TEOppoZmpo::IsDeliveryDifference() const
{
    return ::IsDeliveryDifference(FDocument.Kind());
}

// What is seen

void TEOppoZmpo::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle("Pozycje dokumentu");
}

void TEOppoZmpo::PrepareRecord(const QVariant &, TEditMode)
{
    FOpenedAt = FDocument.GetPoDataSet()->SavePoint();
    if (DefaultRecalcMode(*FDocument.GetNgDataSet(), *FDocument.GetPoDataSet()) == rmGrossPrice)
        FColumns.replace("cenanet;", "cenanet;cenabrt;");
    ShowPositionColumns(static_cast<TJClientDataSet &>(*FDocument.GetPoDataSet()),
                        IsStockTaking() ? StockTakingColumns : FColumns, FDocument.IsForeignCurrency(),
                        SeesPricesOf(FDocument.Kind()));
}

void TEOppoZmpo::Describe(TEditorPages &pages)
{
    pages.Head = {Text([this] { return ContractorText(); }).Heading()};
    pages.Page(IsStockTaking() ? "Inwentaryzacja" : "&2 Pozycje dokumentu", Column{Grid(DS()).Lines(7)},
               Text([this] { return SumsText(); }).Heading().Visible([this] {
                   return FShowsSums && SeesPricesOf(FDocument.Kind());
               }),
               PositionTerms().Visible([this] { return FShowsTerms; }),
               Column{Control(GoodsPanels())}.Visible([this] { return FShowsPanels; }));
}

TFormElement TEOppoZmpo::PositionTerms()
{
    TChoices modes;
    for (const QString &name : RecalcModeNames)
        modes.append({int(modes.size()), name});
    const int kind = FDocument.Kind().Kind;
    const auto is = [](bool shown) { return [shown] { return shown; }; };
    const auto isFree = [this] { return FPosition.HasGoods() && !FPosition.IsInvoiced(); };
    return Row{
        Lookup("idncennik", "&Cennik: ", Lookups::PriceClasses)
            .Width(20)
            .OnChange([this] { FPosition.TakePriceOfClass(); })
            .Visible(is(!IsDeliveryDifference()))
            .Enabled(isFree),
        Field("Rodzaj_Przeliczenia", "Rodzaj przeliczenia:").Choices(modes).Enabled(isFree),
        Field("TypSymbolow", "Symbole:").Choices(KindsOfSymbols).Enabled(isFree),
        Field("St_Zakup", "Zakup nowego środka").As(ekCheck).Optional().Visible(is(kind == 75)),
        Field("MagTyp", "-> PW").As(ekCheck).Marks("0", "2").Optional().Visible(is(kind == dkZlecenieProdukcyjne)),
        Field("RealizacjaInfo", "Realizacja:").As(ekText).Width(24).Optional().Visible(is(FPosition.IsOrder())),
        Field("kreuj_instancje", "Kreuj instancje")
            .As(ekCheck)
            .Optional()
            .Visible(is(FDocument.Kind().StockDir == sdReceipt))
            .Enabled(isFree)};
}

QWidget *TEOppoZmpo::GoodsPanels()
{
    auto *const stock = new TFGLTowrPo(FPosition.Warehouse());
    auto *const prices = new TFGLTowrCennik;
    if (FDocument.Kind().Group == dgOrders)
        stock->ShowPackaging(FDocument.Kind().IsOneOf({dkZamowienieDoDostawcy, dkZamowienieImportowe}));
    FPanels = new TFRDP;
    FPanels->AddPanel(stock, "Stan w magazynach");
    FPanels->AddPanel(prices, "Ceny towaru/usługi");
    if (QWidget *const orders = FPosition.IsOrder() ? nullptr : TFGLZmPoSynch::Of(*DataSet()))
        FPanels->AddPanel(orders, "Panel zamówień powiązanych");
    FPanels->SetPresentMode(TFRDP::TPresentMode(FLook->ReadInteger("PresentMode")));
    FPanels->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    FPanels->setFixedHeight(fontMetrics().height() * 10);
    auto *const listener = new TBxMasterDataListener(this, DS(), "idntowr");
    listener->AddListenerFrame<TFGLGoods>(stock);
    listener->AddListenerFrame<TFGLGoods>(prices);
    return FPanels;
}

QString TEOppoZmpo::ContractorText() const
{
    QStringList parts{FDocument.Kind().Name, FDocument["kontrnazwa"]->AsString(), FDocument["kontradres"]->AsString()};
    if (FDocument.IsForeignCurrency())
        parts += "ceny w " + LookupText(Lookups::Currencies, FDocument["Waluta"]->Value());
    if (const TField *const temporary = FDocument.FindField("tymczasowa"); temporary && temporary->AsInteger())
        parts += "Oper. Tymczasowa";
    parts.removeAll({});
    return parts.join("  ·  ");
}

/// As the document will have them: its VAT is that of each rate's sum.
QString TEOppoZmpo::SumsText() const
{
    const TDataSet &rows = *FDocument.GetPoDataSet();
    const TVatRow total =
        VatTotals(VatTableOf(SumPositions(rows), VatFromGross(*FDocument.GetNgDataSet()), VatRateOfIdnVat));
    const auto money = [](const TDecimal &amount) { return FormatNumber(MoneyFormat, amount); };
    QStringList sums{"Netto: " + money(total.Home.Net), "VAT: " + money(total.Home.Vat),
                     "Brutto: " + money(total.Home.Gross)};
    if (FDocument.IsForeignCurrency())
        sums += "Netto w walucie: " + money(total.InCurrency.Net);
    const TField *const weights = rows.FindField("waga");
    TDecimal weight;
    for (int row = 0; weights && row < rows.RecordCount(); ++row)
        weight += ToDecimal(rows.ValueAt(row, weights)).value_or(0);
    if (weight != 0)
        sums += "Waga: " + FormatWeightText(weight);
    return sums.join("      ");
}

void TEOppoZmpo::AfterFormShow()
{
    TEData::AfterFormShow();

    statusBar()->hide();
    auto *const keys = new QLabel(
        IsReadOnly() ? "Tylko do odczytu     Esc: wróć do nagłówka"
                     : "Wpisz symbol, nazwę lub kod kreskowy     Enter: dalej     ↓: następna "
                       "pozycja     Alt+F: lista towarów     Ctrl+Del: usuń     Enter w pustej pozycji: koniec");
    keys->setForegroundRole(QPalette::PlaceholderText);
    keys->setMargin(fontMetrics().height() / 4);
    centralWidget()->layout()->addWidget(keys);
    SetUpGrid();
    if (CanModify() && DataSet()->IsEmpty())
        FKeys->NewPosition();
    GL().FocusFieldColumn("towrsymb");
}

// The table

void TEOppoZmpo::SetUpGrid()
{
    TCardTable &table = *Tables().first();
    FKeys = std::make_unique<TPositionKeys>(GL(), FPosition);
    FKeys->Finished = [this] { Later(this, [this] { ApplyAndClose(); }); };
    table.OnGetCellParams = [this](TCellParams &cell) { Paint(cell); };

    TDataSetModel &model = *GL().Model();
    model.OnDescribe = [this, usual = model.OnDescribe](TElementProps &column, const TField &field) {
        usual(column, field);
        DescribeColumn(column);
    };
    GL().SetColumns({});
    GL().SetFooterRowCount(0);

    const auto number = [](const QString &text) { return ReadTyped(text, ekNumber).value<TDecimal>(); };
    TakeTextsOf("IleOpakowan", [=, this](const QString &text) {
        FDocument.Pozycje().QuantityFromPackages(ReadTyped(text, ekInteger).toInt());
    });
    TakeTextsOf("IloscJednPom",
                [=, this](const QString &text) { FDocument.Pozycje().QuantityFromAuxUnits(number(text)); });
    // For who leaves the cell by the mouse; Enter also searches.
    TakeTextsOf("towrsymb", [this](const QString &text) {
        if (text.trimmed().isEmpty() || text == FPosition.Value("towrsymb"))
            return;
        const QString goods = GoodsOfCode(text);
        if (goods.isEmpty())
            throw EError("Nie ma towaru o takim symbolu. Naciśnij Enter, aby go poszukać.");
        FPosition.SetGoods(goods);
    });
    FSumsChanged.setSingleShot(true);
    FSumsChanged.callOnTimeout(View(), &TFormView::Refresh);
    connect(DS(), &TDataSource::DataChange, this, &TEOppoZmpo::PositionChanged);
    connect(DataSet(), &TDataSet::AfterPost, this, &TEOppoZmpo::PositionPosted);
    connect(&model, &QAbstractItemModel::modelReset, this, &TEOppoZmpo::LockColumns);
    LockColumns();
}

void TEOppoZmpo::DescribeColumn(TElementProps &column)
{

    const QString name = column.Name.toLower();
    if (name == u"towrsymb") {
        const auto choose = [this] {
            if (FPosition.ChooseGoods())
                FKeys->GoToQuantity();
        };
        column.SideButtons = {{"…", "Lista towarów", choose, true}};
    } else if (name == u"ileopakowan") {
        column.Hint = "Ile opakowań?";
    }
}

void TEOppoZmpo::TakeTextsOf(const QString &field, const std::function<void(const QString &text)> &handler)
{
    if (TField *const found = DataSet()->FindField(field)) {
        found->OnSetText = [handler](TField *, const QString &text) { handler(text); };
        FTakenFields += field;
    }
}

/// Those that the position's state fixes, and the figures that its way of calculating works out.
void TEOppoZmpo::LockColumns()
{
    const TRecalcMode mode = RecalcModeOf(FPosition.Value("Rodzaj_Przeliczenia").toInt());
    const QHash<QString, bool> isGiven{
        {"wartnetWal", mode == rmNetValue || mode == rmNetValueDiscount || mode == rmNetValueAndVat},
        {"wartvat", mode == rmNetValueAndVat && !FPosition.IsInvoiced()},
        {"wartbrt", mode == rmGrossValue},
        {"cenabrt", mode == rmGrossPrice || mode == rmGrossPriceRounded},
        {"CenaNetWalzRab", false},
        {"iloscdo", FMayRaiseLimit}};
    for (const QString &name : FixedOnceInvoiced + QStringList{"wartvat"})
        GL().DisableColumnEdit(name, FPosition.IsFixed(name) || !isGiven.value(name, true));
}

void TEOppoZmpo::Paint(TCellParams &cell) const
{
    const TDataSet &row = *DataSet();
    const TDecimal quantity = row["ilosc"]->AsDecimal();
    const bool isBeingAdded = row.State() == dsInsert && cell.Row == GL().currentIndex().row();
    if (IsDeliveryDifference())
        cell.Bold = row["iloscdo"]->AsDecimal() != quantity;
    else
        cell.StrikeOut = quantity == 0 && !isBeingAdded && !IsStockTaking();
    if (FDocument.Kind().Kind == dkZlecenieProdukcyjne && FPosition.Value("MagTyp") == u"0")
        cell.Color = Qt::red;
}

void TEOppoZmpo::PositionChanged(const TField *field)
{
    FSumsChanged.start(0);
    LockColumns();
    if (field && QStringList{"cenanet", "rabat", "idntowr"}.contains(field->FieldName(), Qt::CaseInsensitive))
        FPriceChanged = true;
}

/// A price is judged when the discount is known too.
void TEOppoZmpo::PositionPosted()
{
    if (std::exchange(FPriceChanged, false))
        CheckPositionsPriceFloor(*DataSet(), false);
}

// Rows

bool TEOppoZmpo::GetPresentEnabled(TGUIPresentType type) const
{
    if (type == vptDelete)
        return CanModify() && FPosition.HasGoods() && !FPosition.IsIssued();
    return TEData::GetPresentEnabled(type);
}

void TEOppoZmpo::DoNew()
{
    FKeys->NewPosition();
}

void TEOppoZmpo::DoDelete()
{
    DataSet()->State() == dsInsert ? DataSet()->Cancel() : FDocument.Pozycje().RepostCurrentPosition();
}

void TEOppoZmpo::DeleteZeroPositions()
{
    FDocument.GetPoShell()->DeletePositions([this] { return (*this)["ilosc"]->AsDecimal() == 0; });
}

void TEOppoZmpo::ChooseContractor()
{
    FKeys->FinishPosition();
    if (TPlaces::Place(siKontrahent)->ChoiceForField(FDocument["KontrGUID"], "Wybierz kontrahenta"))
        View()->Refresh();
}

void TEOppoZmpo::CheckDeficit()
{
    FDocument.GetPoShell()->CompleteAllPositions();
    if (TDOperDelta(*FDocument.GetNgDataSet(), *FDocument.GetPoDataSet()).CheckDocumentGoods(true))
        DBScreenApp->ShowInfo("Stany magazynowe pozwalają zapisać ten dokument.");
}

bool TEOppoZmpo::HasChanges() const
{
    const TClientDataSet &rows = *FDocument.GetPoDataSet();
    return rows.SavePoint() != FOpenedAt || (rows.Modified() && FPosition.HasGoods());
}

void TEOppoZmpo::CancelUpdates()
{
    Shell()->CancelIfEditing();
    FDocument.GetPoDataSet()->SetSavePoint(FOpenedAt);
}

bool TEOppoZmpo::CloseQuery()
{
    if (!View()->TakeOver())
        return false;
    FKeys->FinishPosition();
    const int zeros =
        IsReadOnly() || IsStockTaking() || IsDeliveryDifference() ? 0 : FDocument.CountZeroQuantityWithDelivery();
    if (zeros > 0 &&
        DBScreenApp->AskYesNo(QString("W zestawie są pozycje z zerową ilością (%1)\nCzy usunąć je ?").arg(zeros)))
        DeleteZeroPositions();
    FLook->WriteBool(PanelsShown, FShowsPanels);
    FLook->WriteInteger("PresentMode", FPanels->PresentMode());
    if (ProfileStore)
        ProfileStore->SaveStored(*FLook);
    return true;
}

// Commands

void RenameSaveCommands(TEData &window)
{
    for (TActionCore *const action : window.findChildren<TActionCore *>()) {
        if (action->shortcut() == QKeySequence("Ctrl+F10")) {
            action->setText("Zatwierdź i wróć do nagłówka");
            action->setToolTip("Ctrl+F10");
        } else if (action->text() == u"Zapisz w bazie") {
            delete action;
        }
    }
}

TCommand TEOppoZmpo::OfPosition(TCommand command)
{
    command.Execute = [this, execute = command.Execute] {
        DataSet()->UpdateRecord();
        GL().setFocus();
        execute();
    };
    if (!command.Enabled)
        command.Enabled = [this] { return CanModify() && FPosition.HasGoods(); };
    return command;
}

void TEOppoZmpo::AddGoodsCommands()
{
    const auto choosing = [this](TCommand command, const std::function<bool()> &choose) {
        command.Execute = [=, this] {
            if (choose())
                FKeys->GoToQuantity();
        };
        if (!command.Visible)
            command.Visible = [this] { return !FPosition.IsIssued(); };
        return OfPosition(command);
    };
    const auto canModify = [this] { return CanModify(); };
    AddAction(choosing({.Caption = "Lista towarów", .Key = "Alt+F", .Icon = "view-list-details", .Enabled = canModify},
                       [this] { return FPosition.ChooseGoods(); }));
    AddAction(
        choosing({.Caption = "Szukaj na serwerze", .Key = "Ctrl+Shift+F", .Icon = "edit-find", .Enabled = canModify},
                 [this] { return FPosition.SearchGoods(); }));
    AddAction(choosing({.Caption = "Kreator wyboru dostaw",
                        .Key = "Ctrl+Alt+F",
                        .Icon = "package",
                        .Visible = [this] { return FPosition.TakesFromDeliveries() && !FPosition.IsIssued(); },
                        .Enabled = canModify},
                       [this] { return FPosition.ChooseDeliveries(); }));
    QMenu *const menu = Menu("&Towar");
    TPersistForm::AddAction(choosing({.Caption = "Przejdź do zamiennika (wybór z listy)", .Key = "Ctrl+Z"},
                                     [this] { return FPosition.ChooseSubstitute(); }),
                            menu);
    TPersistForm::AddAction(
        choosing({.Caption = "Wstaw kod partii",
                  .Key = "F6",
                  .Visible = [this] { return !FPosition.IsOrder() && FDocument["zmagazynu"]->AsInteger() != 0; },
                  .Enabled = canModify},
                 [this] { return FPosition.ChooseBatch(); }),
        menu);
    TPersistForm::AddAction(
        {.Caption = "Pokaż obroty towaru...",
         .Key = "F7",
         .Execute = [this] { DBPlacesTowary()->ExecuteCommand(FPosition.Value("idntowr"), gcTurnover); },
         .Visible = [] { return TDBPlacesTowary::CanExecute(gcTurnover); },
         .Enabled = [this] { return FPosition.HasGoods(); }},
        menu);
    TPersistForm::AddAction({.Caption = "Kod kreskowy instancji",
                             .Execute = [this] { FKeys->VerifiesInstances = !FKeys->VerifiesInstances; },
                             .Checked = [this] { return FKeys && FKeys->VerifiesInstances; }},
                            menu);
}

void TEOppoZmpo::AddPositionCommands()
{
    const auto hasOrder = [this] { return FPosition.HasOrderPosition(); };
    AddAction(OfPosition(
        {.Caption = "Dodaj uwagę", .Key = "Ctrl+W", .Execute = [this] { FPosition.EditNotes(); }, .Icon = "note-new"}));
    for (const TCommand &command : std::initializer_list<TCommand>{
             {.Caption = "Przelicz rabat wstecz...",
  .Execute = [this] { FPosition.CalcBackwardDiscount(); },
  .Visible = [this] { return SeesPricesOf(FDocument.Kind()); }},
             {.Caption = "Dodaj numery seryjne", .Key = "Alt+W", .Execute = [this] { FPosition.EditSerialNumbers(); }},
             {.Caption = "Wybierz recepturę",
             .Key = "Ctrl+R",
             .Execute = [this] { FPosition.ChooseRecipe(); },
             .Visible = [this] { return FPosition.IsOrder() && TPlaces::CanOpen(siReceptury); }},
             {.Caption = "Wpisz ilość faktyczną ze zlecenia",
             .Key = "Ctrl+I",
             .Execute = [this] { FPosition.TakeQuantityFromOrder(); },
             .Visible = hasOrder},
             {.Caption = "Odepnij pozycję od zamówienia/zlecenia",
             .Execute = [this] { FPosition.DetachFromOrder(); },
             .Visible = hasOrder}})
        TPersistForm::AddAction(OfPosition(command), Menu("Poz&ycje"));
}

void TEOppoZmpo::AddForAll(TCommand command, QMenu *menu)
{
    command.Execute = [this, execute = command.Execute] { FKeys->FinishPosition(), execute(); };
    command.Enabled = [this] { return CanModify() && !DataSet()->IsEmpty(); };
    TPersistForm::AddAction(command, menu);
}

void TEOppoZmpo::AddDocumentCommands()
{
    const auto add = [this](const TCommand &command) { AddForAll(command, Menu("Poz&ycje")); };
    Menu("Poz&ycje")->addSeparator();
    add({.Caption = "Sprawdź czy ceny są wyższe od cen zakupu", .Execute = [this] {
             if (CheckPositionsPriceFloor(*DataSet(), true))
                 DBScreenApp->ShowInfo("Żadna cena nie jest za niska.");
         }});
    add({.Caption = "Sprawdź deficyt",
         .Key = "Shift+F8",
         .Execute = [this] { CheckDeficit(); },
         .Visible = [this] { return !FPosition.IsOrder(); }});
    add({.Caption = "Przelicz wg kursu nagłówka",
         .Execute = [this] { CopyRateToPositions(*FDocument.GetNgDataSet(), *DataSet()); },
         .Visible = [this] { return FDocument.IsForeignCurrency(); }});
    add({.Caption = "Usuń wszystkie zerowe pozycje", .Execute = [this] { DeleteZeroPositions(); }});
    TPersistForm::AddAction({.Caption = "Wybierz kontrahenta",
                             .Execute = [this] { ChooseContractor(); },
                             .Visible = [this] { return NeedsContractor(FDocument.Kind()); },
                             .Enabled = [this] { return CanModify(); }},
                            Menu("Poz&ycje"));
    add({.Caption = "Nie sortuj", .Execute = [this] { FDocument.GetPoDataSet()->SetIndexFieldNames("LP"); }});
}

void TEOppoZmpo::AddManyCommands()
{
    QMenu *const tagged = Menu("&Dla zaznacz.");
    for (const TCommand &command : FMany.OfTagged())
        AddForAll(command, tagged);
    if (const QList<TCommand> categories = FMany.Categories(); !categories.isEmpty()) {
        QMenu *const menu = tagged->addMenu("Ustaw kategorię kolumnową");
        for (const TCommand &command : categories)
            AddForAll(command, menu);
    }
    tagged->addSeparator();
    AddForAll({.Caption = "Usuń Zaznaczone", .Execute = [this] { FMany.DeleteTagged(true); }}, tagged);
    AddForAll({.Caption = "Usuń Niezaznaczone", .Execute = [this] { FMany.DeleteTagged(false); }}, tagged);

    QMenu *const menu = Menu("Poz&ycje");
    menu->addSeparator();
    const auto isOrdinary = [this] { return !FDocument.IsCorrection() && !IsStockTaking(); };
    AddForAll({.Caption = "Rozbij na pozycje", .Execute = [this] { FMany.SplitPosition(); }, .Visible = isOrdinary},
              menu);
    AddForAll({.Caption = "Wydziel pozycje", .Execute = [this] { FMany.ExtractQuantity(); }, .Visible = isOrdinary},
              menu);
    TPersistForm::AddAction({.Caption = "Import pozycji z pliku CSV",
                             .Execute = [this] { FKeys->FinishPosition(), FMany.ImportFromCsv(); },
                             .Visible = isOrdinary,
                             .Enabled = [this] { return CanModify(); }},
                            menu);
}

/// What concerns orders, and whom the goods come from.
void TEOppoZmpo::AddOrderCommands()
{
    QMenu *const menu = Menu("&Towar");
    const auto ofGoods = [this, menu](const QString &caption, const QString &key, const std::function<void()> &execute,
                                      const std::function<bool()> &visible) {
        TPersistForm::AddAction({.Caption = caption,
                                 .Key = key,
                                 .Execute = execute,
                                 .Visible = visible,
                                 .Enabled = [this] { return FPosition.HasGoods(); }},
                                menu);
    };
    ofGoods(
        "Obroty kontrahenta dla tego towaru", "Shift+F11",
        [this] {
            static_cast<TDBPlacesZObrotyTowaru *>(TPlaces::Place(siObrotyTowaru))
                ->ShowForGoodsAndContractor(FPosition.Value("idntowr"), FDocument["KontrGUID"]->AsString(), 0, true);
        },
        [this] { return TDBPlacesTowary::CanExecute(gcTurnover) && !FDocument["KontrGUID"]->AsString().isEmpty(); });
    const auto orderTurnover = [] { return static_cast<TDBPlacesZObrotyZamowien *>(TPlaces::Place(siObrotyZamowien)); };
    const auto seesOrders = [] { return TDBPlacesTowary::CanExecute(gcOrders); };
    ofGoods(
        "Zamówienia towaru...", "F8",
        [=, this] {
            orderTurnover()->ShowForGoodsAndContractor(FPosition.Value("idntowr"), FDocument["KontrGUID"]->AsString(),
                                                       true);
        },
        seesOrders);
    ofGoods(
        "Pozycje niezrealizowane zamówień", "Alt+Z",
        [=, this] { orderTurnover()->ShowForGoods(FPosition.Value("idntowr"), true, otOpen); }, seesOrders);
    ofGoods(
        "Historia cen z zakupow i ofert", "F12",
        [this] {
            QString contractor = FDocument["KontrGUID"]->AsString();
            TDecimal price;
            ShowPriceHistory(FPosition.Value("idntowr"), contractor, price);
        },
        [] { return SeesCosts(); });
    TPersistForm::AddAction(
        OfPosition(
            {.Caption = "Dodaj osobę do pozycji zamówienia",
             .Key = "Alt+O",
             .Execute = [this] { FKeys->FinishPosition(), ShowZmpoToOsoba(FDocument); },
             .Visible = [this] { return FDocument.Kind().Group == dgOrders && HasContractor(FDocument.Kind()); }}),
        Menu("Poz&ycje"));
    AddForAll({.Caption = "Agreguj pozycje zleceń",
               .Execute = [this] { MergePositions(); },
               .Visible = [this] { return FDocument.Kind().Kind == dkZlecenieProdukcyjne; }},
              Menu("Poz&ycje"));
    AddForAll({.Caption = "Wstaw egzemplarze z kolektora danych",
               .Execute = [this] { ImportFromCollector(); },
               .Visible = [this] { return !FPosition.IsOrder() && CollectorDevice().IsThere(); }},
              Menu("Poz&ycje"));
}

/// The server knows only what has been saved.
void TEOppoZmpo::MergePositions()
{
    if (!DBScreenApp->AskYesNo("Uwaga! Dokument zostanie zapisany! Czy kontynuwać operację?", false) ||
        !FDocument.ApplyChanges())
        return;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL kelt_pr_tool('AGG_ZLEC', ?, '', '', '', '')", FDocument.GetHeaderGUID()});
    save.Commit();
    FDocument.RefreshRecord();
    FOpenedAt = FDocument.GetPoDataSet()->SavePoint();
}

void TEOppoZmpo::ImportFromCollector()
{
    TSLCollectorEvidDev device = CollectorDevice();
    TCollectorEvidCodeQuantity collector(device);
    if (!collector.ReadAll())
        return;
    QStringList errors = collector.Errors();
    for (const auto &[code, quantity] : collector.Records()) {
        const QString goods = GoodsOfCode(code);
        if (goods.isEmpty()) {
            errors += QString("Nie ma towaru o kodzie \"%1\".").arg(code);
            continue;
        }
        TShlPo &position = *FDocument.GetPoShell();
        position.Append();
        position.Set("idntowr", goods);
        position.Set("ilosc", quantity);
        position.Post();
    }
    if (!errors.isEmpty())
        DBScreenApp->ShowStrings("Wstaw egzemplarze z kolektora danych", errors);
}

void TEOppoZmpo::AddViewCommands()
{
    const auto offer = [this](const QString &caption, const QString &key, bool &shown) {
        TPersistForm::AddAction({.Caption = caption,
                                 .Key = key,
                                 .Execute = [this, &shown] { shown = !shown, View()->Refresh(); },
                                 .Checked = [&shown] { return shown; }},
                                Menu("&Widok"));
    };
    offer("Stan towaru w magazynach", "F11", FShowsPanels);
    offer("Pokaż Podsumowanie", "Ctrl+Shift+S", FShowsSums);
    offer("Pokaż panel narzędzi edycji", {}, FShowsTerms);
}
