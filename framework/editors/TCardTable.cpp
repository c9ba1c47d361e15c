#include "TCardTable.h"

#include "framework/data/CheckedRows.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/data/TPersistentDataSetShell.h"
#include "framework/forms/StandardActions.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/forms/Colours.h"
#include "platform/forms/RequiredCells.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TViewSearch.h"
#include "platform/forms/TypedRow.h"
#include "platform/forms/TypedWork.h"

constexpr int FewestLines = 3;

static TPersistentDataSetShell *ShellOf(TDataSet *rows)
{
    const auto *const known = qobject_cast<TJClientDataSet *>(rows);
    return known ? dynamic_cast<TPersistentDataSetShell *>(known->Shell()) : nullptr;
}

TCardTable::TCardTable(const TFormElement &grid, TPersistForm &card, bool isDetail)
    : TFGridList(&card), FCard(card), FIsDetail(isDetail), FOnlyShown(grid.P.ReadOnly),
      FLines(qMax(grid.P.Lines, FewestLines + 2))
{
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    GL()->setMinimumHeight(GL()->verticalHeader()->defaultSectionSize() * (1 + FewestLines));
    GL()->SetColumns(grid.Children);
    GL()->SetOption(dgEditing, true);
    GL()->WindowAsks = true;
    if (isDetail && !FOnlyShown)
        SetOrderPassing();
    if (TPersistentDataSetShell *const shell = ShellOf(grid.P.Rows->DataSet()))
        SetShell(shell);
    else
        DS()->SetDataSet(grid.P.Rows->DataSet());
    SetCheckMarks(true);
    BuildButtons();
    MarkUnsavedRows();
    GL()->installEventFilter(this);
    connect(GL()->Model(), &QAbstractItemModel::modelReset, this, [this] { FLeftNew = false; }); // another record's
    connect(qApp, &QApplication::focusChanged, GL(), [this](QWidget *from, QWidget *to) { FocusChanged(from, to); });
}

/// The rows lose the focus while it goes.
TCardTable::~TCardTable()
{
    disconnect(qApp, nullptr, GL(), nullptr);
}

void TCardTable::BuildButtons()
{
    const auto command = [this](const char *caption, const char *icon, const QString &key,
                                const std::function<void()> &execute, const std::function<bool()> &enabled) {
        auto *const action = new TActionCore(this, {.Caption = caption,
                                                    .Execute = [this, execute] { setFocus(), execute(); },
                                                    .Icon = icon,
                                                    .Enabled = enabled});
        if (!key.isEmpty()) { // it is the card's, for the table in front
            action->setToolTip(action->iconText() + " (" + key + ")");
            action->setIconText(action->iconText());
            action->setText(action->text() + "\t" + key);
        }
        return action;
    };
    const auto standard = [&](const char *caption, const char *icon, const QString &key, TDBGUIType type) {
        return command(
            caption, icon, key, [this, type] { ExecuteGUI(type); }, [this] { return HasData(); });
    };
    const auto isEditing = [this] { return GL()->DataSet() && GL()->DataSet()->IsEditing(); };

    QList<QAction *> rows;
    if (!FIsDetail)
        rows = {StandardAction(&FCard, vprNew), StandardAction(&FCard, vptDelete)};
    else if (!FOnlyShown)
        rows = {command(
                    "Dodaj", "list-add", "Ctrl+N", [this] { Add(), GL()->pressed(GL()->currentIndex()); },
                    [this] { return CanAdd(); }),
                command(
                    "Usuń", "list-remove", "Ctrl+D", [this] { Delete(); }, [this] { return CanDelete(); })};
    auto *const bar = new QToolBar;
    bar->setIconSize(QSize(1, 1) * style()->pixelMetric(QStyle::PM_SmallIconSize));
    bar->addActions(rows);
    for (QAction *const action : std::as_const(rows))
        static_cast<QToolButton *>(bar->widgetForAction(action))->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    if (!FOnlyShown) {
        rows += command(
            "Zachowaj wiersz", "dialog-ok", "Ctrl+S", [this] { KeepRow(); }, isEditing);
        rows += command(
            "Anuluj zmiany w wierszu", "edit-undo", "Esc", [this] { GetDataSet()->Cancel(); }, isEditing);
        bar->addActions(rows.last(2));
    }
    if (!rows.isEmpty())
        bar->addSeparator();
    bar->addAction(standard("Sortowanie", "view-sort", "Ctrl+F5", gtEditorSort));
    if (!GL()->Model()->HasOwnColumns())
        bar->addAction(standard("Wygląd - kolumny widoczne...", "view-list-details", "Ctrl+F6", gtEditorColumns));
    bar->addAction(standard("Eksportuj dane jako...", "document-export", {}, gtExport));
    static_cast<QVBoxLayout *>(layout())->insertWidget(0, bar);
    AddMenuActions(rows);
}

