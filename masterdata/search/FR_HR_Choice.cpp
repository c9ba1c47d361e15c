#include "FR_HR_Choice.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/grids/TFRFilterLocaleDS.h"
#include "framework/grids/TFloatingSearch.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/persons/C_Osoby.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedWork.h"
#include "shell/places/SysIds.h"

TFRHR_Choice::TFRHR_Choice(const QString &whose) : FWhose(whose), FPhrase(new TFRFilterLocaleDS), FGrid(new TGridList)
{
    FContractors.RefreshIfNeeded();
    if (!FContractors.LocateKey(FWhose))
        FWhose = TShell_Search_HR::Everybody;
    FList.SetFilterText(FWhose);
    FList.OpenIfClosed();

    TFormElement filter = Input(FWhose, "Filtracja: ").As(ekLookup).Wide().OnChange([this] { SetWhose(FWhose); });
    filter.P.List = {
        .DataSet = FContractors.GetDataSet(), .Key = "KontrGUID", .Shown = "KontrSymbol;KontrNazwa;IleOsobStr"};
    filter.P.List.TextOf = [](const QVariant &key) { return TPlaces::Place(siKontrahent)->GetDisplayText(key); };
    if (TPlaces::CanOpen(siKontrahent))
        filter.Choose([this] { ChooseContractor(); }, "Wybór kontrahenta (Ctrl+K)");
    FFilter = new TFormView(Form{filter});
    FFilter->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    FPhrase->SetCaption("&Podaj frazę (nazwisko, imię, nip, e-mail etc.");
    FPhrase->SetShell(&FList, "Nazwisko;Imiona;idnuser;mail1;nazwa_dzialu");
    FPhrase->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    FPhrase->findChild<QLineEdit *>()->installEventFilter(this);

    FGrid->SetReadOnly(true);
    FGrid->SortWhenTitleClick = true;
    FGrid->SetEmptyText("Brak osób");
    FGrid->SetDataSource(FList.DS());
    FGrid->Model()->OnGetCellParams = [this](TCellParams &cell) {
        cell.Bold = FList["rodzaj"]->AsInteger() == 0;
        if (cell.Field->FieldName() == QLatin1String("Nick"))
            cell.Icon = QIcon::fromTheme(cell.Bold ? "system-users" : "user-identity");
    };
    FGrid->setMinimumSize(fontMetrics().averageCharWidth() * 70, fontMetrics().lineSpacing() * 14);
    FGrid->installEventFilter(this);
    setFocusProxy(FGrid);

    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(FFilter);
    column->addWidget(FPhrase);
    column->addWidget(new QLabel("  Lista osób i grup"));
    column->addWidget(FGrid, 1);
    column->addWidget(NewCommands());
}

TFRHR_Choice::~TFRHR_Choice()
{
    // They stand on the shells.
    delete FGrid;
    delete FPhrase;
    delete FFilter;
}

