#include "G_PositionKeys.h"

#include "G_OppoZmpo.h"
#include "documents/engine/C_SubOperPozycje.h"
#include "documents/stock/D_OperDelta.h"
#include "documents/values/C_PositionFields.h"
#include "documents/values/C_PositionValues.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TViewSearch.h"
#include "platform/forms/TypedRow.h"

static const TSetting<bool> GoodsAreChosenInWindow("", "WyborModalnyTowaruWPoz", false);

/// What has been typed into the cell's editor; empty when it was only opened.
static QString TypedIn(const QWidget *editor)
{
    const auto *const line = qobject_cast<const QLineEdit *>(editor);
    return line && line->isModified() ? line->text().trimmed() : QString();
}

static const QStringList Doubtful{"ilosc", "cenanet", "cenabrt", "rabat"};

/// Above that a figure is hardly one, in percent.
constexpr int HighestDiscount = 30;

static void GiveUpTyping(TGridList &grid)
{
    grid.GiveUpTyping();
    grid.setFocus(); // after a message the editor has none to hand back
}

TPositionKeys::TPositionKeys(TGridList &grid, TGUI_EOppoZmpo &position) : FGrid(grid), FPosition(position)
{
    qApp->installEventFilter(this); // the editors of cells come and go, and others listen to them too
    grid.Paper.Amounts = {"iloscjest", "ilosc"};
    grid.AfterPaste = [this] {
        FIsPasted = true;
        FIsBeside = false;
    };
    if (position.Kind().Partner != dpNone)
        FDoubts = Doubtful;
    else
        FOnPaper = {{"cenanet", -1}, {"cenabrt", -1}, {"rabat", -1}};
}

TDataSet &TPositionKeys::Rows() const
{
    return *FGrid.DataSet();
}

QString TPositionKeys::Figure(const QString &column) const
{
    return FPosition.Value("GUID") + column;
}

bool TPositionKeys::IsIn(const QString &column) const
{
    return FGrid.GetCurrentFieldName().compare(column, Qt::CaseInsensitive) == 0;
}

bool TPositionKeys::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress && watched == FGrid.viewport()) {
        FHasOpened = FIsPasted = false;
        FJustTyped = QModelIndex();
        FHasPointed = true; // the cell that he leaves by it is still to be taken
        FIsBeside = !FGrid.indexAt(static_cast<QMouseEvent *>(event)->position().toPoint()).isValid();
        FGrid.PassesStruckOut = false;
    }
    if (event->type() == QEvent::MouseButtonPress && FGrid.isAncestorOf(qobject_cast<QWidget *>(watched)))
        FBegun = {}; // he chooses himself what he replaces
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::ShortcutOverride)
        return false;
    QWidget *const focus = FGrid.window()->focusWidget();
    const bool isInCell = FGrid.viewport()->isAncestorOf(focus); // the filter row is typed in for itself
    if (event->type() == QEvent::ShortcutOverride) {
        const auto &key = *static_cast<QKeyEvent *>(event);
        const bool isCommand = UseOf(key) == kuOther || key.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
        if (watched == focus && isInCell && FGrid.DataSet() && isCommand && UseOf(key) != kuModifier)
            FBegun = {TypedIn(focus), FGrid.CurrentColumnIndex(), Rows().RecNo(),
                      key.modifiers().testFlag(Qt::ControlModifier)};
        // The same key leads to a substitute, which nobody wants right behind a figure.
        const bool takesBack = watched == &FGrid && key.matches(QKeySequence::Undo) && HasJustTyped();
        event->setAccepted(event->isAccepted() || takesBack);
        return takesBack;
    }
    if (watched != focus || (focus != &FGrid && !isInCell) || FGrid.ReadOnly() || !FGrid.DataSet() ||
        FGrid.Search().IsOn())
        return false;
    auto &key = *static_cast<QKeyEvent *>(event);
    const bool isBeside = UseOf(key) != kuModifier && std::exchange(FIsBeside, false);
    if (isBeside && UseOf(key) == kuText && key.key() != Qt::Key_Space && !FGrid.DisableDownKeyAppend &&
        !IsNewAndEmpty(&Rows()))
        NewPosition(); // also for a scanner
    if (focus == &FGrid && UseOf(key) == kuOther && FGrid.Holds(key))
        return true;
    return Pressed(key, focus == &FGrid ? nullptr : focus);
}