void TCardTable::MarkUnsavedRows()
{
    auto &looks = GL()->Model()->OnGetCellParams;
    looks = [this, usual = looks](TCellParams &cell) {
        if (GetDataSet()->UpdateStatusAt(cell.Row) != usUnmodified)
            cell.Background = UnsavedGround;
        usual(cell);
    };
}

QSize TCardTable::sizeHint() const
{
    const int around = TFGridList::sizeHint().height() - GL()->sizeHint().height();
    // Rows of several lines would make the card too high for a small screen.
    const int line = qMin(GL()->verticalHeader()->defaultSectionSize(), fontMetrics().height() * 3 / 2);
    return {TFGridList::sizeHint().width(), around + line * (1 + FLines)};
}

// Rows

void TCardTable::SetReadOnly(bool readOnly)
{
    const TShellPermissions permitted = Shell() ? Shell()->Permissions : TShellPermissions(spEdit | spInsert);
    const bool fixed = readOnly || FOnlyShown || !permitted.testAnyFlags(spEdit | spInsert);
    GL()->DisableDownKeyAppend = fixed || !permitted.testFlag(spInsert);
    GL()->SetReadOnly(fixed);
    const bool mayAdd = CanAdd() || (!FIsDetail && !readOnly && permitted.testFlag(spInsert));
    GL()->SetEmptyText(mayAdd ? "Nie ma tu jeszcze pozycji. Naciśnij Enter, aby dodać pierwszą." : "Brak pozycji");
}

bool TCardTable::Permits(int permission) const
{
    return !GL()->ReadOnly() && GL()->DataSet() && GL()->DataSet()->CanModify() &&
           (!Shell() || Shell()->Permissions.testFlag(TShellPermission(permission)));
}

bool TCardTable::CanAdd() const
{
    return Permits(spInsert);
}

bool TCardTable::CanDelete() const
{
    return HasData() && (Permits(spDelete) || GetDataSet()->State() == dsInsert);
}

void TCardTable::Add(bool append)
{
    setFocus();
    append ? GetDataSet()->Append() : GetDataSet()->Insert();
    GL()->BeginRow();
}

bool TCardTable::IsInNew() const
{
    return Holds(FCard.focusWidget()) && IsNewAndEmpty(GL()->DataSet());
}

void TCardTable::BeginAgain()
{
    if ((FIsDetail && !CanAdd()) || IsNewAndEmpty(GL()->DataSet()))
        return;
    FIsDetail ? Add() : FCard.ExecutePresent(vprNew);
}

bool TCardTable::AsksToDelete(const QList<int> &places) const
{
    const QString question =
        places.size() == 1
            ? QString("Czy chcesz usunąć pozycję %1?").arg(places.first() + 1)
            : QString("Liczba pozycji do usunięcia: %1.\nCzy usunąć zaznaczone pozycje?").arg(places.size());
    const QString names = NamesInLines(places.size(), [&](qsizetype i) { return RowName(places[i]); });
    return DBScreenApp->AskYesNo(question + "\n\n" + names);
}

void TCardTable::Delete()
{
    if (!EndSearches(*this))
        return;
    TDataSet &rows = *GetDataSet();
    const auto leave = qScopeGuard([this, &rows, here = rows.Bookmark()] {
        if (!rows.BookmarkValid(here) && !GL()->HasDeleted() && GL()->BeginRow())
            GL()->PassSubject(); // what is typed next is no other name for the neighbour
    });
    if (rows.State() == dsInsert)
        return rows.Cancel();
    QList<int> places = Shell() ? ShowCheckedRows(*Shell()) : QList<int>();
    if (places.isEmpty())
        places = GL()->SelectedCount() > 1 ? GL()->SelectedPlaces() : QList<int>{rows.RecNo() - 1};
    QStringList doomed;
    for (const int row : std::as_const(places))
        doomed += rows.BookmarkAt(row);
    if (!AsksToDelete(places))
        return;
    try {
        rows.CheckBrowseMode(); // whoever takes the deletion back gets what he had typed, too
    } catch (const EError &) {
        rows.Cancel();
    }
    DeleteRows(rows, doomed);
}

