#include "E_Positions.h"

#include <QClipboard>
#include <QMenuBar>
#include <QStatusBar>

#include "C_CollectorsEvid.h"
#include "C_PositionChoices.h"
#include "C_PositionColumns.h"
#include "E_HistCenZakupOferta.h"
#include "E_TowaryDoEdycji.h"
#include "FR_GoodsPanels.h"
#include "FR_LinkedOrders.h"
#include "G_PositionKeys.h"
#include "documents/engine/C_KindRules.h"
#include "documents/engine/C_ShlOperacje.h"
#include "documents/engine/C_SubOperPozycje.h"
#include "documents/prices/C_PriceFloor.h"
#include "documents/sources/C_FilePositions.h"
#include "documents/sources/C_StanInwentaryzacji.h"
#include "documents/turnover/C_PlacesZObrotyTowaru.h"
#include "documents/turnover/C_PlacesZObrotyZamowien.h"
#include "documents/turnover/C_ZObrotyZamowien.h"
#include "documents/values/C_PositionFields.h"
#include "documents/vat/C_ShellVatTable.h"
#include "framework/data/Columns.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/SidePanels.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/IUser.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TUpodobania.h"
#include "masterdata/contractors/C_TradeTerms.h"
#include "masterdata/devices/C_Terminal.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/prices/D_VatRates.h"
#include "platform/data/Formats.h"
#include "platform/data/HiddenRows.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedRow.h"

static const TSetting<bool> LimitOnRWNeedsRight("", "PrzekroczIlosciZeZlecProdNaDokRW", false);

static const char PanelsShown[] = "StanTowaruWMag_dolny";

/// The document's header shows the same positions: what somebody has narrowed them by there is nothing to see here.
static bool LeavesSomeOut(TDataSet &positions)
{
    positions.Notify(ShowHiddenRows);
    return positions.Filtered();
}

TEPositions::TEPositions(const QString &name, std::unique_ptr<TGUI_EOppoZmpo> position, const QString &columns)
    : TEData(name), FOwnPosition(std::move(position)), FColumns(columns),
      FLeavesSomeOut(LeavesSomeOut(FPosition.Position)), FLook(std::make_unique<TUpodobania>(2201, "FGLTowrPoPC1"))
{
    const int kind = Kind().Kind;
    SetSysId(!FPosition.IsOrder() ? siSprzedaz : kind == dkZlecenieProdukcyjne ? siStatusZlecProd : siEdycjaZamowien);
    SetStoredId(QString("TEOppoZmpo_rodzaj_%1").arg(kind) + (FPosition.IsInForeignCurrency() ? "_waluta" : ""));
    OwnsUpdates = false;
    BeginOnFirstPage();
    resize(QSize(88, 48) * fontMetrics().height()); // as far as the screen allows
    EnablePresent(vptDelete);
    if (ProfileStore)
        ProfileStore->LoadStored(*FLook);
    FShowsPanels = FLook->ReadBool(PanelsShown, true);
    FMayRaiseLimit = kind != dkRW || !LimitOnRWNeedsRight() || User->HasRight("PrzekroczIlosciZeZlecProdNaDokRW");
    RenameSaveCommands(*this);
}

TEPositions::~TEPositions()
{
    DS()->disconnect(this);
    for (const auto &[name, before] : FTakenFields)
        if (TField *const field = DataSet()->FindField(name))
            field->OnSetText = before;
}

TGridList &TEPositions::GL() const
{
    return *Tables().first()->GL();
}

bool TEPositions::IsStockTaking() const
{
    return FPosition.Kind().SubType == dtStockTaking;
}

bool TEPositions::IsDeliveryDifference() const
{
    return FPosition.Kind().IsDeliveryDifference();
}

// What is seen

void TEPositions::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle("Pozycje dokumentu");
}

void TEPositions::PrepareRecord(const QVariant &, TEditMode)
{
    if (FPosition.Kind().Retail || DefaultRecalcMode(FPosition.Header, FPosition.Position) == rmGrossPrice)
        FColumns.replace("cenanet;", "cenanet;cenabrt;");
    ShowPositionColumns(static_cast<TJClientDataSet &>(FPosition.Position),
                        IsStockTaking() ? StockTakingColumns : FColumns, FPosition.IsInForeignCurrency(),
                        SeesPricesOf(FPosition.Kind()));
    ShowPersons();
}

