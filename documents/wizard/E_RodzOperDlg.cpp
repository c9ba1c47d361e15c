#include "E_RodzOperDlg.h"

#include <QListWidget>
#include <QToolTip>

#include "TPickList.h"
#include "documents/engine/C_NgPo.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/kinds/C_KindLists.h"
#include "masterdata/kinds/D_Kelt.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/forms/TApplication.h"

static const TSetting<bool> AsksCurrencyAtHome("OPNGINFOPATH", "PytajoWalutePrzyDokKrajowym", false);
static const TSetting<bool> AsksInvoiceForPZ("OPNGINFOPATH", "PytajoFVdoPZ", false);
static const TSetting<bool> AsksInvoiceForWZ("OPNGINFOPATH", "PytajoFVdoWZ", false);

namespace {

struct TOfferedWarehouse
{
    TPickList::TLine Line;
    int Balance; // goods are transferred only within one class
    bool Issues, Receives;
};

QList<TOfferedWarehouse> WarehousesInUse()
{
    QList<TOfferedWarehouse> warehouses;
    TShlMagazyny rows;
    rows.Reopen();
    rows.GetDataSet()->SetIndexFieldNames("IdnMagazynu");
    ReadEachRow(*rows.GetDataSet(), [&] {
        if (rows["Status"]->AsInteger() == 0)
            warehouses += {{rows["IdnMagazynu"]->AsInteger(),
                            {rows["IdnMagazynu"]->AsString(), rows["Opis"]->AsString(), rows["symbol"]->AsString()}},
                           rows["pozabilans"]->AsInteger(),
                           rows["upr_roz"]->AsInteger() > rlView,
                           rows["upr_prz"]->AsInteger() > rlView};
    });
    return warehouses;
}

QMap<int, QList<TPickList::TLine>> TypesOfKinds()
{
    QMap<int, QList<TPickList::TLine>> types;
    TClientDataSet &rows = M_Kelt->KindTypes();
    ReadEachRow(rows, [&] {
        types[rows["rodzaj"]->AsInteger()] +=
            TPickList::TLine{rows["typ"]->AsInteger(), {rows["nazwa"]->AsString(), rows["opis"]->AsString()}};
    });
    return types;
}

/// Corrections of goods are made from the document that they correct, so only that of the present kind is offered.
bool NeedsCorrectedDocument(const TDocKindRec &kind, int presentKind)
{
    return kind.SubType == dtCorrection &&
           QSet{dgSales, dgPurchases, dgWarehouse, dgOtherPurchases}.contains(kind.Group) &&
           kind.Kind != DocKinds(presentKind).CorrectionKind && !kind.IsDeliveryDifference();
}

TDocGroups GroupsOfKinds(const QSet<int> &kinds)
{
    TDocGroups groups;
    for (const int kind : kinds)
        groups += KindGroup(kind);
    return groups;
}

/// Each list is filled anew when one before it changes, so the steps that remain are known at any time.
class TFRodzajOperacjiDlg : public TEWizardPersist
{
public:
    enum TMode { ByGroups, AmongKinds, KindOnly };

    TFRodzajOperacjiDlg(TNgTransact &start, const QSet<int> &kinds, TMode mode);

protected:
    bool BeforeExecute() override;
    bool ApplyResult() override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QPushButton *DefaultButton() const;
    void AddPages();
    void Follow(TPickList *list, void (TFRodzajOperacjiDlg::*fill)());
    void FillKinds();
    void FillForKind();
    void FillCurrencies();
    void FillTargets();
    void FillCashDesks();

    const TDocKindRec &Kind() const { return DocKinds(FKinds->Chosen(FStart.Kind)); }
    TStockFlow AskedWarehouses() const;
    bool AsksCurrency() const;
    bool IsHomeTyped() const { return QString("PLN").startsWith(FCurrencies->Typed(), Qt::CaseInsensitive); }
    bool AsksBasis() const;
    bool AsksCashDesk() const { return FMode != KindOnly && (Kind().Group == dgCash || Kind().Group == dgBank); }
    QString MissingChoice() const;

