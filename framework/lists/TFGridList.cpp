#include "TFGridList.h"

#include "GridReport.h"
#include "TEFieldDefsItems.h"
#include "TFDBChild.h"
#include "TFRAggregates.h"
#include "TFRFilterInfo.h"
#include "TFRecord.h"
#include "framework/data/CheckedRows.h"
#include "framework/data/JDB.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/StandardActions.h"
#include "framework/forms/TPersistForm.h"
#include "framework/grids/TESortDB.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSwitches.h"
#include "framework/grids/TGroupByBox.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "framework/props/Texts.h"
#include "framework/reports/IDBReportOwner.h"
#include "platform/data/EError.h"
#include "platform/data/TRowView.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TPause.h"
#include "platform/forms/TTitleHeader.h"
#include "platform/forms/TypedWork.h"
#include "platform/forms/ViewColours.h"

namespace {

/// The small windows beside a list go with it.
class TCompanions : public QObject
{
public:
    TCompanions(QWidget *list, std::function<QList<QWidget *>()> windows) : QObject(list), FWindows(std::move(windows))
    {
        list->installEventFilter(this);
    }
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::Hide)
            for (QWidget *const window : FWindows())
                if (window)
                    window->hide();
        return false;
    }

private:
    const std::function<QList<QWidget *>()> FWindows;
};

/// A property of a table: the key of the row from which he has gone on since his last tick.
const char Start[] = "start";

/// Whoever deals with one row after the other finds the next one where it stood, also when the last one has got another
/// place by that, or another key, or has left the list.
class TRowsAround : public QObject
{
public:
    explicit TRowsAround(const TFGridList &list) : QObject(list.GL()), FList(list)
    {
        list.GL()->installEventFilter(this);
        list.GL()->viewport()->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override;

private:
    void Note();
    void NoteStart(const QEvent &event);
    bool GoOn(int step);

    const TFGridList &FList;
    QVariantList FKeys; // as they stood when a window opened above them
    QVariant FHere;     // the one that it was about
    QString FOrder;
    bool FActs = false; // with a key that leads to no other row
};

/// As the user has sorted it, by a title or by a command.
static QString OrderOf(const TGridList &grid)
{
    const auto &titles = *static_cast<const TTitleHeader *>(grid.horizontalHeader());
    QStringList order;
    for (int column = 0; column < grid.Model()->columnCount(); ++column)
        if (const auto marker = titles.SortMarker(column))
            order += QString("%1 %2").arg(column).arg(*marker);
    return order.join(u',');
}

void TRowsAround::Note()
{
    if (!std::exchange(FActs, false) && !FKeys.isEmpty())
        return; // it has come by itself, and is gone before he looks at the list again
    TGridList &grid = *FList.GL();
    TPersistentDataSetShell *const rows = FList.Shell();
    FKeys.clear();
    grid.setProperty(Signs::LeftAt, {});
    if (!rows || !rows->HasRecords() || grid.editTriggers())
        return;
    if (!grid.window()->isModal())                      // there a list shows what is left to do
        TRowView::KeepOrder(*rows->GetDataSet(), true); // till he turns to something else
    constexpr int most = 100;                           // in each direction
    FOrder = OrderOf(grid);
    FHere = rows->KeyValue();
    FKeys = {FHere};
    for (const int step : {-1, 1}) {
        QModelIndex row = grid.currentIndex();
        for (int left = most; left > 0 && (row = grid.RowBeside(row, step)).isValid(); --left)
            grid.DataSet()->ReadRow(grid.Model()->PlaceOf(row),
                                    [&] { FKeys.insert(step < 0 ? 0 : FKeys.size(), rows->KeyValue()); });
    }
}

/// True when this has led to the next one, else the table does.
bool TRowsAround::GoOn(int step)
{
    const QVariantList keys = std::exchange(FKeys, {});
    const QVariant last = FList.GL()->property(Signs::LeftAt); // in a card that has gone on to others
    const QVariant here = last.isValid() ? last : FHere;
    TPersistentDataSetShell *const rows = FList.Shell();
    qsizetype place = keys.indexOf(here);
    if (place < 0 || !rows || !rows->HasRecords() || OrderOf(*FList.GL()) != FOrder)
        return false;
    const QVariant now = rows->KeyValue();
    if (now != here && rows->LocateKey(here)) {
        rows->LocateKey(now); // to which he has gone
        return false;
    }
    if (now == here && !FList.window()->isModal()) // where it stays as it is seen
        return false;
    while ((place += step) >= 0 && place < keys.size())
        if (rows->LocateKey(keys[place]))
            return true;
    return false;
}

/// Where he stood behind his last tick. Whoever clicks means that row, also when it is the same.
void TRowsAround::NoteStart(const QEvent &event)
{
    if (event.type() == QEvent::MouseButtonPress)
        FList.GL()->setProperty(Start, QVariantList());
    else if (!FList.GL()->property(Start).isValid())
        FList.GL()->setProperty(Start, QVariantList{FList.Shell() ? FList.Shell()->KeyValue() : QVariant()});
}

bool TRowsAround::eventFilter(QObject *, QEvent *event)
{
    const QEvent::Type type = event->type();
    if (LeadsToRow(*event))
        NoteStart(*event);
    if (type == QEvent::FocusOut) {
        const Qt::FocusReason reason = static_cast<QFocusEvent *>(event)->reason();
        if (reason == Qt::ActiveWindowFocusReason)
            Note();
        else if (reason != Qt::PopupFocusReason && reason != Qt::MenuBarFocusReason)
            FKeys.clear();
    }
    if (type == QEvent::MouseButtonPress)
        FKeys.clear();
    const bool isKey = type == QEvent::KeyPress || type == QEvent::ShortcutOverride;
    const auto *const key = isKey ? static_cast<QKeyEvent *>(event) : nullptr;
    if (!key || UseOf(*key) == kuModifier)
        return false;
    const QKeyCombination pressed = key->keyCombination();
    const int step = pressed == QKeyCombination(Qt::Key_Down) ? 1 : pressed == QKeyCombination(Qt::Key_Up) ? -1 : 0;
    FActs = step == 0;
    return type == QEvent::KeyPress && step != 0 && GoOn(step);
}

} // namespace

