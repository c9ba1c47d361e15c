// How the table leads on who types into it: along a row, down a column, and back to where he was before he mended
// something.

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TField.h"

#include "TApplication.h"
#include "TCellDelegate.h"
#include "TFormView.h"
#include "TSwiftHands.h"
#include "TTypedPath.h"
#include "TViewSearch.h"
#include "TypedRow.h"

void TDBGridMT::TellGivenUp()
{
    if (const QString text = std::exchange(FPath->GivenUpText, {}); !text.isEmpty())
        TellUnplaced(*this, text);
}

/// It says what the row is about, and no figure is another name for that.
static bool IsNamedByLetters(const TDataSetModel &model, const QModelIndex &cell)
{
    const TElementProps &props = model.Column(cell.column());
    const QString name = cell.data().toString();
    const bool isChosen = !props.SideButtons.empty() || props.Edit == ekLookup || !props.Choices.isEmpty();
    return isChosen && !name.isEmpty() && !name.front().isDigit();
}

bool TDBGridMT::IsForAnotherRow(const QModelIndex &cell) const
{
    const bool isName = cell.isValid() && !HoldsNumbers(*FModel, cell.column()) &&
                        (cell == CellIn(cell, 0, 1) || IsNamedByLetters(*FModel, cell));
    return cell.isValid() && (FPath->BesideNew == cell || (FPath->IsUnasked && isName));
}

bool TDBGridMT::IsHalfTyped() const
{
    return DataSet() && (DataSet()->State() == dsInsert || IsJustTyped(*FModel));
}

bool TDBGridMT::HasBegunRow() const
{
    return DataSet()->Modified() || IsHalfTyped();
}

bool TDBGridMT::HasTypedIn(const QModelIndex &cell) const
{
    return FPath->TypedCells.contains({DataSet()->BookmarkAt(FModel->PlaceOf(cell)), cell.column()});
}

bool TDBGridMT::IsBesideMended() const
{
    return FPath->BesideMended.isValid() && FPath->BesideMended == currentIndex();
}

bool TDBGridMT::IsWhereLed() const
{
    return DataSet() && FPath->LedTo == std::pair(DataSet()->Bookmark(), currentIndex().column());
}

bool TDBGridMT::GoesDown() const
{
    return IsWhereLed() && BegunColumn() < 0 && !FPath->TypedDown.IsAlong && TypesDown();
}

bool TDBGridMT::GoesAlong() const
{
    return !Paper.Followed.isEmpty() && IsWhereLed() && !TypesDown() && FPath->CameTyping != currentIndex();
}

bool TDBGridMT::HasJustGivenUp() const
{
    return FPath->GivenUp.isValid() && !FPath->GivenUp.hasExpired(1000);
}

bool TDBGridMT::IsLed() const
{
    return state() != EditingState && IsWhereLed();
}

TDBGridMT::TTypedDown TDBGridMT::TypedDown() const
{
    const bool isTyping = state() == EditingState || FPath->FromCell;
    if (IsWhereLed() && !isTyping)
        return FPath->TypedDown;
    const int column = IsJustTyped(*FModel) ? -1 : CurrentColumnIndex();
    const bool goesOn = isTyping && IsWhereLed() && column == FPath->TypedDown.Column;
    const bool isAlong = BegunColumn() >= 0 || FPath->TypedDown.IsAlong; // a row may lack the others
    return {column, goesOn ? FPath->TypedDown.Rows + 1 : isTyping ? 1 : std::min(FPath->TypedDown.Rows, 1), isAlong};
}

void TDBGridMT::LedBy(TTypedDown typed)
{
    ComeBack();
    if (typed.StaysBelow() && IsNewAndEmpty(DataSet()))
        setCurrentIndex(currentIndex().siblingAtColumn(typed.Column));
    FPath->TypedDown = typed;
    FPath->LedTo = {DataSet()->Bookmark(), currentIndex().column()};
}

void TDBGridMT::TypeOn()
{
    TypesOn(*FModel);
    FPath->TypesDown = false;
}

void TDBGridMT::GoOnAlong()
{
    FPath->TypesDown = FPath->MeansDown = false;
}