/// Whom positions are for is said where any is for somebody.
void TEPositions::ShowPersons()
{
    const TDataSet &rows = FPosition.Position;
    TField *const names = rows.FindField("Osoba"), *const persons = rows.FindField("osobaGUID");
    bool areNamed = false;
    for (int row = 0; names && row < rows.RecordCount(); ++row)
        areNamed |= !rows.ValueAt(row, persons).toString().isEmpty();
    if (names)
        ShowWhileNeeded(*names, areNamed);
}

void TEPositions::Describe(TEditorPages &pages)
{
    FBeginsOn = (*DataSet())["GUID"]->AsString();
    pages.Head = {Text([this] { return ContractorText(); }).Heading()};
    pages.Page(IsStockTaking() ? "Inwentaryzacja" : "&2 Pozycje dokumentu", Column{Grid(DS()).Lines(7)},
               Text([this] { return SumsText(); }).Heading().Visible([this] {
                   return FShowsSums && SeesPricesOf(FPosition.Kind());
               }),
               PositionTerms().Visible([this] { return FShowsTerms; }), AboutGoods());
}

/// The table needs the height.
static void KeepLow(TFRDP &panel)
{
    panel.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    panel.setFixedHeight(panel.fontMetrics().height() * 10);
}

TFormElement TEPositions::AboutGoods()
{
    Row panels{Column{Control(GoodsPanels())}.Visible([this] { return FShowsPanels; })};
    if (QWidget *const orders = FPosition.IsOrder() ? nullptr : TFGLZmPoSynch::Of(*DataSet())) {
        FHasOrders = true;
        auto *const linked = new TFRDP;
        linked->AddPanel(orders, "Panel zamówień powiązanych");
        KeepLow(*linked);
        panels.Children.push_back(Column{Control(linked)}.Visible([this] { return FShowsOrders; }));
    }
    return panels;
}

TFormElement TEPositions::PositionTerms()
{
    TChoices modes;
    for (const QString &name : RecalcModeCaptions)
        modes.append({int(modes.size()), name});
    const int kind = FPosition.Kind().Kind;
    const auto is = [](bool shown) { return [shown] { return shown; }; };
    const auto isFree = [this] { return FPosition.HasGoods() && !FPosition.IsInvoiced(); };
    const auto goOn = [this](const char *chosen) { // in the position
        return [this, chosen] {
            if (View()->ControlOf(chosen)->isAncestorOf(focusWidget()))
                GL().setFocus();
        };
    };
    return Row{
        Lookup("idncennik", "&Cennik: ", Lookups::PriceClasses)
            .Width(20)
            .OnChange([this, goOn] {
                if (!FPosition.TakePriceOfClass())
                    ShowRemark("Ten towar nie ma ceny w wybranej klasie.\nCena pozycji się nie zmieniła.");
                goOn("idncennik")();
            })
            .Visible(is(!IsDeliveryDifference()))
            .Enabled(isFree),
        Field("Rodzaj_Przeliczenia", "Rodzaj przeliczenia:")
            .Choices(modes)
            .OnChange([this, goOn] { FPosition.CountsAsChosen = true, goOn("Rodzaj_Przeliczenia")(); })
            .Enabled([this, isFree] { return isFree() && MaySetValues(FPosition.Kind()); }),
        Field("TypSymbolow", "Symb towaru:").Choices(KindsOfSymbols).OnChange(goOn("TypSymbolow")).Enabled(isFree),
        Field("St_Zakup", "Zakup nowego środka")
            .As(ekCheck)
            .OnChange(goOn("St_Zakup"))
            .Optional()
            .Visible(is(kind == dkZakupInwestycyjny)),
        Field("MagTyp", "-> PW")
            .As(ekCheck)
            .Marks("0", "2")
            .OnChange(goOn("MagTyp"))
            .Optional()
            .Visible(is(kind == dkZlecenieProdukcyjne)),
        Field("RealizacjaInfo", "Realizacja:").As(ekText).Width(24).Optional().Visible(is(FPosition.IsOrder()))};
}