void TCardTable::DeleteMarked(const std::function<void()> &remove)
{
    const QStringList doomed = Shell() ? ShowMarkedRows(*Shell()) : QStringList();
    if (doomed.isEmpty())
        remove();
    else if (AsksToDelete(Shell()->MarkedRows()))
        DeleteRows(*GetDataSet(), doomed, remove), Shell()->UncheckAll(); // struck out, some may still be there
}

void TCardTable::FinishCell()
{
    if (GL()->isAncestorOf(FCard.focusWidget()))
        GL()->FinishCell(); // which would hand the keyboard to anybody if its row went
}

void TCardTable::FinishRow()
{
    TDataSet *const rows = GL()->DataSet();
    if (!rows)
        return;
    rows->UpdateRecord();
    FinishCell();
    auto refused = qScopeGuard([this] {
        if (const QModelIndex cell = EmptyRequiredCell(*GL()->Model(), GL()->currentIndex()); cell.isValid())
            GL()->FocusFieldColumn(GL()->Model()->FieldAt(cell.column())->FieldName());
    });
    rows->CheckBrowseMode();
    refused.dismiss();
}

void TCardTable::KeepRow()
{
    const auto *const line = qobject_cast<const QLineEdit *>(GL()->indexWidget(GL()->currentIndex()));
    const QString typed = line && line->isModified() ? line->text() : QString();
    FinishRow();
    if (!typed.isEmpty())
        GL()->TypeIn(typed);
}

// The keyboard

/// Cards show fields of the current row below its table.
static bool IsFieldOf(const TDataSet &rows, const QWidget *control)
{
    for (; control && !control->isWindow(); control = control->parentWidget())
        if (const auto *const source = qobject_cast<TDataSource *>(control->property(Signs::Rows).value<QObject *>()))
            return source->DataSet() == &rows;
    return false;
}

bool TCardTable::HasFieldsBelow() const
{
    if (!GL()->DataSet())
        return false;
    if (!FHasFieldsBelow) {
        const QList<QWidget *> controls = FCard.findChildren<QWidget *>();
        FHasFieldsBelow = std::ranges::any_of(controls, [this](const QWidget *control) {
            return !isAncestorOf(control) && control->property(Signs::Rows).isValid() &&
                   IsFieldOf(*GL()->DataSet(), control);
        });
    }
    return *FHasFieldsBelow;
}

bool TCardTable::Holds(const QWidget *control) const
{
    return isAncestorOf(control) || (GL()->DataSet() && IsFieldOf(*GL()->DataSet(), control));
}

void TCardTable::FocusChanged(QWidget *before, QWidget *now)
{
    // The editor of a cell: its keys come here before the table closes it. The filter row keeps its own.
    if (now && GL()->viewport()->isAncestorOf(now))
        now->installEventFilter(this);
    // Whoever goes to the fields of a row sees which one it is, also when its group was closed.
    if (const TDataSet *const rows = GL()->DataSet();
        now && rows && GL()->Model()->IsHeading(GL()->currentIndex()) && IsFieldOf(*rows, now)) {
        GL()->Model()->Reveal(rows->RecNo() - 1);
        GL()->setCurrentIndex(GL()->Model()->IndexOf(rows->RecNo() - 1));
    }
    // That on a page's title chooses no row.
    const bool isClick =
        QGuiApplication::mouseButtons() && !qobject_cast<QTabBar *>(QApplication::widgetAt(QCursor::pos()));
    if (before && now && isAncestorOf(before) && !Holds(now) && !isClick)
        FLeftNew = IsNewAndEmpty(GL()->DataSet()) && !qobject_cast<QAbstractButton *>(now);
    else if (now == GL() && before && !Holds(before) && std::exchange(FLeftNew, false) && !isClick)
        TApplication::Safely([this] { BeginAgain(); }); // before the next key
    const auto isLeft = [this] { return FCard.focusWidget() && !isAncestorOf(FCard.focusWidget()); };
    if (FIsDetail && before && now && isAncestorOf(before) && isLeft())
        QTimer::singleShot(0, this, [this, isLeft] {
            const TDataSet *const rows = GL()->DataSet();
            if (isLeft() && !(IsNewAndEmpty(rows) && IsFieldOf(*rows, FCard.focusWidget())))
                TApplication::Safely([this] { FinishRow(); });
        });
}

