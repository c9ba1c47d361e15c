// How the table takes keys and clicks.

#include "platform/data/TDataSet.h"
#include "platform/data/TField.h"

#include "PressedCell.h"
#include "TApplication.h"
#include "TCellDelegate.h"
#include "TFormView.h"
#include "TTitleHeader.h"
#include "TTypedPath.h"
#include "TypedRow.h"

bool TDBGridMT::event(QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride && IsPlainEnter(*static_cast<QKeyEvent *>(event)))
        FTicked = {}; // it opens what is highlighted
    if (IsRowSelect() || !FRefusal.Stops(*this, *event))
        return QTableView::event(event);
    if (event->type() == QEvent::KeyPress && UseOf(*static_cast<QKeyEvent *>(event)) == kuText)
        FPath->TypedCell = QModelIndex(); // he has typed another value since
    return true;
}

static TFormView *CardAround(const QWidget &table)
{
    for (QWidget *widget = table.parentWidget(); widget; widget = widget->parentWidget())
        if (auto *const form = qobject_cast<TFormView *>(widget); form && form->HasNeighbours)
            return form;
    return nullptr;
}

void TDBGridMT::keyPressEvent(QKeyEvent *event)
{
    const auto isOurs = [&] {
        if (event->key() == Qt::Key_Delete && event->modifiers().testFlag(Qt::ControlModifier) && AllowDelete) {
            DeleteSelected();
            return true;
        }
        return (FModel->HasLevels() && KeyInLevels(event)) || (IsRowSelect() ? KeyInRows(event) : KeyInCells(event));
    };
    if (UseOf(*event) != kuModifier)
        FTicked = {};
    if (event->key() != Qt::Key_Escape)
        FPath->GivenUp.invalidate();
    if (BeginsBelow(*event))
        return event->accept();
    // As from the row below, where there is one, he comes back to the figure that he has just typed.
    if (event->key() == Qt::Key_Up && !event->modifiers() && FPath->Ended.isValid() && FPath->Ended == currentIndex() &&
        FPath->TypedCell == FPath->Ended) {
        FPath->TypedCell = QModelIndex();
        FRefusal.End();
        return event->accept();
    }
    const bool isAlong = event->key() == Qt::Key_Right && BegunColumn() >= 0; // the rows, as by Tab
    if (!isAlong && QList<int>{Qt::Key_Left, Qt::Key_Right, Qt::Key_Home, Qt::Key_End}.contains(event->key()))
        TypeDown(); // up and down he goes to a row
    if (state() != EditingState && DataSet() && isOurs())
        return event->accept();
    // From a cell that is being typed in, too.
    if (state() == EditingState && event->key() == Qt::Key_Down && !event->modifiers()) {
        DataSet()->UpdateRecord();
        if (KeyInCells(event))
            return event->accept();
    }
    // The last rows may still be on their way, and with them the neighbours of a row that was read by itself: it stands
    // behind the first ones.
    const auto leadsToLast = [&](int key, CursorAction step) {
        return event->key() == key && moveCursor(step, {}).row() == FModel->rowCount() - 1;
    };
    const bool isBehind = currentIndex().row() == FModel->rowCount() - 1;
    if (DataSet() && !DataSet()->IsComplete() &&
        (event->key() == Qt::Key_End || event->matches(QKeySequence::SelectAll) ||
         leadsToLast(Qt::Key_Down, MoveDown) || leadsToLast(Qt::Key_PageDown, MovePageDown) ||
         (isBehind && (event->key() == Qt::Key_Up || event->key() == Qt::Key_PageUp))))
        DataSet()->RecordCount();
    const bool isToRecord = event->modifiers().testFlag(Qt::ControlModifier) &&
                            (event->key() == Qt::Key_Up || event->key() == Qt::Key_Down);
    if (TFormView *const card = isToRecord && !IsRowSelect() ? CardAround(*this) : nullptr) // which has no other one
        return card->StayBehindNext(true);
    const QPersistentModelIndex cell = currentIndex();
    const bool isDown = !IsHalfTyped() && GoesDown();
    const bool isOwn = IsHalfTyped() || isDown || GoesAlong();
    QTableView::keyPressEvent(event);
    if (event->key() == Qt::Key_Up && isOwn && cell.row() != currentIndex().row())
        LeaveToMend(cell, FPath->FromCell ? FCells->HasTyped() : FPath->TypedCell == cell, isDown);
    else if (event->key() == Qt::Key_Down)
        ComeBack();
    if (event->key() == Qt::Key_Up && !IsRowSelect() && cell != currentIndex() && cell == FPath->Pressed)
        TypeDown(); // from the last row there was nothing to go down to
    // Who passes the last row by types on as if another one came; who holds the key down wants the last one. A new row
    // that is still empty is the one he means, and so is a cell without a value.
    const bool isBegun = DataSet() && DataSet()->State() == dsInsert && !DataSet()->Modified();
    const bool isStep = (isToRecord || event->key() == Qt::Key_Down) && !event->isAutoRepeat() && !isBegun;
    if (isStep && !IsRowSelect() && state() != EditingState && cell == currentIndex() && cell.isValid() &&
        !FModel->IsCheck(cell.column()) && // which is no value
        (isToRecord || !HoldsNothing(cell))) {
        FRefusal.Begin(*this, NoRowFollows());
        if (isToRecord) // the next paper's
            FRefusal.HoldAll(true);
    }
}

