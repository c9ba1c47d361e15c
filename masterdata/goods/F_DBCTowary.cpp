#include "F_DBCTowary.h"

#include "C_PlacesTowary.h"
#include "C_Silosy.h"
#include "C_Towary.h"
#include "FR_TowrNgPhoto.h"
#include "R_TowrPresentRep.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/SidePanels.h"
#include "framework/forms/TextFiles.h"
#include "framework/grids/TGridSearch.h"
#include "framework/grids/TJDBTreeView.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFDetailList.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/devices/C_Terminal.h"
#include "masterdata/features/E_ERP_cechy.h"
#include "masterdata/kinds/IDocumentPrinter.h"
#include "masterdata/organisation/C_Resources.h"
#include "masterdata/stock/E_EdycjaStanowMin.h"
#include "masterdata/trees/C_TreeDict.h"
#include "platform/forms/TApplication.h"

static const QString SpecialMenu = "Specjalne...";

TFDBCTowary::TFDBCTowary(TShellTowary &list)
    : TFDBChild("FDBCTowary", siTowary, &list), FList(list),
      FClasses({"SELECT GUID, parentGUID, Symbol, IF(Symbol = '*', 'Wszystkie', SubSymbol) AS Nazwa FROM TreeDict "
                "WHERE Id = ? ORDER BY Symbol <> '*', sort, Symbol",
                int(TShlTreeDict::Goods)})
{
    SetViews(TShellTowary::Views());
    SetUpGrid();
    AddDetails();
    AddSearchCommands();
    AddPriceCommands();
    AddGoodsCommands();
    AddStatements();
    AddExchangeCommands();
    AddBulkCommands();
    AddTree();
    AcceptDrops([this](const TDropped &dropped) {
        if (!CanSeeAttachments() || !FList.HasRecords() || dropped.Files.isEmpty())
            return;
        AttachFiles("TowrNg", FList.KeyValueAsString(), dropped.Files);
        FList.RefreshCurrent();
    });
    Tasks()->setToolTip("Kartoteka zawierająca karty towarowe (i/lub usługowe) dotyczące asortymentu.\nKażda pozycja "
                        "tej kartoteki (rekord) oprócz typowych danych dotyczących kart towarowych\nzawiera dodatkowe "
                        "informacje tj. kategorie, grupę w drzewie towarów, cennik, klasy rabatowe itp.");
}

TFDBCTowary::~TFDBCTowary()
{
    FClasses.DS()->disconnect(this);
}

void TFDBCTowary::SetUpGrid()
{
    enum { Bold = 1, Italic = 2, Underline = 4, StrikeOut = 8 }; // styles of a status
    FGL()->OnGetCellParams = [this](TCellParams &cell) {
        if (const int colour = FList["kolor"]->AsInteger())
            cell.Color = QColor(QRgb(colour));
        const int style = FList["styl"]->AsInteger();
        cell.Bold = style & Bold;
        cell.Italic = style & Italic;
        cell.Underline = style & Underline;
        cell.StrikeOut = style & StrikeOut;
        if (cell.Field->FieldName() == "IleDoc" && cell.Field->AsInteger() > 0)
            cell.Icon = QIcon::fromTheme("mail-attachment");
    };
    FList.FollowColumnsOf(*FGL());
    TGridSearch &search = FGL()->GL()->Search();
    search.KeyFieldName = "GUID";
    search.SimilarSQL = [](const QString &text) {
        return TSqlText("CALL erp_search_similar_('SEARCH_TOWAR_LIKE.MULTI', ?, '', '', '', '')", text);
    };
}

/// A scanner begins with "#".
bool TFDBCTowary::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != FGL()->GL() || event->type() != QEvent::KeyPress || static_cast<QKeyEvent *>(event)->text() != "#")
        return TFDBChild::eventFilter(watched, event);
    TApplication::Safely([this] { TDBPlacesTowary::GoToBarcode(FList, {}); });
    return true;
}