QToolBar *TFRHR_Choice::NewCommands()
{
    const auto add = [this](const TCommand &command) { return new TActionCore(this, command); };
    const auto mayAdd = [] { return TPlaces::CanOpen(siHR) && TPlaces::Place(siHR)->GetLevel() >= rlCreate; };
    const QList<QAction *> buttons{add({.Caption = "Właś&ciwości",
                                        .Execute = [this] { EditPerson(omEdit); },
                                        .Icon = "document-properties",
                                        .Visible = [] { return TPlaces::CanOpen(siHR); },
                                        .Enabled = [this] { return FList.HasRecords(); }}),
                                   add({.Caption = "&Nowa osoba",
                                        .Execute = [this] { EditPerson(omNew); },
                                        .Icon = "document-new",
                                        .Visible = mayAdd}),
                                   add({.Caption = "Nowy &reprezentant",
                                        .Execute = [this] { NewRepresentative(); },
                                        .Icon = "user-identity",
                                        .Visible = mayAdd,
                                        .Enabled = [this] { return !FList.ContractorKey().isEmpty(); }}),
                                   add({.Caption = "&Szukaj",
                                        .Key = "F3",
                                        .Execute = [this] { OnSearch ? OnSearch() : FPhrase->FocusEdit(); },
                                        .Icon = "edit-find",
                                        .Visible = [this] { return FTypingSearches; }}),
                                   add({.Caption = "Szukaj specjalnie",
                                        .Key = "F3",
                                        .Execute = [this] { SearchSimilar({}); },
                                        .Icon = "edit-find",
                                        .Visible = [this] { return !FTypingSearches; }})};
    FGrid->setContextMenuPolicy(Qt::CustomContextMenu);
    auto *const menu = FMenu = new QMenu(this);
    menu->addActions(buttons);
    menu->addSeparator();
    menu->addActions(
        {add({.Caption = "Selekcja kontrahenta", .Key = "Alt+W", .Execute = [this] { FFilter->FocusFirst(); }}),
         add({.Caption = "Wybór kontrahenta",
              .Key = "Ctrl+K",
              .Execute = [this] { ChooseContractor(); },
              .Visible = [] { return TPlaces::CanOpen(siKontrahent); }}),
         add({.Caption = "Szukaj ...", .Key = "Alt+F", .Execute = [this] { FPhrase->FocusEdit(); }}),
         add({.Caption = "Szukanie w liście osób",
              .Execute = [this] { FTypingSearches = !FTypingSearches; },
              .Checked = [this] { return FTypingSearches; }})});
    connect(FGrid, &QWidget::customContextMenuRequested, menu,
            [this, menu](const QPoint &point) { menu->popup(FGrid->viewport()->mapToGlobal(point)); });
    connect(FGrid, &QAbstractItemView::pressed, this, [this] { Proposed.clear(); });
    connect(FGrid, &QAbstractItemView::doubleClicked, buttons.first(), &QAction::trigger);

    auto *const bar = new QToolBar;
    bar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    bar->addActions(buttons);
    return bar;
}

bool TFRHR_Choice::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return QWidget::eventFilter(watched, event);
    const auto &key = static_cast<const QKeyEvent &>(*event);
    if (auto *const phrase = qobject_cast<QLineEdit *>(watched)) {
        if (!OnEnter || phrase->text().isEmpty() || !IsPlainEnter(key))
            return false;
        FPhrase->SetPhrase(phrase->text());
        Proposed.clear();
        const int found = FList.GetDataSet()->RecordCount();
        found > 1 ? FGrid->setFocus() : SelectText(phrase); // the next phrase looks for somebody else
        return found != 1 || OnEnter();
    }
    if (OnEnter && IsPlainEnter(key))
        return OnEnter();
    if (key.key() >= Qt::Key_Home && key.key() <= Qt::Key_PageDown)
        Proposed.clear();
    if (!FTypingSearches)
        return false;
    if (key.text().isEmpty() || !key.text().front().isLetterOrNumber() ||
        key.modifiers().testAnyFlags(Qt::ControlModifier | Qt::AltModifier))
        return false;
    SearchSimilar(key.text());
    return true;
}

void TFRHR_Choice::SearchSimilar(const QString &firstText)
{
    TFloatingSearch::ShowOver(FGrid, firstText, SimilarPersonsSQL, [this](const QVariant &key, bool byEnter) {
        ShowPerson(key.toString());
        if (byEnter && OnEnter)
            OnEnter();
    });
}

void TFRHR_Choice::ShowPerson(const QString &key)
{
    Proposed.clear();
    if (key.isEmpty() || FList.LocateKey(key))
        return;
    FPhrase->SetPhrase({});
    FList.ShowPerson(key);
}

void TFRHR_Choice::SetWhose(const QString &whose)
{
    FWhose = whose.isEmpty() ? TShell_Search_HR::Everybody : whose;
    FList.SetFilterText(FWhose);
    FFilter->Refresh();
    if (!GoneTo())
        FGrid->setFocus();
}

void TFRHR_Choice::ChooseContractor()
{
    if (QVariant key = FList.ContractorKey(); TPlaces::Place(siKontrahent)->Choose(key, "Wybór kontrahenta"))
        SetWhose(key.toString());
}

void TFRHR_Choice::EditPerson(TOpenMode mode)
{
    const bool isNew = mode == omNew;
    if (!TPlaces::Place(siHR)->ModifyItem(isNew ? QVariant() : FList.KeyValue(), mode,
                                          isNew ? QVariant(FList.ContractorKey()) : QVariant()))
        return;
    FList.ReopenKeepPosition();
    FContractors.RefreshIfNeeded();
}

void TFRHR_Choice::NewRepresentative()
{
    const QString key = CreateRepresentative(FList.ContractorKey());
    FList.ReopenKeepPosition();
    FContractors.RefreshIfNeeded();
    ShowPerson(key);
}