/// Right opens a line and Left closes it, or goes to the one above; on rows with Ctrl.
bool TDBGridMT::KeyInLevels(QKeyEvent *event)
{
    const QModelIndex line = currentIndex();
    const bool opens = event->key() == Qt::Key_Right;
    if ((!opens && event->key() != Qt::Key_Left) || !line.isValid() ||
        (!FModel->IsHeading(line) && !event->modifiers().testFlag(Qt::ControlModifier)))
        return false;
    if (opens || FModel->IsOpen(line)) {
        FModel->SetOpen(line, opens);
        return true;
    }
    if (const QModelIndex above = FModel->Above(line); above.isValid()) {
        setCurrentIndex(above);
        FModel->SetOpen(above, false);
    }
    return true;
}

/// The row that is being typed may find another place in the order, and others theirs: a click is for the one that was
/// seen under it. False when the row can't be left.
bool TDBGridMT::LeaveRowFor(const QPersistentModelIndex &cell)
{
    TDataSet *const rows = DataSet();
    if (!cell.isValid() || !rows || !rows->IsEditing() || FModel->PlaceOf(cell) == rows->RecNo() - 1)
        return true;
    setFocus(); // closes the cell's editor
    bool left = false;
    TApplication::Safely([&] { rows->CheckBrowseMode(), left = true; });
    return left;
}

void TDBGridMT::mousePressEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    const QPersistentModelIndex line = PressedCell(*this, point);
    const bool isBack = PointTo(line);
    FPath->Pressed = line;
    FPath->Opens = false;
    FTicked = {};
    FPath->Tabbed = FPath->BesideNew = QModelIndex();
    FPath->IsUnasked = false;
    FPath->GivenUpText.clear();
    FPath->CameUp = false;
    FPath->LedTo = {}; // he says himself where he types
    FPath->TypedDown.IsAlong = false;
    FRefusal.End();
    if (!FCells->Finish(true))
        return;
    if (event->button() != Qt::LeftButton || !FCells->MarkRect(line).contains(point)) {
        const bool presses =
            event->button() == Qt::LeftButton && !event->modifiers() && FCells->ButtonRect(line).contains(point);
        if (!LeaveRowFor(line))
            return;
        ComesToRow(*FModel);
        FPath->MeansDown = true;
        FPath->TypesDown = RowBeside(line, 1).isValid() || (DisableDownKeyAppend && RowBeside(line, -1).isValid());
        if (line != indexAt(point)) // it has moved, or is gone
            return line.isValid() ? setCurrentIndex(line) : void();
        FPath->Opens = event->button() == Qt::LeftButton && !event->modifiers() && !presses && line == currentIndex();
        QTableView::mousePressEvent(event);
        FCursor->StayOnSelected();
        if (isBack) {
            GoOnAlong();
            EnterAlong(ColumnIndexOfField(Paper.Followed.first()));
        }
        // The current row stays, and isn't the one that he means.
        if (!line.isValid() && event->button() == Qt::LeftButton && !IsRowSelect() && currentIndex().isValid() &&
            !IsNewAndEmpty(DataSet()))
            FRefusal.Begin(*this, QStringLiteral("Tu nie ma czego wypełnić. Kliknij właściwą komórkę."));
        // The row before may not have let go.
        if (presses && line == currentIndex() && FModel->PlaceOf(line) == DataSet()->RecNo() - 1)
            TApplication::Safely([this] { PressCell(); });
        return;
    }
    setFocus();
    // The current row may be about to go out of sight.
    if (FModel->IsOpen(line))
        setCurrentIndex(line.sibling(line.row(), qMax(0, currentIndex().column())));
    FModel->SetOpen(line, !FModel->IsOpen(line));
}