TFGridList::TFGridList(QWidget *owner)
    : QWidget(owner), FGrid(new TGridList), FGroupBox(new TGroupByBox(*FGrid)), FTools(new QToolBar),
      FFilterInfo(new TFRFilterInfo(*this))
{
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(FTools);
    column->addWidget(FFilterInfo);
    column->addWidget(FGroupBox);
    column->addWidget(FGrid, 1);
    FTools->hide();
    FGroupBox->hide();
    setFocusProxy(FGrid);
    new TRowsAround(*this);
    FGrid->setContextMenuPolicy(Qt::NoContextMenu); // it is the frame's
    FGrid->SortWhenTitleClick = true;
    FGrid->SetDataSource(&FSource);
    FGrid->Model()->OnGetCellParams = [this](TCellParams &cell) {
        if (FCheckMarks && FShell && FShell->IsCheckedAt(cell.Row))
            cell.Background = FLook.ColorOfTicked().value_or(Mixed(palette(), QPalette::Base, QPalette::Text, 0.12));
        if (OnGetCellParams)
            OnGetCellParams(cell);
    };
    connect(FGrid->Model(), &TDataSetModel::ActiveChanged, this, &TFGridList::DataSetOpened);
    const auto read = [this] { TApplication::Safely([this] { FFilterInfo->Refresh(); }); };
    connect(FGrid->Model(), &QAbstractItemModel::modelReset, FFilterInfo, read);
    connect(FGrid->Model(), &QAbstractItemModel::layoutChanged, FFilterInfo, read);
    connect(FGrid, &TGridList::GroupsChanged, this, [this] {
        FColumns.Groups = FGrid->Model()->Groups().join(u';');
        FGroupBox->setVisible(FGroupBox->isVisibleTo(this) || !FColumns.Groups.isEmpty());
    });
    new TCompanions(this, [this] { return QList<QWidget *>{FRecord, FSums}; });
    FollowLayout();
    AddGroupActions();
    AddLookActions();
    connect(&FColumns, &TStoredComponent::AfterSetProps, this, [this] {
        FGrid->Switches().SetText(FColumns.Switches);
        FGrid->SetGroups(FColumns.Groups.split(u';', Qt::SkipEmptyParts));
        FLook.CopyFrom(FColumns);
        FLook.ApplyTo(*FGrid);
    });
}

TFGridList::~TFGridList()
{
    FGrid->Model()->disconnect(FFilterInfo);
    delete FGroupBox;
    delete FGrid; // it tells of the source's end, which must still find the rest
}