void TFDBCTowary::AddTree()
{
    auto *const tree = new TJDBTreeView;
    tree->setObjectName("GoodsTree");
    tree->SetDataSource(FClasses.DS());
    tree->SetFields("GUID", "parentGUID", {Field("Nazwa", "Podział asortymentu").Width(22)});
    connect(&FClasses, &TFlatCDSShell::Reopened, tree, [tree] { tree->expandToDepth(0); });
    SetNavigationPanel(tree);
    // Behind a class he types the symbol of its goods.
    connect(tree, &QAbstractItemView::clicked, this, [this] { FocusView(); });
    // The root stands for all goods, also for those that are filed nowhere.
    connect(FClasses.DS(), &TDataSource::DataChange, this, [this] {
        const QString path = FClasses.HasRecords() ? FClasses["Symbol"]->AsString() : QString();
        FList.SetTreeNodeFilter(path.contains(u'|') ? path : QString());
    });
    connect(&FList, &TShellTowary::TreeNodeFilterCleared, &FClasses, &TFlatCDSShell::First);

    const QString menu = "Drzewo klasyfikacji";
    tree->setContextMenuPolicy(Qt::ActionsContextMenu);
    tree->addActions({
        AddAction(
            {"Odśwież drzewo klasyfikacji", {}, {}, [this] { FClasses.CloseReopenKeepPosition(); }, "view-refresh"},
            menu),
        AddAction({.Caption = "Edytuj drzewo klasyfikacji",
                   .Needs = {"SL_TOWARY", rlCreate},
                   .Execute =
                       [this] {
                           TPlaces::Place(siKlasyTowarow)->ModifyItem(FClasses.KeyValue(), omEdit);
                           FList.ReopenKeepPosition(); // goods follow a class that moves
                           FClasses.CloseReopenKeepPosition();
                       },
                   .Icon = "view-list-tree"},
                  menu),
    });
}

void TFDBCTowary::ReadBeside()
{
    TFDBChild::ReadBeside();
    FClasses.ReadNews({});
}

void TFDBCTowary::AddDetails()
{
    AddDetail(FList.TowaryPo, "Stan w magazynach");
    findChild<TFDetailList *>()->OnGetCellParams = [](TCellParams &cell) {
        static const QHash<QString, QString> icons{{"Braki", "dialog-warning"},
                                                   {"zarezerwowano", "object-locked"},
                                                   {"zamowiono", "go-down"},
                                                   {"zamowiono_OO", "go-up"}};
        if (icons.contains(cell.Field->FieldName()) && cell.Field->AsDecimal() > 0)
            cell.Icon = QIcon::fromTheme(icons[cell.Field->FieldName()]);
    };
    AddDetail(FList.Cennik, "Ceny towaru/usługi");
}

void TFDBCTowary::InitView()
{
    FClasses.OpenIfClosed();
    TFDBChild::InitView();
    FList.ReadShownColumns();
}

enum TGoodsReport {
    grLabels = 2,
    grStock = 21,
    grSheet = 22,
    grLabelOfCurrent = 25,
    grLabelsOfView = 26,
    grAssets = 30,
    grAssetCard,
    grAssetHistory,
    grAssetSticker,
    grAssetStickers,
    grAssetLabels,
    grAssetSheet,
    grLabelsOfPieces = 150,
    grFeatures = 151
};