bool TPositionKeys::Pressed(QKeyEvent &key, QWidget *editor)
{
    if (key.matches(QKeySequence::Undo) && !editor && HasJustTyped()) {
        const bool isHere = FIsPasted || FJustTyped.row() == FGrid.currentIndex().row();
        if (FJustTyped.isValid())
            FGrid.setCurrentIndex(FJustTyped);
        if (isHere) // else it would take back the whole position
            TakeBack();
        return true;
    }
    if (UseOf(key) != kuModifier)
        BeginWherePointed();
    const TBegunFigure half = UseOf(key) == kuModifier ? FBegun : std::exchange(FBegun, {});
    if (UseOf(key) == kuOther)
        TellLost();
    if (UseOf(key) != kuModifier && std::exchange(FIsPasted, false) && IsPlainEnter(key) && !editor)
        return true; // a symbol that is pasted as a text needs it
    if (FGrid.BeginsBelow(key)) {
        FOthers.clear(); // he means the cell where he is
        return true;
    }
    if (GoesOnWith(half, key, editor))
        return true;
    FGrid.PassesStruckOut |= editor || IsPlainEnter(key);
    const QKeyCombination pressed = key.keyCombination();
    const auto *const line = qobject_cast<const QLineEdit *>(editor);
    const bool isBehind = line && line->isModified() && line->cursorPosition() == line->text().size();
    const bool isRight =
        pressed == QKeyCombination(Qt::Key_Right) &&
        (isBehind ? IsIn("ilosc") || IsIn("towrsymb") : !editor && IsIn("ilosc") && FGrid.IsHalfTyped());
    const bool onward = IsPlainEnter(key) || pressed == QKeyCombination(Qt::Key_Tab) || isRight;
    const bool down = pressed == QKeyCombination(Qt::Key_Down) && !qobject_cast<QComboBox *>(editor);
    if (pressed == (Qt::ALT | Qt::Key_Down) || (pressed == QKeyCombination(Qt::Key_F4) && IsIn("towrsymb")))
        return Dropped(editor);
    // In a new position Enter leads from the quantity to the price: only who looks knows that here it leads down.
    constexpr int look = 1000;
    const bool isBlind = FPassed.isValid() && !FPassed.hasExpired(look) && !editor;
    FPassed.invalidate();
    FHasOpened &= UseOf(key) == kuModifier || IsPlainEnter(key);
    const bool up = pressed == QKeyCombination(Qt::Key_Up) && !editor;
    QList<QPersistentModelIndex> others = up ? MeantByUp() : QList<QPersistentModelIndex>();
    QPersistentModelIndex mended, ledOn, justTyped;
    const auto done = qScopeGuard([&] { // with the cell that he leaves
        if (UseOf(key) != kuOther || ChangesText(key))
            return;
        FOthers = others;
        FMended = mended;
        FLedOn = ledOn;
        FJustTyped = justTyped;
        if (!IsPlainEnter(key) && key.key() != Qt::Key_Escape) { // he goes himself
            FDoubts.clear();
            FAnswered.clear();
        }
    });
    constexpr quint64 bounce = 70; // milliseconds; fingers are slower
    if (const quint64 taken = std::exchange(FTaken, 0);
        IsPlainEnter(key) && key.timestamp() > taken && key.timestamp() < taken + bounce)
        return true; // the same one
    if (isBlind && UseOf(key) == kuText && key.text().front().isDigit()) {
        FGrid.HoldTyping("Wskaż komórkę, którą trzeba poprawić.");
        return FGrid.Holds(key);
    }
    if (!key.text().isEmpty() && key.text().front().isPrint() && !(key.modifiers() & Qt::ControlModifier))
        return Typed(editor, key.text());
    if (pressed == QKeyCombination(Qt::Key_Left) && !editor && IsIn("ilosc") && FGrid.IsHalfTyped())
        return Step(-1); // to the goods, as by Shift+Tab
    // He comes back to it, as from the row below where there is one.
    if (up && FMended.isValid() && FMended.row() == FGrid.currentIndex().row()) {
        FGrid.setCurrentIndex(FMended);
        others.clear();
        return true;
    }
    if (pressed == QKeyCombination(Qt::Key_Insert)) {
        NewPosition();
        return true;
    }
    if (key.key() == Qt::Key_Escape && !editor && FPosition.HasGoods()) {
        if (!FGrid.HasJustGivenUp())
            FinishPosition(); // what was typed stays, and goes with the window alone
        return false;
    }
    if (key.key() == Qt::Key_Escape && !editor && Rows().State() == dsInsert) {
        const bool cameUnasked = !Rows().Modified() && (Rows().RecordCount() == 1 || FGrid.IsLed());
        Rows().Cancel();
        if (!cameUnasked && FPosition.HasGoods()) // what is typed next is no other name for the neighbour
            GoToQuantity();
        return !cameUnasked; // the first one goes with the window, and one that has followed by itself
    }
    if (!onward && !down && key.key() != Qt::Key_Backtab)
        return false;
    if ((editor && FGrid.Holds(key)) || (!editor && IsPlainEnter(key) && FGrid.WaitsAbove()))
        return true;
    if (TakesGoods(editor)) {
        FTaken = key.timestamp();
        return true;
    }

    if (down && !editor)
        FGrid.setCurrentIndex(FGrid.currentIndex().siblingAtColumn(FGrid.ColumnBelow()));
    const TDBGridMT::TTypedDown typed = FGrid.TypedDown();
    const bool mends = editor && IsPlainEnter(key) && !FGrid.IsHalfTyped() && !FGrid.FillsColumn(false);
    const bool isQuantity = IsIn("ilosc");
    const bool isCounted = isQuantity && (editor || Rows()["ilosc"]->AsDecimal() != 1); // with which it begins
    const QPersistentModelIndex now = FGrid.currentIndex();
    const bool isTyped = !TypedIn(editor).isEmpty();
    if (!TakeCell())
        return true;
    if (AskWhatIsMeant(&key)) {
        others = FOthers;
        mended = FMended;
        ledOn = FLedOn;
        FTaken = key.timestamp(); // it may have been a symbol
        return true;
    }
    if (isTyped)
        justTyped = now;
    const QVariant toMend = IsPlainEnter(key) ? NextToMend() : QVariant();
    const bool typesDown = FGrid.TypesDown() || !toMend.isNull();
    const int begun = FGrid.FirstColumn();
    const bool isTabbed = FGrid.BegunColumn() >= 0, byTab = key.key() == Qt::Key_Tab;
    if (key.key() == Qt::Key_Backtab) {
        Step(-1);
        if (!FGrid.HasBegunRow())
            FGrid.TypeDown();
    } else if (!FPosition.HasGoods() && IsPlainEnter(key) && IsIn("towrsymb"))
        Finished();
    else if (!FPosition.HasGoods() && Rows().State() == dsInsert)
        FGrid.FocusFieldColumn("towrsymb");
    else {
        const int from = FGrid.CurrentColumnIndex();
        const bool isNew = FGrid.IsHalfTyped();
        const QString end = FPosition.Kind().Partner == dpSupplier ? "cenanet" : "rabat";
        const bool isEnd = IsIn("iloscjest") || typesDown || (FHasPairs && IsIn(FEnd.isEmpty() ? end : FEnd));
        if (down || (IsPlainEnter(key) && isEnd) || !Step(1, isCounted)) {
            NextPosition(toMend);
            const TField *const first = FGrid.Model()->FieldAt(begun);
            if ((!down || FHasPairs) && (!typesDown || isTabbed || byTab) &&
                Rows().State() != dsInsert) // he goes along the rows
                first && (!isTabbed || first->FieldName().compare(u"towrsymb", Qt::CaseInsensitive) != 0)
                    ? FGrid.FocusFieldColumn(first->FieldName())
                    : GoToQuantity();
            if (isTabbed || byTab)
                FGrid.TypeDown(Rows().State() != dsInsert);
        } else if (!isNew) {
            if (!IsPlainEnter(key))
                FGrid.GoAlong(isTabbed ? begun : from);
            else if (FGrid.ColumnIndexOfField("towrsymb") != from) // which he has only passed
                FGrid.EnterAlong(from);
            if (mends && isQuantity && !FHasPairs && !FGrid.RowBeside(now, 1).isValid())
                mended = now;
        }
    }
    if (FHasOpened && isQuantity && FPosition.Kind().Partner != dpNone && !editor && !FGrid.IsHalfTyped())
        FPassed.start();
    const bool isBack = FGrid.ComeBack(mends);
    if (isBack && !down) {
        others = MeantBehind(now, begun >= 0 ? begun : now.column());
        mended = now;
    } else if (isQuantity && !isCounted && FGrid.IsHalfTyped())
        others = {now};
    // Who passes the price behind a quantity types along the rows.
    const bool isPassed = !editor && !typed.IsAlong && typed.Column >= 0 && typed.Column != now.column();
    if (editor || IsPlainEnter(key) || Rows().State() == dsInsert) // else he has only gone there
        FGrid.LedBy(isBack || isPassed ? TDBGridMT::TTypedDown{-1, 0} : typed);
    if (onward)
        ledOn = FGrid.currentIndex();
    return true;
}