void TDBGridMT::TypeDown(bool fromAbove)
{
    FPath->MeansDown = true;
    FPath->TypesDown = fromAbove || RowBeside(currentIndex(), 1).isValid();
    FPath->Tabbed = FPath->Passed = FPath->Entered = QModelIndex();
    FPath->TypedDown.IsAlong = false;
}

void TDBGridMT::GoOnDown()
{
    FPath->IsUnasked = false; // he means the same of this one
    if (FPath->MeansDown)
        TypeDown();
}

void TDBGridMT::GoAlong(int column)
{
    if (BegunColumn() >= 0)
        return;
    // The last row may have been typed along, too.
    const bool isLed = FPath->TypedDown.IsAlong && FPath->LedTo == std::pair(DataSet()->Bookmark(), column);
    if (isLed || HasBegunRow()) {
        FPath->Tabbed = currentIndex().siblingAtColumn(column);
        return;
    }
    const QModelIndex first =
        FPath->Passed.isValid() ? QModelIndex(FPath->Passed) : currentIndex().siblingAtColumn(column);
    TypeDown();
    FPath->Passed = first;
}

void TDBGridMT::EnterAlong(int column)
{
    if (!FPath->Entered.isValid())
        FPath->Entered = currentIndex().siblingAtColumn(column);
}

int TDBGridMT::BegunColumn() const
{
    return FPath->Tabbed.isValid() && FPath->Tabbed.row() == currentIndex().row() ? FPath->Tabbed.column() : -1;
}

int TDBGridMT::FirstColumn() const
{
    return BegunColumn() >= 0 ? BegunColumn() : FPath->Entered.column();
}

int TDBGridMT::ColumnBelow() const
{
    return FPath->Entered.isValid() && BegunColumn() < 0 && HasBegunRow() ? FPath->Entered.column()
                                                                          : CurrentColumnIndex();
}

/// Enter has led him on from a figure, and he sees one above that is wrong.
int TDBGridMT::ColumnAbove() const
{
    const bool isTyped = IsHalfTyped() && FPath->TypedCell.isValid() && FPath->TypedCell.row() == currentIndex().row();
    return isTyped && HoldsNumbers(*FModel, FPath->TypedCell.column()) ? FPath->TypedCell.column() : -1;
}

void TDBGridMT::LeaveCellBy(QKeyEvent &arrow)
{
    if (arrow.key() == Qt::Key_Down && WaitsForRow())
        return;
    const QScopedValueRollback fromCell(FPath->FromCell, true);
    const QPersistentModelIndex cell = currentIndex();
    const TTypedDown typed = TypedDown();
    if (arrow.key() == Qt::Key_Right)
        GoAlong(cell.column());
    QCoreApplication::sendEvent(this, &arrow);
    if (arrow.key() == Qt::Key_Down)
        LedBy(typed);
    if (cell == currentIndex() && state() != EditingState)
        EndTyping();
    FPath->CameTyping = currentIndex();
    FPath->TypesDown |=
        cell.isValid() && cell.row() != currentIndex().row() && cell.column() == currentIndex().column();
}