bool TCardTable::eventFilter(QObject *watched, QEvent *event)
{
    return event->type() == QEvent::KeyPress && watched == FCard.focusWidget() &&
           Pressed(*static_cast<QWidget *>(watched), *static_cast<QKeyEvent *>(event));
}

static bool IsText(const QKeyEvent &key)
{
    return UseOf(key) == kuText && !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
}

/// A letter is no number: behind the figures of a new row it begins the next one, where that begins with a name.
bool TCardTable::BeginsNext(const QKeyEvent &key) const
{
    const TDataSet *const rows = GL()->DataSet();
    if (!IsText(key) || !key.text().front().isLetter() || !FIsDetail || !rows || rows->State() != dsInsert ||
        !rows->Modified() || !CanAdd())
        return false;
    const TDataSetModel &model = *GL()->Model();
    const auto takesFigures = [&](int column) { return HoldsNumbers(model, column) && !model.IsCheck(column); };
    const QModelIndex cell = GL()->currentIndex();
    int first = 0;
    while (first < cell.column() &&
           (GL()->isColumnHidden(first) || !cell.siblingAtColumn(first).flags().testFlag(Qt::ItemIsEditable)))
        ++first;
    return cell.flags().testFlag(Qt::ItemIsEditable) && takesFigures(cell.column()) && !HoldsNumbers(model, first);
}

bool TCardTable::Pressed(QWidget &receiver, QKeyEvent &key)
{
    const bool inCell = &receiver != GL();
    if (!inCell && GL()->Search().IsOn())
        return false;
    if (IsPlainEnter(key) && !GL()->ReadOnly()) {
        !HasData() && CanAdd() ? Add() : MoveOn(receiver);
        return true;
    }
    if (key.key() == Qt::Key_Insert && !key.modifiers() && CanAdd()) {
        if (!GL()->Holds(key))
            Add(false);
        return true;
    }
    if (!inCell && BeginsNext(key)) {
        if (GL()->Holds(key)) // the next record's, and there is none
            return true;
        Add();
        return false;
    }
    const bool deletes = key.keyCombination() == (Qt::CTRL | Qt::Key_Delete);
    if (inCell && !deletes)
        return false;
    // Its rows may be typed in the fields below.
    if (QAction *const add = StandardAction(&FCard, vprNew);
        !FIsDetail && add->isEnabled() &&
        ((IsPlainEnter(key) && !HasData()) || (key.key() == Qt::Key_Insert && !key.modifiers()))) {
        add->trigger();
        return true;
    }
    if (deletes) { // the row, not the end of a text
        GL()->GiveUpTyping();
        if (!FIsDetail)
            FCard.ExecutePresent(vptDelete);
        else if (CanDelete())
            Delete();
        return true;
    }
    return false;
}

/// As Tab does, but behind the table comes what Enter leads to elsewhere in the card.
void TCardTable::MoveOn(QWidget &receiver)
{
    if (!GL()->LeadOn(receiver))
        return;
    if (const QWidget *const next = FCard.focusWidget(); isAncestorOf(next)) {
        if (next != &receiver) // the next cell waits for digits, the space bar and the arrows
            FinishCell();
        return;
    }
    setFocus();
    const bool ended = FIsDetail && IsNewAndEmpty(GL()->DataSet());
    if (ended)
        GetDataSet()->Cancel();
    // The fields below would be those of a row that he has not come to.
    const QWidget *before;
    do {
        before = FCard.focusWidget();
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QCoreApplication::sendEvent(parentWidget(), &enter);
    } while (ended && before != FCard.focusWidget() && IsFieldOf(*GetDataSet(), FCard.focusWidget()));
}

// What standard actions ask

/// The rows are read again with their record, by the card.
bool TCardTable::IsGUIEnabled(TDBGUIType type) const
{
    return type != gtRefreshF5 && type != gtRefreshAll && type != gtShowFilters && TFGridList::IsGUIEnabled(type);
}

void TCardTable::UpdateGUIAction(QAction *action, TDBGUIType type, bool execute)
{
    TFGridList::UpdateGUIAction(action, type, execute);
    if (!execute && type == gtEditorColumns)
        action->setVisible(!GL()->Model()->HasOwnColumns());
}
