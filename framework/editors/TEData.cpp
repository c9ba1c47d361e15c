#include "TEData.h"

#include <QHeaderView>
#include <QLineEdit>
#include <QMenuBar>
#include <QSessionManager>
#include <QStatusBar>
#include <ranges>

#include "framework/data/JDB.h"
#include "framework/data/Rights.h"
#include "framework/data/RowKeys.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TDBSortAgent.h"
#include "framework/data/TFieldValidator.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/forms/IAppTree.h"
#include "framework/forms/TParentAppForm.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TUpodobania.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TRowView.h"
#include "platform/forms/Colours.h"
#include "platform/forms/Later.h"
#include "platform/forms/Mnemonics.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TSwiftHands.h"
#include "platform/forms/TypedRow.h"
#include "platform/forms/TypedWork.h"
#include "platform/forms/WindowSize.h"

static QString Plain(QString caption)
{
    return caption.remove(QLatin1Char('&')).trimmed();
}

TFormElement *TEditorPages::Find(const QString &caption)
{
    for (TFormElement &page : FPages)
        if (Plain(page.P.Caption) == Plain(caption))
            return &page;
    return nullptr;
}

/// At the end of a desktop session the windows ask first, as if the user had closed them.
static void AskAtSessionEnd()
{
    static const auto asks =
        QObject::connect(qApp, &QGuiApplication::commitDataRequest, qApp, [](QSessionManager &session) {
            if (!session.allowsInteraction())
                return;
            if (!TEData::CloseAllModal())
                session.cancel();
            session.release();
        });
    Q_UNUSED(asks);
}

namespace {

/// Hints side by side. Those that find no room are left out whole, from the first on.
class TKeyHints : public QLabel
{
public:
    static constexpr char Gap[] = "     ";

protected:
    void paintEvent(QPaintEvent *) override
    {
        QStringList hints = text().split(Gap);
        while (!hints.isEmpty() && fontMetrics().horizontalAdvance(hints.join(Gap)) > contentsRect().width())
            hints.removeFirst();
        QPainter(this).drawText(contentsRect(), Qt::AlignRight | Qt::AlignVCenter, hints.join(Gap));
    }
};

/// A card has come on the page that was left last, and the last one was typed on the first page. Whoever types or goes
/// on at once hasn't seen that: he begins there again.
class TUnseenPage : public QObject
{
public:
    TUnseenPage(QWidget &field, const std::function<void()> &turn) : QObject(&field), FTurn(turn)
    {
        field.installEventFilter(this);
        FShown.start();
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const auto *const key = event->type() == QEvent::KeyPress ? static_cast<const QKeyEvent *>(event) : nullptr;
        if (!key || UseOf(*key) == kuModifier)
            return false;
        watched->removeEventFilter(this);
        deleteLater();
        constexpr int glance = 700;
        if ((!TSwiftHands::Gives() && FShown.hasExpired(glance)) || (UseOf(*key) != kuText && !IsPlainEnter(*key)))
            return false;
        FTurn();
        QWidget *const first = QApplication::focusWidget();
        return first && first != watched && (QCoreApplication::sendEvent(first, event), true);
    }

private:
    const std::function<void()> FTurn;
    QElapsedTimer FShown;
};

} // namespace

TEData::TEData(const QString &name)
    : TPersistForm(name), FHeadIcon(new QLabel), FHeadText(new QLabel), FState(new QLabel),
      FUnsaved(new QLabel("Zmiany nie są jeszcze zapisane w bazie")), FKeys(new TKeyHints), FPosition(new QLabel),
      FPreferences(std::make_unique<TUpodobania>(2201, name))
{
    SetStoredId(name);
    AskAtSessionEnd();
    EnablePresent(vprNew);
    AddCommands();
    BuildBars();
    connect(&FSource, &TDataSource::DataChange, this, &TEData::ShowHead);
    connect(&FSource, &TDataSource::StateChange, this, &TEData::ShowHead);
}

TEData::~TEData()
{
    for (TCardTable *const table : std::exchange(FTables, {}))
        table->DS()->disconnect(this);
    delete FView; // its conditions ask about the record
    if (TFieldValidator *const rules = Validator())
        rules->SetValidationOn(false);
}

// Opening

/// While the answer lives, the shell knows that somebody sits in front of it.
static auto Interact(TPersistentDataSetShell *shell)
{
    const QPointer<TDBAppShellModify> modify = qobject_cast<TDBAppShellModify *>(shell);
    return qScopeGuard([modify, before = modify && std::exchange(modify->Interactive, true)] {
        if (modify)
            modify->Interactive = before;
    });
}

bool TEData::OpenRecord(const QVariant &key, TEditMode mode, TPersistentDataSetShell *shell)
{
    FShell = shell;
    FMode = mode;
    FKey = key;
    const auto interactive = Interact(FShell);
    return LocateKey(key) && ShowRecord();
}

bool TEData::OpenRecord(TPersistentDataSetBrowseShell &shell)
{
    FShell = &shell;
    FMode = shell.OpenMode() == omNew ? emNew : emEdit;
    FKey = shell.KeyValue();
    const auto interactive = Interact(FShell);
    return ShowRecord();
}

bool TEData::ShowRecord()
{
    PrepareRecord(FKey, FMode);
    BindShell();
    if (!FView)
        BuildPages();
    ShowModal();
    AfterShowModal(FKey, FMode);
    return FSaved;
}