    TNgTransact &FStart;
    const QSet<int> FOffered;
    const TMode FMode;
    const QList<TOfferedWarehouse> FWarehouses = WarehousesInUse();
    const QMap<int, QList<TPickList::TLine>> FTypesOfKinds = TypesOfKinds();

    TPickList *const FGroups = new TPickList("LVGrupaOperacji", {"Grupy operacji ..."});
    TPickList *const FKinds = new TPickList("LVOperacje", {"Nazwa dokumentu", "Rodzaj"});
    TPickList *const FTypes = new TPickList("GLRodzajTyp", {"Nazwa", "Opis"});
    TPickList *const FCurrencies = new TPickList("GLWaluty", {"Symbol", "Opis", "Kurs"});
    TPickList *const FSources = new TPickList("GLMagFrom", {"Mag.", "Opis", "Symbol"});
    TPickList *const FTargets = new TPickList("GLMagTo", {"Mag.", "Opis", "Symbol"});
    TPickList *const FCashDesks = new TPickList("GLKasy", {});
    bool FTemporary = false;
    int FForeign = FStart.Currency != 0, FFromWarehouseDocument = FStart.FromWZ;
};

TFRodzajOperacjiDlg::TFRodzajOperacjiDlg(TNgTransact &start, const QSet<int> &kinds, TMode mode)
    : TEWizardPersist("FRodzajOperacjiDlg", "Wybór operacji"), FStart(start), FOffered(kinds), FMode(mode)
{
    AddPages();
    Follow(FGroups, &TFRodzajOperacjiDlg::FillKinds);
    Follow(FKinds, &TFRodzajOperacjiDlg::FillForKind);
    Follow(FSources, &TFRodzajOperacjiDlg::FillTargets);
    // A double click is the line and Enter.
    for (TPickList *const list : {FGroups, FKinds, FTypes, FCurrencies, FSources, FTargets, FCashDesks})
        connect(list, &QAbstractItemView::doubleClicked, this, [this] { DefaultButton()->animateClick(); });
}

/// "Następny", or on the last page "Zakończ".
QPushButton *TFRodzajOperacjiDlg::DefaultButton() const
{
    const QList<QPushButton *> buttons = findChildren<QPushButton *>();
    return *std::ranges::find_if(buttons, &QPushButton::isDefault);
}

void TFRodzajOperacjiDlg::AddPages()
{
    const auto chosen = [this] { return QString("Wybrano: %1, (%2)").arg(Kind().Symbol, Kind().Name); };
    AddPage(
        {.Title = "Grupa", .SubTitle = "Wybierz Grupy operacji:", .Form = Form{Control(FGroups)}, .Enabled = [this] {
             return FMode == ByGroups && FGroups->Count() > 1;
         }});
    AddPage({.Title = "Operacja",
             .SubTitle = "Wybierz operację:",
             .Form = Form{Control(FKinds), Text(chosen), Input(FTemporary, "Tymczasowa?").Enabled([] {
                              return User->HasRight("Wystawianie_Dokumentow_Nietymczasowych");
                          })},
             .Enter = [this] {
                 // Who types "sprzedaż" and Enter means an invoice, whatever row the list happens to stand on.
                 const QList<QTreeWidgetItem *> invoices = FKinds->findItems(" FV", Qt::MatchEndsWith, 1);
                 if (!FGroups->Typed().isEmpty() && FKinds->Typed().isEmpty() && !invoices.isEmpty())
                     FKinds->setCurrentItem(invoices.first());
             }});
    AddPage(
        {.Title = "Typ", .SubTitle = "Wybierz typ:", .Form = Form{Control(FTypes), Text(chosen)}, .Enabled = [this] {
             return FMode != KindOnly && FTypes->Count() > 1;
         }});
    const TFormElement foreign = Input(FForeign).Named("GLObca").As(ekList).Lines(2).Choices(
        {{0, "Dokument nie zawiera pozycji w walucie obcej ?"}, {1, "Dokument zawiera pozycje w walucie obcej ?"}});
    AddPage({.Title = "Waluta",
             .Form = Form{foreign, Control(FCurrencies).Enabled([this] { return FForeign != 0; }), Text(chosen)},
             .Enabled = [this] { return AsksCurrency(); },
             .Enter = [this] { findChild<QWidget *>("GLObca")->installEventFilter(this); }});
    AddPage(
        {.Title = "Podstawa",
         .Form = Form{Input(FFromWarehouseDocument)
                          .As(ekList)
                          .Choices({{0, "Typowy dokument zawierający własne pozycje"},
                                    {1, "Dokument będzie wystawiony na podstawie stosownego dokumentu magazynowego."}}),
                      Text(chosen)},
         .Enabled = [this] { return AsksBasis(); }});
    AddPage({.Title = "Z magazynu",
             .SubTitle = "Rozchód dotyczy magazynu...",
             .Form = Form{Control(FSources), Text(chosen)},
             .Enabled = [this] { return AskedWarehouses().Issue && FSources->Count() > 1; }});
    AddPage({.Title = "Do magazynu",
             .SubTitle = "Przychód dotyczy magazynu...",
             .Form = Form{Control(FTargets), Text(chosen)},
             .Enabled = [this] { return AskedWarehouses().Receipt && FTargets->Count() > 1; }});
    AddPage({.Title = "Kasa lub bank",
             .Form = Form{Text([this] { return Kind().Group == dgCash ? "Wybierz kasę" : "Wybierz bank"; }),
                          Control(FCashDesks), Text(chosen)},
             .Enabled = [this] { return AsksCashDesk() && FCashDesks->Count() > 1; }});
}

void TFRodzajOperacjiDlg::Follow(TPickList *list, void (TFRodzajOperacjiDlg::*fill)())
{
    connect(list, &QTreeWidget::currentItemChanged, this, [=, this](const QTreeWidgetItem *line) {
        if (line)
            TApplication::Safely([&] {
                (this->*fill)();
                if (list->isVisible())
                    GoToPage(CurrentPage()); // with the steps and buttons that are due now
            });
    });
}

// The lists

bool TFRodzajOperacjiDlg::BeforeExecute()
{
    if (FOffered.isEmpty()) {
        DBScreenApp->ShowHelpMessage("Brak włączonej widoczności operacji w OvraNetCenter! (Kliknij Pomoc ONLINE!)",
                                     "HELP_BrakUprWybOper");
        return false;
    }
    FillGroupList(*FGroups, GroupsOfKinds(FOffered));
    FGroups->Choose(KindGroup(FStart.Kind));
    return true;
}

void TFRodzajOperacjiDlg::FillKinds()
{
    QSet<int> kinds = FOffered;
    kinds.removeIf([this](int kind) { return FMode == ByGroups && KindGroup(kind) != FGroups->Chosen(); });
    FillKindListOfSet(*FKinds, kinds);
    FKinds->Choose(FStart.Kind);
}

void TFRodzajOperacjiDlg::FillForKind()
{
    const int kind = Kind().Kind;
    FTemporary = DefaultTemporaryOfKind(kind) != 0;
    FTypes->SetLines(FTypesOfKinds[kind], "document-new", kind == FStart.Kind ? FStart.KindType : 0);
    if (AsksCurrency() && FCurrencies->Count() == 0)
        FillCurrencies();
    QList<TPickList::TLine> sources;
    for (const TOfferedWarehouse &warehouse : FWarehouses)
        if (warehouse.Issues || kind == dkZamowienieWewnetrzne) // that is only a request
            sources += warehouse.Line;
    FSources->SetLines(sources, "go-home", FSources->Chosen(FStart.SourceWarehouse));
    FillTargets();
    if (AsksCashDesk())
        FillCashDesks();
}

void TFRodzajOperacjiDlg::FillCurrencies()
{
    constexpr int euro = 978;
    QList<TPickList::TLine> lines =
        TPickList::LinesOf("SELECT W.IDN, W.Symbol, W.Opis, (SELECT K.kurs FROM kursy K WHERE K.idnwaluty = W.IDN "
                           "AND K.idn_tab_kurs = 0 AND K.data < CURRENT_DATE ORDER BY K.data DESC LIMIT 1) AS rate "
                           "FROM waluty W "
                           "WHERE W.IDN <> 0 ORDER BY rate IS NULL, W.Symbol");
    for (TPickList::TLine &line : lines)
        if (line.Texts.last().isEmpty())
            line.Texts.last() = "brak kursu sprzed dzisiaj"; // the document would be refused
    FCurrencies->SetLines(lines, "view-currency-list", FStart.Currency ? FStart.Currency : euro);
}

/// Whoever types a currency's symbol where it is asked whether there is one has answered both.
bool TFRodzajOperacjiDlg::eventFilter(QObject *watched, QEvent *event)
{
    const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
    if (watched->objectName() != u"GLObca" || !key)
        return TEWizardPersist::eventFilter(watched, event);
    if (IsPlainEnter(*key)) {
        auto &answers = dynamic_cast<TTypedList<QListWidget> &>(*watched); // letters lead into the currencies
        if (!answers.RefusesEnter() && (IsHomeTyped() || !FCurrencies->RefusesEnter()))
            DefaultButton()->click();
        return true;
    }
    if (key->text().isEmpty() || !key->text().front().isLetter())
        return TEWizardPersist::eventFilter(watched, event);
    FCurrencies->keyboardSearch(key->text());
    if (IsHomeTyped()) { // it isn't among the foreign ones
        QToolTip::hideText();
        FCurrencies->SetMissed(false);
    } else if (FCurrencies->IsMissed())
        return true;
    FForeign = !IsHomeTyped();
    GoToPage(CurrentPage());
    if (FForeign)
        FCurrencies->setFocus(); // for the other letters, and the Enter behind them
    return true;
}

void TFRodzajOperacjiDlg::FillTargets()
{
    const auto source =
        std::ranges::find(FWarehouses, FSources->Chosen(), [](const TOfferedWarehouse &one) { return one.Line.Key; });
    const bool transfers = Kind().Kind == dkMM && source != FWarehouses.end();
    QList<TPickList::TLine> targets;
    for (const TOfferedWarehouse &warehouse : FWarehouses)
        if (warehouse.Receives && (!transfers || (warehouse.Balance == source->Balance && &warehouse != &*source)))
            targets += warehouse.Line;
    FTargets->SetLines(targets, "go-home", FStart.TargetWarehouse);
}

void TFRodzajOperacjiDlg::FillCashDesks()
{
    const bool cash = Kind().Group == dgCash;
    const int right = Kind().IsOneOf({dkKP, dkBilansKasy}) ? TShlKasy::CashIn : TShlKasy::CashOut;
    const QStringList titles =
        cash ? QStringList{"Nazwa kasy", "Symbol"} : QStringList{"Nazwa Rachunku", "Konto", "Nazwa Banku"};
    FCashDesks->setColumnCount(int(titles.size()));
    FCashDesks->setHeaderLabels(titles);
    FCashDesks->SetLines(
        TPickList::LinesOf(
            cash ? "SELECT idn, nazwakasy, symbol FROM kasy WHERE nieaktywna = 0 AND " +
                       DSlowniki->ShlKasy.Condition("idn", right) + " ORDER BY idn"
                 : "SELECT Idn, NazwaKonta, Konto, NazwaBanku FROM banki WHERE nieaktywna = 0 ORDER BY Idn"),
        cash ? "wallet-open" : "view-bank", FStart.CashDesk);
}

// What the kind needs

/// A correction has the warehouses of the document that it corrects. Differences are found where a delivery came in.
TStockFlow TFRodzajOperacjiDlg::AskedWarehouses() const
{
    if (FMode != KindOnly && Kind().Kind == dkRoznicaDostawy)
        return {.Receipt = true};
    return FMode == KindOnly || Kind().SubType == dtCorrection ? TStockFlow() : KindStockFlow(Kind().Kind);
}

bool TFRodzajOperacjiDlg::AsksCurrency() const
{
    const TCurrencyMode mode = Kind().CurrencyMode;
    return mode == cmAlwaysAsked || (FMode != KindOnly && mode == cmAskedByOption && AsksCurrencyAtHome());
}

bool TFRodzajOperacjiDlg::AsksBasis() const
{
    const TStockDir direction = Kind().StockDir;
    return FMode != KindOnly && Kind().WarehouseBasis &&
           ((direction == sdReceipt && AsksInvoiceForPZ()) || (direction == sdIssue && AsksInvoiceForWZ()));
}

/// The kind needs something of which the user may use none.
QString TFRodzajOperacjiDlg::MissingChoice() const
{
    if (AsksCashDesk() && FCashDesks->Count() == 0)
        return Kind().Group == dgCash
                   ? "Nie posiadasz uprawnień do żadnej kasy.\nTworzenie dokumentu zostało anulowane."
                   : "Nie posiadasz uprawnień do żadnego banku.\nTworzenie dokumentu zostało anulowane.";
    const TStockFlow asked = AskedWarehouses();
    return (asked.Issue && FSources->Count() == 0) || (asked.Receipt && FTargets->Count() == 0)
               ? "Nie posiadasz uprawnień do żadnego magazynu.\nTworzenie dokumentu zostało anulowane."
               : "";
}

bool TFRodzajOperacjiDlg::ApplyResult()
{
    if (const QString missing = MissingChoice(); !missing.isEmpty()) {
        DBScreenApp->ShowError(missing);
        done(Rejected);
        return false;
    }
    const TDocKindRec &kind = Kind();
    FStart.Kind = kind.Kind;
    FStart.Temporary = FTemporary;
    if (AsksCurrency())
        FStart.Currency = FForeign ? FCurrencies->Chosen() : 0;
    else if (kind.CurrencyMode == cmNeverAsked && kind.Group != dgBank)
        FStart.Currency = 0;
    if (FMode == KindOnly)
        return true;

    FStart.KindType = FTypes->Chosen();
    FStart.FromWZ = AsksBasis() && FFromWarehouseDocument;
    const TStockFlow used = KindStockFlow(kind.Kind), asked = AskedWarehouses();
    FStart.SourceWarehouse = asked.Issue ? FSources->Chosen() : used.Issue ? FStart.SourceWarehouse : 0;
    FStart.TargetWarehouse = asked.Receipt ? FTargets->Chosen() : used.Receipt ? FStart.TargetWarehouse : 0;
    if (AsksCashDesk())
        FStart.CashDesk = FCashDesks->Chosen();
    if (kind.Group == dgBank)
        FStart.Currency = SqlWork->GetIntegerValue({"SELECT Waluta FROM banki WHERE Idn = ?", FStart.CashDesk});
    return true;
}

int AskForNewDocument(TNgTransact &start, QSet<int> kinds, TFRodzajOperacjiDlg::TMode mode)
{
    kinds &= KindsWithRight(GroupsOfKinds(kinds), rlCreate);
    kinds.removeIf([](int kind) { return !DocKinds(kind).Listed; });
    return TFRodzajOperacjiDlg(start, kinds, mode).Execute() ? start.Kind : -1;
}

} // namespace

int ExecuteRodzajOperacjiDlg(TNgTransact &start, const TDocGroups &groups, const QSet<int> &kinds,
                             const QSet<int> &leftOut)
{
    if (!kinds.isEmpty())
        return AskForNewDocument(start, kinds - leftOut, TFRodzajOperacjiDlg::AmongKinds);
    QSet<int> offered;
    for (const int kind : KindsOfGroups(groups))
        if (!NeedsCorrectedDocument(DocKinds(kind), start.Kind))
            offered += kind;
    return AskForNewDocument(start, offered - leftOut, TFRodzajOperacjiDlg::ByGroups);
}

int ExecuteChooseKindDlg(TNgTransact &start, const QSet<int> &kinds)
{
    return AskForNewDocument(start, kinds, TFRodzajOperacjiDlg::KindOnly);
}