void TPositionKeys::TellLost()
{
    if (!FLost.isEmpty())
        TellUnplaced(FGrid, std::exchange(FLost, {}));
}

/// He has looked up something between two digits. Where that has only taken over a quantity its cell is still open; a
/// price that was looked up there gives way to the next one.
bool TPositionKeys::GoesOnWith(const TBegunFigure &begun, QKeyEvent &key, const QWidget *editor)
{
    if (begun.Text.isEmpty() || UseOf(key) != kuText || !key.text().front().isDigit() || Rows().RecNo() != begun.Row ||
        FGrid.CurrentColumnIndex() != begun.Column || !HoldsNumbers(*FGrid.Model(), begun.Column))
        return false;
    const auto *const open = qobject_cast<const QLineEdit *>(editor);
    QVariant taken = begun.Text;
    const bool isTakenOver = open && open->selectedText() == open->text() && ConvertValue(taken, ftFMTBcd) &&
                             ToDecimal(taken) == Rows()[FGrid.GetCurrentFieldName()]->AsDecimal();
    if (editor && (!isTakenOver || begun.IsSaved || !(IsIn("ilosc") || IsIn("iloscjest"))))
        return false;
    QLineEdit *const line = FGrid.TypeIn(begun.Text);
    return line && QCoreApplication::sendEvent(line, &key);
}