bool TEData::LocateKey(const QVariant &key)
{
    if (!FShell)
        return true;
    auto *const browse = qobject_cast<TPersistentDataSetBrowseShell *>(FShell);
    // One that has opened a record among its rows opens the next one too: rights are checked, and details follow.
    const bool isList =
        FShell->IsActive() &&
        (!browse || (browse->KeyMode == kmList && (browse->ReadForKey || browse->OpenMode() == omList)));
    if (isList && FMode == emNew)
        return true;
    if (!isList) {
        const TOpenMode mode = FMode == emNew ? omNew : omEdit;
        auto *const modify = qobject_cast<TDBAppShellModify *>(FShell);
        if (!browse || !(modify ? modify->OpenForKeyWithDetails(key, mode) : browse->OpenForKey(key, mode)))
            return false;
        if (mode == omNew || (FShell->HasRecords() && FShell->LocateKey(key)))
            return true;
    } else if (FShell->LocateKey(key)) {
        return true;
    }
    DBScreenApp->ShowWarning(QStringLiteral("Tej pozycji już nie ma: ktoś ją usunął."));
    return false;
}

void TEData::PrepareRecord(const QVariant &, TEditMode mode)
{
    if (mode == emNew && CanAppend && FShell && FShell->GetDataSet()->State() != dsInsert)
        FShell->GetDataSet()->Append();
}

void TEData::BindShell()
{
    if (!FShell)
        return;
    FSource.SetDataSet(FShell->GetDataSet());
    if (TFieldValidator *const rules = Validator()) {
        rules->ReloadRules();
        rules->SetValidationOn(FValidates);
    }
}

/// The company's rules for such records; null when there are none.
TFieldValidator *TEData::Validator() const
{
    auto *const rows = qobject_cast<TJClientDataSet *>(DataSet());
    return rows ? rows->FieldValidator() : nullptr;
}

/// How many fields it has; tables and other widgets count as many.
static int Bulk(const TFormElement &element)
{
    constexpr int many = 100;
    int bulk = element.P.Kind == feField ? 1 : element.P.Kind == feWidget ? many : 0;
    for (const TFormElement &child : element.Children)
        bulk += Bulk(child);
    return bulk;
}

/// What needs rights in a list needs them in a card too.
static void HideForbidden(TFormElement &element, const TFieldDefsCollection &columns)
{
    for (TFormElement &child : element.Children)
        HideForbidden(child, columns);
    const TFieldDefsItem *const column = element.P.Kind == feField ? columns.FindFieldDef(element.P.Name) : nullptr;
    if (column && !HasRights(column->Rights))
        element.P.Visible = [] { return false; };
}

void TEData::BuildPages()
{
    TEditorPages pages;
    Describe(pages);
    ::Pages all{};
    all.Children = pages.FPages;
    std::vector<TFormElement> form = pages.Head;
    form.push_back(all);
    ::Form whole{};
    whole.Children = form;
    if (const auto *const rows = qobject_cast<TJClientDataSet *>(DataSet()))
        HideForbidden(whole, rows->FieldDefs);
    MakeTables(whole);
    // Beside a table of the same records they are those of the one that was opened, and come before it.
    FView = new TFormView(whole, nullptr, [this, values = ValuesOf(&FSource)](TElementProps &field) {
        field.Rows = &FSource;
        return values(field);
    });
    FView->EnterMovesOn = FView->HasNeighbours = true;
    connect(FView, &TFormView::Changed, this, &TEData::ShowHead); // he may have typed what stood there
    FView->Record = [this] {
        const TCardTable *const detail = DetailAsList();
        return PlainText(FShell->KeyValue()) + (detail ? detail->GetDataSet()->Bookmark() : QString());
    };
    if (QTabWidget *const tabs = PageControl()) {
        tabs->setTabBarAutoHide(true);
        connect(tabs, &QTabWidget::currentChanged, this, [this] {
            if (std::exchange(FHasAddedRow, false)) // who turns the page at once believes to be in a new card
                Later(this, [this] { FView->HoldTyping(true); });
        });
    }
    static_cast<QVBoxLayout *>(centralWidget()->layout())->addWidget(FView, 1);
    FView->show(); // what is hidden has no size
    constexpr int few = 12;
    const bool isSmall = pages.FPages.size() == 1 && Bulk(whole) <= few && !FOwnBar && !FOffersInsert;
    if (isSmall)
        BecomeDialog();
    else
        connect(FView, &TFormView::Finished, FView, &TFormView::StayInRecord); // the paper's next line is no part of it
    AssignMnemonics(this);
    centralWidget()->updateGeometry(); // the window would hear of the pages a moment later
    ShowHead();
    resize(sizeHint().expandedTo(isSmall ? QSize(WidthForTitle(this), 0) : size()).boundedTo(LargestSize(this)));
}