/// A click chooses a cell, and opens the one that was chosen already.
void TDBGridMT::mouseReleaseEvent(QMouseEvent *event)
{
    QTableView::mouseReleaseEvent(event);
    if (std::exchange(FPath->Opens, false) && FPath->Pressed == currentIndex() &&
        FPath->Pressed == indexAt(event->position().toPoint()))
        edit(currentIndex(), EditKeyPressed, nullptr);
}

void TDBGridMT::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (!FCells->Finish(true))
        return;
    const QModelIndex line = indexAt(event->position().toPoint());
    // The first click may have moved the row that it was for, and another one stands there now.
    if (FPath->Pressed.isValid() && FPath->Pressed != line && FPath->Pressed == currentIndex()) {
        Q_EMIT doubleClicked(FPath->Pressed);
        if (!edit(FPath->Pressed, DoubleClicked, nullptr))
            Q_EMIT activated(FPath->Pressed);
        return;
    }
    if (FCells->MarkRect(line).contains(event->position().toPoint()) ||
        FCells->ButtonRect(line).contains(event->position().toPoint()))
        mousePressEvent(event);
    else if (!FModel->IsHeading(line) || !ToggleGroup())
        QTableView::mouseDoubleClickEvent(event);
}

bool TDBGridMT::KeyInRows(QKeyEvent *event)
{
    QScrollBar *const bar = horizontalScrollBar();
    const int step = fontMetrics().averageCharWidth() * 10;
    switch (event->key()) {
    case Qt::Key_Left:
        bar->setValue(bar->value() - step);
        return true;
    case Qt::Key_Right:
        bar->setValue(bar->value() + step);
        return true;
    case Qt::Key_Space:
        if (!FMarks->Indicators().testFlag(inCheck))
            return false;
        Tick(true);
        return true;
    default:
        return false;
    }
}