void TFGridList::SetShell(TPersistentDataSetShell *shell)
{
    if (shell == FShell)
        return;
    FShell = shell;
    if (shell) {
        shell->SelectedRows = [list = QPointer(this), shell] {
            if (!list || !list->Shows(shell))
                return QList<int>();
            if (!TTelling::IsOn() && !EndSearches(*list))
                throw EAbort();
            return list->FGrid->SelectedPlaces();
        };
        shell->MeantRows = [list = QPointer(this), shell](const QList<int> &ticked, TIfNoneChecked ifNone) {
            return list && list->Shows(shell) ? list->MeantOf(ticked, ifNone) : ticked;
        };
    }
    FSource.SetDataSet(shell ? shell->GetDataSet() : nullptr);
    FColumns.SetDataSet(FSource.DataSet());
    FGrid->Search().KeyFieldName = shell ? shell->KeyFieldName : QString();
    FGrid->MeansChecked = [this] { return IsAboutTicked(); };
    FGrid->MarkedRows = [this] { return FShell ? ShowMarkedRows(*FShell) : QStringList(); };
    FGrid->Model()->IsChecked = [this](int row) { return FShell && FShell->IsCheckedAt(row); };
    FGrid->Model()->SetChecked = [this](int, bool checked) {
        FGrid->setProperty(Start, {});
        if (FShell)
            checked ? FShell->CheckCurrent() : FShell->UncheckCurrent();
    };
    FGrid->OnAggregateField = [this](TField *column) {
        const auto *const list = dynamic_cast<TClientDataSetBrowseShell *>(FShell);
        return list ? list->AggLinkFields.FindLinkedField(*column) : nullptr;
    };
    DataSetOpened();
}

/// And not the same rows in another way.
bool TFGridList::Shows(const TPersistentDataSetShell *shell) const
{
    return FShell == shell && FGrid->DataSet() && FGrid->isVisibleTo(window());
}

/// Sums are known once the rows are.
void TFGridList::DataSetOpened()
{
    auto *const list = dynamic_cast<TClientDataSetBrowseShell *>(FShell);
    if (list && FGrid->DataSet())
        for (const TField *const column : list->GetDataSet()->Fields())
            if (TField *const sum = TFieldDefsCollection::FindAggregateField(*list->GetDataSet(), column->FieldName()))
                list->AggLinkFields.AddLink(*column, *sum);
    FGrid->SetFooterRowCount(list && !list->AggLinkFields.IsEmpty() ? 1 : 0);
    SetCheckMarks(FCheckMarks);
    FGrid->SetConditionsRead(Filters() ? Filters()->Filters.GetSentences() : QStringList());
    FFilterInfo->Refresh();
    if (!FGrid->DataSet())
        delete FSums;
    else
        LayoutChanged();
}

void TFGridList::ShowSaved(const QVariant &key)
{
    if (key.isValid() && FGrid->DataSet()) {
        TRowView::KeepOrder(*FGrid->DataSet(), false); // a new one is looked for where it belongs
        FGrid->setProperty(Start, QVariantList());     // and is what he is at now, as behind a click
    }
    FFilterInfo->ShowSaved(key);
}

// Check marks

bool TFGridList::CanCheck() const
{
    return FCheckMarks && FShell && FShell->IsActive() && !FShell->IsEditing() &&
           !(FShell->KeyFieldName.isEmpty() && FShell->CheckFieldName.isEmpty());
}

/// Ticks outlast filters, because people collect rows; others have forgotten them. Where a command would work on rows
/// that nobody sees, or on others than the one to which he has gone since, he says which he means. What is made of the
/// whole list has nothing to do with where he stands, and holds closed groups, too.
QList<int> TFGridList::MeantOf(const QList<int> &ticked, TIfNoneChecked ifNone)
{
    const TDataSetModel &rows = *FGrid->Model();
    const auto isHidden = [&](int row) { return row < 0 || (ifNone != icAllRows && !rows.IndexOf(row).isValid()); };
    const auto isInSight = [&](int row) {
        const int line = rows.IndexOf(row).row(), top = FGrid->rowViewportPosition(line);
        return line >= 0 && top + FGrid->rowHeight(line) > 0 && top < FGrid->viewport()->height();
    };
    QList<int> seen = ticked;
    seen.removeIf(isHidden);
    if (ifNone != icNothing && std::ranges::none_of(seen, isInSight))
        seen.clear();
    const bool isBeside = ifNone == icCurrentRow && seen.size() == ticked.size() && IsBesideTicked();
    if (isBeside)
        seen.clear();
    if (!FAnswered) {
        const bool isOnTicked = ifNone != icAllRows && !rows.IsHeading(FGrid->currentIndex()) && FShell->IsChecked();
        if (seen.size() == ticked.size() || isOnTicked || !HasData() || TTelling::IsOn())
            return ticked;
        FMeansAllTicked = isBeside ? AsksForTicked(ticked) : AsksForAllTicked(seen, ticked, ifNone);
        FAnswered = new QObject(this);
        FAnswered->deleteLater(); // once the program is back in the loop from which the command came
    }
    return FMeansAllTicked ? ticked : seen;
}