void TFDBCTowary::LoadReportMenu()
{
    TPopupPresenterItems &reports = PresenterItems();
    reports.AddReport({"Wydruk nalepek towarowych", grLabels});
    reports.AddReport({"* dla pozycji bieżącej", grLabelOfCurrent, grLabels});
    reports.AddReport({"* dla pozycji w widoku", grLabelsOfView, grLabels});
    if (DocumentPrinter)
        reports.AddReport({"* dla egzemplarzy ze zmienionym kodem", grLabelsOfPieces, grLabels, pkPrint | pkPreview});
    reports.AddReport({"Raport szczegółowy towarów ze stanami mag.", grStock});
    reports.AddReport({"Arkusz spisowy (ogólny) (FR3)", grSheet});
    reports.AddReport({"Cechy towarów", grFeatures});
    if (ListsFixedAssets() && HasPurchasePriceRight()) { // their cards tell what they have cost
        reports.AddReport({"Środki trwałe", grAssets});
        reports.AddReport({"Karta środka trwałego", grAssetCard, grAssets});
        reports.AddReport({"Historia środka trwałego", grAssetHistory, grAssets});
        reports.AddReport({"Nalepka środka trwałego", grAssetSticker, grAssets});
        reports.AddReport({"Nalepki wszystkich środków trwałych", grAssetStickers, grAssets});
        reports.AddReport({"Metki zaznaczonych środków trwałych", grAssetLabels, grAssets});
        reports.AddReport({"Arkusz spisowy środków trwałych", grAssetSheet, grAssets});
    }
    LoadSysMenuReports(FList.GetBrowserCode());
}

/// Where goods are ticked, the printouts of many are about those alone.
void TFDBCTowary::PresentReport(int number, TPrintKind kind)
{
    static const QHash<int, QString> scenarios{{grStock, "TW_SZCZRAPTOWMAG"},
                                               {grSheet, "STPRN_TW_ARKUSZ_SPISOWY"},
                                               {grLabelOfCurrent, "TOWR_NALEPKI_TW"},
                                               {grLabelsOfView, "TOWR_NALEPKI_TW"},
                                               {grFeatures, "Kelt_CECHY_TOWR"},
                                               {grAssetCard, "STPRN_ST_KARTA_SR_TRW"},
                                               {grAssetHistory, "ST_KARTAST02"},
                                               {grAssetSticker, "ST_NALEPKI"},
                                               {grAssetStickers, "ST_NALEPKI_SERYJNIE"},
                                               {grAssetLabels, "ST_PRN_LABELS"},
                                               {grAssetSheet, "STPRN_ST_ARKUSZ_SPISOWY"}};
    if (number == grLabelsOfPieces)
        return DocumentPrinter->PrintChangedLabels(kind);
    if (!scenarios.contains(number))
        return TFDBChild::PresentReport(number, kind);
    RTowrPresentRep->PresentShell(scenarios[number], &FList, {}, number == grLabelsOfView ? "SERYJNIE" : "", {},
                                  TPresentMode(PrintKindToReportMode(kind)));
}

// Commands

TCommand TFDBCTowary::GoodsCommand(const QString &caption, const QString &key, int command) const
{
    return ForCurrent({.Caption = caption,
                       .Key = key,
                       .Execute = [=, this] { DBPlacesTowary()->ExecuteCommand(FList.KeyValue(), command); },
                       .Visible = [=] { return TDBPlacesTowary::CanExecute(command); }});
}

TCommand TFDBCTowary::Leads(const QString &caption, const QString &key, const Right &needs, int place) const
{
    const auto browse = [=, this] {
        const QVariant goods = FList.KeyValue();
        TPlaces::Place(place)->Browse(goods);
        FList.RefreshRow(goods);
    };
    return ForCurrent({caption, key, needs, browse, {}, [=] { return TPlaces::CanOpen(place); }});
}

void TFDBCTowary::AddSearchCommands()
{
    const QString menu = "Szukaj";
    const auto byPattern = [this] {
        if (QVariant key; DBPlacesTowary()->SearchByPattern(key))
            GoTo(key);
    };
    const auto similar = [this] {
        if (QVariant key; DBPlacesTowary()->SearchSimilar(key))
            GoTo(key);
    };
    Tasks()->AddTaskButtons({AddAction({"Szukaj wg wzorca", "Ctrl+Shift+F", {}, byPattern, "edit-find"}, menu)});
    AddAction(ForCurrent({"Szukaj podobnych", "Ctrl+Shift+A", {}, similar}), menu);
    AddAction({"Wyszukaj po numerze seryjnym", "Ctrl+J", {}, [this] { TDBPlacesTowary::GoToSerialNumber(FList); }},
              menu);
    AddAction(ForCurrent({.Caption = "Przejdź do zamiennika (wybór z listy)",
                          .Key = "Ctrl+Z",
                          .Execute =
                              [this] {
                                  if (const TShellPtr chosen =
                                          TPlaces::Place(siZamienniki)->ChooseRecord({.Context = FList.KeyValue()}))
                                      GoTo(chosen->FieldByName("GUID")->Value());
                              },
                          .Visible = [] { return TPlaces::CanOpen(siZamienniki); }}),
              menu);
}

