// How the table is walked through and typed in, with keys and mouse.

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

#include "PressedCell.h"
#include "RequiredCells.h"
#include "TApplication.h"
#include "TCellDelegate.h"
#include "TDBGridMT.h"
#include "TFormView.h"
#include "TSwiftHands.h"
#include "TTitleHeader.h"
#include "TViewSearch.h"
#include "TypedRow.h"

static const char GivenUp[] = "givenUp";

void NoteGivenUp(QWidget &table, const QKeyEvent &key)
{
    if (UseOf(key) != kuModifier && key.key() != Qt::Key_Escape && !IsCommand(key.key(), key.modifiers()))
        table.setProperty(GivenUp, {});
}

void TellGivenUp(QWidget &table)
{
    if (const QString figure = table.property(GivenUp).toString(); !figure.isEmpty())
        TellUnplaced(table, figure);
    table.setProperty(GivenUp, {});
}

bool TDBGridMT::event(QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride && IsPlainEnter(*static_cast<QKeyEvent *>(event)))
        FTicked = {}; // it opens what is highlighted
    if (IsRowSelect() || !FRefusal.Stops(*this, *event))
        return QTableView::event(event);
    if (event->type() == QEvent::KeyPress && UseOf(*static_cast<QKeyEvent *>(event)) == kuText)
        FTypedCell = QModelIndex(); // he has typed another value since
    return true;
}

static TFormView *CardAround(const QWidget &table)
{
    for (QWidget *widget = table.parentWidget(); widget; widget = widget->parentWidget())
        if (auto *const form = qobject_cast<TFormView *>(widget); form && form->HasNeighbours)
            return form;
    return nullptr;
}

/// Of these fields one follows the other on paper, in each of the rows that stand there already.
static QStringList Followed(const TDBGridMT &table)
{
    return table.property("followed").toStringList();
}

/// Where the second of them is reckoned from the first: the most that it can be in the current row. Else nothing.
static std::optional<TDecimal> MostReckoned(const TDBGridMT &table)
{
    const QString field = table.property("followedUpTo").toString();
    return field.isEmpty() ? std::nullopt : std::optional((*table.DataSet())[field]->AsDecimal());
}

/// Property: the reckoned cell beside a figure that he has mended above. It may be wrong, too.
static const char BesideMended[] = "besideMended";

static bool IsBesideMended(const TDBGridMT &table)
{
    const auto cell = table.property(BesideMended).value<QPersistentModelIndex>();
    return cell.isValid() && cell == table.currentIndex();
}

/// Property: the cell for which he has left an empty new row, while he types one such row after the other.
static const char LeftNewFor[] = "leftNewFor";

static void LeaveNewFor(TDBGridMT &table, const QPersistentModelIndex &cell)
{
    table.setProperty(LeftNewFor, QVariant::fromValue(cell));
}

static bool HasLeftNew(const TDBGridMT &table)
{
    return table.property(LeftNewFor).value<QPersistentModelIndex>().isValid();
}

/// Property: the cell below a value mended so. No name of what he types begins with a figure, which is another one of
/// that column.
static const char BelowMended[] = "belowMended";

/// Property: he has gone up from an empty new row, and no other key than an arrow has followed.
static const char CameUp[] = "cameUp";

/// It says what the row is about, and no figure is another name for that.
static bool IsNamedByLetters(const TDataSetModel &model, const QModelIndex &cell)
{
    const TElementProps &props = model.Column(cell.column());
    const QString name = cell.data().toString();
    const bool isChosen = !props.SideButtons.empty() || props.Edit == ekLookup || !props.Choices.isEmpty();
    return isChosen && !name.isEmpty() && !name.front().isDigit();
}

/// As FTypedRows names it.
static QString TypedCell(const TDataSetModel &model, const QModelIndex &cell)
{
    return model.DataSet()->BookmarkAt(model.PlaceOf(cell)) + u'|' + QString::number(cell.column());
}

