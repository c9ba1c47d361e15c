#include "FR_CRMSearch.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QToolButton>

#include "C_ViewButton.h"
#include "FR_CrmGV.h"
#include "crm/model/C_EventCommands.h"
#include "crm/model/D_CRM2.h"
#include "crm/model/D_ModelCRM.h"
#include "framework/data/RowKeys.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"

TFRCRMSearch::TFRCRMSearch(const QString &back)
    : FPhrase(new QComboBox), FResult(new QLabel), FFiltered(new QCheckBox("Włącz f&iltrację")), FFilters(new QLabel)
{
    TFRCrmGV::DescribeColumns(FRows);
    FList = new TFRCrmGV("FRCRMSearch", FRows);
    FList->SetDetailPanelVisible(true);
    FList->List()->GL()->SetInactiveText("Wpisz szukane słowa albo numer zdarzenia (id=15) i naciśnij Enter.");
    if (!back.isEmpty()) // in a dialog it chooses the event
        OpenByEnter(*FList->List(), [this] {
            if (FRows.HasRecords())
                OpenEvent(FRows.GetKeyValue());
        });
    FList->List()->OnRefresh = [this] { Search(GetPhrase()); };
    FKind.SetShell(&FRows);
    auto *const column = new QVBoxLayout(this);
    const int side = back.isEmpty() ? 0 : fontMetrics().height() / 2;
    column->setContentsMargins(side, 0, side, 0);
    BuildTools(back);
    column->addWidget(FList, 1);
}

TFRCRMSearch::~TFRCRMSearch()
{
    FKind.SetShell(nullptr);
    delete FList; // before its rows
}

void TFRCRMSearch::BuildTools(const QString &back)
{
    auto *const row = new QHBoxLayout;
    auto *const caption = new QLabel("&Szukaj...");
    caption->setBuddy(FPhrase);
    FPhrase->setEditable(true);
    FPhrase->setInsertPolicy(QComboBox::NoInsert);
    FPhrase->setCompleter(nullptr); // a shorter phrase than a former one stays as it was typed
    FPhrase->addItems(DCRM2->SearchPhrases());
    FPhrase->clearEditText();
    FPhrase->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setFocusProxy(FPhrase);
    const auto add = [&](const TCommand &command) {
        auto *const button = new QToolButton;
        button->setDefaultAction(new TActionCore(this, command));
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        row->addWidget(button);
        return button->defaultAction();
    };
    if (!back.isEmpty())
        add({.Caption = back, .Key = "Alt+Backspace", .Execute = [this] { Q_EMIT Back(); }, .Icon = "go-previous"});
    row->addWidget(caption);
    row->addWidget(FPhrase, 1);
    add({.Caption = "Szukaj...",
         .Key = back.isEmpty() ? "F5" : "",
         .Execute = [this] { Search(GetPhrase()); },
         .Icon = "edit-find"});
    QWidget *const filters = BuildFilters();
    add({.Caption = "&Zaawansowane",
         .Key = "Ctrl+Shift+U",
         .Execute = [filters] { filters->setVisible(filters->isHidden()); },
         .Icon = "view-filter",
         .Checked = [filters] { return !filters->isHidden(); }})
        ->setToolTip("Pokaż panel ustawień zaawansowanych (Ctrl+Shift+U)");
    FPhrase->installEventFilter(this);
    FPhrase->lineEdit()->installEventFilter(this);

    auto *const result = new QHBoxLayout;
    result->addWidget(FResult, 1);
    result->addWidget(NewViewButton("Oglądasz zdarzenia ...", TM_CRM::SetupViewActions(this, [this](TStatusView view) {
                                        FRows.SetOpenParam(view, false);
                                        if (FRows.IsActive())
                                            Read();
                                    })));
    result->addWidget(
        NewViewButton("Oglądasz rodzaje zdarzeń ...",
                      M_CRM->BuildKindActions(this, {}, [this](const TKindBrowser &kind) { ShowKind(kind); })));
    auto *const column = static_cast<QVBoxLayout *>(layout());
    column->addLayout(row);
    column->addWidget(filters);
    column->addLayout(result);
}