void TFDBCTowary::AddPriceCommands()
{
    const QString menu = "Ceny i rabaty";
    const Right purchasePrices{"cennik|cenyzakupu"};
    TCommand pricesInView = Leads("Pokaż ceny dla towarów w widoku", {}, purchasePrices, siCeny);
    pricesInView.Execute = [this] {
        if (TPlaces::Place(siCeny)->Browse(FList.ShownKeys()))
            FList.ReopenKeepPosition();
    };
    pricesInView.ForMany = true;
    Tasks()->AddTaskButtons({
        AddAction(Leads("Edytuj ceny wybranego towaru", {}, purchasePrices, siCeny), menu),
        AddAction(pricesInView, menu),
    });
    TCommand offers = Leads("Pokaż oferty dla towaru", {}, {}, siOferty);
    offers.Execute = [this] { TPlaces::Place(siOferty)->ExecuteCommand(FList.KeyValue(), 0); };
    AddAction(offers, menu);
    const TCommand discounts{.Caption = "Pokaż tabelę rabatów",
                             .Needs = {"Edycja_Tabeli_Rabatow"},
                             .Execute = [] { TPlaces::Place(siKlasyRabatowe)->ExecuteCommand({}, 0); },
                             .Visible = [] { return TPlaces::CanOpen(siKlasyRabatowe); }};
    Tasks()->AddExtraButtons({
        AddAction(GoodsCommand("Pokaż rabaty hierarchiczne", {}, gcDiscounts), menu),
        AddAction(discounts, menu),
        AddAction(Leads("Składowe cen", {}, {"matrab|poziom", rlEdit}, siSkladnikiCen), menu),
    });
}