bool TFGridList::AsksForAllTicked(const QList<int> &seen, const QList<int> &ticked, TIfNoneChecked ifNone) const
{
    const auto namesOf = [this](const QList<int> &rows) {
        return NamesInLines(rows.size(), [&](qsizetype i) { return RowName(rows[i]); });
    };
    QList<int> here = seen.isEmpty() && ifNone == icCurrentRow ? FGrid->SelectedPlaces() : seen;
    if (here.isEmpty() && ifNone == icCurrentRow)
        here += GetDataSet()->RecNo() - 1;
    const QString visible = !here.isEmpty()       ? namesOf(here)
                            : ifNone == icNothing ? "żadna nie jest zaznaczona"
                                                  : QString("cały widok (%1)").arg(GetDataSet()->RecordCount());
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        "Których pozycji ma dotyczyć to polecenie?",
        "Tylko widoczne:\n" + visible + "\n\nWszystkie zaznaczone, także te, których teraz nie widać:\n" +
            namesOf(ticked),
        mkSeenOrTicked);
    if (answer == mrCancel)
        throw EAbort();
    return answer == mrNo;
}

bool TFGridList::IsBesideTicked() const
{
    const QVariant start = FGrid->property(Start);
    return start.isValid() && FShell && FShell->HasRecords() && start.toList().value(0) != FShell->KeyValue() &&
           !FShell->IsChecked() && !FShell->CheckedRows().isEmpty();
}

bool TFGridList::AsksForTicked(const QList<int> &ticked) const
{
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        "Zaznaczone są inne pozycje niż wskazana. Czy to polecenie ma dotyczyć tylko wskazanej?",
        "Tak, tylko wskazanej:\n" + RowName(GetDataSet()->RecNo() - 1) + "\n\nNie, zaznaczonych:\n" +
            NamesInLines(ticked.size(), [&](qsizetype i) { return RowName(ticked[i]); }),
        mkYesNoCancel);
    if (answer == mrCancel)
        throw EAbort();
    return answer == mrNo;
}

/// Whether a paper or a file of the list holds its ticked rows alone.
bool TFGridList::IsAboutTicked()
{
    const QList<int> ticked = FShell ? FShell->CheckedRows() : QList<int>();
    const QList<int> meant = ticked.isEmpty() ? ticked : MeantOf(ticked, icAllRows);
    if (std::ranges::any_of(meant, [](int row) { return row < 0; }))
        ShowCheckedRows(*FShell);
    return !meant.isEmpty();
}

bool TFGridList::HoldsForMeant(const std::function<bool()> &condition) const
{
    const int ticked = FGrid->TickedPlace();
    bool holds = false;
    if (ticked < 0)
        return condition();
    GetDataSet()->ReadRow(ticked, [&] { holds = condition(); });
    return holds;
}

bool TFGridList::GoToMeant(bool onlyLooks)
{
    const int ticked = FGrid->TickedPlace();
    if (!FShell || !FShell->HasRecords() || (ticked < 0 && onlyLooks))
        return true;
    const int meant = ticked < 0 ? GetDataSet()->RecNo() - 1 : ticked;
    QList<int> others = FShell->CheckedRows();
    if (others.isEmpty())
        others = FGrid->SelectedPlaces();
    others.removeOne(meant);
    if (!others.isEmpty() &&
        !DBScreenApp->AskYesNo(QStringLiteral("Zaznaczone są inne pozycje (%1), a to polecenie dotyczy tylko "
                                              "jednej.\nCzy wykonać je dla tej?\n\n%2")
                                   .arg(others.size())
                                   .arg(RowName(meant)),
                               ticked < 0))
        return false;
    if (ticked >= 0) {
        GetDataSet()->SetRecNo(ticked + 1);
        TPause::EndAll(); // what belongs to it is read
    }
    return true;
}