bool TDBGridMT::KeyInCells(QKeyEvent *event)
{
    TDataSet *const dataSet = DataSet();
    const bool canAppend = dataSet->CanModify() && !DisableDownKeyAppend;
    const QModelIndex cell = currentIndex();
    const bool beginsRow = IsForAnotherRow(cell);
    if (UseOf(*event) != kuModifier)
        FPath->BesideNew = QModelIndex(), FPath->IsUnasked = false;
    const auto hasLine = [&](int step) { return cell.isValid() && CellBelow(step).row() == cell.row(); };
    if (FCells->IsButtonKey(*event, cell))
        return FCells->PressButton(cell);
    const bool clears = !event->modifiers() && (event->key() == Qt::Key_Delete || event->key() == Qt::Key_Backspace);
    if (clears || event->matches(QKeySequence::Paste)) { // the value, not a letter of it
        if (!edit(cell, AnyKeyPressed, nullptr))
            return false;
        QWidget *const editor = indexWidget(cell);
        SelectText(editor);
        return editor && QCoreApplication::sendEvent(editor, event);
    }
    switch (event->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter: {
        if (IsPlainEnter(*event) && IsBesideMended()) // that one is right
            return LeadOn(*this);
        const QScopedValueRollback byEnter(FPath->ByEnter, true);
        // It confirms a cell and leads on as Tab does, behind the table to what follows in the form, and never presses
        // the window's button.
        const bool staysHere = GoesByCells() && (CellBeside(1).isValid() || CanAppend());
        if (IsPlainEnter(*event) && !staysHere)
            dataSet->CheckBrowseMode(); // the sums beside the table are right before he goes on
        if (IsPlainEnter(*event) && !staysHere && Paper.EnterStays) {
            Refuse();
            return true;
        }
        if (!IsPlainEnter(*event) || !cell.isValid() || (!staysHere && EnterLeadsOn(this)))
            return false;
        if (!staysHere && TypesDown() && FPath->Ended != cell) { // as behind a typed value: he counts his rows
            EndTyping();
            return true;
        }
        PassOtherButtons();
        return true;
    }
    case Qt::Key_Space: {
        if (!cell.isValid() || FModel->IsCheck(cell.column()))
            return cell.isValid() && PressCell();
        // A text that is typed may begin with a space, no number does: it ticks the row.
        const TField *const field = FModel->FieldAt(cell.column());
        if (cell.flags().testFlag(Qt::ItemIsEditable) && !(field && field->IsNumeric()))
            return false;
        QModelIndex tick = CellIn(cell, 0, 1);
        while (tick.isValid() && !FModel->IsCheck(tick.column()))
            tick = CellIn(cell, int(ReadingOrder().indexOf(tick.column())) + 1, 1);
        if (FMarks->Indicators().testFlag(inCheck))
            Tick(true);
        else if (tick.isValid())
            FCells->Toggle(tick);
        return true;
    }
    case Qt::Key_F4:
        return !event->modifiers() && DropDown();
    case Qt::Key_Down: {
        if (event->modifiers() == Qt::AltModifier)
            return DropDown() || FCells->PressButton(cell);
        if (event->modifiers() || !CanAppend() || hasLine(1))
            return false;
        const TTypedDown typed = TypedDown();
        dataSet->Append();
        BeginRow();
        LedBy(typed);
        return true;
    }
    case Qt::Key_Up: {
        if (dataSet->State() != dsInsert || dataSet->Modified() || hasLine(-1))
            return false;
        const TTypedDown typed = IsLed() ? FPath->TypedDown : TTypedDown{-1, 0};
        const QModelIndex above = RowBeside(cell, -1, true);
        FPath->LeftNewFor = typed.Column < 0 && typed.Rows > 1 ? above : QModelIndex();
        const QString row = above.isValid() ? dataSet->BookmarkAt(FModel->PlaceOf(above)) : QString();
        dataSet->Cancel();
        if (above.isValid())
            dataSet->GotoBookmark(row);
        FPath->CameUp = above.isValid();
        if (typed.StaysBelow() || (typed.Column >= 0 && typed.Rows == 0)) { // he goes on so
            setCurrentIndex(currentIndex().siblingAtColumn(typed.Column));
            FPath->TypesDown = true;
        } else if (typed.IsAlong) { // Enter ends the row that he mends, as it has ended it before
            FPath->Tabbed = currentIndex();
        }
        return true;
    }
    case Qt::Key_Insert:
        if (event->modifiers() || !canAppend)
            return false;
        dataSet->Insert();
        BeginRow();
        return true;
    case Qt::Key_Escape:
        // What was entered goes with the window, where that asks.
        if (HasJustGivenUp() && !IsNewAndEmpty(dataSet)) {
            FPath->GivenUp.invalidate();
            return true;
        }
        if (!dataSet->IsEditing() || (WindowAsks && !IsNewAndEmpty(dataSet)))
            return false;
        if (const bool wasNew = dataSet->State() == dsInsert; dataSet->Cancel(), wasNew) {
            BeginRow(); // the neighbour's
            FPath->BesideNew = currentIndex();
        }
        return true;
    default:
        // The first row is there for whoever begins to type, and a new one for who types on behind Escape.
        if (canAppend && ((dataSet->IsEmpty() && event->key() == Qt::Key_F2) ||
                          (UseOf(*event) == kuText && (dataSet->IsEmpty() || beginsRow)))) {
            dataSet->Append();
            BeginRow();
            return false;
        }
        if (const QModelIndex meant = cell.isValid() ? CellMeant(cell) : cell;
            meant != cell && !event->text().isEmpty() && event->text().front().isDigit())
            setCurrentIndex(meant);
        else if (FModel->IsCheck(cell.column()) && UseOf(*event) == kuText) { // as in cards
            QModelIndex next = cell;
            while (next.isValid() && FModel->IsCheck(next.column()))
                next = CellIn(next, int(ReadingOrder().indexOf(next.column())) + 1, 1);
            if (next.isValid())
                setCurrentIndex(next);
        }
        return false;
    }
}

