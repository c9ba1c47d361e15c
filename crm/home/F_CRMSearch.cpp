#include "F_CRMSearch.h"

#include "crm/events/C_CommisionLooks.h"
#include "crm/frames/C_ViewButton.h"
#include "crm/model/D_CRM2.h"
#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "platform/forms/TDataSetModel.h"

TFCRMSearch::TFCRMSearch() : FPhrase(new QComboBox), FResult(new QLabel), FFound(new TFRGridView("FCRMSearch"))
{
    FPhrase->setEditable(true);
    FPhrase->setInsertPolicy(QComboBox::NoInsert);
    FPhrase->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    FPhrase->setMaximumWidth(fontMetrics().height() * 36);
    FPhrase->lineEdit()->setPlaceholderText("Słowa z tematu, opisu lub komentarzy, albo id=15");
    FPhrase->setAccessibleName("Szukany tekst");
    connect(FPhrase->lineEdit(), &QLineEdit::returnPressed, this, &TFCRMSearch::Search);
    connect(FPhrase, &QComboBox::activated, this, &TFCRMSearch::Search);

    auto *const back = new QPushButton(QIcon::fromTheme("go-previous"), "< Powrót do CRM na dziś...");
    connect(back, &QPushButton::clicked, this, &TFCRMSearch::Back);
    auto *const search = new QPushButton(QIcon::fromTheme("edit-find"), "Szukaj...");
    connect(search, &QPushButton::clicked, this, &TFCRMSearch::Search);

    auto *const bar = new QHBoxLayout;
    for (QWidget *const widget : std::initializer_list<QWidget *>{back, FPhrase, search})
        bar->addWidget(widget);
    bar->addStretch();
    bar->addWidget(NewViewButton("Oglądasz rodzaje zdarzeń ...",
                                 M_CRM->BuildKindActions(this, {}, [this](auto &kind) { ChooseKind(kind); })));
    bar->addWidget(NewViewButton("Stan...", TM_CRM::SetupViewActions(this, [this](auto view) { ChooseView(view); })));

    FFound->SetShell(&FEvents);
    FFound->GL()->SetInactiveText("Wpisz szukany tekst i naciśnij Enter.");
    FFound->OnRefresh = [this] { Search(); };
    FFound->OnGetCellParams = [](TCellParams &cell) { PaintCommisionCell(cell, "RodzajNazwa"); };

    const int line = fontMetrics().height();
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(line / 2, line / 2, line / 2, 0);
    column->addLayout(bar);
    column->addWidget(FFound, 1);
    column->addWidget(FResult);
}

QString TFCRMSearch::GetPhrase() const
{
    return FPhrase->currentText();
}

void TFCRMSearch::SetPhrase(const QString &phrase)
{
    if (phrase != FPhrase->currentText())
        FPhrase->setEditText(phrase);
}

void TFCRMSearch::Search()
{
    FEvents.Phrase = GetPhrase().trimmed();
    DCRM2->AddSearchPhrases({FEvents.Phrase});
    FPhrase->clear();
    FPhrase->addItems(DCRM2->SearchPhrases());
    FPhrase->setEditText(FEvents.Phrase);
    FEvents.Close();
    FResult->clear();
    if (FEvents.Phrase.isEmpty())
        return;
    FEvents.Reopen();
    ShowResult();
    FFound->GL()->setFocus();
}

void TFCRMSearch::ChooseKind(const TKindBrowser &kind)
{
    FKind = kind.Kinds.empty() ? std::nullopt : std::optional(kind);
    ShowResult();
}

void TFCRMSearch::ChooseView(TStatusView view)
{
    FEvents.SetOpenParam(view, FEvents.IsActive());
    ShowResult();
}

/// The kind narrows what was found; the status has been looked for.
void TFCRMSearch::ShowResult()
{
    if (!FEvents.IsActive())
        return;
    TClientDataSet &events = *FEvents.GetDataSet();
    events.SetFiltered(false);
    const int all = events.RecordCount();
    if (FKind) {
        events.SetOnFilterRecord([kind = *FKind](TDataSet *event) {
            return kind.Kinds.contains((*event)["Rodzaj"]->AsInteger()) &&
                   (!kind.SubKind || *kind.SubKind == (*event)["PodRodzaj"]->AsInteger());
        });
        events.SetFiltered(true);
    }
    FFound->GL()->SetEmptyText("Nie znaleziono zdarzeń zawierających frazy... <" + FEvents.Phrase + ">");
    QString text = all > 0 ? QString("Wynik szukania - znaleziono pozycji:  %1").arg(all)
                           : "Wynik szukania: Nie znaleziono zdarzeń o podanych atrybutach.";
    if (const int visible = events.RecordCount(); visible != all)
        text += QString(" (widocznych zdarzeń typu \"%1\" :  %2)").arg(FKind->Caption).arg(visible);
    FResult->setText(text);
}