void TEData::MakeTables(TFormElement &element)
{
    if (element.P.Kind != feGrid) {
        for (TFormElement &child : element.Children)
            MakeTables(child);
        return;
    }
    auto *const table = new TCardTable(element, *this, element.P.Rows->DataSet() != DataSet());
    FTables += table;
    table->SetStoredId(QString("%1_Tabela%2").arg(GetStoredId()).arg(FTables.size()));
    table->LoadLayout();
    connect(table->DS(), &TDataSource::DataChange, this, &TEData::ShowHead);
    connect(table->DS(), &TDataSource::StateChange, this, &TEData::ShowHead);
    connect(table->DS(), &TDataSource::DataChange, this, [=, this](const TField *field) { NoteTyping(*table, field); });
    table->GL()->IsNextElsewhere = [this, table] { return IsNextElsewhere(*table); };
    connect(table->GL(), &TDBGridMT::pressed, this, [this] {
        FTrail.Rows.clear(); // he begins with another line
        FTrail.LinesOf.clear();
        FTrail.Steps.clear();
        FTrail.Line.clear();
        FTrail.MeansSome = true;
        FView->BeginSeries();
    });
    element.P.Kind = feWidget;
    element.P.Widget = table;
    element.Children.clear();
}

/// Without menus and bars, whose keys still work, and with two buttons.
void TEData::BecomeDialog()
{
    setWindowFlag(Qt::Dialog);
    menuBar()->hide();
    statusBar()->hide();
    findChild<QToolBar *>("ToolBarOper")->hide();
    FHeadText->parentWidget()->hide();
    PageControl()->setDocumentMode(true);

    auto *const save = new QPushButton(QIcon::fromTheme("dialog-ok-apply"), "Zapisz w bazie i zamknij");
    auto *const cancel = new QPushButton(QIcon::fromTheme("dialog-cancel"), "Anuluj");
    save->setObjectName("SaveExitBtn");
    save->setToolTip("Ctrl+F10");
    connect(save, &QPushButton::clicked, this, [this] { TApplication::Safely([this] { ApplyAndClose(); }); });
    connect(cancel, &QPushButton::clicked, this, [this] { TApplication::Safely([this] { CancelAndClose(); }); });
    connect(FView, &TFormView::Finished, this, [save, cancel] { (save->isEnabled() ? save : cancel)->setFocus(); });

    const int line = fontMetrics().height();
    auto *const row = new QHBoxLayout;
    row->setContentsMargins(line * 2 / 3, 0, line * 2 / 3, line);
    FUnsaved->setText("Niezapisane zmiany");
    QSizePolicy keepsRoom = FUnsaved->sizePolicy();
    keepsRoom.setRetainSizeWhenHidden(true);
    FUnsaved->setSizePolicy(keepsRoom);
    row->addWidget(FUnsaved, 0, Qt::AlignVCenter);
    row->addStretch();
    static_cast<QVBoxLayout *>(centralWidget()->layout())->addLayout(row);
    for (QPushButton *const button : {save, cancel}) {
        LetEnterPress(button);
        button->setProperty(Signs::Answers, true);
        row->addWidget(button);
        button->show();
    }
}

void TEData::ShowRights()
{
    FView->SetReadOnly(IsReadOnly());
    for (TCardTable *const table : std::as_const(FTables))
        table->SetReadOnly(IsReadOnly());
    if (QWidget *const save = findChild<QPushButton *>("SaveExitBtn"))
        save->setEnabled(!IsReadOnly());
}

void TEData::keyPressEvent(QKeyEvent *event)
{
    if (event->matches(QKeySequence::Cancel) ||
        (IsReadOnly() && FCommands.SaveAndClose->shortcut() == event->keyCombination())) // there is nothing to save
        return (void)close();
    const auto isIts = [event](const QAction *command) {
        return command->shortcut() == event->keyCombination() && !command->property(Signs::StaysHere).toBool();
    };
    if (IsCommand(event->key(), event->modifiers()) && std::ranges::any_of(findChildren<QAction *>(), isIts))
        FView->HoldTyping(true); // it can't be given here, and what he types next is for none of these fields
    TPersistForm::keyPressEvent(event);
}

/// A command that leads to another record is given by its key or by a click.
bool TEData::eventFilter(QObject *watched, QEvent *event)
{
    FIsByKey |= event->type() == QEvent::Shortcut;
    return TPersistForm::eventFilter(watched, event);
}

/// The one that shows the record itself among others; null when none does.
static TCardTable *TableOf(const TDataSet *record, const QList<TCardTable *> &tables)
{
    const auto table = std::ranges::find(tables, record, &TCardTable::GetDataSet);
    return record && record->Active() && table != tables.end() ? *table : nullptr;
}