/// Who goes up from a new position may mean what he has just typed there. Enter had led him along the row: above, too,
/// he may mean another figure than the one in which he comes to stand.
QList<QPersistentModelIndex> TPositionKeys::MeantByUp() const
{
    const QModelIndex now = FGrid.currentIndex(), above = FGrid.RowBeside(now, -1, true);
    const int typed = FGrid.ColumnAbove();
    if (!above.isValid() && typed < 0 && !FOthers.isEmpty())
        return FOthers;
    const bool isEmpty = FGrid.IsHalfTyped() && !FPosition.HasGoods();
    QList<QPersistentModelIndex> others;
    if (above.isValid() && (isEmpty || typed >= 0 || FOthers.size() > 1))
        for (const QString &column : {PriceColumn(), QString("ilosc")})
            others += above.siblingAtColumn(FGrid.ColumnIndexOfField(column));
    if (FGrid.IsHalfTyped() && !isEmpty && (typed >= 0 || IsIn("ilosc")))
        others += now.siblingAtColumn(typed >= 0 ? typed : FGrid.ColumnIndexOfField("towrsymb"));
    return others;
}

/// Behind a mended figure follows the price beside it, the figure below it, or what he was typing before.
QList<QPersistentModelIndex> TPositionKeys::MeantBehind(const QModelIndex &mended, int column) const
{
    const QModelIndex below = FGrid.RowBeside(mended, 1).siblingAtColumn(column);
    if (!below.isValid() || below == FGrid.currentIndex()) // he goes on down
        return {};
    QList<QPersistentModelIndex> others{below};
    if (mended.column() == FGrid.ColumnIndexOfField("ilosc") && (FGrid.IsHalfTyped() || FHasPairs))
        others.prepend(mended.siblingAtColumn(FGrid.ColumnIndexOfField(PriceColumn())));
    return others;
}

void TPositionKeys::ForgetOthers()
{
    FOthers.clear();
    FMended = QModelIndex();
}

void TPositionKeys::BeginWherePointed()
{
    if (!std::exchange(FHasPointed, false))
        return;
    FHasPairs = false;
    FDoubts.clear();
    FAnswered.clear();
    ForgetOthers();
    FLedOn = QModelIndex();
}

/// He has mended one above, and now this one, and goes on where he was.
void TPositionKeys::MendToo(const QPersistentModelIndex &cell)
{
    const QPersistentModelIndex here = FGrid.currentIndex();
    const int column = FOthers.last().column();
    const bool isNew = FGrid.IsHalfTyped();
    ForgetOthers();
    FGrid.setCurrentIndex(cell);
    if (!FGrid.TypeIn(FDoubtfulText)) // nobody can change that one
        TellUnplaced(FGrid, FDoubtfulText);
    else if (!TakeCell())
        return;
    FGrid.setCurrentIndex(here);
    if (isNew)
        FGrid.TypeOn();
    FGrid.LedBy({-1, 0});
    FOthers = MeantBehind(cell, column);
    FMended = cell;
}

/// True when that is in the new position from which he has gone up, and where he types on.
bool TPositionKeys::GoTo(const QPersistentModelIndex &cell)
{
    const bool isBack = cell.row() != FGrid.currentIndex().row() && FGrid.ComeBack(true);
    FGrid.setCurrentIndex(cell);
    return isBack;
}

bool IsNear(const TDecimal &typed, const TDecimal &value)
{
    return (typed - value).Abs() * 3 <= value;
}

/// His paper may have no price or discount there, but the next goods, whose symbol or code is a figure, too. A price
/// tells by itself which it is where that is near the usual one or far from it, and so does what he has typed before.
bool TPositionKeys::NamesNextGoods(const QString &column, const QString &text)
{
    static const QRegularExpression symbol("^\\d{2,7}$");
    if (FLedOn != FGrid.currentIndex() || FHasPointed || !FGrid.IsHalfTyped() || column == u"ilosc")
        return false;
    const TDecimal typed = NumberTypedInto(*Rows()[column], text), usual = Rows()[column]->AsDecimal();
    const auto isOff = [&](int times) { return typed > usual * times || typed * times < usual; };
    int fits = 0;
    if (column == u"rabat")
        fits = typed > 100 ? -4 : typed == usual ? 1 : 0;
    else if (usual > 0)
        fits = IsNear(typed, usual) ? 1 : isOff(10) ? -2 : isOff(5) ? -1 : 0;
    int &onPaper = FOnPaper[column];
    const QModelIndex other = FOthers.value(0);
    const bool isOther = other.isValid() && other.row() != FGrid.currentIndex().row(), // he has mended one above
        isMistyped = fits < 0 && onPaper < 0;                                          // where no goods are named so
    if (fits + onPaper >= (isOther ? 0 : 1) || FGrid.DisableDownKeyAppend || !symbol.match(text).hasMatch() ||
        !(isMistyped || !GoodsOfCode(text).isEmpty())) {
        onPaper = std::max(onPaper, std::min(1 - fits, 3));
        return false;
    }
    const bool isPassed = other.isValid() && !isOther && onPaper >= 0; // the quantity, perhaps by an Enter too many
    FDoubtful = {isPassed ? other : fits + onPaper == 0 ? FGrid.currentIndex() : QModelIndex(), {}};
    FNextGoods = {text, column};
    FDoubtfulText = text;
    return true;
}