QWidget *TEPositions::GoodsPanels()
{
    auto *const stock = new TFGLTowrPo(FPosition.Warehouse());
    auto *const prices = new TFGLTowrCennik;
    if (FPosition.Kind().Group == dgOrders)
        stock->ShowPackaging(FPosition.Kind().IsOrderOf(dpSupplier));
    FPanels = new TFRDP;
    FPanels->AddPanel(stock, "Stan w magazynach");
    FPanels->AddPanel(prices, "Ceny towaru/usługi");
    for (TGridList *const table : FPanels->findChildren<TGridList *>())
        table->setFocusPolicy(Qt::NoFocus); // he looks there, and types on in his position
    FPanels->SetPresentMode(TFRDP::TPresentMode(FLook->ReadInteger("PresentMode")));
    KeepLow(*FPanels);
    auto *const listener = new TBxMasterDataListener(this, DS(), "idntowr");
    listener->AddListenerFrame<TFGLGoods>(stock);
    listener->AddListenerFrame<TFGLGoods>(prices);
    return FPanels;
}

QString TEPositions::ContractorText() const
{
    QStringList parts{FPosition.Kind().Name, FPosition.Header["kontrnazwa"]->AsString(),
                      FPosition.Header["kontradres"]->AsString()};
    if (FPosition.IsInForeignCurrency())
        parts += "ceny w " + LookupText(Lookups::Currencies, FPosition.Header["Waluta"]->Value());
    if (const TField *const temporary = FPosition.Header.FindField("tymczasowa"); temporary && temporary->AsInteger())
        parts += "Oper. Tymczasowa";
    parts.removeAll({});
    return parts.join("  ·  ");
}

/// As the document will have them, whatever people filter: its VAT is that of each rate's sum.
QString TEPositions::SumsText() const
{
    const TDataSet &rows = FPosition.Position;
    QList<int> all(rows.RecordCount());
    std::iota(all.begin(), all.end(), 0);
    if (!FLeavesSomeOut)
        all += HiddenRows(rows);
    const TVatRow total =
        VatTotals(VatTableOf(SumPositions(rows, all), VatFromGross(FPosition.Header), VatRateOfIdnVat));
    const auto money = [](const TDecimal &amount) { return FormatNumber(MoneyFormat, amount); };
    QStringList sums{"Netto: " + money(total.Home.Net), "VAT: " + money(total.Home.Vat),
                     "Brutto: " + money(total.Home.Gross)};
    if (FPosition.IsInForeignCurrency())
        sums += "Netto w walucie: " + money(total.InCurrency.Net);
    const TField *const weights = rows.FindField("waga");
    TDecimal weight;
    for (const int row : weights ? all : QList<int>())
        weight += ToDecimal(rows.ValueAt(row, weights)).value_or(0);
    if (weight != 0)
        sums += "Waga: " + FormatWeightText(weight);
    return sums.join("      ");
}

void TEPositions::AfterFormShow()
{
    TEData::AfterFormShow();
    // As they stand on paper, however those of another document were sorted.
    FPosition.Position.SetIndexFieldNames({});
    DataSet()->Locate("GUID", FBeginsOn);

    statusBar()->hide();
    auto *const keys = new QLabel(
        IsReadOnly()
            ? "Tylko do odczytu     Esc: wróć do nagłówka"
            : "Wpisz symbol, nazwę lub kod kreskowy     Enter: dalej     ↓: następna "
              "pozycja     Alt+F: lista towarów     Ctrl+Del: usuń     Ctrl+F10 lub Enter w pustej pozycji: koniec");
    keys->setForegroundRole(QPalette::PlaceholderText);
    keys->setMargin(fontMetrics().height() / 4);
    centralWidget()->layout()->addWidget(keys);
    SetUpGrid();
    if (CanModify() && DataSet()->IsEmpty())
        FKeys->NewPosition();
    // Whoever types at once would replace the goods that stand there.
    FPosition.HasGoods() ? FKeys->GoToQuantity() : GL().FocusFieldColumn("towrsymb");
    GL().TypeDown(); // who mends what is there does so position by position
}