void TEData::showEvent(QShowEvent *event)
{
    if (!event->spontaneous()) {
        TParentAppForm::OfferEverywhere(*this);
        ShowRights();
        AfterFormShow();
        const TPersistentDataSetShell *const rows = Opener ? Opener->Rows : nullptr;
        const bool isRowOfList = rows && rows->HasRecords() && FShell && rows->KeyValue() == FShell->KeyValue();
        const auto *const record = qobject_cast<const TDBAppShellModify *>(FShell);
        const QList<int> places{GetSysId(), record ? record->PlaceId : GetSysId()};
        const bool isOfList = isRowOfList || (Opener && places.contains(Opener->List.GetSysId()));
        FOpener = isOfList ? std::exchange(Opener, nullptr) : nullptr; // which is for no card that this one opens
        FShowsOne = isRowOfList && !FNavigateList && !CanAppend;
        if (FShowsOne)
            SetNavigateList(FOpener->Rows);
        RestoreActivePage();
        const auto isThis = [this](QVariant &made) {
            return FKey.isValid() && FKey == made && std::exchange(made, {}).isValid();
        };
        const bool isJustMade = isThis(JustMade);
        if (FMode == emNew || FBeginsOnFirstPage || isJustMade || isThis(JustCopied))
            ShowFirstPage();
        else
            FView->FocusFirst();
        const QString wanted = FShowsOne && !FOpener->Field.isEmpty() ? FOpener->Field : WantedField();
        if (!wanted.isEmpty())
            FView->BeginWith(wanted);
        else if (FView->property(Signs::PageIsKept).toBool() && FTypesOnFirstPage && focusWidget() &&
                 !qobject_cast<QAbstractItemView *>(focusWidget())) // where he may look for somebody
            new TUnseenPage(*focusWidget(), [this] { ShowFirstPage(); });
        MarkBeginning();
        if (HasOwnRows && FNavigateList)
            ArrangeAsList();
        if (!FNavigateList)
            FollowView(DataSet());
        ShowHead();
        for (QAction *const action : actions())
            if (auto *const command = qobject_cast<TActionCore *>(action))
                command->Refresh();
        // An empty table says that Enter adds the first row, and must be there to hear it. And of a whole list nobody
        // has chosen the first record yet, which what is typed beside it would change.
        const bool isList =
            wanted.isEmpty() && GetBrowseShell() && GetBrowseShell()->OpenMode() == omList && !DataSet()->IsEditing();
        if (TCardTable *const rows = TableOf(DataSet(), FTables);
            rows &&
            (DataSet()->IsEmpty() ? StandardAction(this, vprNew)->isEnabled() : isList && !rows->GL()->editTriggers()))
            rows->setFocus();
        if (isJustMade)
            FView->HoldTyping(true);
    }
    TPersistForm::showEvent(event);
}

// What there is to save

TPersistentDataSetBrowseShell *TEData::GetBrowseShell() const
{
    return qobject_cast<TPersistentDataSetBrowseShell *>(FShell);
}

bool TEData::IsReadOnly() const
{
    const auto *const shell = qobject_cast<TPersistentDataSetBrowseShell *>(FShell);
    return shell && shell->ReadOnly();
}

bool TEData::CanModify() const
{
    return !IsReadOnly() && (!FShell || FShell->Permissions.testFlag(spEdit));
}

/// The values that the program gave a new record are no reason to ask the user anything.
void TEData::MarkBeginning()
{
    FBeginning.clear();
    if (GetBrowseShell() && DataSet())
        FFirstChange = GetBrowseShell()->GetDataSet()->SavePoint();
    if (DataSet() && DataSet()->State() == dsInsert)
        for (const TField *const field : DataSet()->Fields())
            FBeginning += field->Value();
}

bool TEData::IsUntouched() const
{
    if (DataSet()->State() != dsInsert || FBeginning.size() != DataSet()->Fields().size())
        return false;
    const QList<TField *> &fields = DataSet()->Fields();
    return std::equal(fields.begin(), fields.end(), FBeginning.begin(),
                      [](const TField *field, const QVariant &value) { return field->Value() == value; });
}

static QList<TDBAppShellModify *> DetailsOf(const TPersistentDataSetShell &shell)
{
    const auto *const modify = qobject_cast<const TDBAppShellModify *>(&shell);
    return modify ? modify->Details() : QList<TDBAppShellModify *>();
}

static bool IsModified(const TPersistentDataSetShell &shell)
{
    if (shell.IsActive() && shell.GetDataSet()->Differs())
        return true;
    const QList<TDBAppShellModify *> details = DetailsOf(shell);
    return std::any_of(details.begin(), details.end(), [](const TDBAppShellModify *one) { return IsModified(*one); });
}

bool TEData::HasChanges() const
{
    if (!DataSet() || !DataSet()->Active() || IsReadOnly())
        return false;
    const TPersistentDataSetBrowseShell *const saved = GetBrowseShell();
    if ((FView && FView->IsTyping()) || (OwnsUpdates && saved && saved->GetChangeCount() > 0))
        return true;
    if (!FShell || !IsUntouched())
        return FShell && IsModified(*FShell);
    const QList<TDBAppShellModify *> details = DetailsOf(*FShell);
    return std::any_of(details.begin(), details.end(), [](const TDBAppShellModify *one) { return IsModified(*one); });
}

bool TEData::FinishCells()
{
    for (TCardTable *const table : std::as_const(FTables))
        table->FinishCell();
    for (const TCardTable *const table : std::as_const(FTables))
        if (QWidget *const refused = table->GL()->indexWidget(table->GL()->currentIndex())) {
            FView->GoTo(refused); // it has said why, or has asked for a choice that was given up
            SelectText(refused);
            return false;
        }
    return true;
}

/// Where something was changed last: the record, or one of its details. A new record itself is not given up here.
TPersistentDataSetBrowseShell *TEData::LastChanged() const
{
    TPersistentDataSetBrowseShell *latest = nullptr;
    qint64 number = FFirstChange;
    const std::function<void(TPersistentDataSetBrowseShell &)> look = [&](TPersistentDataSetBrowseShell &shell) {
        const TClientDataSet::TLastChange change =
            shell.IsActive() ? shell.GetDataSet()->LastChange() : TClientDataSet::TLastChange();
        const bool isNew = &shell == GetBrowseShell() && FMode == emNew && change.IsNewRow;
        if (change.Number > number && !isNew) {
            number = change.Number;
            latest = &shell;
        }
        for (TDBAppShellModify *const detail : DetailsOf(shell))
            look(*detail);
    };
    if (GetBrowseShell())
        look(*GetBrowseShell());
    return latest;
}

