#include "FR_CRMSearch.h"

#include <QLineEdit>
#include <QToolButton>

#include "C_ViewButton.h"
#include "FR_CrmGV.h"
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

TFRCRMSearch::TFRCRMSearch() : FPhrase(new QComboBox), FResult(new QLabel)
{
    TFRCrmGV::DescribeColumns(FRows);
    FList = new TFRCrmGV("FRCRMSearch", FRows);
    FList->SetDetailPanelVisible(true);
    FList->List()->GL()->SetInactiveText("Wpisz szukane słowa i naciśnij Enter.");
    FKind.SetShell(&FRows);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    BuildTools();
    column->addWidget(FList, 1);
}

TFRCRMSearch::~TFRCRMSearch()
{
    FKind.SetShell(nullptr);
    delete FList; // before its rows
}

void TFRCRMSearch::BuildTools()
{
    auto *const row = new QHBoxLayout;
    auto *const caption = new QLabel("&Szukaj...");
    caption->setBuddy(FPhrase);
    FPhrase->setEditable(true);
    FPhrase->setInsertPolicy(QComboBox::NoInsert);
    FPhrase->addItems(DCRM2->SearchPhrases());
    FPhrase->clearEditText();
    FPhrase->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setFocusProxy(FPhrase);
    row->addWidget(caption);
    row->addWidget(FPhrase, 1);
    const auto add = [&](const TCommand &command) {
        auto *const button = new QToolButton;
        button->setDefaultAction(new TActionCore(this, command));
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        row->addWidget(button);
    };
    add({.Caption = "Szukaj...",
         .Key = "F5",
         .Execute = [this] { Search(FPhrase->currentText()); },
         .Icon = "edit-find"});
    add({.Caption = "&Zaawansowane",
         .Key = "Ctrl+Shift+U",
         .Execute =
             [this] {
                 FRows.Phrase = FPhrase->currentText().trimmed();
                 Read(true);
             },
         .Icon = "view-filter"});
    FPhrase->installEventFilter(this);
    FPhrase->lineEdit()->installEventFilter(this);

    auto *const result = new QHBoxLayout;
    result->addWidget(FResult, 1);
    result->addWidget(NewViewButton("Oglądasz zdarzenia ...", TM_CRM::SetupViewActions(this, [this](TStatusView view) {
                                        FRows.SetOpenParam(view, false);
                                        if (FRows.IsActive())
                                            Read(false);
                                    })));
    result->addWidget(
        NewViewButton("Oglądasz rodzaje zdarzeń ...",
                      M_CRM->BuildKindActions(this, {}, [this](const TKindBrowser &kind) { ShowKind(kind); })));
    static_cast<QVBoxLayout *>(layout())->addLayout(row);
    static_cast<QVBoxLayout *>(layout())->addLayout(result);
}

/// Enter among the words searches, and does not end the dialog around.
bool TFRCRMSearch::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || !IsPlainEnter(*static_cast<QKeyEvent *>(event)))
        return QWidget::eventFilter(watched, event);
    TApplication::Safely([this] { Search(FPhrase->currentText()); });
    return true;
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
    FRows.Phrase = words.trimmed();
    FPhrase->setEditText(FRows.Phrase);
    if (FRows.Phrase.isEmpty() && FRows.GetFilters()->GetSQLWhere().IsEmpty())
        return DBScreenApp->ShowHelpMessage("Brak frazy do wyszukania lub ustawionych filtrów", "HELP_CRMSearch");
    DCRM2->AddSearchPhrases({FRows.Phrase});
    if (!FRows.Phrase.isEmpty() && FPhrase->findText(FRows.Phrase) < 0)
        FPhrase->insertItem(0, FRows.Phrase);
    Read(false);
}

void TFRCRMSearch::Read(bool askFilters)
{
    FList->List()->GL()->SetEmptyText(QString("Nie znaleziono zdarzeń zawierających frazy... <%1>").arg(FRows.Phrase));
    const bool narrowed = FKind.Active();
    const auto show = qScopeGuard([this, narrowed] {
        FFound = FRows.IsActive() ? FRows.GetDataSet()->RecordCount() : 0;
        FKind.SetActive(narrowed);
        FKind.ApplyToShell();
        ShowResult();
    });
    FKind.SetActive(false);
    FKind.ApplyToShell();
    FRows.Reopen(askFilters);
    if (FRows.HasRecords())
        FList->List()->GL()->setFocus();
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