// The table

void TEPositions::SetUpGrid()
{
    TCardTable &table = *Tables().first();
    FKeys = std::make_unique<TPositionKeys>(GL(), FPosition);
    FKeys->Finished = [this] { Later(this, [this] { ApplyAndClose(); }); };
    FKeys->TakeBack = [this] {
        if (QAction *const undo = StandardCommands().Undo)
            undo->trigger();
    };
    table.OnGetCellParams = [this](TCellParams &cell) { Paint(cell); };

    TDataSetModel &model = *GL().Model();
    model.OnDescribe = [this, usual = model.OnDescribe](TElementProps &column, const TField &field) {
        usual(column, field);
        if (!IsStockTaking())
            column.Caption = BandOfPositionColumn(field.FieldName()) + "|" + field.DisplayLabel();
        DescribeColumn(column);
    };
    GL().SetColumns({});
    GL().SetFooterRowCount(0);

    // For who leaves the cell by the mouse; Enter also searches.
    TakeTextsOf("towrsymb", [this](const QString &text) {
        if (text.trimmed().isEmpty() || text == FPosition.Value("towrsymb"))
            return;
        const QString goods = GoodsOfCode(text);
        if (goods.isEmpty())
            throw EError("Nie ma towaru o takim symbolu. Naciśnij Enter, aby go poszukać.");
        FPosition.SetGoods(goods);
    });
    if (IsStockTaking())
        TakeTextsOf("iloscjest", [this](const QString &text) { CountTyped(text); });
    else
        TakeQuantitiesOf("ilosc", [this](const QString &text) {
            SetValue("ilosc", QVariant::fromValue(WholeUnitsIn(*(*this)["ilosc"], text)));
        });
    for (const char *const figure : {"cenanet", "cenabrt", "rabat"})
        if (const auto usual = (*this)[figure]->OnSetText)
            TakeTextsOf(figure, [=, this](const QString &text) { usual((*this)[figure], text); });
    QAction *const grouping = table.GroupActions().first();
    grouping->setText("Panel grupujący");
    Menu("&Widok")->addAction(grouping);
    FSumsChanged.setSingleShot(true);
    FSumsChanged.callOnTimeout(View(), &TFormView::Refresh);
    connect(DS(), &TDataSource::DataChange, this, &TEPositions::PositionChanged);
    FollowPosts();
    connect(DataSet(), &TDataSet::BeforeScroll, this, [this] {
        if (FPriceChanged && !DataSet()->IsEmpty() && !DataSet()->IsEditing())
            JudgePrice();
    });
    connect(&model, &QAbstractItemModel::modelReset, this, &TEPositions::LockColumns);
    LockColumns();
}

void TEPositions::DescribeColumn(TElementProps &column)
{

    const QString name = column.Name.toLower();
    if (name == u"towrsymb") {
        const auto choose = [this] { FKeys->Choose([this] { return FPosition.ChooseGoods(true); }); };
        column.SideButtons = {{"…", "Lista towarów", choose, true}};
    } else if (name == u"ileopakowan") {
        column.Hint = "Ile opakowań?";
    }
}

void TEPositions::TakeTextsOf(const QString &field, const std::function<void(const QString &text)> &handler)
{
    if (TField *const found = DataSet()->FindField(field)) {
        FTakenFields.emplace(field, found->OnSetText);
        found->OnSetText = [this, field, handler](TField *, const QString &text) {
            if (FKeys->IsMeantThere(field, text))
                handler(text);
        };
    }
}

void TEPositions::TakeQuantitiesOf(const QString &field, const std::function<void(const QString &text)> &handler)
{
    TakeTextsOf(field, [this, field, handler](const QString &text) {
        const TField &quantity = *(*this)[field];
        if (!GL().IsHalfTyped() && NumberTypedInto(quantity, text) != quantity.AsDecimal())
            FPosition.KeepPrice();
        handler(text);
    });
}