bool TEData::CanUndo() const
{
    return !IsReadOnly() && ((FView && FView->IsTyping()) || LastChanged());
}

/// Takes back one thing, and shows it. What one press has changed in several records is one, and is shown where it
/// began.
void TEData::UndoLastChange()
{
    const auto cells = std::ranges::count_if(FTables, [](TCardTable *table) { return table->GL()->GiveUpTyping(); });
    TPersistentDataSetBrowseShell *shell = cells || FView->GiveUpTyping() ? nullptr : LastChanged();
    if (!shell)
        return;
    const TClientDataSet *const rows = shell->GetDataSet();
    TClientDataSet::TLastChange change = rows->LastChange();
    const qint64 number = change.Number;
    const bool wasNewRow = change.IsNewRow;
    const QStringList changed = rows->LastChangedFields();
    QStringList fields; // what is typed in one record may stand in another, too
    do {
        fields += change.Field;
        shell->UndoLastChange();
        shell = LastChanged();
        change = shell ? shell->GetDataSet()->LastChange() : TClientDataSet::TLastChange();
    } while (change.Number == number && !change.IsNewRow);
    // Who types down a field below a table goes on there.
    const auto typed = std::ranges::find_if(changed, [this](const QString &field) {
        const QWidget *const control = FView->ControlOf(field), *const now = focusWidget();
        return control && now && (control == now || control->isAncestorOf(now));
    });
    if (typed != changed.end())
        return FView->GoTo(*typed);
    for (TCardTable *const table : std::as_const(FTables))
        if (table->GetDataSet() == rows &&
            (table->IsDetail() || fields.first().isEmpty() || table->isAncestorOf(focusWidget()))) {
            FView->GoTo(table);
            table->GL()->FocusFirstOf(changed);
            return wasNewRow ? table->GL()->PassSubject() : void();
        }
    const auto seen = std::ranges::find_if(fields, [this](const QString &field) {
        const QWidget *const control = FView->ControlOf(field);
        return control && control->isVisible();
    });
    FView->GoTo(seen == fields.end() ? fields.first() : *seen);
}

// Saving

/// What is being typed in fields and tables; false when a field refuses, or when no row has what was typed into a table
/// that only shows them: it may have been a value.
bool TEData::TakeOver()
{
    for (const TCardTable *const table : std::as_const(FTables))
        if (!table->GL()->editTriggers() && !EndSearches(*table))
            return false;
    if (!FinishCells()) { // a field may require the same value
        FView->HoldTyping(false);
        return false;
    }
    const auto hasRow = [this](const TCardTable *table) { return table->GL()->DataSet() == DataSet(); };
    if (IsNewAndEmpty(DataSet()) && DataSet()->RecordCount() > 1 && std::ranges::any_of(FTables, hasRow) &&
        !FView->IsTyping())
        DataSet()->Cancel(); // nor does it require one of a row that is none
    if (FView && !FView->TakeOver())
        return false;
    for (TCardTable *const table : std::as_const(FTables)) {
        try {
            table->FinishRow();
        } catch (const EError &refusal) {
            FView->GoTo(table);
            if (refusal.Rows)
                FView->LeadTo(refusal);
            throw;
        }
    }
    return true;
}

bool TEData::GiveWayToNew()
{
    if (!IsNewAndEmpty(DataSet()) || FView->IsTyping()) {
        if (!DataSet()->IsEmpty() && !FView->TakeOver())
            return false;
        LeadIfRefused([this] { DataSet()->CheckBrowseMode(); });
        return true;
    }
    DataSet()->Cancel(); // it was asked for twice
    return true;
}

void TEData::PostRecord()
{
    LeadIfRefused([this] { FShell->PostIfEditing(); });
}

void TEData::LeadIfRefused(const std::function<void()> &work)
{
    try {
        work();
    } catch (const EError &refusal) {
        FView->LeadTo(refusal);
        throw;
    }
}

bool TEData::ApplyUpdates()
{
    TPersistentDataSetBrowseShell *const shell = GetBrowseShell();
    if (!shell || !TakeOver())
        return false;
    ShowAllRowsIn(*this);
    try {
        if (!shell->ApplyChanges())
            return false;
    } catch (const EUpdateConflict &conflict) {
        FTold = conflict.Message();
        throw EUpdateConflict(conflict.Message() +
                              QStringLiteral("\n\nJeśli mimo to chcesz zapisać swoje zmiany, odśwież kartę (F5) "
                                             "i zapisz ją ponownie."));
    } catch (const EError &refusal) {
        FView->LeadTo(refusal);
        throw;
    }
    MarkBeginning();
    return FSaved = true;
}

void TEData::CancelUpdates()
{
    if (FShell)
        FShell->CancelIfEditing();
    if (TPersistentDataSetBrowseShell *const shell = OwnsUpdates ? GetBrowseShell() : nullptr)
        shell->CancelChanges();
}

void TEData::ApplyAndClose()
{
    // Long saves keep the window alive.
    if (std::exchange(FBusy, true))
        return;
    const auto after = qScopeGuard([this] { FBusy = false; });
    // All the rest may be kept already, here or in the records of a list that he has passed.
    const bool isFirst = !FSaved && (!FNavigateList || FView->property("opened") == FView->Record());
    if ((!OwnsUpdates || FMode == emNew || isFirst || HasChanges()) && TRefusal::HasLost())
        RefuseLost();
    if (ApplyOnClose())
        CloseWith(mrOk);
}