void TFDBCTowary::AddGoodsCommands()
{
    Tasks()->AddTaskButtons({
        AddAction(Leads("Pokaż receptury z tym towarem", "F6", {}, siReceptury), SpecialMenu),
        AddAction(ForCurrent({.Caption = "Dokumenty związane z kartą towarową",
                              .Key = "Ctrl+O",
                              .Execute =
                                  [this] {
                                      ShowAttachments("TowrNg", FList.KeyValueAsString());
                                      FList.RefreshCurrent(); // a column counts them
                                  },
                              .Icon = "mail-attachment",
                              .Visible = CanSeeAttachments}),
                  SpecialMenu),
    });
    AddAction(ForChosen({.Caption = "Eksport towarów do terminalu",
                         .Needs = {"towrng|poziom", rlEdit},
                         .Execute = [this] { ExportGoodsToTerminal(FList.KeysAt(FList.MarkedOrAllRows())); },
                         .Visible = CanSendToTerminal}),
              SpecialMenu);
    AddFeatureCommands(*this, FList, "Cechy towaru", {"towrng|poziom", rlEdit}, SpecialMenu);
    TCommand produce = Leads("Buduj zlecenie produkcyjne dla tego towaru", "F9", {}, siPlanProd);
    produce.ForOne = true;
    AddAction(produce, SpecialMenu);
    const auto editMinimum = [this] {
        if (EditMinimumStock(FList.KeyValueAsString()) && FList.TowaryPo.IsActive())
            FList.TowaryPo.ReopenKeepPosition();
    };
    AddAction(ForCurrent({.Caption = "Edycja stanów minimalnych",
                          .Key = "Ctrl+M",
                          .Needs = {"towrng|poziom", rlEdit},
                          .Execute = editMinimum,
                          .ForOne = true}),
              SpecialMenu);
    AddAction(ForCurrent({"Pokaż zdjęcie ...", {}, {}, [this] { ShowGoodsPhotoWindow(FList.KeyValue()); }}),
              SpecialMenu);

    QAction *const supplier =
        AddAction({.Caption = "Przejdź do dostawcy tego asortymentu",
                   .Execute = [this] { DBPlacesKontrahent()->GoToItem(FList["DostawcaGUID"]->Value()); },
                   .Icon = "view-pim-contacts",
                   .Visible = [this] { return !IsModal() && TPlaces::CanOpen(siKontrahent); },
                   .Enabled = [this] { return FList.HasRecords() && !FList["DostawcaGUID"]->AsString().isEmpty(); }},
                  SpecialMenu);
    supplier->setIconText("Przejdź do dostawcy");
    QAction *const shortages =
        AddAction({.Caption = "Pokaż braki magazynowe, czyli te pozycje które są poniżej stanu minimalnego",
                   .Execute = [this] { TDBPlacesTowary::ShowShortages(FList); },
                   .Icon = "dialog-warning",
                   .Visible = [] { return TDBPlacesTowary::CanExecute(gcShortages); }},
                  SpecialMenu);
    shortages->setIconText("Pokaż braki magazynowe");
    Tasks()->AddExtraButtons({supplier, shortages});

    AddAction({.Caption = "Pokaż LOG systemowy dla tego towaru (usługi)",
               .Execute = [this] { EventLog->ShowLog(siTowary, FList.KeyValueAsString()); },
               .Icon = "view-history",
               .Visible = [] { return EventLog != nullptr; },
               .Enabled = [this] { return FList.HasRecords(); }},
              SpecialMenu);
    for (const bool mark : {true, false})
        AddAction(ForChosen({.Caption = mark ? "Wprowadź jako zasób" : "Odznacz zasób",
                             .Needs = {"towrng|poziom", rlEdit},
                             .Execute = [=, this] { SetReserved("TowrNg", FList.ChosenKeys(), mark); }}),
                  "Zasoby");
    AddAction(ForCurrent({.Caption = "Klonuj towar i go otwórz",
                          .Key = "Ctrl+Shift+F8",
                          .Needs = {"towrng|poziom", rlCreate},
                          .Execute = [this] { CloneAndOpen(); },
                          .Icon = "edit-copy",
                          .ForOne = true}));
}

void TFDBCTowary::AddStatements()
{
    AddStatement(
        {.Caption = "Zestawienie aktualnego stanu magazynów", .Execute = [] { TPlaces::Place(siStany)->Browse(); }})
        ->setIconText("Aktualny stan magazynów");
    AddStatement(Leads("Zest. dzienne zmiany stanu towaru", "Shift+F7", {}, siStanyMagazynow));
    AddStatement(GoodsCommand("Pokaż obroty towaru...", "F7", gcTurnover));
    AddStatement(GoodsCommand("Zamówienia towaru...", "F8", gcOrders));
    AddStatement(GoodsCommand("Pokaż zysk na towarze...", {}, gcProfit));
    AddStatement(ForCurrent(
        {"Centrum zestawień dla towarów", "Ctrl+I", Right{"Obroty_Towaru"}, [this] { ShowTurnover(gcCentre); }}));
    const QStringList periods{"tygodniowe", "miesieczne", "kwartalne", "roczne"};
    for (int period = 0; period < periods.size(); ++period) {
        TCommand turnover = GoodsCommand(periods[period], QString("Ctrl+%1").arg(period + 1), gcTurnover);
        turnover.Execute = [=, this] { ShowTurnover(period); };
        AddStatement(turnover);
    }
}