/// Who types half a washer may have hit the comma by mistake.
TDecimal TEPositions::WholeUnitsIn(const TField &field, const QString &text)
{
    const TDecimal typed = NumberTypedInto(field, text);
    const auto unit = typed == typed.Rounded(0)
                          ? QVariantList()
                          : SqlWork->GetRowValues(
                                {"SELECT Nazwa, precyzja FROM Jednostki WHERE idn = ?", FPosition.Value("Jednostka")});
    if (!unit.isEmpty() && typed != typed.Rounded(unit[1].toInt()) &&
        !DBScreenApp->AskYesNo(QString("Jednostka \"%1\" nie ma tylu miejsc po przecinku.\nCzy na pewno wpisać %2?")
                                   .arg(unit[0].toString(), FormatNumber(QuantityFormat, typed)),
                               false))
        throw EAbort(); // it stays in the cell, to be corrected
    return typed;
}

/// Goods go on moving while they are counted, often for days. Whoever types a count still knows whether that was
/// before.
void TEPositions::CountTyped(const QString &text)
{
    const TDecimal counted = WholeUnitsIn(*(*this)["iloscjest"], text);
    const TDecimal listed = (*this)["iloscbylo"]->AsDecimal(), moved = MovedWhileCounted(FPosition.Header, *DataSet());
    if (moved != 0 && DBScreenApp->AskYesNo(QString("Podczas spisu wydano lub przyjęto towar: %1 (było %2, jest %3).\n"
                                                    "Czy policzono go już po tym?")
                                                .arg(FPosition.Value("towrsymb"), FormatNumber(QuantityFormat, listed),
                                                     FormatNumber(QuantityFormat, listed + moved)),
                                            false))
        SetValue("iloscbylo", QVariant::fromValue(listed + moved));
    SetValue("iloscjest", QVariant::fromValue(counted));
    SetValue("iloscdo", (*this)["iloscbylo"]->Value()); // also when it is what the books say
}

/// Locks the columns that the position's state fixes. Who may set prices types any figure, from which the position
/// begins then. Others may, but for sales, type the one with which it begins.
void TEPositions::LockColumns()
{
    const TRecalcMode mode = RecalcModeOf(FPosition.Value("Rodzaj_Przeliczenia").toInt());
    const bool setsPrices = User->HasRight("edycja_ceny_netto");
    const auto begins = [&](const char *figure) {
        return setsPrices || (MaySetValues(FPosition.Kind()) && ModeOfTyped(figure, mode) == mode);
    };
    const QHash<QString, bool> isGiven{{"wartnetWal", begins("wartnetWal")},
                                       {"wartvat", mode == rmNetValueAndVat && !FPosition.IsInvoiced()},
                                       {"wartbrt", begins("wartbrt")},
                                       {"cenabrt", begins("cenabrt")},
                                       {"CenaNetWalzRab", false},
                                       {"iloscdo", FMayRaiseLimit}};
    for (const QString &name : FixedOnceInvoiced + QStringList{"wartvat"})
        GL().DisableColumnEdit(name, FPosition.IsFixed(name) || !isGiven.value(name, true));
    // Stock is counted in the unit of the goods card: a piece would become a ton.
    GL().DisableColumnEdit("Jednostka", FPosition.HasGoods() && FPosition.Value("usluga").toInt() <= 0);
    for (int column = 0; column < 5; ++column)
        GL().DisableColumnEdit(QString("kat%1").arg(column), IsCategoryOfHeader(column, FPosition.Header));
}

void TEPositions::Paint(TCellParams &cell) const
{
    const TDataSet &row = *DataSet();
    const TDecimal quantity = row["ilosc"]->AsDecimal();
    const bool isBeingAdded = row.State() == dsInsert && cell.Row == GL().currentIndex().row();
    if (IsDeliveryDifference())
        cell.Bold = row["iloscdo"]->AsDecimal() != quantity;
    else
        cell.StrikeOut = quantity == 0 && !isBeingAdded && !IsStockTaking();
    if (FPosition.Kind().Kind == dkZlecenieProdukcyjne && FPosition.Value("MagTyp") == u"0")
        cell.Color = Qt::red;
    if (FPosition.IsAttached()) // its goods stay
        cell.Color = QColor(Qt::darkBlue);
}