/// It may be for a field here, or for the next record of his paper: until he goes to one himself it waits.
void TEData::RefuseLost()
{
    FView->HoldTyping(true);
    const QString record = FHeadText->text();
    throw EError((HasChanges() ? QStringLiteral("Nie zapisano: to") : QStringLiteral("To")) +
                 QStringLiteral(", co wpisano na końcu, nie trafiło do żadnego pola.\n") +
                 (record.isEmpty() ? record : QStringLiteral("Otwarta jest karta: %1.\n").arg(record)) +
                 QStringLiteral("Wskaż pole, wpisz to i zapisz."));
}

void TEData::KeepListInOrder() const
{
    if (FNavigateList && FNavigateList->IsActive())
        TRowView::KeepOrder(*FNavigateList->GetDataSet(), true);
}

/// Whoever goes on in it without looking finds the next record where it was, as he does in the card. The list is sorted
/// anew when he turns to something else.
void TEData::ReturnToList() const
{
    if (FInSight && FShell)
        FInSight->QObject::parent()->setProperty(Signs::LeftAt, FShell->KeyValue());
}

bool TEData::ApplyAndStay()
{
    KeepListInOrder();
    const bool isListed = FShell && FNavigateList && FNavigateList->IsActive(), addsRows = AddsRows(),
               hasLost = TRefusal::HasLost(); // then only he knows where he goes on
    QVariant before, behind;
    const bool isInList = isListed && !DetailAsList() && FNavigateList->KeyValue() == FShell->KeyValue();
    if (isInList)
        before = KeyBeside(nvPrior), behind = KeyBeside(nvNext);
    FView->HoldTyping(true);
    if (!ApplyUpdates())
        return false;
    FView->HoldTyping(hasLost);
    if (auto *const line = qobject_cast<QLineEdit *>(focusWidget())) // also behind an Enter that led no further
        SelectText(line);
    if (!FView->IsTypedAgain())
        FTrail.Note(PlainText(FShell->KeyValue()), addsRows);
    if (isListed && !FNavigateList->LocateKey(FShell->KeyValue()) && isInList) { // a new one has its neighbours, too
        FTrail.Join(before, FShell->KeyValue());
        FTrail.Join(FShell->KeyValue(), behind);
    }
    return true;
}

/// In a long table people save between two new rows: what is typed next is still for the second one.
bool TEData::WorkOnTheWay(const std::function<bool()> &work)
{
    const auto begun = std::ranges::find_if(FTables, &TCardTable::IsInNew);
    const bool isDone = work();
    if (isDone && begun != FTables.end())
        (*begun)->BeginAgain();
    return isDone;
}

/// A window that does not own its updates leaves them to whoever opened it.
bool TEData::ApplyOnClose()
{
    if (OwnsUpdates)
        return ApplyAndStay();
    if (!TakeOver())
        return false;
    PostRecord();
    return FSaved = true;
}

/// 0 stays, 1 saves, -1 gives up.
int TEData::AskAboutChanges() const
{
    const TModalResult answer =
        DataSet()->IsEditing() || !OwnsUpdates
            ? AskToKeepWork()
            : DBScreenApp->MessageBoxKind("Dokonano modyfikacji danych!", "Czy chcesz potwierdzić zmiany na serwerze ?",
                                          mkYesNoCancel);
    return answer == mrYes ? 1 : answer == mrNo ? -1 : 0;
}

bool TEData::CloseQuery()
{
    const bool isRefused = !FinishCells(); // which would be lost, too
    const int answer = isRefused || HasChanges() ? AskAboutChanges() : -1;
    if (answer == 0)
        return false;
    if (answer < 0) {
        if (!IsReadOnly() && DataSet() && DataSet()->Active())
            CancelUpdates();
        return true;
    }
    if (ApplyOnClose())
        return true;
    FView->HoldTyping(true); // he has answered, and goes on with the next paper
    return false;
}

void TEData::CancelAndClose()
{
    FinishCells();
    if (HasChanges() && !DBScreenApp->AskYesNo("Anulowanie dokonanych zmian!\n"
                                               "Czy chcesz anulować dokonane zmiany i zamknąć okno edycji ?",
                                               true))
        return;
    if (!IsReadOnly())
        CancelUpdates();
    FAgreed = true;
    CloseWith(mrCancel);
}

void TEData::closeEvent(QCloseEvent *event)
{
    event->ignore(); // an error on the way leaves the window open
    const auto stay = qScopeGuard([this] {
        if (isVisible())
            SelectText(focusWidget()); // Escape was meant for a slip there
    });
    if (!std::exchange(FAgreed, false) && !CloseQuery())
        return;
    SavePageState();
    for (TCardTable *const table : std::as_const(FTables))
        table->SaveLayout(), table->EndPassingOrder();
    ReturnToList();
    TPersistForm::closeEvent(event);
    event->accept();
}

bool TEData::CloseAllModal()
{
    while (QWidget *const window = QApplication::activeModalWidget())
        if (!window->close())
            return false;
    return true;
}

// Records

void TEData::DoNew()
{
    ShowOther({});
}