void TFDBCTowary::ShowTurnover(int command)
{
    TPlaces::Place(siObrotyTowaru)->ExecuteCommand(FList.KeyValue(), TDBPlacesTowary::GoodsStatements + command);
}

void TFDBCTowary::AddExchangeCommands()
{
    const QString menu = "Wymiana danych";
    const Right edits{"towrng|poziom", rlEdit};
    AddAction({"Eksportuj towary z zamówień", {}, edits, ExportOrderedGoodsToSilo}, menu);
    AddAction(ForChosen({"Eksportuj cechy", {}, {}, [this] { ExportFeatures(); }}), menu);
    AddAction({"Import towarów", {}, edits, ImportFromSilo}, menu);
    for (const bool all : {true, false})
        AddAction(ForChosen({.Caption = all ? "Eksport towarów do kasy fiskalnej"
                                            : "Eksport wybranych towarów do kasy fiskalnej",
                             .Needs = edits,
                             .Execute =
                                 [=, this] {
                                     TPlaces::Place(siKasyFiskalne)
                                         ->ExecuteCommand(all ? FList.ShownKeys() : FList.ChosenKeys(), 0);
                                 },
                             .Visible = [] { return TPlaces::CanOpen(siKasyFiskalne); }}),
                  menu);
}

void TFDBCTowary::AddBulkCommands()
{
    const QString menu = "Zmiany hurtowe";
    const auto add = [&](const QString &caption, const QString &onPanel, void (TFDBCTowary::*change)()) {
        const auto execute = [=, this] {
            if (DBScreenApp->AskYesNo("Czy jesteś pewien, że chcesz wprowadzić zmiany dla towarów z widoku?", false))
                (this->*change)();
        };
        QAction *const action = AddAction(ForChosen({.Caption = caption,
                                                     .Needs = {"Oper_masowe_na_kart_towar"},
                                                     .Execute = execute,
                                                     .Icon = "document-edit"}),
                                          menu);
        action->setIconText(onPanel);
        Tasks()->AddExtraButtons({action});
    };
    add("Przypisz klasę rabatową w widoku", "Przypisz klasę rabatową", &TFDBCTowary::SetDiscountClass);
    add("Przypisz klasyfikację towaru w widoku", "Przypisz klasyfikację", &TFDBCTowary::SetClass);
    add("Przypisz dostawcę w widoku", "Przypisz dostawcę", &TFDBCTowary::SetSupplier);
    add("Przypisz status w widoku", "Przypisz status", &TFDBCTowary::SetStatus);
    add("Przypisz katcol w widoku", "Przypisz katcol", &TFDBCTowary::SetCategories);
    add("Ustaw stan min. dla towarów w widoku", "Ustaw stan minimalny", &TFDBCTowary::SetMinimumStock);
    AddAction(ForChosen({"Przypisz PKWiU zaznaczonym", {}, {"towrng|poziom", rlEdit}, [this] { SetPKWiU(); }}), menu);
}

// Single goods

void TFDBCTowary::DoDelete()
{
    if (TShellTowary::MayBeDeleted(FList.ChosenKeys()))
        TFDBChild::DoDelete();
}

void TFDBCTowary::GoTo(const QVariant &key)
{
    if (!FList.LocateKey(key))
        DBScreenApp->ShowMessage("Nie ma tej pozycji w aktualnym widoku");
}

void TFDBCTowary::CloneAndOpen()
{
    const QVariant goods = FList.KeyValue(), copy = DBPlacesTowary()->CloneGoods(goods);
    if (copy.isNull())
        return;
    if (!FList.LocateKey(copy))
        return DBScreenApp->ShowError("Filtr w kartotece uniemożliwia wyświetlenie nowo powstałego towaru!");
    const QString name = FList["symbol"]->AsString() + " - " + FList["Nazwa"]->AsString();
    // Whoever gives up its card may have given up the copy, too.
    if (DBPlacesTowary()->ModifyItem(copy, omEdit) ||
        DBScreenApp->AskYesNo("Karty sklonowanego towaru nie zapisano.\nCzy ma on zostać w kartotece?\n\n" + name))
        return;
    FList.MarkRowsDeleted({copy}, true, false);
    DBPlacesTowary()->RefreshRows({copy});
    FList.LocateKey(goods);
}