QVariantList TFGridList::AskAboutChosen(const QString &question, const QString &ofMany, bool defaultYes) const
{
    const auto back = qScopeGuard([grid = FGrid, start = FGrid->property(Start)] { grid->setProperty(Start, start); });
    if (!FAnswered)
        FGrid->setProperty(Start, {}); // this question names those that are ticked
    const QList<int> rows = FShell ? FShell->ChosenRows() : QList<int>();
    const QVariantList keys = FShell ? FShell->KeysAt(rows) : QVariantList(); // rows may move while somebody thinks
    const QString count = QString::number(rows.size()), all = "Liczba pozycji: %1.\n" + question;
    const QString text = rows.size() < 2 ? question : (ofMany.isEmpty() ? all : ofMany).arg(count);
    const QString names = NamesInLines(rows.size(), [&](qsizetype i) { return RowName(rows[i]); });
    return !rows.isEmpty() && DBScreenApp->AskYesNo(text + "\n\n" + names, defaultYes) ? keys : QVariantList();
}

/// The first texts of a row; of short ones more, as a person's skill is told by what stands behind his name.
QString TFGridList::RowName(int row) const
{
    constexpr int enough = 2, most = 4, longest = 60, room = 80;
    QStringList texts, others;
    for (int column = 0; column < FGrid->Model()->columnCount(); ++column)
        if (const TField *const field = FGrid->Model()->FieldAt(column); field && !field->IsBlob())
            if (const QString text = GetDataSet()->DisplayTextAt(row, field).simplified().left(longest);
                !text.isEmpty())
                (field->IsText() ? texts : others) += text;
    texts.removeDuplicates();
    if (texts.isEmpty())
        return others.mid(0, enough).join(" – ");
    texts = texts.mid(0, most);
    while (texts.size() > enough && texts.join(" – ").size() > room)
        texts.removeLast();
    return texts.join(" – ");
}

void TFGridList::SetCheckMarks(bool on)
{
    FCheckMarks = on;
    FGrid->SetIndicators(FGrid->GetIndicators().setFlag(inCheck, CanCheck()));
}

void TFGridList::Check(TDBGUIType type)
{
    FGrid->SetBusy(true);
    const auto done = qScopeGuard([this] { FGrid->SetBusy(false); });
    switch (type) {
    case gtCheck:
    case gtUnCheck:
        return EndSearches(*this) ? FGrid->Tick(true, type == gtCheck) : void();
    case gtCheckAll:
        return FShell->CheckAll();
    default:
        return FShell->UncheckAll();
    }
}

// The user's settings

void TFGridList::SetStoredId(const QString &id)
{
    FColumns.Stored_IdStored = id;
    FLook.Stored_IdStored = id + QStringLiteral("_TFGridList");
}

void TFGridList::LoadLayout()
{
    if (ProfileStore) {
        ProfileStore->LoadStored(FColumns);
        ProfileStore->LoadStored(FLook);
    }
    ApplyLook();
    LayoutChanged();
    FLayoutLoaded = true;
}

void TFGridList::FollowLayout()
{
    constexpr int pause = 1000; // milliseconds: more will change
    FLayoutChanges.setSingleShot(true);
    FLayoutChanges.setInterval(pause);
    FLayoutChanges.callOnTimeout(this, &TFGridList::SaveLayout);
    connect(FGrid->Model(), &QAbstractItemModel::headerDataChanged, this, &TFGridList::SaveLayoutSoon);
    connect(FGrid->Model(), &QAbstractItemModel::modelReset, this, &TFGridList::SaveLayoutSoon);
    connect(FGrid, &TGridList::GroupsChanged, this, &TFGridList::SaveLayoutSoon);
    connect(FGrid, &TGridList::TitleClicked, this, &TFGridList::SaveLayoutSoon);
    connect(&FGrid->Switches(), &TGridSwitches::Changed, this, [this] {
        FColumns.Switches = FGrid->Switches().Text();
        SaveLayoutSoon();
    });
}

void TFGridList::SaveLayoutSoon()
{
    if (FLayoutLoaded)
        FLayoutChanges.start();
}