/// Behind the last row there is nothing to type into: the next figure must not replace the one just typed.
void TDBGridMT::EndTyping()
{
    FPath->Ended = currentIndex();
    FRefusal.End();
    TApplication::Safely([this] {
        DataSet()->CheckBrowseMode(); // the sums below are right
        FRefusal.Begin(*this, NoRowFollows());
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

/// Where the second of the fields that follow each other is reckoned: the most that it can be in the current row.
static std::optional<TDecimal> MostReckoned(const TDBGridMT &table)
{
    const QString &field = table.Paper.FollowedUpTo;
    return field.isEmpty() ? std::nullopt : std::optional((*table.DataSet())[field]->AsDecimal());
}

/// Only the first figure was wrong, and he types on: such a whole number is by far too much for the second one.
static bool IsForWhereHeWas(const TDBGridMT &table, const QString &text)
{
    const auto typed = ParseNumber(text), most = MostReckoned(table);
    return typed && most && *typed == typed->Rounded(0) && *typed > *most * 2 + 1;
}

static QModelIndex ReckonedBeside(const TDBGridMT &table)
{
    const QStringList &followed = table.Paper.Followed;
    return MostReckoned(table) && table.GetCurrentFieldName() == followed.first()
               ? table.currentIndex().siblingAtColumn(table.ColumnIndexOfField(followed[1]))
               : QModelIndex();
}

bool TDBGridMT::LeadOn(QWidget &receiver)
{
    const bool isBeside = IsBesideMended();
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
    const QScopedValueRollback byEnter(FPath->ByEnter, true);
    const TTypedDown typed = TypedDown();
    const bool mends = isBeside || ((state() == EditingState || FPath->FromCell) && !IsHalfTyped() && !FillsColumn());
    const auto *const line = isBeside ? qobject_cast<const QLineEdit *>(&receiver) : nullptr;
    if (const QString text = line ? line->text() : QString(); IsForWhereHeWas(*this, text)) {
        GiveUpTyping();
        QLineEdit *const there = ComeBack(true) ? TypeIn(text) : nullptr;
        return there && LeadOn(*there);
    }
    const QPersistentModelIndex cell = currentIndex();
    const QPersistentModelIndex beside =
        mends && !isBeside && FPath->Left.isValid() ? ReckonedBeside(*this) : QModelIndex();
    const bool isGap = beside.isValid() && !HasTypedIn(cell);
    const bool hasTypedAll =
        FPath->HasLeftTyped && FPath->Left.column() == beside.column() && !RowBeside(FPath->Left, 1).isValid();
    constexpr quint32 hisOwn = 1; // behind a refused value keys of the program count, his go nowhere
    QKeyEvent tab(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier, hisOwn, 0, 0);
    QCoreApplication::sendEvent(&receiver, &tab);
    FPath->BesideMended = QModelIndex();
    const bool isTaken = currentIndex() != cell;
    if (beside.isValid() && !hasTypedAll && isTaken && (HasTypedIn(beside) || isGap)) {
        FPath->BesideMended = beside;
        setCurrentIndex(beside);
        return true;
    }
    const bool goesOn = mends && FPath->LeftNewFor.isValid();
    if (goesOn) {
        FPath->LeftNewFor = QModelIndex();
        const QPersistentModelIndex below = RowBeside(cell, 1);
        TApplication::Safely([this] { IsNewAndEmpty(DataSet()) ? void() : DataSet()->Append(); });
        BeginRow();
        FPath->BelowMended = below;
    }
    LedBy(goesOn ? TTypedDown{-1, 2} : ComeBack(mends) ? TTypedDown{-1, 0} : typed); // he may mend another one
    return true;
}

/// A price of the list, or the quantity with which a position begins. An empty column is typed down, and so are days.
static bool HoldsFigure(const TDataSetModel &model, const QModelIndex &cell)
{
    const TField *const field = cell.isValid() ? model.FieldAt(cell.column()) : nullptr;
    return field && field->IsNumeric() && HoldsNumbers(model, cell.column()) &&
           ToDecimal(cell.data(Qt::EditRole)).value_or(0) != 0;
}

bool TDBGridMT::IsGap(const QModelIndex &cell) const
{
    const QModelIndex below = RowBeside(cell, 1);
    return below.isValid() && below.row() != currentIndex().row() && HasTypedIn(below);
}

/// In other rows.
int TDBGridMT::CountTyped(int column) const
{
    return int(std::ranges::count_if(FPath->TypedCells, [&](const auto &cell) {
        return cell.second == column && cell.first != DataSet()->Bookmark();
    }));
}

/// Who has typed several rows without this column, to which Enter leads, doesn't come back to it from a value that he
/// mends.
bool TDBGridMT::TypesAlsoHere(const QModelIndex &mended) const
{
    return KnowsFigures() || BegunColumn() >= 0 || CountTyped(CurrentColumnIndex()) > 0 ||
           CountTyped(mended.column()) < 2;
}

void TDBGridMT::LeaveToMend(const QPersistentModelIndex &cell, bool hasTyped, bool goesDown)
{
    const bool isThrough = hasTyped && goesDown && !RowBeside(cell, 1).isValid();
    FPath->Left = isThrough ? QPersistentModelIndex() : cell;
    FPath->HasLeftTyped = hasTyped;
    FPath->HasLeftDown = goesDown;
}

bool TDBGridMT::PointTo(const QPersistentModelIndex &cell)
{
    const bool isHere = cell.isValid() && cell == currentIndex(), isLed = cell.isValid() && IsWhereLed();
    const bool goesAlong = isLed && GoesAlong(), mends = cell.isValid() && !isHere && (HasTypedIn(cell) || IsGap(cell));
    const bool skips = goesAlong && !mends && cell.column() == ColumnIndexOfField(Paper.Followed.first());
    const bool isBack =
        (goesAlong && isHere) || skips || (!Paper.Followed.isEmpty() && cell.isValid() && cell == FPath->Left);
    const bool typesNew = isLed && IsNewAndEmpty(DataSet()) && FPath->TypedDown.Column < 0 && FPath->TypedDown.Rows > 1;
    if (!isHere)
        FPath->LeftNewFor = mends && (typesNew || FPath->LeftNewFor.isValid()) ? cell : QPersistentModelIndex();
    const bool isOwn = IsHalfTyped() && !IsNewAndEmpty(DataSet()) && FPath->OwnRow == DataSet()->Bookmark();
    const bool isElsewhere = FPath->Left.isValid() && FPath->Left.row() != cell.row();
    if (const bool goesOn = isElsewhere && (isHere || mends) && !IsHalfTyped(); isBack || !goesOn) {
        const bool goesDown = mends && !isOwn && GoesDown() && cell.column() == CurrentColumnIndex();
        const bool leaves = goesDown || (mends && goesAlong) ||
                            (isOwn && (mends || (KnowsFigures() && HoldsFigure(*FModel, cell))) &&
                             TypesAlsoHere(cell) && cell.row() != currentIndex().row());
        const QModelIndex left = leaves && !isBack ? currentIndex() : QModelIndex();
        LeaveToMend(left, FPath->TypedCell == left, goesDown);
    }
    return isBack;
}

bool TDBGridMT::FillsColumn(bool isTaken)
{
    const int below = FModel->PlaceOf(RowBeside(currentIndex(), 1)), column = CurrentColumnIndex();
    // Behind a list of names their figures are typed.
    if (const TField *const figure = FModel->FieldAt(column);
        isTaken && FPath->LeftNewFor.isValid() && !HasTypedIn(currentIndex()) && below >= 0 && figure &&
        figure->IsNumeric() && ToDecimal(DataSet()->ValueAt(below, figure)).value_or(0) == 0) {
        TypeDown();
        return true;
    }
    if (FPath->HasLeftTyped || FPath->Left.column() != column || below < 0 || below == FModel->PlaceOf(FPath->Left))
        return false;
    const auto valueAt = [&](int place) {
        const QVariant value = DataSet()->ValueAt(place, FModel->FieldAt(column));
        return value.typeId() == QMetaType::QString ? value : QVariant::fromValue(ToDecimal(value).value_or(0));
    };
    const QVariant untyped = valueAt(FModel->PlaceOf(FPath->Left));
    if (valueAt(below) != untyped || (!isTaken && valueAt(FModel->PlaceOf(currentIndex())) != untyped))
        return false;
    TypeDown();
    return true;
}

bool TDBGridMT::ComeBack(bool hasMended)
{
    if (FPath->HasLeftDown && !hasMended) // an arrow leads to the row below, whatever was typed there
        FPath->Left = QModelIndex();
    if (!FPath->Left.isValid() || (FPath->Left.row() != currentIndex().row() && !hasMended))
        return false;
    const QStringList &followed = Paper.Followed;
    const QModelIndex left = std::exchange(FPath->Left, {});
    if (!followed.isEmpty() && FPath->HasLeftTyped && left.column() == ColumnIndexOfField(followed.last()) &&
        !RowBeside(left, 1).isValid())
        return false; // he has typed all rows, and now goes down a column
    setCurrentIndex(left);
    if (followed.isEmpty()) {
        FPath->HasLeftDown ? TypeDown() : TypeOn();
    } else {
        GoOnAlong();
        EnterAlong(ColumnIndexOfField(followed.first())); // with which the next row begins, too
    }
    if (std::exchange(FPath->HasLeftTyped, false) && FCells->Finish()) { // Enter has opened it, where it lay below
        constexpr quint32 hisOwn = 1; // behind a refused value keys of the program count
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, hisOwn, 0, 0);
        QCoreApplication::sendEvent(this, &enter);
    }
    FPath->Back = FPath->HasLeftDown ? QModelIndex() : currentIndex();
    return true;
}

bool TDBGridMT::WaitsAbove()
{
    if (!FPath->Left.isValid() || FPath->HasLeftDown || IsHalfTyped() || state() == EditingState || FPath->FromCell)
        return false;
    HoldTyping(QStringLiteral("Wskaż wiersz, który trzeba poprawić."));
    return true;
}

bool TDBGridMT::HasDeleted()
{
    FPath->TypedRows.clear();
    return ComeBack(true);
}

/// Several values were wrong, one below the other. A name that follows begins the new row.
void TDBGridMT::MendBelow(const QModelIndex &cell)
{
    if (!cell.isValid() || KnowsFigures() || !IsNewAndEmpty(DataSet()) || cell.row() == currentIndex().row() ||
        !IsNamedByLetters(*FModel, cell.siblingAtColumn(CurrentColumnIndex())))
        return;
    const QPersistentModelIndex mended = cell;
    DataSet()->Cancel();
    setCurrentIndex(mended);
    TypeDown();
    FPath->LeftNewFor = mended;
}

/// From an empty new row: a figure is no other name for what the row above is about.
void TDBGridMT::MendAbove()
{
    const QModelIndex here = currentIndex(), typed = FPath->TypedCell;
    const bool isLast = typed.row() == here.row() && typed != here; // it may be a telephone number
    int amount = -1;
    for (const QString &name : Paper.Amounts)
        amount = amount < 0 ? ColumnIndexOfField(name) : amount;
    const QModelIndex figure = isLast ? typed : amount >= 0 ? here.siblingAtColumn(amount) : CellToFill(here);
    if (!IsNamedByLetters(*FModel, here) || !figure.isValid() || !(isLast || HoldsNumbers(*FModel, figure.column())))
        return;
    setCurrentIndex(figure);
    FPath->LeftNewFor = figure;
}

bool TDBGridMT::BeginsBelow(const QKeyEvent &key)
{
    if (UseOf(key) != kuModifier && key.key() != Qt::Key_Escape && !IsCommand(key.key(), key.modifiers()))
        FPath->GivenUpText.clear(); // he goes on, and knows
    const bool isFigure = UseOf(key) == kuText && key.text().front().isDigit();
    if (const QModelIndex below = FPath->BelowMended; UseOf(key) != kuModifier) {
        FPath->BelowMended = QModelIndex();
        if (isFigure)
            MendBelow(below);
    }
    const bool isUpOrDown = key.key() == Qt::Key_Up || key.key() == Qt::Key_Down;
    if (UseOf(key) != kuModifier && !isUpOrDown && std::exchange(FPath->CameUp, false) && isFigure)
        MendAbove();
    const QModelIndex above = UseOf(key) == kuModifier ? QModelIndex() : QModelIndex(std::exchange(FPath->LedUp, {}));
    if (above.isValid() && above == currentIndex() && (key.key() == Qt::Key_Backtab || key.key() == Qt::Key_Left))
        return true; // he would go to where he is
    if (FPath->Back.isValid() && FPath->Back == currentIndex() && key.key() == Qt::Key_Down)
        return true;
    if (UseOf(key) != kuModifier)
        FPath->Back = QModelIndex();
    if (IsHalfTyped()) { // another one
        FPath->Left = FPath->LeftNewFor = QModelIndex();
        FPath->OwnRow = DataSet()->Bookmark();
    }
    const bool goesUp = key.key() == Qt::Key_Up || key.key() == Qt::Key_Escape;
    if (!IsNewAndEmpty(DataSet()) || !IsLed() || !FPath->TypedDown.StaysBelow() ||
        FPath->TypedDown.Column != CurrentColumnIndex() || UseOf(key) == kuModifier || goesUp)
        return false;
    return BeginRow() && key.key() == Qt::Key_Backtab;
}