/// A line for each goods item, and its features below it.
void TFDBCTowary::ExportFeatures()
{
    SqlWork->ExecSQL("CREATE OR REPLACE TEMPORARY TABLE t_FDBC_TowrNg (PRIMARY KEY (GUID)) AS SELECT GUID FROM TowrNg "
                     "WHERE GUID IN (" +
                     TSqlText::List(FList.ChosenKeys()) + ")");
    const auto features =
        SqlWork->OpenClientDataSet("CALL pr_receptury_cechy_tools('select.for.t_FDBC_TowrNg', '', '', '', '', '')");
    SqlWork->ExecSQL("DROP TEMPORARY TABLE t_FDBC_TowrNg");
    if (features->IsEmpty())
        return DBScreenApp->ShowMessage("Wybrane towary nie mają żadnych cech.");
    const auto cell = [&](const char *name) {
        QString text = features->FieldByName(name)->AsString().simplified();
        return text.contains(u';') || text.startsWith(u'"') ? '"' + text.replace("\"", "\"\"") + '"' : text;
    };
    QStringList lines{cell("def_Nazwa")};
    for (QString goods; !features->Eof(); features->Next()) {
        if (std::exchange(goods, cell("nazwa")) != cell("nazwa"))
            lines += goods;
        lines += ';' + cell("opis") + ';' + cell("wartosc") + ';' + cell("JednostkaStr");
    }
    if (QString file = "CechyEksport.csv"; DBScreenApp->SaveFileDialog(file, "csv", "*.csv|*.csv"))
        WriteTextFile(file, lines.join("\r\n") + "\r\n");
}

// Many at once

std::optional<QVariantList> TFDBCTowary::AskWhichGoods() const
{
    const QVariantList marked = FList.MarkedKeys();
    if (marked.isEmpty())
        return DBScreenApp->AskYesNo(QString("Żaden towar nie jest zaznaczony.\nCzy wprowadzić zmiany dla wszystkich w "
                                             "widoku (%1)?")
                                         .arg(FList.GetDataSet()->RecordCount()),
                                     false)
                   ? std::optional(FList.ShownKeys())
                   : std::nullopt;
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        QString("Czy wprowadzić zmiany tylko dla zaznaczonych towarów?\n\nTak: zaznaczone (%1)\nNie: wszystkie w "
                "widoku (%2)")
            .arg(marked.size())
            .arg(FList.GetDataSet()->RecordCount()),
        {}, mkYesNoCancel);
    if (answer != mrYes && answer != mrNo)
        return {};
    return answer == mrYes ? marked : FList.ShownKeys();
}

static void TellHowManyGoodsWereSet(const QVariantList &keys)
{
    DBScreenApp->ShowMessage(QString("Pomyślnie ustawiono wartość dla %1 towarów").arg(keys.size()));
}

void TFDBCTowary::SetInView(const QString &column, const QVariant &value, const QString &logText)
{
    if (const auto keys = AskWhichGoods()) {
        FList.BulkUpdateField(*keys, column, value, logText);
        TellHowManyGoodsWereSet(*keys);
    }
}

/// The chosen row's "idn" and "nazwa"; none when the user chose nothing.
static QVariantList ChooseNamedNumber(const QString &caption, const TSqlText &names)
{
    TFlatCDSShell rows(names);
    rows.KeyFieldName = "idn";
    rows.FieldDefs() = {Col("nazwa", "Nazwa", 50)};
    rows.Reopen();
    if (!EDBChoiceExecute(caption, rows) || !rows.HasRecords())
        return {};
    return {rows.KeyValue(), rows["nazwa"]->Value()};
}