/// Goes on as Tab does. Whoever has typed his last figure presses Enter once more to be done: that is the window's own
/// button, not what stands between.
void TDBGridMT::PassOtherButtons()
{
    QPushButton *own = nullptr; // known before another one has the focus, and takes its part
    for (QPushButton *const one : window()->findChildren<QPushButton *>())
        if (one->isDefault() && one->isEnabled() && one->isVisible())
            own = one;
    focusNextPrevChild(true);
    if (own && qobject_cast<QPushButton *>(window()->focusWidget()))
        own->setFocus();
}

/// Where there is no other cell the next field of the window follows.
bool TDBGridMT::focusNextPrevChild(bool next)
{
    // Rows that are read anew take the open cell's editor away, but not the keyboard.
    const QWidget *open = QApplication::focusWidget();
    while (open && open->parentWidget() != viewport())
        open = open->parentWidget();
    if (open && open->isHidden()) {
        setFocus();
        return true;
    }
    if (!GoesByCells())
        return QTableView::focusNextPrevChild(next);
    if (CellBeside(next ? 1 : -1).isValid() || (next && CanAppend())) {
        QKeyEvent tab(QEvent::KeyPress, next ? Qt::Key_Tab : Qt::Key_Backtab, Qt::NoModifier);
        keyPressEvent(&tab); // who is refused another row stays in this one
    } else
        QWidget::focusNextPrevChild(next);
    return true;
}

/// Nobody goes with Ctrl to a row that isn't selected, and leaves others selected that he no longer looks at.
QItemSelectionModel::SelectionFlags TDBGridMT::selectionCommand(const QModelIndex &index, const QEvent *event) const
{
    if (!index.isValid())
        return QItemSelectionModel::NoUpdate; // a click below the rows leaves the current one, which stays in sight
    const auto command = QTableView::selectionCommand(index, event);
    // What the program goes to is selected, whatever key of its command somebody still holds.
    if (!event && command != QItemSelectionModel::NoUpdate)
        return QItemSelectionModel::ClearAndSelect | (command & QItemSelectionModel::Rows);
    if (!event || event->type() != QEvent::KeyPress || command != QItemSelectionModel::NoUpdate)
        return command;
    const auto *const key = static_cast<const QKeyEvent *>(event);
    const QKeyEvent plain(key->type(), key->key(), key->modifiers() & ~Qt::ControlModifier);
    return QTableView::selectionCommand(index, &plain);
}

bool TDBGridMT::edit(const QModelIndex &index, EditTrigger trigger, QEvent *event)
{
    // Check boxes need no editor.
    if (!index.isValid() || FModel->IsCheck(index.column()))
        return false;
    const bool wasEditing = state() == EditingState;
    if (!QTableView::edit(index, trigger, event))
        return false;
    FPath->Edited = index;
    auto *const line = qobject_cast<QLineEdit *>(indexWidget(index));
    if (line && !wasEditing && !FModel->Column(index.column()).InTable.AutoSelect && trigger != AnyKeyPressed)
        line->end(false);
    return true;
}

QLineEdit *TDBGridMT::TypeIn(const QString &text)
{
    if (!indexWidget(currentIndex()))
        edit(currentIndex(), AllEditTriggers, nullptr);
    auto *const line = qobject_cast<QLineEdit *>(indexWidget(currentIndex()));
    if (line) {
        line->selectAll();
        line->insert(text);
    }
    return line;
}

void TDBGridMT::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint)
{
    const auto *const line = qobject_cast<const QLineEdit *>(editor);
    const bool isGivenUp = hint == QAbstractItemDelegate::RevertModelCache && line && line->isModified();
    FPath->GivenUpText = isGivenUp ? line->text().trimmed() : QString();
    const QString row = DataSet() ? DataSet()->Bookmark() : QString(); // from which it may lead on
    const QModelIndex cell = std::exchange(FPath->Edited, {});
    const bool isTyped = hint != QAbstractItemDelegate::RevertModelCache && FCells->HasTyped();
    FPath->TypedCell = isTyped ? cell : QModelIndex();
    if (FPath->TypedCell.isValid() && cell.row() == currentIndex().row() && IsNewAndEmpty(DataSet()))
        if (TField *const field = FModel->FieldAt(cell.column())) // he has typed what it begins with
            TApplication::Safely([field] { field->SetValue(field->Value()); });
    QTableView::closeEditor(editor, hint);
    if (hint == QAbstractItemDelegate::RevertModelCache)
        FPath->GivenUp.start();
    else
        FPath->TypedRows += row;
    if (isTyped)
        FPath->TypedCells += {row, cell.column()};
}