void TFGridList::SaveLayout()
{
    FLayoutChanges.stop();
    if (!ProfileStore)
        return;
    FLook.ShowLP = FGrid->GetIndicators().testFlag(inOrdinal);
    FLook.PanelPulpitVisible = !FTools->isHidden();
    FLook.GridSearchMode = FGrid->Search().Mode();
    ProfileStore->SaveStored(FLook);
    if (FIsOwnArrangement)
        ProfileStore->SaveStored(FColumns);
}

void TFGridList::SetArrangement(const QString &text, bool isOwn)
{
    FIsOwnArrangement = isOwn;
    if (text.isEmpty())
        return;
    FColumns.SetPropsText(text);
    LayoutChanged();
}

void TFGridList::ApplyLook()
{
    FLook.CopyTo(FColumns);
    FLook.ApplyTo(*FGrid);
    SetToolsVisible(FLook.PanelPulpitVisible);
}

void TFGridList::LayoutChanged()
{
    if (OnLayoutChanged && FGrid->DataSet())
        OnLayoutChanged();
}

void TFGridList::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    NeedTools();
    for (const TDBGUIType type : {gtCheck, gtUnCheck, gtCheckAll, gtUnCheckAll})
        StandardAction(Host(), type); // its key works in every window
}

// Tools and menu. Their commands are the window's, which is known only when they are first needed.

/// The window whose commands they are; it may live inside another one.
QWidget *TFGridList::Host()
{
    QWidget *host = this;
    while (!host->isWindow() && !qobject_cast<TPersistForm *>(host))
        host = host->parentWidget();
    return host;
}

static QAction *Separator(QObject *owner)
{
    auto *const separator = new QAction(owner);
    separator->setSeparator(true);
    return separator;
}

void TFGridList::AddGroupActions()
{
    const auto isGrouped = [this] { return !FGrid->Model()->Groups().isEmpty(); };
    FGroupActions = {new TActionCore(this, {.Caption = "Pokazuj pole grupowania",
                                            .Execute = [this] { FGroupBox->setVisible(FGroupBox->isHidden()); },
                                            .Icon = "view-group",
                                            .Checked = [this] { return !FGroupBox->isHidden(); }}),
                     new TActionCore(this, {.Caption = "Rozwiń wszystkie grupy",
                                            .Execute = [this] { FGrid->Model()->SetOpenLevels(INT_MAX); },
                                            .Icon = "expand-all",
                                            .Visible = isGrouped}),
                     new TActionCore(this, {.Caption = "Zwiń wszystkie grupy",
                                            .Execute = [this] { FGrid->Model()->SetOpenLevels(0); },
                                            .Icon = "collapse-all",
                                            .Visible = isGrouped})};
}

/// The switches that are a part of the list's looks.
void TFGridList::AddLookActions()
{
    const auto add = [this](const char *caption, bool &shown) {
        const auto toggle = [this, &shown] {
            shown = !shown;
            ApplyLook();
            SaveLayoutSoon();
        };
        FLookActions += new TActionCore(
            this, {.Caption = QString::fromUtf8(caption), .Execute = toggle, .Checked = [&shown] { return shown; }});
    };
    add("Pokazuj lewy obszar roboczy", FLook.ShowLP);
    add("Pionowe linie widoczne", FLook.VLines);
    add("Poziome linie widoczne", FLook.HLines);
}

void TFGridList::SetGroupByBox(bool shown)
{
    FGroupBox->setVisible(shown);
}

/// The tools' keys are the window's, so it must be there.
void TFGridList::NeedTools()
{
    if (isVisible() && !FTools->isHidden() && FTools->actions().isEmpty())
        BuildTools();
}

void TFGridList::BuildTools()
{
    QWidget *const host = Host();
    FTools->addActions(FToolActions);
    for (QAction *const action : std::as_const(FToolActions))
        if (auto *const button = qobject_cast<QToolButton *>(FTools->widgetForAction(action)); button && action->menu())
            button->setPopupMode(QToolButton::InstantPopup);
    for (const TDBGUIType type :
         {gtEditorSort, gtEditorColumns, gtEditorDostosuj, gtEditorProperties, gtShowSummaryArea})
        FTools->addAction(StandardAction(host, type));
    const auto profile = [this](const char *caption, const std::function<void()> &act) {
        FTools->addAction(new TActionCore(this, {.Caption = QString::fromUtf8(caption),
                                                 .Execute =
                                                     [this, act] {
                                                         act();
                                                         LayoutChanged();
                                                     },
                                                 .Visible = [] { return ProfileStore && ProfileDialogs; }}));
    };
    FTools->addSeparator();
    profile("Szczegóły profilu kolumn", [this] { ProfileStore->ShowProfileDialog(FColumns); });
    profile("Wybierz wzorzec wyglądu", [this] { ProfileStore->EditProfiles(FColumns); });
    profile("Zapisz wzorzec wyglądu jako...", [this] { ProfileStore->SaveTemplate(FColumns); });
    FTools->addAction(new TActionCore(this, {.Caption = "Przywróć ustawienia fabryczne", .Execute = [this] {
                                                 FColumns.IndexInfo.clear(); // nothing says "no order"
                                                 FColumns.IndexName.clear();
                                                 FColumns.IndexFieldNames.clear();
                                                 FColumns.RestoreInitialProps();
                                                 LayoutChanged();
                                             }}));
}