static bool HoldsNothing(const TDataSetModel &model, const QModelIndex &cell)
{
    const TField *const field = model.FieldAt(cell.column());
    return field && (field->IsNumeric() ? field->AsDecimal() == 0 : field->DisplayText().isEmpty());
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
        FGivenUp.invalidate();
    NoteGivenUp(*this, *event);
    if (BeginsBelow(*event))
        return event->accept();
    // As from the row below, where there is one, he comes back to the figure that he has just typed.
    if (event->key() == Qt::Key_Up && !event->modifiers() && FEnded.isValid() && FEnded == currentIndex() &&
        FTypedCell == FEnded) {
        FTypedCell = QModelIndex();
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
    const bool isOwn = IsHalfTyped() || (!Followed(*this).isEmpty() && IsWhereLed() && !TypesDown());
    QTableView::keyPressEvent(event);
    if (event->key() == Qt::Key_Up && isOwn && cell.row() != currentIndex().row())
        FLeft = cell, FHasLeftTyped = FFromCell ? FCells->HasTyped() : FTypedCell == cell;
    else if (event->key() == Qt::Key_Down)
        ComeBack();
    if (event->key() == Qt::Key_Up && !IsRowSelect() && cell != currentIndex() && cell == FPressed)
        TypeDown(); // from the last row there was nothing to go down to
    // Who passes the last row by types on as if another one came; who holds the key down wants the last one. A new row
    // that is still empty is the one he means, and so is a cell without a value.
    const bool isBegun = DataSet() && DataSet()->State() == dsInsert && !DataSet()->Modified();
    const bool isStep = (isToRecord || event->key() == Qt::Key_Down) && !event->isAutoRepeat() && !isBegun;
    if (isStep && !IsRowSelect() && state() != EditingState && cell == currentIndex() && cell.isValid() &&
        !FModel->IsCheck(cell.column()) && // which is no value
        (isToRecord || !HoldsNothing(*FModel, cell))) {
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

/// In the positions of documents a figure itself tells which one it is.
static bool KnowsFigures(const TDBGridMT &table)
{
    return table.property("amountFields").isValid();
}

/// Who has typed several rows without this column doesn't come back to it from a value that he mends.
bool TDBGridMT::TypesAlsoHere(const QModelIndex &mended) const
{
    if (KnowsFigures(*this))
        return true;
    const auto countIn = [this](int column) {
        int count = 0;
        for (int place = 0; place < DataSet()->CountSoFar(); ++place)
            count += place != DataSet()->RecNo() - 1 &&
                     FTypedRows.contains(DataSet()->BookmarkAt(place) + u'|' + QString::number(column));
        return count;
    };
    return countIn(CurrentColumnIndex()) > 0 || countIn(mended.column()) < 2;
}

void TDBGridMT::mousePressEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    const QPersistentModelIndex line = PressedCell(*this, point);
    // Enter has led him from value to value, and he mends one behind him, or several. Then he goes on where he was,
    // also when he comes back by a click.
    const QStringList followed = Followed(*this);
    const bool isHere = line.isValid() && line == currentIndex(), isLed = line.isValid() && IsWhereLed(),
               goesAlong = isLed && !followed.isEmpty() && !TypesDown(),
               isBack = (isHere && goesAlong) || (FLeft.isValid() && line == FLeft && !followed.isEmpty()),
               mends = line.isValid() && !isHere && FTypedRows.contains(TypedCell(*FModel, line)),
               typesNew = isLed && IsNewAndEmpty(DataSet()) && FTypedDown.Column < 0 && FTypedDown.Rows > 1;
    if (!isHere)
        LeaveNewFor(*this, mends && (typesNew || HasLeftNew(*this)) ? line : QPersistentModelIndex());
    FPressed = line;
    FOpens = false;
    FTicked = {};
    FTabbed = FBesideNew = QModelIndex();
    setProperty(GivenUp, {});
    setProperty(CameUp, false);
    const bool isOwn = IsHalfTyped() && !IsNewAndEmpty(DataSet()) && FOwnRow == DataSet()->Bookmark();
    if (const bool goesOn = FLeft.isValid() && (isHere || mends) && !IsHalfTyped(); isBack || !goesOn) {
        const bool leaves =
            (mends && goesAlong) || (isOwn && TypesAlsoHere(line) && line.row() != currentIndex().row());
        FLeft = leaves && !isBack ? currentIndex() : QModelIndex();
        FHasLeftTyped = FTypedCell == FLeft;
    }
    FLedTo = {}; // he says himself where he types
    FTypedDown.IsAlong = false;
    FRefusal.End();
    if (!FCells->Finish(true))
        return;
    if (event->button() != Qt::LeftButton || !FCells->MarkRect(line).contains(point)) {
        const bool presses =
            event->button() == Qt::LeftButton && !event->modifiers() && FCells->ButtonRect(line).contains(point);
        if (!LeaveRowFor(line))
            return;
        ComesToRow(*FModel);
        FMeansDown = true;
        FTypesDown = RowBeside(line, 1).isValid() || (DisableDownKeyAppend && RowBeside(line, -1).isValid());
        if (line != indexAt(point)) // it has moved, or is gone
            return line.isValid() ? setCurrentIndex(line) : void();
        FOpens = event->button() == Qt::LeftButton && !event->modifiers() && !presses && line == currentIndex();
        QTableView::mousePressEvent(event);
        FCursor->StayOnSelected();
        if (isBack) {
            GoOnAlong();
            EnterAlong(ColumnIndexOfField(followed.first()));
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
    if (std::exchange(FOpens, false) && FPressed == currentIndex() && FPressed == indexAt(event->position().toPoint()))
        edit(currentIndex(), EditKeyPressed, nullptr);
}

void TDBGridMT::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (!FCells->Finish(true))
        return;
    const QModelIndex line = indexAt(event->position().toPoint());
    // The first click may have moved the row that it was for, and another one stands there now.
    if (FPressed.isValid() && FPressed != line && FPressed == currentIndex()) {
        Q_EMIT doubleClicked(FPressed);
        if (!edit(FPressed, DoubleClicked, nullptr))
            Q_EMIT activated(FPressed);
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

/// Behind the last row another one begins, and behind the one just typed, unless nothing stands in it yet.
bool TDBGridMT::CanAppend() const
{
    const TDataSet *const dataSet = DataSet();
    QModelIndex next = currentIndex().siblingAtRow(currentIndex().row() + 1); // may be the heading of a closed group
    while (FModel->IsFooter(next))
        next = next.siblingAtRow(next.row() + 1);
    const bool isLast =
        IsJustTyped(*FModel) || (FModel->HasLevels() ? !next.isValid() : dataSet->RecNo() == dataSet->RecordCount());
    return dataSet->CanModify() && !DisableDownKeyAppend && isLast &&
           (dataSet->State() != dsInsert || dataSet->Modified());
}

/// Numbers, dates and times stand one below the other on paper; what a row begins with leads on to what belongs to it,
/// and behind the last text nothing does. Ordinals may be texts, and in some tables texts are listed as figures are.
bool TDBGridMT::TypesDown() const
{
    const TField *const field = FModel->FieldAt(currentIndex().column());
    const bool isListed = field && (!field->IsText() || DataSet()->property("textsDown").toBool() ||
                                    field->FieldName().compare(u"lp", Qt::CaseInsensitive) == 0);
    const auto isLast = [this] {
        return !CellIn(currentIndex(), int(ReadingOrder().indexOf(currentIndex().column())) + 1, 1).isValid();
    };
    // Chosen from a register, it is what the row is about.
    const bool isSubject = field && !FModel->Column(currentIndex().column()).SideButtons.empty();
    // One of these follows the other on paper, unless he has clicked the column.
    const bool isFollowed = Followed(*this).contains(GetCurrentFieldName(), Qt::CaseInsensitive) &&
                            FPressed.column() != currentIndex().column();
    const bool isDown = (FTypesDown && !isFollowed && (isListed || isLast())) ||
                        (property("enterLeadsDown").toBool() && !isSubject) || IsOnlyCell();
    // What stands behind this one is seldom typed.
    const bool isEnd = property("endsWith").toStringList().contains(GetCurrentFieldName(), Qt::CaseInsensitive);
    return (BegunColumn() >= 0 && !FToFill.isValid()) || isEnd || (isDown && !IsJustTyped(*FModel));
}

bool TDBGridMT::IsRowsSubject() const
{
    const int column = currentIndex().column();
    const TElementProps &props = FModel->Column(column);
    const QModelIndex next = CellIn(currentIndex(), int(ReadingOrder().indexOf(column)) + 1, 1);
    const bool isChoice = !props.Choices.isEmpty() || props.Edit == ekLookup;
    return (IsJustTyped(*FModel) || IsNewAndEmpty(DataSet())) && // he may have typed its default
           (!props.SideButtons.empty() || (isChoice && currentIndex() == CellToFill(currentIndex()) && next.isValid() &&
                                           next.data().toString().isEmpty()));
}

/// Along such a row there is nowhere to go; ticks are typed by nobody.
bool TDBGridMT::IsOnlyCell() const
{
    const QModelIndex now = currentIndex();
    return std::ranges::none_of(ReadingOrder(), [&](int column) {
        return column != now.column() && !FModel->IsCheck(column) &&
               now.siblingAtColumn(column).flags().testFlag(Qt::ItemIsEditable);
    });
}

bool TDBGridMT::WaitsForRow()
{
    if (!IsNextElsewhere())
        return false;
    if (FCells->Finish())
        HoldTyping(QStringLiteral("Wskaż wiersz, który trzeba poprawić."));
    return true;
}

static QModelIndex ReckonedBeside(const TDBGridMT &table)
{
    const QStringList followed = Followed(table);
    return MostReckoned(table) && table.GetCurrentFieldName() == followed.first()
               ? table.currentIndex().siblingAtColumn(table.ColumnIndexOfField(followed[1]))
               : QModelIndex();
}

/// Only the first figure was wrong, and he types on: such a whole number is by far too much for the second one.
static bool IsForWhereHeWas(const TDBGridMT &table, const QString &text)
{
    const auto typed = ParseNumber(text), most = MostReckoned(table);
    return typed && most && *typed == typed->Rounded(0) && *typed > *most * 2 + 1;
}

static bool TypeHere(TDBGridMT &table, const QString &text)
{
    static_cast<QAbstractItemView &>(table).edit(table.currentIndex());
    auto *const line = qobject_cast<QLineEdit *>(table.indexWidget(table.currentIndex()));
    if (!line)
        return false;
    line->selectAll();
    for (const QChar letter : text) {
        QKeyEvent key(QEvent::KeyPress, letter.unicode(), Qt::NoModifier, QString(letter));
        QCoreApplication::sendEvent(line, &key);
    }
    return table.LeadOn(*line);
}

bool TDBGridMT::LeadOn(QWidget &receiver)
{
    const bool isBeside = IsBesideMended(*this);
    if ((!isBeside && WaitsAbove()) || (&receiver != this && TypesDown() && WaitsForRow()))
        return false;
    // Who has typed down to the last row looks at his paper: what he types on or mends is for this table, and only
    // another Enter leads him out of it.
    if (&receiver != this && TypesDown() && !RowBeside(currentIndex(), 1).isValid() && !CanAppend() &&
        !IsNewAndEmpty(DataSet())) { // else this is its first value
        if (FCells->Finish())
            EndTyping();
        return false;
    }
    const QScopedValueRollback byEnter(FByEnter, true);
    const TTypedDown typed = TypedDown();
    const bool mends = isBeside || ((state() == EditingState || FFromCell) && !IsHalfTyped() && !FillsColumn());
    const auto *const line = isBeside ? qobject_cast<const QLineEdit *>(&receiver) : nullptr;
    if (const QString text = line ? line->text() : QString(); IsForWhereHeWas(*this, text)) {
        GiveUpTyping();
        return ComeBack(true) && TypeHere(*this, text);
    }
    const QPersistentModelIndex cell = currentIndex();
    const QPersistentModelIndex beside = mends && !isBeside && FLeft.isValid() ? ReckonedBeside(*this) : QModelIndex();
    const bool hasTypedAll = FHasLeftTyped && FLeft.column() == beside.column() && !RowBeside(FLeft, 1).isValid();
    constexpr quint32 hisOwn = 1; // behind a refused value keys of the program count, his go nowhere
    QKeyEvent tab(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier, hisOwn, 0, 0);
    QCoreApplication::sendEvent(&receiver, &tab);
    setProperty(BesideMended, {});
    const bool isTaken = currentIndex() != cell;
    if (beside.isValid() && !hasTypedAll && isTaken && FTypedRows.contains(TypedCell(*FModel, beside))) {
        setProperty(BesideMended, QVariant::fromValue(beside));
        setCurrentIndex(beside);
        return true;
    }
    const bool goesOn = mends && HasLeftNew(*this);
    if (goesOn) {
        LeaveNewFor(*this, {});
        const QPersistentModelIndex below = RowBeside(cell, 1);
        TApplication::Safely([this] { IsNewAndEmpty(DataSet()) ? void() : DataSet()->Append(); });
        BeginRow();
        setProperty(BelowMended, QVariant::fromValue(below));
    }
    LedBy(goesOn || ComeBack(mends) ? TTypedDown{-1, 0} : typed);
    return true;
}

void TDBGridMT::GoAlong(int column)
{
    if (BegunColumn() >= 0)
        return;
    // The last row may have been typed along, too.
    const bool isLed = FTypedDown.IsAlong && FLedTo == std::pair(DataSet()->Bookmark(), column);
    if (isLed || HasBegunRow()) {
        FTabbed = currentIndex().siblingAtColumn(column);
        return;
    }
    const QModelIndex first = FPassed.isValid() ? QModelIndex(FPassed) : currentIndex().siblingAtColumn(column);
    TypeDown();
    FPassed = first;
}

bool TDBGridMT::HasBegunRow() const
{
    return DataSet()->Modified() || IsHalfTyped();
}

void TDBGridMT::EnterAlong(int column)
{
    if (!FEntered.isValid())
        FEntered = currentIndex().siblingAtColumn(column);
}

void TDBGridMT::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    if (current.row() != previous.row())
        FTabbed = FPassed = FEntered = FEnded = FToFill = QModelIndex();
    else if (current == FToFill)
        FToFill = QModelIndex();
    QTableView::currentChanged(current, previous);
}

int TDBGridMT::ColumnBelow() const
{
    return FEntered.isValid() && BegunColumn() < 0 && HasBegunRow() ? FEntered.column() : CurrentColumnIndex();
}

/// Enter has led him on from a figure, and he sees one above that is wrong.
int TDBGridMT::ColumnAbove() const
{
    const bool isTyped = IsHalfTyped() && FTypedCell.isValid() && FTypedCell.row() == currentIndex().row();
    return isTyped && HoldsNumbers(*FModel, FTypedCell.column()) ? FTypedCell.column() : -1;
}

int TDBGridMT::BegunColumn() const
{
    return FTabbed.isValid() && FTabbed.row() == currentIndex().row() ? FTabbed.column() : -1;
}

TDBGridMT::TTypedDown TDBGridMT::TypedDown() const
{
    const bool isTyping = state() == EditingState || FFromCell;
    if (IsWhereLed() && !isTyping)
        return FTypedDown;
    const int column = IsJustTyped(*FModel) ? -1 : CurrentColumnIndex();
    const bool goesOn = isTyping && IsWhereLed() && column == FTypedDown.Column;
    const bool isAlong = BegunColumn() >= 0 || FTypedDown.IsAlong; // a row may lack the others
    return {column, goesOn ? FTypedDown.Rows + 1 : isTyping ? 1 : std::min(FTypedDown.Rows, 1), isAlong};
}

void TDBGridMT::LedBy(TTypedDown typed)
{
    ComeBack();
    if (typed.StaysBelow() && IsNewAndEmpty(DataSet()))
        setCurrentIndex(currentIndex().siblingAtColumn(typed.Column));
    FTypedDown = typed;
    FLedTo = {DataSet()->Bookmark(), currentIndex().column()};
}

bool TDBGridMT::IsWhereLed() const
{
    return FLedTo == std::pair(DataSet()->Bookmark(), currentIndex().column());
}

bool TDBGridMT::IsLed() const
{
    return state() != EditingState && IsWhereLed();
}

bool TDBGridMT::IsHalfTyped() const
{
    return DataSet() && (DataSet()->State() == dsInsert || IsJustTyped(*FModel));
}

bool TDBGridMT::FillsColumn(bool isTaken)
{
    const int below = FModel->PlaceOf(RowBeside(currentIndex(), 1)), column = CurrentColumnIndex();
    // Behind a list of names their figures are typed.
    if (const TField *const figure = FModel->FieldAt(column);
        isTaken && HasLeftNew(*this) && below >= 0 && figure && figure->IsNumeric() &&
        ToDecimal(DataSet()->ValueAt(below, figure)).value_or(0) == 0) {
        TypeDown();
        return true;
    }
    if (FHasLeftTyped || FLeft.column() != column || below < 0 || below == FModel->PlaceOf(FLeft))
        return false;
    const auto valueAt = [&](int place) {
        const QVariant value = DataSet()->ValueAt(place, FModel->FieldAt(column));
        return value.typeId() == QMetaType::QString ? value : QVariant::fromValue(ToDecimal(value).value_or(0));
    };
    const QVariant untyped = valueAt(FModel->PlaceOf(FLeft));
    if (valueAt(below) != untyped || (!isTaken && valueAt(FModel->PlaceOf(currentIndex())) != untyped))
        return false;
    TypeDown();
    return true;
}

bool TDBGridMT::ComeBack(bool hasMended)
{
    if (!FLeft.isValid() || (FLeft.row() != currentIndex().row() && !hasMended))
        return false;
    const QStringList followed = Followed(*this);
    const QModelIndex left = std::exchange(FLeft, {});
    if (!followed.isEmpty() && FHasLeftTyped && left.column() == ColumnIndexOfField(followed.last()) &&
        !RowBeside(left, 1).isValid())
        return false; // he has typed all rows, and now goes down a column
    setCurrentIndex(left);
    if (followed.isEmpty()) {
        TypeOn();
    } else {
        GoOnAlong();
        EnterAlong(ColumnIndexOfField(followed.first())); // with which the next row begins, too
    }
    if (std::exchange(FHasLeftTyped, false)) {
        constexpr quint32 hisOwn = 1; // behind a refused value keys of the program count
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, hisOwn, 0, 0);
        QCoreApplication::sendEvent(this, &enter);
    }
    FBack = currentIndex();
    return true;
}

bool TDBGridMT::WaitsAbove()
{
    if (!FLeft.isValid() || IsHalfTyped() || state() == EditingState || FFromCell)
        return false;
    HoldTyping(QStringLiteral("Wskaż wiersz, który trzeba poprawić."));
    return true;
}

bool TDBGridMT::HasDeleted()
{
    FTypedRows.clear();
    return ComeBack(true);
}

/// Several values were wrong, one below the other. A name that follows begins the new row.
void TDBGridMT::MendBelow(const QModelIndex &cell)
{
    if (!cell.isValid() || KnowsFigures(*this) || !IsNewAndEmpty(DataSet()) || cell.row() == currentIndex().row() ||
        !IsNamedByLetters(*FModel, cell.siblingAtColumn(CurrentColumnIndex())))
        return;
    const QPersistentModelIndex mended = cell;
    DataSet()->Cancel();
    setCurrentIndex(mended);
    TypeDown();
    LeaveNewFor(*this, mended);
}

bool TDBGridMT::BeginsBelow(const QKeyEvent &key)
{
    if (UseOf(key) != kuModifier) {
        const auto below = property(BelowMended).value<QPersistentModelIndex>();
        setProperty(BelowMended, {});
        if (UseOf(key) == kuText && key.text().front().isDigit())
            MendBelow(below);
    }
    const bool isUpOrDown = key.key() == Qt::Key_Up || key.key() == Qt::Key_Down;
    if (UseOf(key) != kuModifier && !isUpOrDown && property(CameUp).toBool()) {
        setProperty(CameUp, false);
        const QModelIndex here = currentIndex();
        const bool isLast = FTypedCell.row() == here.row() && FTypedCell != here; // it may be a telephone number
        const QModelIndex figure = isLast ? QModelIndex(FTypedCell) : CellToFill(here);
        if (UseOf(key) == kuText && key.text().front().isDigit() && IsNamedByLetters(*FModel, here) &&
            figure.isValid() && (isLast || HoldsNumbers(*FModel, figure.column()))) {
            setCurrentIndex(figure);
            LeaveNewFor(*this, figure);
        }
    }
    const QModelIndex above = UseOf(key) == kuModifier ? QModelIndex() : QModelIndex(std::exchange(FLedUp, {}));
    if (above.isValid() && above == currentIndex() && (key.key() == Qt::Key_Backtab || key.key() == Qt::Key_Left))
        return true; // he would go to where he is
    if (FBack.isValid() && key.key() == Qt::Key_Down)
        return true;
    if (UseOf(key) != kuModifier)
        FBack = QModelIndex();
    if (IsHalfTyped()) { // another one
        FLeft = QModelIndex();
        LeaveNewFor(*this, {});
        FOwnRow = DataSet()->Bookmark();
    }
    const bool goesUp = key.key() == Qt::Key_Up || key.key() == Qt::Key_Escape;
    if (!IsNewAndEmpty(DataSet()) || !IsLed() || !FTypedDown.StaysBelow() ||
        FTypedDown.Column != CurrentColumnIndex() || UseOf(key) == kuModifier || goesUp)
        return false;
    return BeginRow() && key.key() == Qt::Key_Backtab;
}

bool TDBGridMT::GiveUpTyping()
{
    return FCells->GiveUp();
}

void TDBGridMT::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint)
{
    const auto *const line = qobject_cast<const QLineEdit *>(editor);
    const bool isGivenUp = hint == QAbstractItemDelegate::RevertModelCache && line && line->isModified();
    setProperty(GivenUp, isGivenUp ? line->text().trimmed() : QString());
    const QString row = DataSet() ? DataSet()->Bookmark() : QString(); // from which it may lead on
    const QModelIndex cell = std::exchange(FEdited, {});
    const bool isTyped = hint != QAbstractItemDelegate::RevertModelCache && FCells->HasTyped();
    FTypedCell = isTyped ? cell : QModelIndex();
    if (FTypedCell.isValid() && cell.row() == currentIndex().row() && IsNewAndEmpty(DataSet()))
        if (TField *const field = FModel->FieldAt(cell.column())) // he has typed what it begins with
            TApplication::Safely([field] { field->SetValue(field->Value()); });
    QTableView::closeEditor(editor, hint);
    if (hint == QAbstractItemDelegate::RevertModelCache)
        FGivenUp.start();
    else
        FTypedRows += {row, row + u'|' + QString::number(cell.column())};
}

/// Behind the last row there is nothing to type into: the next figure must not replace the one just typed.
void TDBGridMT::EndTyping()
{
    FEnded = currentIndex();
    FRefusal.End();
    TApplication::Safely([this] {
        DataSet()->CheckBrowseMode(); // the sums below are right
        FRefusal.Begin(*this, NoRowFollows());
    });
}

void TDBGridMT::LeaveCellBy(QKeyEvent &arrow)
{
    if (arrow.key() == Qt::Key_Down && WaitsForRow())
        return;
    const QScopedValueRollback fromCell(FFromCell, true);
    const QPersistentModelIndex cell = currentIndex();
    const TTypedDown typed = TypedDown();
    if (arrow.key() == Qt::Key_Right)
        GoAlong(cell.column());
    QCoreApplication::sendEvent(this, &arrow);
    if (arrow.key() == Qt::Key_Down)
        LedBy(typed);
    if (cell == currentIndex() && state() != EditingState)
        EndTyping();
    FCameTyping = currentIndex();
    FTypesDown |= cell.isValid() && cell.row() != currentIndex().row() && cell.column() == currentIndex().column();
}

QModelIndex TDBGridMT::RowBeside(const QModelIndex &row, int step, bool byArrow) const
{
    // By an arrow he may come to mend the figure that has struck one out, by Enter to type another one beside it.
    const auto isMended = [&](const QModelIndex &next) {
        return FTypedRows.contains(DataSet()->BookmarkAt(FModel->PlaceOf(next))) &&
               (byArrow || !FTypedRows.contains(TypedCell(*FModel, next)));
    };
    const auto isPassed = [&](const QModelIndex &next) {
        return FModel->IsHeading(next) ||
               (PassesStruckOut && next.isValid() && FModel->CellParams(next).StrikeOut && !isMended(next));
    };
    QModelIndex next = row.siblingAtRow(row.row() + step);
    while (isPassed(next))
        next = next.siblingAtRow(next.row() + step);
    return next;
}

void TDBGridMT::AddItem()
{
    setFocus();
    if (DataSet()->State() != dsInsert || DataSet()->Modified())
        DataSet()->Append();
    if (BeginRow())
        edit(currentIndex(), AllEditTriggers, nullptr);
}

void TDBGridMT::PassSubject()
{
    const QModelIndex cell = currentIndex();
    if (cell.isValid() && DataSet()->State() != dsInsert && !FModel->Column(cell.column()).SideButtons.empty())
        BeginRow();
}

bool TDBGridMT::BeginRow()
{
    FRefusal.End();
    const QModelIndex first = CellToFill(currentIndex());
    FTypesDown = false;
    if (first.isValid())
        setCurrentIndex(first);
    return first.isValid();
}

void TDBGridMT::TypeOn()
{
    TypesOn(*FModel);
    FTypesDown = false;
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

bool TDBGridMT::edit(const QModelIndex &index, EditTrigger trigger, QEvent *event)
{
    // Check boxes need no editor.
    if (!index.isValid() || FModel->IsCheck(index.column()))
        return false;
    const bool wasEditing = state() == EditingState;
    if (!QTableView::edit(index, trigger, event))
        return false;
    FEdited = index;
    auto *const line = qobject_cast<QLineEdit *>(indexWidget(index));
    if (line && !wasEditing && !FModel->Column(index.column()).InTable.AutoSelect && trigger != AnyKeyPressed)
        line->end(false);
    return true;
}

QList<int> TDBGridMT::ReadingOrder() const
{
    QList<int> columns;
    for (int line = 0; line < FModel->RecordLines(); ++line)
        for (int place = 0; place < FTitles->count(); ++place)
            if (const int top = FTitles->logicalIndex(place);
                !isColumnHidden(top) && line < FModel->StackOf(top).size())
                columns += FModel->StackOf(top)[line];
    return columns;
}

/// The next cell of that row that can be edited, from that place in the order of reading; none behind the last one.
QModelIndex TDBGridMT::CellIn(const QModelIndex &row, int from, int step) const
{
    const QList<int> columns = ReadingOrder();
    for (int place = from; place >= 0 && place < columns.size(); place += step)
        if (const QModelIndex cell = row.siblingAtColumn(columns[place]); cell.flags().testFlag(Qt::ItemIsEditable))
            return cell;
    return {};
}

bool TDBGridMT::FinishCell()
{
    return FCells->Finish();
}

void TDBGridMT::PassCell(const QPersistentModelIndex &cell)
{
    const QModelIndex next = CellIn(cell, int(ReadingOrder().indexOf(cell.column())) + 1, 1);
    if (!next.isValid() || cell != currentIndex() || TypesDown() || !FCells->Finish())
        return;
    setCurrentIndex(next);
    FTypesDown = false; // he goes along the row
}

/// Where whoever comes to a row begins to type: ticks can wait, and what a row is about, chosen from a register, is
/// replaced only by who goes there himself.
QModelIndex TDBGridMT::CellToFill(const QModelIndex &row) const
{
    if (const QModelIndex named = row.siblingAtColumn(ColumnIndexOfField(property("beginsWith").toString()));
        named.flags().testFlag(Qt::ItemIsEditable))
        return named;
    const bool isNew = DataSet()->State() == dsInsert;
    const auto waits = [&](int column) {
        return FModel->IsCheck(column) || (!isNew && !FModel->Column(column).SideButtons.empty());
    };
    const QModelIndex first = CellIn(row, 0, 1);
    QModelIndex cell = first;
    while (cell.isValid() && waits(cell.column()))
        cell = CellIn(row, int(ReadingOrder().indexOf(cell.column())) + 1, 1);
    return cell.isValid() ? cell : first;
}

/// No number is typed on a tick with which a row begins: that one means the cell that is filled in.
QModelIndex TDBGridMT::CellMeant(const QModelIndex &cell) const
{
    const bool isFirst = FModel->IsCheck(cell.column()) && cell == CellIn(cell, 0, 1);
    const QModelIndex meant = isFirst ? CellToFill(cell) : QModelIndex();
    const TField *const field = meant.isValid() ? FModel->FieldAt(meant.column()) : nullptr;
    return field && field->IsNumeric() ? meant : cell;
}

/// Something is left to be filled in there, as the fields say that "waitsFor" names; in most tables always.
static bool Waits(const TDBGridMT &table, const QModelIndex &row)
{
    const QStringList fields = table.property("waitsFor").toStringList();
    const TDataSet &rows = *table.DataSet();
    return fields.isEmpty() || std::ranges::any_of(fields, [&](const QString &name) {
               return ToDecimal(rows.ValueAt(table.Model()->PlaceOf(row), rows[name])).value_or(0) > 0;
           });
}

/// Enter passes over what can wait, as in cards.
QModelIndex TDBGridMT::CellBeside(int step) const
{
    const QList<int> columns = ReadingOrder();
    const auto cellIn = [&](const QModelIndex &row, int from) {
        QModelIndex cell = CellIn(row, from, step);
        const auto canWait = [this](int column) { return FModel->IsCheck(column) || FModel->Column(column).CanWait; };
        // Tab leads to those that can wait, but for ticks of which this is said: they are seldom put there.
        const auto isPassed = [&](int column) {
            return canWait(column) && (FByEnter || (FModel->IsCheck(column) && FModel->Column(column).CanWait));
        };
        while (cell.isValid() && isPassed(cell.column()))
            cell = CellIn(row, int(columns.indexOf(cell.column())) + step, step);
        return cell;
    };
    const bool accepts = FByEnter && step > 0 && DataSet()->State() != dsInsert;
    const QModelIndex now = accepts ? CellMeant(currentIndex()) : currentIndex();
    QModelIndex cell = cellIn(now, int(columns.indexOf(now.column())) + step);
    // Also where a row is closed for the next one, and then comes the next row.
    const QStringList followed = Followed(*this);
    const qsizetype place = step > 0 ? followed.indexOf(GetCurrentFieldName()) : -1;
    if (place >= 0)
        cell =
            place + 1 < followed.size() ? now.siblingAtColumn(ColumnIndexOfField(followed[place + 1])) : QModelIndex();
    const bool isDown = FByEnter && TypesDown();
    const bool isSeen = cell.isValid() && viewport()->rect().intersects(visualRect(cell));
    if (IsJustTyped(*FModel) && (isDown || (FByEnter && step > 0 && !isSeen))) // another new one follows
        return {};
    if (!isDown && (cell.isValid() || (step > 0 && IsJustTyped(*FModel)))) // the same, or nothing
        return cell;
    QModelIndex row = RowBeside(now, step);
    for (QModelIndex next = row; next.isValid(); next = RowBeside(next, step))
        if (Waits(*this, next)) {
            row = next;
            break;
        }
    const int end = step > 0 ? 0 : int(columns.size()) - 1;
    int begun = BegunColumn();
    if (begun < 0 && !FByEnter && FPassed.isValid()) // over all of it
        begun = FPassed.column();
    else if (begun < 0)
        begun = (isDown || place >= 0) && !FEntered.isValid() ? now.column() : FEntered.column();
    const bool isBegun = isDown || (step > 0 && begun >= 0); // the next row begins where this one did
    const QModelIndex first = isBegun ? row.siblingAtColumn(begun) : cellIn(row, end); // as in a spreadsheet
    return first.isValid() ? first : CellIn(row, end, step);                           // nothing but ticks
}

bool TDBGridMT::TakesFocus(int column) const
{
    return FModel->Column(column).InTable.Focusing && !isColumnHidden(FModel->TopOf(column));
}

/// On the same line of the record, where there is one. Who is typing a row goes back to what he can mend.
QModelIndex TDBGridMT::CellAside(int step) const
{
    const QModelIndex now = currentIndex();
    const bool types = HasBegunRow();
    if (step < 0 && types && IsWhereLed() && FTypedCell.isValid() && FTypedCell.row() == now.row())
        return FTypedCell; // from which Enter has led him on
    const qsizetype line = FModel->StackOf(now.column()).indexOf(now.column());
    for (int place = FTitles->visualIndex(FModel->TopOf(now.column())) + step; place >= 0 && place < FTitles->count();
         place += step) {
        const int top = FTitles->logicalIndex(place);
        const QList<int> &stack = FModel->StackOf(top);
        const QModelIndex cell = now.siblingAtColumn(stack.value(line, stack.last()));
        if (!isColumnHidden(top) && TakesFocus(cell.column()) && (!types || cell.flags().testFlag(Qt::ItemIsEditable)))
            return cell;
    }
    return now;
}

/// The next line of the record, or the nearest one of the next record.
QModelIndex TDBGridMT::CellBelow(int step) const
{
    const QModelIndex now = currentIndex();
    const QList<int> &stack = FModel->StackOf(now.column());
    // Who types goes on to what can be typed.
    const bool types = now.flags().testFlag(Qt::ItemIsEditable) || now == FCameTyping;
    const auto isStop = [&](const QModelIndex &row, int column) {
        return TakesFocus(column) && (!types || row.siblingAtColumn(column).flags().testFlag(Qt::ItemIsEditable));
    };
    const auto from = [&](const QModelIndex &row, qsizetype line) {
        while (line >= 0 && line < stack.size() && !isStop(row, stack[line]))
            line += step;
        return row.siblingAtColumn(stack.value(line, -1));
    };
    if (const QModelIndex cell = from(now, stack.indexOf(now.column()) + step);
        cell.isValid() && !FModel->IsHeading(now))
        return cell;
    const QModelIndex next = now.siblingAtRow(now.row() + step), cell = from(next, step > 0 ? 0 : stack.size() - 1);
    return cell.isValid() ? cell : next;
}

bool TDBGridMT::GoesByCells() const
{
    return !IsRowSelect() && CellIn(currentIndex(), 0, 1).isValid();
}

/// Tab goes from cell to cell: behind the last one of a row to the next row, which may be a new one.
QModelIndex TDBGridMT::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers)
{
    const QModelIndex now = currentIndex();
    if (!IsRowSelect() && now.isValid() && (action == MoveLeft || action == MoveRight))
        return CellAside(action == MoveRight ? 1 : -1);
    const bool isUpOrDown = action == MoveUp || action == MoveDown;
    // As from record to record of a card: in the column where he has begun this row.
    const bool isFar = modifiers.testFlag(Qt::ControlModifier);
    const int begun = isFar ? FirstColumn() : FFromCell ? -1 : action == MoveDown ? ColumnBelow() : ColumnAbove();
    if (!IsRowSelect() && isUpOrDown && begun >= 0 && (isFar || begun != now.column()))
        if (const QModelIndex row = RowBeside(now, action == MoveDown ? 1 : -1); row.isValid()) {
            FLedUp = action == MoveUp && !isFar ? row.siblingAtColumn(begun) : QModelIndex();
            return row.siblingAtColumn(begun);
        }
    if (!IsRowSelect() && now.isValid() && FModel->RecordLines() > 1 && isUpOrDown)
        return CellBelow(action == MoveDown ? 1 : -1);
    if ((FFromCell || PassesStruckOut) && isUpOrDown) {
        const int step = action == MoveDown ? 1 : -1;
        const QModelIndex row = RowBeside(now, step, true);
        return row.isValid() ? row : now.siblingAtRow(now.row() + step); // the heading of a closed group takes nothing
    }
    if ((action != MoveNext && action != MovePrevious) || !GoesByCells()) {
        // The table itself knows only of the columns on top.
        if (now.isValid() && FModel->TopOf(now.column()) != now.column())
            selectionModel()->setCurrentIndex(now.siblingAtColumn(FModel->TopOf(now.column())),
                                              QItemSelectionModel::NoUpdate);
        // Where rows are chosen, the first and the last one are not those of the columns.
        const bool isEnd = IsRowSelect() && (action == MoveHome || action == MoveEnd);
        return QTableView::moveCursor(action, isEnd ? modifiers | Qt::ControlModifier : modifiers);
    }
    const int step = action == MoveNext ? 1 : -1;
    const QModelIndex cell = CellBeside(step);
    // Whoever has typed in this row and goes back means another value of it.
    const bool staysInRow =
        step > 0 ? property("tabStays").toBool() : cell.isValid() && (DataSet()->Modified() || IsJustTyped(*FModel));
    if (!FByEnter && cell.row() != now.row() && staysInRow) {
        FRefusal.Begin(*this, QStringLiteral("W tym wierszu nic więcej się nie wypełnia."), step > 0);
        return {};
    }
    if (const bool isTabbed = !FByEnter && cell.row() == now.row(); step > 0) // who goes back only mends something
        isTabbed ? GoAlong(now.column()) : EnterAlong(now.column());
    else if (isTabbed && HoldsNothing(*FModel, now))
        FToFill = now;
    if (!FByEnter && step > 0 && cell.row() != now.row()) // from one row to the next
        FTypesDown = RowBeside(cell, 1).isValid();
    else if (FByEnter || BegunColumn() >= 0 || HasBegunRow())
        FTypesDown = FByEnter && TypesDown();
    FMeansDown &= FTypesDown || BegunColumn() >= 0; // Enter ends such a row, too
    if (cell.isValid() || step < 0 || !CanAppend())
        return cell;
    bool isAdded = false;
    TApplication::Safely([&] { DataSet()->Append(), isAdded = true; });
    if (!isAdded) {
        const QModelIndex empty = EmptyRequiredCell(*FModel, currentIndex());
        return empty.isValid() ? empty : currentIndex();
    }
    return DataSet()->State() == dsInsert ? CellIn(currentIndex(), 0, 1) : QModelIndex();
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

bool TDBGridMT::KeyInCells(QKeyEvent *event)
{
    TDataSet *const dataSet = DataSet();
    const bool canAppend = dataSet->CanModify() && !DisableDownKeyAppend;
    const QModelIndex cell = currentIndex(), beside = std::exchange(FBesideNew, {});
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
        if (IsPlainEnter(*event) && IsBesideMended(*this)) // that one is right
            return LeadOn(*this);
        const QScopedValueRollback byEnter(FByEnter, true);
        // It confirms a cell and leads on as Tab does, behind the table to what follows in the form, and never presses
        // the window's button.
        const bool staysHere = GoesByCells() && (CellBeside(1).isValid() || CanAppend());
        if (IsPlainEnter(*event) && !staysHere)
            dataSet->CheckBrowseMode(); // the sums beside the table are right before he goes on
        if (IsPlainEnter(*event) && !staysHere && property("enterStays").toBool()) {
            Refuse();
            return true;
        }
        if (!IsPlainEnter(*event) || !cell.isValid() || (!staysHere && EnterLeadsOn(this)))
            return false;
        if (!staysHere && TypesDown() && FEnded != cell) { // as behind a typed value: he counts his rows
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
        const TTypedDown typed = IsLed() ? FTypedDown : TTypedDown{-1, 0};
        const QModelIndex above = RowBeside(cell, -1, true);
        LeaveNewFor(*this, typed.Column < 0 && typed.Rows > 1 ? above : QModelIndex());
        const QString row = above.isValid() ? dataSet->BookmarkAt(FModel->PlaceOf(above)) : QString();
        dataSet->Cancel();
        if (above.isValid())
            dataSet->GotoBookmark(row);
        setProperty(CameUp, above.isValid());
        if (typed.StaysBelow() || (typed.Column >= 0 && typed.Rows == 0)) { // he goes on so
            setCurrentIndex(currentIndex().siblingAtColumn(typed.Column));
            FTypesDown = true;
        } else if (typed.IsAlong) { // Enter ends the row that he mends, as it has ended it before
            FTabbed = currentIndex();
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
            FGivenUp.invalidate();
            return true;
        }
        if (!dataSet->IsEditing() || (property("windowAsks").toBool() && !IsNewAndEmpty(dataSet)))
            return false;
        if (const bool wasNew = dataSet->State() == dsInsert; dataSet->Cancel(), wasNew) {
            BeginRow(); // the neighbour's
            FBesideNew = currentIndex();
        }
        return true;
    default:
        // The first row is there for whoever begins to type, and a new one for who types on behind Escape.
        if (canAppend && (dataSet->IsEmpty() || (beside.isValid() && beside == cell)) &&
            (event->key() == Qt::Key_F2 || UseOf(*event) == kuText)) {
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
    const bool isBack = std::exchange(FLooksAway, false) && event->reason() == Qt::ActiveWindowFocusReason;
    if (isChosen || isBack || IsRowSelect() || !DataSet() || currentIndex().flags().testFlag(Qt::ItemIsEditable) ||
        (FChosen.isValid() && FChosen == currentIndex()))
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
    FLooksAway = event->reason() == Qt::ActiveWindowFocusReason;
}