void TFDBCTowary::SetDiscountClass()
{
    const QVariantList chosen = ChooseNamedNumber("Wybierz klasę rabatową, którą chcesz przypisać",
                                                  "SELECT idn, nazwa FROM klasyrabatowe WHERE typ <> 'K' "
                                                  "ORDER BY SortOrder, nazwa");
    if (!chosen.isEmpty())
        SetInView("klasarabatowa", chosen[0], "klasa rabatowa " + chosen[1].toString());
}

void TFDBCTowary::SetStatus()
{
    const QVariantList chosen = ChooseNamedNumber("Wybierz status, którą chcesz przypisać",
                                                  "SELECT idn, nazwa FROM status_zapisu WHERE rodzaj = 0 ORDER BY idn");
    if (!chosen.isEmpty())
        SetInView("promocja_status", chosen[0], "status " + chosen[1].toString());
}

/// A card names its class twice: by the path and by the key.
void TFDBCTowary::SetClass()
{
    QString path = FList["TreeNode"]->AsString();
    const auto keys = TDBPlacesTowary::ChooseGroup(path) ? AskWhichGoods() : std::nullopt;
    if (!keys)
        return;
    const auto file = [&](const QVariantList &some) {
        return TSqlText("UPDATE TowrNg T JOIN TreeDict D ON D.Id = ? AND D.Symbol = ? SET T.TreeNode = D.Symbol, "
                        "T.GrupaGUID = D.GUID WHERE T.GUID IN (?)",
                        int(TShlTreeDict::Goods), path, some);
    };
    FList.BulkChange(*keys, file, "klasyfikacja " + path);
    TellHowManyGoodsWereSet(*keys);
}

void TFDBCTowary::SetSupplier()
{
    TDBPlacesKontrahent &place = *DBPlacesKontrahent();
    if (QVariant key = FList["DostawcaGUID"]->Value();
        place.ChooseSupplier(key, "Wybierz dostawcę, którego chcesz przypisać"))
        SetInView("DostawcaGUID", key, "dostawca " + place.GetDisplayText(key));
}

void TFDBCTowary::SetCategories()
{
    for (const auto &[column, value] : AskCategories(cctGoods))
        SetInView(column, value, "przypisz katcol w widoku");
}

void TFDBCTowary::SetMinimumStock()
{
    QVariant warehouse;
    TDecimal minimum;
    if (!TPlaces::Place(siMagazyny)->Choose(warehouse, "Wybór magazynu") ||
        !DBScreenApp->EditFloat(minimum, "Wprowadź wartość satnu minimalnego:"))
        return;
    const auto keys = AskWhichGoods();
    if (!keys)
        return;
    const auto set = [&](const QVariantList &some) {
        return TSqlText("INSERT INTO TowrPo (idntowr, magazyn, stan_minimalny) SELECT GUID, ?, ? FROM TowrNg "
                        "WHERE GUID IN (?) ON DUPLICATE KEY UPDATE stan_minimalny = VALUES(stan_minimalny)",
                        warehouse, minimum, some);
    };
    FList.BulkChange(*keys, set,
                     QString("stan minimalny %1 w magazynie %2").arg(minimum.ToString(), warehouse.toString()));
    TellHowManyGoodsWereSet(*keys);
}

void TFDBCTowary::SetPKWiU()
{
    const QVariantList marked = FList.MarkedKeys();
    if (marked.isEmpty())
        return DBScreenApp->ShowMessage("Brak zaznaczonych pozycji.");
    QString number;
    if (!DBScreenApp->InputQuery("Nadanie numeru zaznaoczym pozycjom", "Numer PKWiU:", number) ||
        FGL()->AskAboutChosen("Czy na pewno nadać PKWiU zaznaczonym pozycjom?", {}, true).isEmpty())
        return;
    FList.BulkUpdateField(marked, "pkwiu", number, "PKWiU " + number);
    DBScreenApp->ShowMessage("Nadano numer " + number + " zaznaczonym pozycjom");
}