/// What narrows the search besides its words; hidden until somebody wants it.
QWidget *TFRCRMSearch::BuildFilters()
{
    auto *const filters = new QWidget;
    auto *const row = new QHBoxLayout(filters);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(FFiltered);
    FFilters->setTextFormat(Qt::PlainText);
    FFilters->setWordWrap(true);
    row->addWidget(FFilters, 1);
    auto *const edit = new QPushButton(QIcon::fromTheme("document-edit"), "Edytuj pozostałe filtry");
    edit->setAutoDefault(false);
    row->addWidget(edit);
    connect(FFiltered, &QCheckBox::toggled, this, &TFRCRMSearch::SetFilteringOn);
    connect(&FRows, &TPersistentDataSetBrowseShell::Reopened, this, &TFRCRMSearch::ShowFound);
    connect(FFiltered, &QCheckBox::toggled, edit, &QWidget::setEnabled);
    connect(edit, &QPushButton::clicked, this, [this] { TApplication::Safely([this] { EditFilters(); }); });
    edit->setEnabled(false);
    SetFilteringOn(false);
    filters->hide();
    return filters;
}

void TFRCRMSearch::SetFilteringOn(bool on)
{
    FRows.SetFilters(on ? &FConditions : nullptr);
    UpdateFilterCaption();
    if (FRows.IsActive())
        Read();
}

void TFRCRMSearch::EditFilters()
{
    if (!FiltersEditor || !FiltersEditor->Edit(FConditions))
        return;
    UpdateFilterCaption();
    Search(GetPhrase());
}

void TFRCRMSearch::UpdateFilterCaption()
{
    const QString conditions = FConditions.Filters.GetSentences().join("; ");
    FFilters->setText(!FRows.GetFilters()    ? "(brak filtru)"
                      : conditions.isEmpty() ? "UWAGA! Nie ustawiono warunków filtracji."
                                             : "Filtracja aktywna: " + conditions);
}

/// Enter among the words searches, and does not end the dialog around.
bool TFRCRMSearch::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || !IsPlainEnter(*static_cast<QKeyEvent *>(event)))
        return QWidget::eventFilter(watched, event);
    TApplication::Safely([this] { Search(GetPhrase()); });
    return true;
}

QString TFRCRMSearch::GetPhrase() const
{
    return FPhrase->currentText();
}

TFRGridView *TFRCRMSearch::Found() const
{
    return FList->List();
}

void TFRCRMSearch::SetCheckColumnVisible(bool visible)
{
    FList->SetCheckColumnVisible(visible);
}

QStringList TFRCRMSearch::CheckedEvents() const
{
    return FRows.HasRecords() ? QVariant(CheckedKeysOf(FRows)).toStringList() : QStringList();
}

QString TFRCRMSearch::CurrentEvent() const
{
    return FRows.HasRecords() ? FRows.GetKeyValue() : QString();
}

void TFRCRMSearch::Search(const QString &words)
{
    const QString phrase = words.trimmed();
    FPhrase->setEditText(phrase);
    if (phrase.isEmpty() && !(FRows.GetFilters() && FConditions.Filters.HasActive()))
        return DBScreenApp->ShowHelpMessage("Brak frazy do wyszukania lub ustawionych filtrów", "HELP_CRMSearch");
    FRows.Phrase = phrase;
    DCRM2->AddSearchPhrases({FRows.Phrase});
    if (!FRows.Phrase.isEmpty() && FPhrase->findText(FRows.Phrase) < 0)
        FPhrase->insertItem(0, FRows.Phrase);
    Read();
}

void TFRCRMSearch::Read()
{
    FList->List()->GL()->SetEmptyText(QString("Nie znaleziono zdarzeń zawierających frazy... <%1>").arg(FRows.Phrase));
    FResult->clear();
    FRows.Reopen();
    if (FRows.HasRecords())
        FList->List()->GL()->setFocus();
}

/// The list is also read when its filter is changed there, and when an event is saved.
void TFRCRMSearch::ShowFound()
{
    const bool narrowed = FKind.Active();
    FKind.SetActive(false);
    FKind.ApplyToShell();
    FFound = FRows.GetDataSet()->RecordCount();
    FKind.SetActive(narrowed);
    FKind.ApplyToShell();
    ShowResult();
    UpdateFilterCaption();
}

void TFRCRMSearch::ShowKind(const TKindBrowser &kind)
{
    FKindName = kind.Caption;
    FKind.SetFilterText(kind.Condition(true));
    FKind.SetActive(!FKind.FilterText().IsEmpty());
    FKind.ApplyToShell();
    ShowResult();
}

void TFRCRMSearch::ShowResult()
{
    if (!FRows.IsActive())
        return FResult->clear();
    const int shown = FRows.GetDataSet()->RecordCount();
    QString text = "Wynik szukania: Nie znaleziono zdarzeń o podanych atrybutach.";
    if (FFound > 0)
        text = QString("Wynik szukania - znaleziono pozycji: %1").arg(FFound);
    if (shown != FFound)
        text += QString(" (widocznych zdarzeń typu \"%1\" :  %2)").arg(FKindName).arg(shown);
    FResult->setText(text);
}
