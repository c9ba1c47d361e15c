#include "TGridSearch.h"

#include "TEDBFind.h"
#include "TFloatingSearch.h"
#include "TGridList.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TFieldDefsCollection.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TViewSearch.h"

/// The small dialog leaves the first rows in sight.
constexpr int RoomAbove = 90; // pixels

TGridSearch::TGridSearch(TGridList *grid) : QObject(grid), FGrid(grid), FInList(new TViewSearch(grid))
{
    FInList->Field = [this] { return SearchedField(); };
    FInList->OtherFields = [this] { return OtherFields(); };
    FInList->OnBegin = [this](const QString &text) { return Begin(text); };

    const std::pair<TGridSearchMode, QString> modes[] = {
        {gsmdDX, QStringLiteral("&1 Szukanie inkrementalne")},
        {gsmdFind, QStringLiteral("&2 Szukanie klasyczne")},
        {gsmdDXSearch, QStringLiteral("&3 Szukanie zaawansowane - similarne")},
    };
    auto *const group = new QActionGroup(this);
    for (const auto &[mode, caption] : modes) {
        QAction *const action = group->addAction(caption);
        action->setCheckable(true);
        action->setData(mode);
        connect(action, &QAction::triggered, this, [this, mode = mode] { SetSearchMode(mode); });
        FModeActions += action;
    }
    FModeActions.front()->setChecked(true);
    auto *const choose = new QAction(QStringLiteral("Opcje wyszukiwania"), grid);
    choose->setShortcut(Qt::ALT | Qt::Key_F3);
    choose->setShortcutContext(Qt::WidgetShortcut);
    grid->addAction(choose);
    connect(choose, &QAction::triggered, this, &TGridSearch::ShowModeMenu);
}

void TGridSearch::SetSearchMode(TGridSearchMode mode)
{
    FMode = mode == gsmdDXSearch && !SimilarSQL ? gsmdDX : mode;
    for (QAction *action : std::as_const(FModeActions))
        action->setChecked(action->data().toInt() == FMode);
}

void TGridSearch::ShowModeMenu()
{
    auto *const menu = new QMenu(FGrid);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->addActions(FModeActions);
    FModeActions.back()->setVisible(bool(SimilarSQL));
    menu->popup(FGrid->viewport()->mapToGlobal(QPoint()));
}

bool TGridSearch::IsOn() const
{
    return FInList->IsOn();
}

const QString &TGridSearch::Typed() const
{
    return FInList->Typed();
}

void TGridSearch::End()
{
    FInList->End();
}

bool TGridSearch::IsLost() const
{
    return FInList->IsLost();
}

static bool CanBeSearched(const TField *field)
{
    const TFieldDefsItem *const known = field ? DefinitionOf(*field) : nullptr;
    return field && (!known || known->ExtOptions.IncSearch);
}

TField *TGridSearch::SearchedField() const
{
    TDataSet *const dataSet = FGrid->DataSet();
    const QString sorted = FGrid->SortAgent().GetSortField();
    const int column = FGrid->Model()->ColumnOf(sorted);
    // No number or day begins with a letter, unless it is shown as a word.
    const QString &typed = FInList->Typed();
    const bool isName = !typed.isEmpty() && typed.front().isLetter();
    const auto holdsFigures = [this, column] {
        return HoldsNumbers(*FGrid->Model(), column) || FGrid->Model()->FieldAt(column)->IsDateOrTime();
    };
    const bool isSought = column >= 0 && !(isName && holdsFigures() &&
                                           (FGrid->editTriggers() || !FGrid->Model()->FieldAt(column)->OnGetText));
    const QString name = !ListFieldName.isEmpty() ? ListFieldName : isSought ? sorted : QString();
    if (TField *const field = dataSet ? dataSet->FindField(name) : nullptr;
        CanBeSearched(field) && !IsNeverVisible(*field))
        return field;
    // Rows without an order that anybody sees are searched by their first text.
    for (int column = 0; column < FGrid->Model()->columnCount(); ++column)
        if (TField *const field = FGrid->Model()->FieldAt(column); CanBeSearched(field) && field->IsText())
            return field;
    return nullptr;
}

/// Who chooses a person types a name, whatever stands first; who chooses by a number means the first one. In a list of
/// days, too, a word may be the number of a document.
QList<TField *> TGridSearch::OtherFields() const
{
    const bool isName = FInList->Typed().front().isLetter();
    const TField *const sought = SearchedField();
    const bool isUnsorted = sought && sought->FieldName() != FGrid->SortAgent().GetSortField();
    if (!(FGrid->window()->isModal() || (isName && isUnsorted)) || FGrid->editTriggers() || !ListFieldName.isEmpty())
        return {};
    const int count = FGrid->Model()->columnCount();
    QList<TField *> others;
    for (int column = 0; column < (isName ? count : qMin(count, 1)); ++column)
        if (TField *const field = FGrid->Model()->FieldAt(column); CanBeSearched(field) && field->IsText() == isName)
            others += field;
    return others;
}

void TGridSearch::Type(const QString &text)
{
    FInList->Type(text);
}

bool TGridSearch::Begin(const QString &text)
{
    switch (FMode) {
    case gsmdFind:
        FindOrSearch(FGrid->DataSet(), SearchedField() ? SearchedField()->FieldName() : QString(), text,
                     FGrid->mapToGlobal(QPoint(0, -RoomAbove)));
        return true;
    case gsmdDXSearch:
        TFloatingSearch::ShowOver(FGrid, text, SimilarSQL, [this](const QVariant &key, bool) {
            if (FGrid->DataSet() && !FGrid->DataSet()->Locate(KeyFieldName, key))
                DBScreenApp->ShowInfo(QStringLiteral("Ta pozycja nie spełnia warunków bieżącego filtru listy."));
        });
        return true;
    default:
        return false;
    }
}