/// Enter leads along the row or down the column: where the other way would have led him.
QModelIndex TPositionKeys::BesideLed(const TDecimal &typed) const
{
    const QModelIndex here = FGrid.currentIndex();
    const bool isQuantity = IsIn("ilosc"), isDiscount = IsIn("rabat"), isPair = FHasPairs && !isQuantity,
               isDown = FGrid.TypedDown().Rows > 1 && !FGrid.IsHalfTyped();
    if (isQuantity ? !isDown : isDiscount && !isPair && typed <= HighestDiscount)
        return {};
    const QModelIndex row = isPair ? FGrid.RowBeside(here, 1) : isDown ? FGrid.RowBeside(here, -1) : here;
    return row.siblingAtColumn(FGrid.ColumnIndexOfField(isPair                     ? "ilosc"
                                                        : isQuantity || isDiscount ? PriceColumn()
                                                                                   : "rabat"));
}

/// A figure goes where he stands. Where Enter has led him, or an arrow from a new position, he may mean another cell:
/// he is asked when that one holds about as much, or waits for a figure while this one holds another, and before
/// anything is replaced that he has typed himself.
bool TPositionKeys::MayMeanOther(const QString &column, const QString &text)
{
    const QModelIndex here = FGrid.currentIndex();
    const bool isQuantity = column == u"ilosc", isDiscount = column == u"rabat";
    if (isQuantity && FPosition.Kind().Partner == dpNone) // whose paper has no prices
        return false;
    const TDecimal typed = NumberTypedInto(*Rows()[column], text), usual = Rows()[column]->AsDecimal();
    const auto valueOf = [](const QModelIndex &cell) { return ToDecimal(cell.data(Qt::EditRole)).value_or(0); };
    const auto farness = [&](const QModelIndex &cell) { return (typed - valueOf(cell)).Abs(); };
    const auto isOpen = [&](const QModelIndex &cell) { // it holds what it begins with
        return valueOf(cell) <= (cell.column() == FGrid.ColumnIndexOfField("ilosc") ? 1 : 0);
    };
    const auto isLike = [&](const QModelIndex &cell) { return !isOpen(cell) && IsNear(typed, valueOf(cell)); };
    QModelIndex other;
    for (const QModelIndex one : FOthers)
        if (one.isValid() && one != here && HoldsNumbers(*FGrid.Model(), one.column()) &&
            (!isLike(other) || (isLike(one) && farness(one) * valueOf(other) < farness(other) * valueOf(one))))
            other = one;
    const bool isUnclear = other.isValid(),
               isOfPaper = !isUnclear && FDoubts.contains(column) && (isQuantity || FHasPairs);
    if (!isUnclear)
        other = BesideLed(typed);
    if (!other.isValid() || !(isUnclear || isOfPaper || (FLedOn == here && !FAnswered.contains(here.column()))))
        return false;
    // Pieces of the next goods may be about as many as these cost, until he has typed a price.
    const bool mayBePieces = isOfPaper && !isQuantity && typed == typed.Truncated(0) && FDoubts.contains("ilosc");
    // Nobody types once more the discount that the customer has anyway, but as many pieces of the next goods.
    const bool fits = isDiscount ? typed == usual && (isUnclear || typed == 0)
                                 : usual == 0 || typed == usual || (IsNear(typed, usual) && !mayBePieces) ||
                                       (isOpen(here) && !isOfPaper);
    const bool isTyped = FTyped.contains(Figure(column)) && !(isUnclear && other.row() == here.row());
    if (!(isUnclear && isLike(other)) &&
        (fits || !(isLike(other) || isTyped || (isOpen(other) && (isUnclear || isOfPaper)))))
        return false;
    FDoubtful = isDiscount && typed > HighestDiscount ? std::pair(other, here) : std::pair(here, other);
    FDoubtfulText = text;
    return true;
}

bool TPositionKeys::IsMeantThere(const QString &column, const QString &text)
{
    if (!IsIn(column) || !Doubtful.contains(column))
        return true;
    const QString price = PriceColumn();
    if (price.startsWith(u"cena") && IsStop(FGrid.ColumnIndexOfField(price), price) &&
        (NamesNextGoods(column, text) || MayMeanOther(column, text))) {
        Later(this, [this] { AskWhatIsMeant(); }); // he may have left the cell by a click
        return false;
    }
    FTyped += Figure(column);
    FLedOn = QModelIndex(); // who types there again means this one
    if (column == price)
        FDoubts.removeOne("ilosc");
    return true;
}

static TModalResult AskWhich(const QString &text, bool defaultYes)
{
    TMessageDialog question(text, {}, mkYesNo);
    question.AddAnswer("Anuluj", mrCancel);
    question.SetDefaultResult(defaultYes ? mrYes : mrNo);
    question.setProperty(Signs::Tells, true); // a habitual Enter would leave it unread
    return question.Ask();
}