void TEPositions::PositionChanged(const TField *field)
{
    FSumsChanged.start(0);
    LockColumns();
    if (field)
        FPosition.NoteTyped(*field);
    // A new one that has no goods yet goes with what it begins with.
    if (field && FPosition.HasGoods() &&
        QStringList{"cenanet", "rabat", "idntowr"}.contains(field->FieldName(), Qt::CaseInsensitive))
        FPriceChanged = true;
}

void TEPositions::FollowPosts()
{
    connect(DataSet(), &TDataSet::AfterPost, this, &TEPositions::PositionPosted);
}

/// Goods that have no price yet wait for one, and new ones for that of his paper, until their position is left.
void TEPositions::PositionPosted()
{
    if ((*DataSet())["cenanet"]->AsDecimal() != 0 && !GL().IsHalfTyped())
        JudgePrice();
}

/// A price is judged when the discount is known too, and not that of a position that goes.
void TEPositions::JudgePrice()
{
    if (std::exchange(FPriceChanged, false) && (*DataSet())["ilosc"]->AsDecimal() != 0)
        ShowRemark(CheckPositionsPriceFloor(*DataSet(), Kind().Kind, false), mkWarning);
}

// Rows

bool TEPositions::GetPresentEnabled(TGUIPresentType type) const
{
    if (type == vptDelete)
        return CanModify() && FPosition.HasGoods() && !FPosition.IsIssued();
    return TEData::GetPresentEnabled(type);
}

void TEPositions::DoNew()
{
    FKeys->NewPosition();
}

/// The header's key for its positions: Enter behind the customer has opened them already.
void TEPositions::keyPressEvent(QKeyEvent *event)
{
    if (event->keyCombination() != QKeyCombination(Qt::Key_F12) || FPosition.HasGoods())
        TEData::keyPressEvent(event);
}

void TEPositions::DoDelete()
{
    TDataSet &rows = *DataSet();
    if (rows.State() == dsInsert)
        return rows.Cancel();
    // Nobody means the row at which the search for another one ended.
    if (GL().Search().IsLost() || !ConfirmDeletion())
        return;
    const bool isLast = !GL().RowBeside(GL().currentIndex(), 1).isValid();
    const int count = rows.RecordCount();
    Tables().first()->DeleteMarked([this] { DeletePosition(); });
    GL().PassesStruckOut = true;
    if (GL().HasDeleted())
        return;
    const bool isStruckOut = GL().Model()->CellParams(GL().currentIndex()).StrikeOut;
    if (isLast && (isStruckOut || rows.RecordCount() < count) && !GL().DisableDownKeyAppend)
        return FKeys->NewPosition(); // he has gone up from there
    if (const QModelIndex next = GL().RowBeside(GL().currentIndex(), 1); next.isValid() && isStruckOut)
        GL().setCurrentIndex(next); // a figure typed next would bring this one back
    FKeys->PassGoods();
}

bool TEPositions::CloseQuery()
{
    FKeys->AskWhatIsMeant();
    if (!View()->TakeOver())
        return false;
    GL().TellGivenUp();
    FKeys->FinishPosition();
    if (!DataSet()->IsEmpty())
        JudgePrice();
    const int zeros = IsReadOnly() || IsStockTaking() || IsDeliveryDifference() ? 0 : CountForgottenPositions();
    if (zeros > 0 &&
        DBScreenApp->AskYesNo(QString("W zestawie są pozycje z zerową ilością (%1)\nCzy usunąć je ?").arg(zeros)))
        DeleteZeroPositions();
    FLook->WriteBool(PanelsShown, FShowsPanels);
    FLook->WriteInteger("PresentMode", FPanels->PresentMode());
    SaveLook();
    return true;
}

/// The positions are what matters: the window closes all the same.
void TEPositions::SaveLook()
{
    try {
        if (ProfileStore)
            ProfileStore->SaveStored(*FLook);
    } catch (const EError &) {
        DBScreenApp->ShowError("Błąd zapisu profilu");
    }
}

// Commands