void TFGridList::AddMenuActions(const QList<QAction *> &actions)
{
    FMenuActions += actions;
}

void TFGridList::AddToolActions(const QList<QAction *> &actions)
{
    FToolActions += actions;
}

void TFGridList::SetToolsVisible(bool shown)
{
    if (shown == FTools->isHidden())
        ExecuteGUI(gtShowPulpit);
}

void TFGridList::BuildMenu()
{
    QWidget *const host = Host();
    FMenu = new QMenu(this);
    const auto add = [&](QMenu *menu, std::initializer_list<TDBGUIType> types) {
        for (const TDBGUIType type : types)
            menu->addAction(StandardAction(host, type));
    };
    FMenu->addActions(FMenuActions);
    FMenu->addAction(Separator(FMenu));
    add(FMenu, {gtEditorProperties, gtRefreshF5});
    if (IsGUIEnabled(gtShowFilters))
        add(FMenu, {gtShowFilters});
    FMenu->addAction(FindAction(host));
    add(FMenu, {gtEditCopy, gtExport, gtShowSummaryArea});
    QMenu *const view = FMenu->addMenu(QStringLiteral("Widok"));
    add(view, {gtSortAZ, gtSortZA, gtEditorSort, gtEditorColumns, gtEditorDostosuj, gtShowPulpit});
    view->addActions(FGroupActions);
    QMenu *const shown = view->addMenu("Pokazuj");
    shown->addActions(FGrid->Switches().Actions());
    shown->addActions(FLookActions);
    view->addMenu(QStringLiteral("Opcje wyszukiwania"))->addActions(FGrid->Search().ModeActions());
    QMenu *const checks = FMenu->addMenu(QStringLiteral("Zaznaczanie"));
    add(checks, {gtCheck, gtUnCheck, gtCheckAll, gtUnCheckAll});
    connect(FMenu, &QMenu::aboutToShow, this, [this, checks] { checks->menuAction()->setVisible(CanCheck()); });
}

void TFGridList::contextMenuEvent(QContextMenuEvent *event)
{
    if (!FMenu)
        BuildMenu();
    FMenu->popup(event->globalPos());
}

// What standard actions ask

void TFGridList::SelectAll()
{
    FGrid->SelectAll();
}

void TFGridList::CopyToClipboard()
{
    FGrid->CopyToClipboard();
}

void TFGridList::PasteFromClipboard()
{
    FGrid->PasteFromClipboard();
}

int TFGridList::GetSelectedCount() const
{
    return FGrid->GetSelectedCount();
}

bool TFGridList::HasData() const
{
    return FGrid->HasData();
}

bool TFGridList::IsFocused() const
{
    return FGrid->IsFocused();
}

QWidget *TFGridList::GetControl()
{
    return FGrid;
}

TDataSetFindRec TFGridList::GetFindRec() const
{
    return FGrid->GetFindRec();
}

void TFGridList::SetFindRec(const TDataSetFindRec &find)
{
    FGrid->SetFindRec(find);
}

bool TFGridList::IsGUIEnabled(TDBGUIType type) const
{
    return type != gtPushPin && type != gtRepushPin;
}