static QString NameOf(const TDataSetModel &model, const QModelIndex &cell, const QString &symbol)
{
    return QString("%1 towaru %2")
        .arg(model.FieldAt(cell.column())->DisplayLabel().section(u'|', 0, 0).toLower(),
             cell.siblingAtColumn(model.ColumnOf(symbol)).data().toString());
}

TModalResult AskWhichFigure(const QString &typed, const QModelIndex &one, const QModelIndex &other, bool defaultYes,
                            const QString &symbol)
{
    const auto &model = static_cast<const TDataSetModel &>(*one.model());
    return AskWhich(QString("Czy %1 to %2?\nJeśli nie, będzie to %3.")
                        .arg(typed, NameOf(model, one, symbol), NameOf(model, other, symbol)),
                    defaultYes);
}

/// Once for all rows of his paper, and from then on Enter leads as it does.
bool TPositionKeys::AskWhatIsMeant(QKeyEvent *onward)
{
    auto [price, quantity] = std::exchange(FDoubtful, {});
    const auto [next, column] = std::exchange(FNextGoods, {});
    if (!price.isValid() && next.isEmpty())
        return false;
    const auto fieldOf = [this](const QModelIndex &cell) { return FGrid.Model()->FieldAt(cell.column()); };
    TModalResult answer = price.isValid() ? mrYes : mrNo;
    if (price.isValid() && !next.isEmpty())
        answer = AskWhich(QString("Czy %1 to %2?\nJeśli nie, będzie to następna pozycja: %3.")
                              .arg(next, NameOf(*FGrid.Model(), price, "towrsymb"),
                                   DBPlacesTowary()->GetDisplayText(GoodsOfCode(next))),
                          false);
    if (answer == mrNo) {
        int &onPaper = FOnPaper[column];
        onPaper = std::max(onPaper - 1, -1);
        ForgetOthers();
        TypeGoods(next, true);
        return true;
    }
    if (!next.isEmpty() && answer == mrYes && fieldOf(price) == Rows()[column])
        FOnPaper[column] = 3;
    const bool isSure = !quantity.isValid(), isLed = !FOthers.isEmpty(),
               isQuantity = fieldOf(price) == Rows()["ilosc"] && (isSure || fieldOf(quantity) != Rows()["rabat"]),
               isDiscount = fieldOf(price) == Rows()["rabat"],
               tellsOfPaper = !isSure && !isLed && !FGrid.IsHalfTyped() && price.row() != quantity.row();
    // Behind an arrow up it is rather the one just typed.
    const bool isWhereHeIs = FMended.isValid() || price.column() != quantity.column();
    if (isQuantity && !isSure)
        std::swap(price, quantity);
    if (!isSure)
        answer = AskWhichFigure(FDoubtfulText, price, quantity, isWhereHeIs != isQuantity);
    FGrid.setFocus();
    if (answer == mrCancel)
        return TellUnplaced(FGrid, FDoubtfulText), true;
    const bool isPrice = answer == mrYes;
    const QPersistentModelIndex meant = isPrice ? price : quantity, now = FGrid.currentIndex();
    FAnswered += meant.column();
    if (isLed && FMended.isValid() && meant != FGrid.currentIndex())
        return MendToo(meant), true;
    ForgetOthers();
    if (!GoTo(meant))
        FGrid.TypeDown(tellsOfPaper && !isPrice); // also from the last one to a new one
    if (tellsOfPaper) {
        FDoubts = isPrice && !isDiscount ? QStringList{"rabat"} : QStringList();
        FHasPairs = isPrice || isDiscount;
        if (!isPrice)
            FEnd = isDiscount ? PriceColumn() : "ilosc";
        if (FHasPairs)
            FGrid.GoOnAlong();
        if (isPrice)
            FGrid.EnterAlong(FGrid.ColumnIndexOfField("ilosc")); // where the next position begins, too
    }
    QLineEdit *const line = FGrid.TypeIn(FDoubtfulText);
    if (!line) // nobody can change that one
        TellUnplaced(FGrid, FDoubtfulText);
    else if (onward)
        QCoreApplication::sendEvent(line, onward);
    else if (TakeCell())
        FGrid.setCurrentIndex(now); // where he has clicked
    if (!isSure)
        ForgetOthers();
    return true;
}

bool TPositionKeys::TakeCell()
{
    if (!FGrid.FinishCell())
        return false;
    Rows().UpdateRecord();
    FGrid.setFocus(); // after a message the editor has none to hand back
    return true;
}