bool TDBGridMT::FinishCell()
{
    return FCells->Finish();
}

bool TDBGridMT::GiveUpTyping()
{
    return FCells->GiveUp();
}

bool TDBGridMT::PressCell()
{
    const QModelIndex cell = currentIndex();
    if (!cell.flags().testFlag(Qt::ItemIsEditable))
        return false;
    if (!FModel->IsCheck(cell.column()))
        return FCells->PressButton(cell) || DropDown();
    FCells->Toggle(cell);
    return true;
}

bool TDBGridMT::DropDown()
{
    const QModelIndex cell = currentIndex();
    if (!cell.isValid() || !FCells->DropsDown(cell.column()) || !edit(cell, AllEditTriggers, nullptr))
        return false;
    QKeyEvent drop(QEvent::KeyPress, Qt::Key_F4, {});
    if (QWidget *const editor = indexWidget(cell))
        QCoreApplication::sendEvent(editor, &drop);
    return true;
}

void TDBGridMT::AddItem()
{
    setFocus();
    if (DataSet()->State() != dsInsert || DataSet()->Modified())
        DataSet()->Append();
    if (BeginRow())
        edit(currentIndex(), AllEditTriggers, nullptr);
}

/// Qt comes here with what the current cell hasn't taken. It goes to no other column or row.
void TDBGridMT::keyboardSearch(const QString &text)
{
    if (IsRowSelect())
        QTableView::keyboardSearch(text);
    else if (text.front().isPrint())
        Refuse(), FRefusal.Note(text, true);
}

void TDBGridMT::Refuse()
{
    const QModelIndex cell = currentIndex();
    const bool isTick = FModel->IsCheck(cell.column()) && cell.flags().testFlag(Qt::ItemIsEditable);
    FRefusal.Begin(*this, isTick ? QStringLiteral("Tu stawia się tylko znacznik, spacją.")
                          : cell.flags().testFlag(Qt::ItemIsEditable)
                              ? NoRowFollows()
                              : QStringLiteral("Tej komórki się nie wypełnia."));
    FRefusal.Tell();
    if (isTick)
        FRefusal.End(); // it waits for a space
}

bool TDBGridMT::Holds(QKeyEvent &key)
{
    return state() == EditingState ? FCells->Holds(key) : FRefusal.Stops(*this, key);
}

void TDBGridMT::HoldTyping(const QString &why)
{
    if (!why.isEmpty() && state() == EditingState)
        return FCells->HoldTyping(why);
    if (!why.isEmpty()) {
        FRefusal.Begin(*this, why);
        return FRefusal.HoldAll(why == NoRowFollows()); // he types another record
    }
    FRefusal.End();
    FCells->EndRefusal();
}

// The selection is paler while somebody else has the focus.

void TDBGridMT::focusInEvent(QFocusEvent *event)
{
    QTableView::focusInEvent(event);
    viewport()->update();
    // Who comes to fill the table in begins to type at once, also when its groups are closed.
    const bool isChosen = event->reason() == Qt::MouseFocusReason || event->reason() == Qt::PopupFocusReason;
    const bool isBack = std::exchange(FPath->LooksAway, false) && event->reason() == Qt::ActiveWindowFocusReason;
    if (isChosen || isBack || IsRowSelect() || !DataSet() || currentIndex().flags().testFlag(Qt::ItemIsEditable) ||
        (FPath->Chosen.isValid() && FPath->Chosen == currentIndex()))
        return;
    const int place = DataSet()->RecNo() - 1;
    if (FModel->IsHeading(currentIndex()))
        FModel->Reveal(place);
    if (const QModelIndex first = CellToFill(FModel->IndexOf(place)); first.isValid())
        selectionModel()->setCurrentIndex(first, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
}

void TDBGridMT::focusOutEvent(QFocusEvent *event)
{
    QTableView::focusOutEvent(event);
    viewport()->update();
    FPath->LooksAway = event->reason() == Qt::ActiveWindowFocusReason;
}