void TFGridList::UpdateGUIAction(QAction *action, TDBGUIType type, bool execute)
{
    if (execute)
        return ExecuteGUI(type);
    switch (type) {
    case gtRefreshF5:
    case gtRefreshAll:
        return action->setEnabled(OnRefresh || FShell);
    case gtCheck:
    case gtUnCheck:
    case gtCheckAll:
    case gtUnCheckAll:
        action->setVisible(CanCheck());
        return action->setEnabled(CanCheck() && HasData());
    case gtEditorProperties:
        action->setEnabled(HasData());
        return action->setChecked(FRecord && FRecord->isVisible());
    case gtShowSummaryArea:
        return action->setVisible(FGrid->FooterRowCount() > 0);
    case gtShowPulpit:
        return action->setChecked(!FTools->isHidden());
    case gtEditorSort:
    case gtEditorColumns:
        return action->setEnabled(GetDataSet() && GetDataSet()->Active());
    case gtShowFilters:
        action->setChecked(Filters() && Filters()->Filters.HasActive());
        return action->setVisible(FiltersEditor && Filters() && Filters()->Filters.CountVisible() > 0);
    case gtEditorDostosuj:
        return;
    default:
        return FGrid->UpdateGUIAction(action, type, false);
    }
}

void TFGridList::ExecuteGUI(TDBGUIType type)
{
    switch (type) {
    case gtRefreshF5:
    case gtRefreshAll:
        return Refresh(type == gtRefreshAll);
    case gtShowFilters:
        return BrowseShell()->ReopenKeepPosition(true);
    case gtCheck:
    case gtUnCheck:
    case gtCheckAll:
    case gtUnCheckAll:
        return CanCheck() ? Check(type) : void();
    case gtEditorProperties:
        return ToggleWindow(FRecord, [this] { return new TFRecord(&FSource, Host()); });
    case gtShowSummaryArea:
        return ToggleWindow(
            FSums, [this] { return ShowSumsWindow(dynamic_cast<TClientDataSetBrowseShell *>(FShell), Host()); });
    case gtEditorSort:
        ExecuteSortDialog(GetDataSet());
        return;
    case gtEditorColumns:
        if (EPropFieldsExecute(GetDataSet(), FColumns.OwnColumns())) {
            SaveLayout();
            LayoutChanged();
        }
        return;
    case gtEditorDostosuj:
        if (EGridListLayoutExecute(FLook)) {
            ApplyLook();
            SaveLayoutSoon();
        }
        return;
    case gtShowPulpit:
        FTools->setVisible(FTools->isHidden());
        NeedTools();
        return SaveLayoutSoon();
    default:
        return FGrid->ExecuteGUI(type);
    }
}

TPersistentDataSetBrowseShell *TFGridList::BrowseShell() const
{
    return dynamic_cast<TPersistentDataSetBrowseShell *>(FShell);
}

TFilterConteners *TFGridList::Filters() const
{
    return BrowseShell() ? BrowseShell()->GetFilters() : nullptr;
}

void TFGridList::Refresh(bool all)
{
    if (OnRefresh)
        return OnRefresh();
    if (FGrid->DataSet()) // also in its own order
        TRowView::KeepOrder(*FGrid->DataSet(), false);
    if (TPersistentDataSetBrowseShell *const list = BrowseShell())
        all ? list->CloseReopenKeepPosition() : list->ReopenKeepPosition();
    else if (FShell)
        FShell->RefreshKeepDetails();
    if (auto *const window = qobject_cast<TFDBChild *>(Host()))
        window->ReadBeside();
}

void TFGridList::ToggleWindow(QPointer<QWidget> &window, const std::function<QWidget *()> &make)
{
    if (window && window->isVisible())
        return window->hide();
    if (!window) {
        window = make();
        if (!window)
            return;
        // Over the list's lower corner, where it hides least.
        window->move(FGrid->viewport()->mapToGlobal(FGrid->viewport()->rect().bottomRight()) -
                     window->rect().bottomRight());
    }
    window->show();
}

void TFGridList::PrintDataSet(const QString &caption, TPrintKind kind, const QString &subTitle)
{
    const bool isAboutTicked = IsAboutTicked();
    const QStringList conditions = FGrid->Conditions();
    const QString filter = !conditions.isEmpty() ? "Filtr: " + conditions.join(";  ")
                           : subTitle.isEmpty()  ? QStringLiteral("(brak filtru)")
                                                 : QString();
    const auto *const window = qobject_cast<TPersistForm *>(Host());
    PrintGrid(*FGrid,
              {.Name = FColumns.Stored_IdStored,
               .Caption = caption,
               .Filter = ConcatWithSeparator(subTitle, filter, " - "),
               .MeansChecked = isAboutTicked,
               .SysId = window ? window->GetSysId() : -1,
               .Owner = dynamic_cast<IDBReportOwner *>(Host())},
              kind);
}