/// The first letter of something new.
bool TPositionKeys::Typed(QWidget *editor, const QString &text)
{
    if (editor)
        return false;
    if (Rows().IsEmpty() && !Rows().IsEditing())
        NewPosition();
    if (!FPosition.MayChange(FGrid.GetCurrentFieldName())) {
        FLost += FPosition.IsIssued() ? text : QString(); // of which no message has told
        return true;
    }
    // A letter is no number: it begins the next goods.
    if (text.front().isLetter() && HoldsNumbers(*FGrid.Model(), FGrid.CurrentColumnIndex()) &&
        FGrid.currentIndex().flags().testFlag(Qt::ItemIsEditable) && FPosition.HasGoods() &&
        !FGrid.DisableDownKeyAppend) {
        const QPersistentModelIndex last = FOthers.value(FOthers.size() - 1);
        last.isValid() && last.column() == FGrid.ColumnIndexOfField("towrsymb") ? void(GoTo(last)) : NewPosition();
    }
    if (IsIn("towrsymb") && GoodsAreChosenInWindow() && Choose([&] { return FPosition.ChooseGoods(true, text); }))
        return true;
    if (!IsIn("CenaNetWalzRab"))
        return false;
    const std::optional<Qt::Key> onward = FPosition.CalcBackwardDiscount(text);
    if (!onward)
        FGrid.FocusFieldColumn("rabat");
    else if (*onward == Qt::Key_Return || *onward == Qt::Key_Down) {
        NextPosition(); // elsewhere in the row the next goods would be its new name
        if (Rows().State() != dsInsert)
            FGrid.FocusFieldColumn("CenaNetWalzRab"); // and stays there when the keyboard comes back
    } else if (QKeyEvent key(QEvent::KeyPress, *onward, Qt::NoModifier); *onward != Qt::Key_unknown)
        QCoreApplication::sendEvent(&FGrid, &key);
    return true;
}

/// Alt+Down: the register for the goods, the auxiliary unit for quantity and price.
bool TPositionKeys::Dropped(QWidget *editor)
{
    const bool isCounted = IsIn("iloscjest");
    if (!IsIn("towrsymb") && !IsIn("ilosc") && !isCounted && !IsIn("cenanet"))
        return false;
    if (IsIn("towrsymb")) {
        const QString text = TypedIn(editor);
        GiveUpTyping(FGrid);
        Choose([&] { return FPosition.ChooseGoods(true, text); });
        return true;
    }
    if (!TakeCell())
        return true;
    if (const QString column = FGrid.GetCurrentFieldName();
        FPosition.MayChange(column) && Rows()[column]->CanModify()) {
        const auto enter =
            IsIn("cenanet") ? TDBPlacesTowary::EnterPriceInAuxUnit : TDBPlacesTowary::EnterQuantityInAuxUnit;
        if (!enter(&FGrid, FPosition.Value("idntowr"), Rows()[column]))
            return true;
        if (isCounted) // as if he had typed that
            Rows()[column]->SetText(FormatNumber("0.######", Rows()[column]->AsDecimal()));
        else if (!FGrid.TypesDown()) // he is done with it
            Step(1, true);
    }
    return true;
}

void TPositionKeys::EnterInAuxUnit(const QString &column)
{
    column == "ilosc" ? GoToQuantity() : FGrid.FocusFieldColumn(column);
    Dropped(nullptr);
}

/// True when what was typed names goods, whether they were found or not.
bool TPositionKeys::TakesGoods(QWidget *editor)
{
    static const QRegularExpression barcode("^(#.+|\\d{8,})$");
    const QString text = TypedIn(editor);
    if (text.isEmpty())
        return false;
    // A scanner neither replaces goods nor types their quantity.
    const bool isNextCode = FPosition.HasGoods() && barcode.match(text).hasMatch() &&
                            (IsIn("towrsymb") || FGrid.Model()->FieldAt(FGrid.CurrentColumnIndex())->IsNumeric());
    if (!IsIn("towrsymb") && !isNextCode)
        return false;
    GiveUpTyping(FGrid);
    TypeGoods(text, isNextCode);
    return true;
}

void TPositionKeys::TypeGoods(const QString &text, bool isNext)
{
    if (isNext)
        NewPosition();
    const bool isNew = FGrid.IsHalfTyped();
    if (FPosition.SetTypedGoods(text, VerifiesInstances))
        GoOnBehindGoods(isNew);
}

// Moving on

bool TPositionKeys::IsStop(int column, const QString &price) const
{
    const TField *const field = FGrid.Model()->FieldAt(column);
    if (!field || FGrid.isColumnHidden(column) ||
        !FGrid.currentIndex().siblingAtColumn(column).flags().testFlag(Qt::ItemIsEditable))
        return false;
    const QString name = field->FieldName().toLower();
    const int counted = FGrid.ColumnIndexOfField("iloscjest");
    if (name == u"ilosc" && counted >= 0 && !FGrid.isColumnHidden(counted)) // only the difference
        return false;
    const TRecalcMode mode = RecalcModeOf(FPosition.Value("Rodzaj_Przeliczenia").toInt());
    if (name == u"ileopakowan")
        return Rows()["ilewopakowaniu"]->AsDecimal() > 1;
    if (name == u"cenanet" && !User->HasRight("edycja_ceny_netto")) // which is refused
        return false;
    if (name == u"stawkacla")
        return FPosition.Value("rodzaj").toInt() == dkImport;
    return name == price || (name == u"wartvat" && mode == rmNetValueAndVat) ||
           QStringList{"towrsymb", "ilosc", "iloscjest", "rabat"}.contains(name);
}