bool TEData::ShowOther(const QVariant &key)
{
    if (!CloseQuery())
        return false;
    if (key.isNull() ? !CanAppend : FShowsOne) {
        FOpener->Next = key;
        FOpener->Field = focusWidget() ? focusWidget()->objectName() : QString();
        FAgreed = true;
        CloseWith(mrOk);
        return false;
    }
    if (key.isNull()) {
        BeginNew();
        return true;
    }
    if (FNavigateList)
        FNavigateList->LocateKey(key);
    FMode = emEdit;
    FKey = key;
    if (!LocateKey(key)) {
        CloseWith(mrCancel);
        return false;
    }
    PrepareRecord(key, emEdit); // what a card reads beside its record is that of this one
    FView->BeginPagesAnew();
    FView->Refresh();
    ShowRights();
    ShowHead();
    return true;
}

void TEData::BeginNew()
{
    FMode = emNew;
    if (!LocateKey({}))
        return CloseWith(mrCancel);
    PrepareRecord({}, emNew);
    FView->BeginPagesAnew();
    ShowRights();
    ShowFirstPage();
    MarkBeginning();
    ShowHead();
}

void TEData::SetValue(const QString &field, const QVariant &value)
{
    if (!DataSet()->IsEditing())
        DataSet()->Edit();
    DataSet()->FieldByName(field)->SetValue(value);
}

void TEData::RefreshRecord()
{
    if (!FShell || !TakeOver())
        return;
    if (auto *const shell = qobject_cast<TPersistentDataSetBrowseShell *>(FShell))
        shell->RefreshRecord();
    else
        FShell->GetDataSet()->RefreshRecord();
    auto *const record = qobject_cast<TDBAppShellModify *>(FShell);
    QStringList changes = record ? record->TakeOvertaken() : QStringList();
    changes.removeIf([this](const QString &change) { return FTold.contains(change.section(": ", -2)); });
    if (!changes.isEmpty())
        DBScreenApp->ShowWarning("Ktoś inny zmienił to, co tu wpisano. Zapis zastąpi jego zmiany:\n" +
                                 changes.join('\n'));
}

void TEData::DoDelete()
{
    if (FShell->ConfirmDelete() && !HasData())
        ApplyAndClose();
}

// Details

/// The one with the keyboard, else the first of the page in front.
TCardTable *TEData::TableInSight() const
{
    TCardTable *first = nullptr;
    for (TCardTable *const table : FTables) {
        if (table->Holds(focusWidget()))
            return table;
        if (!first && table->isVisible())
            first = table;
    }
    return first;
}

/// None while the user is in a field of the record.
TCardTable *TEData::ActiveDetail() const
{
    TCardTable *const table = TableInSight();
    const QWidget *const focus = focusWidget();
    return table && table->IsDetail() && (!focus || table->Holds(focus) || qobject_cast<const QTabBar *>(focus))
               ? table
               : nullptr;
}

/// Whose rows such a command is about; null where it is the record. A table that only shows its rows gets no new one.
TCardTable *TEData::DetailFor(TGUIPresentType type) const
{
    TCardTable *const detail = type == vprNew || type == vptDelete ? ActiveDetail() : nullptr;
    return detail && type == vprNew && detail->OnlyShows() ? nullptr : detail;
}

TDataSource *TEData::GetActiveDataSource()
{
    TCardTable *const detail = ActiveDetail();
    return detail ? detail->DS() : &FSource;
}

bool TEData::GetPresentVisible(TGUIPresentType type) const
{
    return DetailFor(type) || TPersistForm::GetPresentVisible(type);
}

bool TEData::GetPresentEnabled(TGUIPresentType type) const
{
    if (const TCardTable *const detail = DetailFor(type))
        return type == vprNew ? detail->CanAdd() : detail->CanDelete();
    if (type == vprNew && !CanAppend)
        return FOpener && FOpener->List.GetPresentVisible(vprNew) && FOpener->List.GetPresentEnabled(vprNew);
    if (type == vprNew)
        return CanModify() && FShell && FShell->Permissions.testFlag(spInsert);
    if (type == vptDelete)
        return CanModify() && HasData() && FShell->Permissions.testFlag(spDelete);
    return TPersistForm::GetPresentEnabled(type);
}

void TEData::ExecutePresent(TGUIPresentType type)
{
    TCardTable *const detail = DetailFor(type);
    if (!detail)
        TPersistForm::ExecutePresent(type);
    else if (GetPresentEnabled(type))
        type == vprNew ? detail->Add() : detail->Delete();
    FHasAddedRow = detail && IsNewAndEmpty(detail->GetDataSet());
    // Its first column is typed first, wherever the last row was left.
    if (TCardTable *const rows = type == vprNew && !detail ? TableOf(DataSet(), FTables) : nullptr;
        rows && DataSet()->State() == dsInsert)
        rows->GL()->BeginRow();
    ShowHead();
}

// Pages

QTabWidget *TEData::PageControl() const
{
    return FView ? FView->findChild<QTabWidget *>() : nullptr;
}

int TEData::FirstPage() const
{
    const QTabWidget *const pages = PageControl();
    int first = 0;
    while (first < pages->count() - 1 && !pages->isTabVisible(first))
        ++first;
    return first;
}

void TEData::ShowFirstPage()
{
    PageControl()->setCurrentIndex(FirstPage());
    FView->FocusFirst();
}

void TEData::RememberActivePage()
{
    const QTabWidget *const pages = PageControl();
    FActivePage = qMax(0, pages->currentIndex());
    FActivePageName = Plain(pages->tabText(FActivePage));
}