void RenameSaveCommands(TEData &window)
{
    QAction *const back = window.StandardCommands().SaveAndClose;
    back->setText("Zatwierdź i wróć do nagłówka");
    back->setToolTip("Ctrl+F10");
    delete window.StandardCommands().Save;
}

TCommand TEPositions::OfPosition(TCommand command)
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

void TEPositions::AddGoodsCommands()
{
    const auto choosing = [this](TCommand command, const std::function<bool()> &choose) {
        command.Execute = [=, this] { FKeys->Choose(choose); };
        if (!command.Visible)
            command.Visible = [this] { return !FPosition.IsIssued(); };
        return OfPosition(command);
    };
    const auto canModify = [this] { return CanModify(); };
    AddAction(choosing({.Caption = "Lista towarów", .Key = "Alt+F", .Icon = "view-list-details", .Enabled = canModify},
                       [this] { return FPosition.ChooseGoods(false); }));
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
                  .Visible = [this] { return !FPosition.IsOrder() && FPosition.Header["zmagazynu"]->AsInteger() != 0; },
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

void TEPositions::AddPositionCommands()
{
    const auto hasOrder = [this] { return FPosition.HasOrderPosition(); };
    AddAction(OfPosition({.Caption = "Dodaj uwagę",
                          .Key = "Ctrl+W",
                          .Execute = [this] { FPosition.EditNotes(), FKeys->PassGoods(); },
                          .Icon = "note-new"}));
    TPersistForm::AddAction({.Caption = "Kopiuj do schowka wartość pola",
                             .Key = "Ctrl+Shift+C",
                             .Execute = [this] { CopyValue(); },
                             .Enabled = [this] { return !DataSet()->IsEmpty(); }},
                            Menu("Poz&ycje"));
    for (const TCommand &command : std::initializer_list<TCommand>{
             {.Caption = "Przelicz rabat wstecz...",
  .Execute = [this] { FPosition.CalcBackwardDiscount(); },
  .Visible = [this] { return SeesPricesOf(FPosition.Kind()); }},
             {.Caption = "Ilość w jednostce pomocniczej (Alt+↓)",
             .Execute = [this] { FKeys->EnterInAuxUnit("ilosc"); }},
             {.Caption = "Cena w jednostce pomocniczej (Alt+↓)",
             .Execute = [this] { FKeys->EnterInAuxUnit("cenanet"); },
             .Visible = [this] { return SeesPricesOf(FPosition.Kind()); }},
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

/// The cell; whole rows are copied by Ctrl+C.
void TEPositions::CopyValue()
{
    const QString value = (*this)[GL().GetCurrentFieldName()]->DisplayText();
    if (value.isEmpty())
        throw EError("Błąd kopiowania wartości.\nBrak wartości pola");
    QGuiApplication::clipboard()->setText(value);
}

void TEPositions::BetweenPositions(const std::function<void()> &work)
{
    WorkOnTheWay([&] { return FKeys->FinishPosition(), work(), true; });
    FKeys->PassGoods();
}

void TEPositions::AddForAll(TCommand command, QMenu *menu)
{
    command.Execute = [this, execute = command.Execute] { BetweenPositions(execute); };
    command.Enabled = [this] { return CanModify() && !DataSet()->IsEmpty(); };
    TPersistForm::AddAction(command, menu);
}

void TEPositions::AddPriceCommands()
{
    QMenu *const menu = Menu("Poz&ycje");
    menu->addSeparator();
    AddForAll({.Caption = "Sprawdź czy ceny są wyższe od cen zakupu",
               .Execute =
                   [this] {
                       const QString tooLow = CheckPositionsPriceFloor(*DataSet(), Kind().Kind, true);
                       tooLow.isEmpty() ? DBScreenApp->ShowInfo("Żadna cena nie jest za niska.")
                                        : DBScreenApp->ShowWarning(tooLow);
                   }},
              menu);
    AddForAll({.Caption = "Sprawdź deficyt",
               .Key = "Shift+F8",
               .Execute = [this] { CheckDeficit(); },
               .Visible = [this] { return !FPosition.IsOrder(); }},
              menu);
    AddForAll({.Caption = "Usuń wszystkie zerowe pozycje", .Execute = [this] { DeleteZeroPositions(); }}, menu);
    AddForAll({.Caption = "Nie sortuj", .Execute = [this] { FPosition.Position.SetIndexFieldNames({}); }}, menu);
}

/// What concerns orders, and whom the goods come from.
void TEPositions::AddOrderCommands()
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
                ->ShowForGoodsAndContractor(FPosition.Value("idntowr"), FPosition.Header["KontrGUID"]->AsString(), 0,
                                            true);
        },
        [this] {
            return TDBPlacesTowary::CanExecute(gcTurnover) && !FPosition.Header["KontrGUID"]->AsString().isEmpty();
        });
    const auto orderTurnover = [] { return static_cast<TDBPlacesZObrotyZamowien *>(TPlaces::Place(siObrotyZamowien)); };
    const auto seesOrders = [] { return TDBPlacesTowary::CanExecute(gcOrders); };
    ofGoods(
        "Zamówienia towaru...", "F8",
        [=, this] {
            orderTurnover()->ShowForGoodsAndContractor(FPosition.Value("idntowr"),
                                                       FPosition.Header["KontrGUID"]->AsString(), true);
        },
        seesOrders);
    ofGoods(
        "Pozycje niezrealizowane zamówień", "Alt+Z",
        [=, this] { orderTurnover()->ShowForGoods(FPosition.Value("idntowr"), true, otOpen); }, seesOrders);
    ofGoods(
        "Historia cen z zakupow i ofert", "F12",
        [this] {
            QString contractor = FPosition.Header["KontrGUID"]->AsString();
            TDecimal price;
            ShowPriceHistory(FPosition.Value("idntowr"), contractor, price);
        },
        [] { return SeesCosts(); });
}

void TEPositions::AddImportCommands()
{
    const auto offer = [this](TCommand command) {
        command.Execute = [this, execute = command.Execute] { BetweenPositions(execute); };
        command.Enabled = [this] { return CanModify(); };
        TPersistForm::AddAction(command, Menu("Poz&ycje"));
    };
    const auto positions = [this]() -> TShlOperacje & { return static_cast<TShlOperacje &>(*Shell()); };
    offer({.Caption = "Pokaż towary/usługi do edycji pozycji",
           .Execute = [=, this] { EnterQuantities(positions(), FPosition.Warehouse(), FPosition.IsOfInvoiceFromWZ()); },
           .Visible = [this] { return !IsStockTaking(); }});
    offer({.Caption = "Wstaw egzemplarze z kolektora danych",
           .Execute =
               [=] {
                   TSLCollectorEvidDev device = CollectorDevice();
                   if (TCollectorEvidCodeQuantity collector(device); collector.ReadAll())
                       AddCollected(collector, positions());
               },
           .Visible = [this] { return !FPosition.IsOrder() && CollectorDevice().IsThere(); }});
    offer({.Caption = "Importuj pozycje z pliku",
           .Execute = [=, this] { ImportPositionsFile(positions(), FPosition.Header["KontrGUID"]->AsString()); },
           .Icon = "document-import"});
    offer({.Caption = "Importuj pozycje z terminala",
           .Execute = [=] { ImportFromTerminal(positions()); },
           .Visible = HasTerminal});
}

void TEPositions::AddViewCommands()
{
    const auto offer = [this](const QString &caption, const QString &key, bool &shown,
                              const std::function<bool()> &visible = {}) {
        TPersistForm::AddAction({.Caption = caption,
                                 .Key = key,
                                 .Execute = [this, &shown] { shown = !shown, View()->Refresh(); },
                                 .Visible = visible,
                                 .Checked = [&shown] { return shown; }},
                                Menu("&Widok"));
    };
    offer("Stan towaru w magazynach", "F11", FShowsPanels);
    offer("Pokaż Podsumowanie", "Ctrl+Shift+S", FShowsSums);
    offer("Pokaż panel narzędzi edycji", {}, FShowsTerms);
    offer("Pokaż panel zamówień powiązanych", {}, FShowsOrders, [this] { return FHasOrders; });
}