QString TPositionKeys::PriceColumn() const
{
    // On paper it stands in all positions, also where another one was mended. Each new one is typed like the first.
    const bool isNew = FGrid.IsHalfTyped();
    const QString given = isNew ? GivenFigure(RecalcModeOf(FPosition.Value("Rodzaj_Przeliczenia").toInt()))
                                : FigureOfMost(Rows(), "Rodzaj_Przeliczenia");
    // A private person is told what he pays, also where the price list is without VAT.
    const bool isTold = given == u"cenanet" && FPosition.Kind().Retail;
    return isTold && IsStop(FGrid.ColumnIndexOfField("cenabrt"), "cenabrt") ? "cenabrt" : given;
}

/// False behind the last one. The packages have followed from a quantity that was typed: next comes the price, also
/// where the discount stands before it.
bool TPositionKeys::Step(int direction, bool isCounted)
{
    const QHeaderView &titles = *FGrid.horizontalHeader();
    const QString price = PriceColumn();
    const bool isAmount = direction > 0 && (IsIn("ilosc") || IsIn("iloscjest") || IsIn("ileopakowan"));
    const int passed =
        isAmount && IsStop(FGrid.ColumnIndexOfField(price), price) ? FGrid.ColumnIndexOfField("rabat") : -1;
    for (int place = titles.visualIndex(FGrid.CurrentColumnIndex()) + direction; place >= 0 && place < titles.count();
         place += direction)
        if (const int column = titles.logicalIndex(place);
            column != passed && IsStop(column, price) &&
            !(isCounted && FGrid.ColumnIndexOfField("ileopakowan") == column))
            return FGrid.FocusFieldColumn(FGrid.Model()->FieldAt(column)->FieldName()), true;
    return false;
}

/// Behind a position that there was too little for, and which is mended now; none behind the last one.
QVariant TPositionKeys::NextToMend()
{
    QVariantList toMend = Rows().property(PositionsToMend).toList();
    const QVariant mended = Rows()["GUID"]->Value();
    const qsizetype place = toMend.indexOf(mended);
    toMend.removeAll(mended);
    Rows().setProperty(PositionsToMend, toMend);
    return place < 0 ? QVariant() : toMend.value(place);
}

/// The one that was seen below, also when what was typed gives this one another place. Behind the one just typed
/// another new one follows, wherever it has got to.
void TPositionKeys::NextPosition(const QVariant &wanted)
{
    const bool isLast = IsJustTyped(*FGrid.Model());
    const QPersistentModelIndex next = FGrid.RowBeside(FGrid.currentIndex(), 1);
    FinishPosition();
    if (!wanted.isNull() && Rows().Locate("GUID", wanted))
        return;
    if (next.isValid() && !isLast)
        FGrid.setCurrentIndex(next);
    else if (!FGrid.DisableDownKeyAppend)
        NewPosition();
}

void TPositionKeys::NewPosition()
{
    FHasPairs = false;
    FinishPosition();
    Rows().Append();
    FGrid.setFocus();
    FGrid.FocusFieldColumn("towrsymb");
}

void TPositionKeys::FinishPosition()
{
    TellLost();
    if (Rows().IsEditing()) {
        Rows().UpdateRecord();
        FPosition.HasGoods() ? Rows().CheckBrowseMode() : Rows().Cancel();
    }
    FPosition.Finished();
}

void TPositionKeys::GoToQuantity()
{
    FGrid.setFocus();
    FGrid.FocusFieldColumn(FGrid.ColumnIndexOfField("iloscjest") >= 0 ? "iloscjest" : "ilosc");
}

void TPositionKeys::PassGoods()
{
    if (FPosition.HasGoods() && IsIn("towrsymb"))
        GoToQuantity();
}

/// Who has given a standing position other goods begins the next one with its goods, too. Who was led to one from a new
/// one goes on behind it with another new one.
void TPositionKeys::GoOnBehindGoods(bool wasNew)
{
    if (wasNew && !FGrid.IsHalfTyped())
        TypesOn(*FGrid.Model());
    for (const QString &column : Doubtful) // those of the new ones are typed anew
        FTyped.remove(Figure(column));
    const bool isStanding = !FGrid.IsHalfTyped();
    if (isStanding && FGrid.ComeBack(true))
        return;
    GoToQuantity();
    if (isStanding)
        FGrid.EnterAlong(FGrid.ColumnIndexOfField("towrsymb"));
}

bool TPositionKeys::Choose(const std::function<bool()> &choose)
{
    BeginWherePointed();
    const int before = Rows().RecordCount();
    const bool isNew = FGrid.IsHalfTyped();
    if (!choose())
        return false;
    FBegun = {};
    GoOnBehindGoods(isNew && Rows().RecordCount() < before);
    if (FGrid.IsHalfTyped() || Rows().RecordCount() <= before)
        return true;
    FGrid.TypeDown(); // several have come at once
    FHasPairs = FPosition.Kind().Partner != dpNone && FEnd != u"ilosc";
    if (FHasPairs && FEnd.isEmpty())
        FDoubts = Doubtful;
    if (FHasPairs)
        FGrid.GoOnAlong();
    return true;
}