void TEData::RestoreActivePage()
{
    QTabWidget *const pages = PageControl();
    if (ProfileStore) {
        const QString suffix = GetPageStateSuffix();
        ProfileStore->LoadStored(*FPreferences);
        FActivePage = FPreferences->ReadInteger("AktywnaZakladka" + suffix);
        FActivePageName = FPreferences->ReadString("AktywnaZakladkaName" + suffix);
        FPageAutoSave = FPreferences->ReadBool("ZapamietujZakladke" + suffix, true);
        FTypesOnFirstPage = FPreferences->ReadBool("WpisujeNaPierwszej" + suffix, false);
        FTypedFields = FPreferences->ReadString("WpisywanePola" + suffix).split(u'|', Qt::SkipEmptyParts);
    }
    // Its name says more than its number, which changes with the pages before it.
    int wanted = -1;
    for (int page = pages->count() - 1; page >= 0; --page)
        if (pages->isTabVisible(page) && Plain(pages->tabText(page)).compare(FActivePageName, Qt::CaseInsensitive) == 0)
            wanted = page;
    if (wanted < 0)
        wanted = pages->isTabVisible(FActivePage) ? FActivePage : FirstPage();
    pages->setCurrentIndex(wanted);
    FView->setProperty(Signs::PageIsKept, wanted != FirstPage());
    FView->setProperty("opened", FView->Record());
    FView->setProperty(Signs::TypedBefore, FTypedFields);
}

void TEData::SavePageState()
{
    if (!ProfileStore || !FView)
        return;
    if (const QStringList typed = FView->TypedFields(); !typed.isEmpty()) {
        FTypedFields = typed;
        FTypesOnFirstPage = PageControl()->widget(FirstPage())->isAncestorOf(FView->LastTyped());
    }
    if (FPageAutoSave && FMode != emNew)
        RememberActivePage();
    const QString suffix = GetPageStateSuffix();
    FPreferences->WriteInteger("AktywnaZakladka" + suffix, FActivePage);
    FPreferences->WriteString("AktywnaZakladkaName" + suffix, FActivePageName);
    FPreferences->WriteBool("ZapamietujZakladke" + suffix, FPageAutoSave);
    FPreferences->WriteBool("WpisujeNaPierwszej" + suffix, FTypesOnFirstPage);
    FPreferences->WriteString("WpisywanePola" + suffix, FTypedFields.join(u'|'));
    ProfileStore->SaveStored(*FPreferences);
}

// What is seen around the pages

void TEData::UpdateCaption()
{
    TPersistForm::UpdateCaption();
    const int size = fontMetrics().height() * 3 / 2;
    FHeadIcon->setPixmap(windowIcon().pixmap(size, size));
}

void TEData::ShowHead()
{
    const TDataSet *const rows = DataSet();
    const TField *const field = rows && rows->Active() && !FDisplayField.isEmpty() ? (*rows)[FDisplayField] : nullptr;
    const QString text = field ? field->DisplayText() : QString();
    FHeadText->setText(text);
    FHeadText->parentWidget()->setVisible(!FDisplayField.isEmpty() && windowType() != Qt::Dialog);
    SetCaptionSuffix(text);
    if (!AppTree || GetSysId() < 0)
        setWindowTitle(text);
    if (!rows || !rows->Active())
        return;
    FPosition->setText(PositionText());
    FUnsaved->setVisible(HasChanges());
    FKeys->setText(
        IsReadOnly() ? "Esc: zamknij"
                     : QStringList{"* pole wymagane", "Enter: dalej", "Ctrl+F10: zapisz i zamknij", "Esc: wyjdź"}.join(
                           TKeyHints::Gap));
    FState->setText(IsReadOnly()                ? QStringLiteral("Tylko do odczytu")
                    : rows->State() == dsInsert ? QStringLiteral("Wstawiono nową pozycję...")
                    : HasChanges()              ? QStringLiteral("Modyfikacja aktualnej pozycji...")
                                                : QStringLiteral("Edycja pozycji..."));
}

void TEData::BuildBars()
{
    const int line = fontMetrics().height();
    auto *const central = new QWidget;
    auto *const column = new QVBoxLayout(central);
    column->setContentsMargins(line / 2, line / 2, line / 2, 0);
    auto *const head = new QWidget;
    auto *const row = new QHBoxLayout(head);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(FHeadIcon);
    row->addWidget(FHeadText, 1);
    QFont large = font();
    large.setPointSizeF(large.pointSizeF() * 1.25);
    large.setBold(true);
    FHeadText->setFont(large);
    FHeadText->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // a long name moves no field
    column->addWidget(head);
    setCentralWidget(central);
    statusBar()->addWidget(FState);
    statusBar()->addWidget(FUnsaved);
    QPalette colours = palette();
    colours.setColor(QPalette::Window, GroundOf(colours, UnsavedGround));
    FUnsaved->setPalette(colours);
    FUnsaved->setAutoFillBackground(true);
    FUnsaved->setContentsMargins(line / 2, 0, line / 2, 0);
    FKeys->setForegroundRole(QPalette::PlaceholderText);
    FKeys->setContentsMargins(0, 0, line, 0);
    FKeys->setMinimumWidth(1); // it gives way first
    statusBar()->addPermanentWidget(FKeys);
    statusBar()->addPermanentWidget(FPosition);
}
