#include "TViewSearch.h"

#include <QMenuBar>
#include <QToolTip>

#include "platform/data/TDataSet.h"

#include "Signs.h"
#include "TApplication.h"
#include "TCellDelegate.h"
#include "TDBGridMT.h"
#include "TDataSetModel.h"
#include "TFormView.h"
#include "TSwiftHands.h"
#include "TTitleHeader.h"
#include "TypedRow.h"
#include "TypedWork.h"
#include "ViewColours.h"

/// Looks like a field with the focus; letters reach it through the view.
class TViewSearch::TLine : public QWidget
{
public:
    using QWidget::QWidget;

    QString Text;
    bool Found = true;

protected:
    void paintEvent(QPaintEvent *) override
    {
        const int margin = MarginOf(this), icon = IconSizeOf(this);
        const QColor notFound(0xda, 0x44, 0x53);
        QPainter painter(this);
        painter.setPen(Found ? palette().color(QPalette::Highlight) : notFound);
        painter.setBrush(palette().color(QPalette::Base));
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
        QIcon::fromTheme(QStringLiteral("search")).paint(&painter, {margin, (height() - icon) / 2, icon, icon});
        painter.setPen(Found ? palette().color(QPalette::Text) : notFound);
        const QRect place = rect().adjusted(icon + 2 * margin, 0, -margin, 0);
        painter.drawText(place, Qt::AlignVCenter | Qt::TextSingleLine,
                         fontMetrics().elidedText(Text, Qt::ElideLeft, place.width()));
    }
};

TViewSearch::TViewSearch(QAbstractItemView *view) : QObject(view), FView(view), FLine(new TLine(view))
{
    FLine->hide();
    FLine->setFocusProxy(view);
    FTick.callOnTimeout(this, &TViewSearch::TickFound);
    FMissed.setSingleShot(true);
    FMissed.callOnTimeout(this, [this] {
        if (const QString typed = std::exchange(FElsewhere, {}).trimmed(); !typed.isEmpty())
            TellUnplaced(*FView, typed);
    });
    view->installEventFilter(this);
    view->viewport()->installEventFilter(this);
    // Another row was chosen, or there are other rows.
    connect(Model(), &TDataSetModel::CursorMoved, this, [this] {
        if (!FMoving)
            End();
    });
}

TDataSetModel *TViewSearch::Model() const
{
    return static_cast<TDataSetModel *>(FView->model());
}

static bool IsText(const QKeyEvent &event)
{
    return !event.text().isEmpty() && event.text().front().isPrint() &&
           !(event.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
}

/// And not at a button, in a menu that has opened or in another window, by which a command is given. A dialog takes the
/// current row also when he has gone on to another field there.
static bool IsElsewhere(const QAbstractItemView &view)
{
    const QWidget *const now = QApplication::focusWidget();
    return now && now != &view && now->window() == view.window() &&
           (!qobject_cast<const QDialog *>(now->window()) || view.editTriggers()) &&
           !qobject_cast<const QAbstractButton *>(now) && !qobject_cast<const QMenuBar *>(now);
}

/// Enter has opened nothing, and he goes on without a look: a command is for the record that he believes to be in, and
/// so is what he types behind it. Another word is sought.
bool TViewSearch::IsForFound(QEvent &event)
{
    if (!FMissed.isActive() || (event.type() != QEvent::KeyPress && event.type() != QEvent::ShortcutOverride))
        return false;
    const auto &key = static_cast<const QKeyEvent &>(event);
    if (UseOf(key) == kuModifier)
        return false;
    if (FElsewhere.isEmpty() && !IsCommand(key.key(), key.modifiers()) && !key.modifiers().testFlag(Qt::AltModifier)) {
        FMissed.stop();
        return false;
    }
    event.accept();
    if (event.type() == QEvent::KeyPress) {
        FElsewhere += IsText(key) ? key.text() : QStringLiteral(" ");
        FMissed.start();
    }
    return true;
}

/// The card around the rows that has come on another page than the first one, until he shows that he sees it.
static TFormView *CardOnKeptPage(const QAbstractItemView &view)
{
    QWidget *around = view.parentWidget();
    while (around && !around->property(Signs::PageIsKept).toBool())
        around = around->parentWidget();
    return static_cast<TFormView *>(around);
}

/// By a click, an arrow or the number of its page.
static bool ShowsThatHeSees(const QAbstractItemView &view, const QEvent &event)
{
    if (event.type() != QEvent::KeyPress && event.type() != QEvent::ShortcutOverride)
        return event.type() == QEvent::MouseButtonPress;
    const auto &key = static_cast<const QKeyEvent &>(event);
    return NamesItsPage(view, key) || (!key.modifiers() && (key.key() == Qt::Key_Up || key.key() == Qt::Key_Down));
}

bool TViewSearch::IsForFirstPage(QEvent &event)
{
    TFormView *const card = CardOnKeptPage(*FView);
    if (!card)
        return false;
    const bool isText = event.type() == QEvent::KeyPress && ChangesText(static_cast<const QKeyEvent &>(event));
    if (isText && card->IsPageUnclear(*FView)) {
        FRefusal.Begin(*FView, NoFieldIsClear());
        FRefusal.HoldAll();
        return FRefusal.Stops(*FView, event);
    }
    if (isText || ShowsThatHeSees(*FView, event)) {
        card->setProperty(Signs::PageIsKept, false);
        FRefusal.End();
    }
    return false;
}

/// By a tick he goes on to the next row, whose number may follow, and by Enter to the one whose amount it is.
void TViewSearch::Passed(const QKeyEvent &key)
{
    const auto *const table = qobject_cast<const TDBGridMT *>(FView);
    if (key.key() == Qt::Key_Space && table)
        FIsChosen = !table->RowBeside(table->currentIndex(), 1).isValid();
    FIsChosen |= IsPlainEnter(key);
}

bool TViewSearch::eventFilter(QObject *watched, QEvent *event)
{
    FIsChosen |= ShowsThatHeSees(*FView, *event);
    if (event->type() == QEvent::KeyPress && FText.isEmpty())
        Passed(*static_cast<QKeyEvent *>(event));
    if (watched == FView && (IsForFound(*event) || EndsWord(*event)))
        return true;
    if ((watched == FView && FRefusal.Stops(*FView, *event)) || IsForFirstPage(*event))
        return true;
    if (event->type() == QEvent::KeyPress && MeansRows(*static_cast<QKeyEvent *>(event)))
        return Pressed(*static_cast<QKeyEvent *>(event));
    // Escape ends the search first, and only then the window.
    if (event->type() == QEvent::ShortcutOverride && !FText.isEmpty() &&
        static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape)
        event->accept();
    // What stands beside the rows may need more room for the one that was found.
    if (event->type() == QEvent::Resize && !FText.isEmpty())
        QMetaObject::invokeMethod(
            this, [this] { FText.isEmpty() ? void() : Show(FLine->Found); }, Qt::QueuedConnection);
    if (event->type() == QEvent::Hide)
        TellMissed();
    if (event->type() == QEvent::MouseButtonPress)
        FPointed = FView->indexAt(static_cast<QMouseEvent *>(event)->position().toPoint());
    const bool isKept = event->type() == QEvent::FocusOut && IsLost() && !IsElsewhere(*FView);
    const bool ends = (event->type() == QEvent::FocusOut && !isKept) || event->type() == QEvent::FontChange;
    if (isKept)
        FLine->setProperty(Signs::TypesAnew, true);
    if (event->type() == QEvent::MouseButtonPress ||          // the row is chosen, whatever was typed
        (ends && qobject_cast<QAbstractItemView *>(watched))) // one that is being destroyed is none any more
        FTick.isActive() ? TickFound() : End();
    return QObject::eventFilter(watched, event);
}

bool HoldsNumbers(const TDataSetModel &model, int column)
{
    const TElementProps &props = model.Column(column);
    const TField *const field = model.FieldAt(column);
    return field && field->IsNumeric() && props.Choices.isEmpty() && props.Edit != ekLookup;
}

/// In a table that is typed in, a letter looks for a row where only a number or a tick can be entered. Where rows are
/// taken by their numbers a figure does, too, until he has gone to the row whose amount it is.
bool TViewSearch::MeansRows(const QKeyEvent &event) const
{
    const QModelIndex cell = FView->currentIndex();
    if (!FView->editTriggers() || !FText.isEmpty())
        return true;
    const TDataSet &rows = *Model()->DataSet();
    if (!cell.flags().testFlag(Qt::ItemIsEditable) || !IsText(event) || rows.State() == dsInsert || rows.Modified())
        return false;
    if (event.text().front().isDigit())
        return OnTaken && !FIsChosen;
    return event.text().front().isLetter() &&
           (Model()->IsCheck(cell.column()) || HoldsNumbers(*Model(), cell.column()));
}

/// A record that is typed in fields beside these rows is not left for whatever goes with some letters that were meant
/// for a field; a new one not even by an arrow.
bool TViewSearch::Leaves(const QKeyEvent &event) const
{
    const TDataSet *const rows = Model()->DataSet();
    const bool isNew = rows && rows->State() == dsInsert, searches = IsText(event) && event.key() != Qt::Key_Space;
    const QList<int> moves{Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End};
    return (searches && (isNew || (rows && rows->Modified()))) || (isNew && moves.contains(event.key()));
}

void TViewSearch::TickFound()
{
    End();
    QKeyEvent space(QEvent::KeyPress, Qt::Key_Space, Qt::NoModifier, QStringLiteral(" "));
    QCoreApplication::sendEvent(FView, &space);
    FIsChosen = false; // the next number may follow
}

/// Behind a document's number, whose rest nobody types, another one begins, unless a row has both.
bool TViewSearch::GoesOnWith(const QString &text)
{
    const bool hasFigures = std::ranges::any_of(FText, [](QChar sign) { return sign.isDigit(); });
    const QString typed = std::exchange(FText, FText + u' ' + text);
    const bool isThere = PlaceOfTyped(Sought()) >= 0;
    FText = typed;
    return isThere || !hasFigures;
}

/// The only one that has it, with or without its letters, zeros and year: "55", "FV 55" or "55/27" for FV/00055/2027.
QString TViewSearch::WholeNumber(const QString &typed) const
{
    static const QRegularExpression parts(QStringLiteral("^([^\\W\\d]*)\\W*0*(\\d+)(?:/(?:20)?(\\d\\d))?$"));
    const auto meant = parts.match(typed);
    if (!meant.hasMatch())
        return {};
    const QRegularExpression number(
        QStringLiteral("^%1\\D*0*%2(\\D.*%3|)$").arg(meant.captured(1), meant.captured(2), meant.captured(3)),
        QRegularExpression::CaseInsensitiveOption);
    const TDataSet &rows = *Model()->DataSet();
    QStringList found;
    for (int place = 0; place < rows.RecordCount(); ++place)
        if (const QString text = rows.DisplayTextAt(place, Field()); number.match(text).hasMatch())
            found += text;
    return found.size() == 1 ? found.front() : QString();
}

bool TViewSearch::FindsWhole(const QString &typed)
{
    const QString whole = WholeNumber(typed);
    if (!whole.isEmpty())
        FText.clear();
    for (const QChar sign : whole)
        Type(sign);
    return !whole.isEmpty();
}

void TViewSearch::TypeNumber(const QString &figures, const QString &next)
{
    if (next == u" " && FindsWhole(figures))
        return TickFound();
    for (const QChar sign : figures + next)
        Type(sign);
}

bool TViewSearch::Pressed(QKeyEvent &event)
{
    if (FTick.isActive() && UseOf(event) != kuModifier) {
        FTick.stop();
        const bool goesOn = IsText(event) && GoesOnWith(event.text());
        goesOn ? void(FText += u' ') : TickFound();
        if (!goesOn && !MeansRows(event))
            return false;
    }
    const bool isSearching = !FText.isEmpty();
    // In a card he believes to be in a field: its form holds the text.
    if (IsText(event) && Model()->DataSet() && Model()->DataSet()->IsEmpty() && EnterLeadsOn(FView)) {
        QCoreApplication::sendEvent(FView->parentWidget(), &event);
        return true;
    }
    if (Leaves(event)) {
        ShowLine(QStringLiteral("Najpierw zachowaj wpisywaną pozycję"), false, -1);
        return true;
    }
    // The fields beside the rows have what he has pointed to.
    const int column = FView->currentIndex().column();
    const TField *const sought = Field ? Field() : nullptr;
    if (column == FPointed.column() && !isSearching && IsText(event) && event.text().front().isDigit() &&
        EnterLeadsOn(FView) && !OnTaken && !FView->editTriggers() && HoldsNumbers(*Model(), column) &&
        Model()->FieldAt(column) != sought) {
        FRefusal.Begin(*FView, QStringLiteral("Tu się tylko szuka. Wartość zmienia się w polu obok tabeli."));
        FRefusal.HoldAll();
        return FRefusal.Stops(*FView, event);
    }
    // Behind an Enter no word goes on: a figure belongs to the row that isn't there, and not to the current one.
    if (IsLost() && FLine->property(Signs::TypesAnew).toBool() && IsText(event) && event.text().front().isDigit() &&
        FView->currentIndex().flags().testFlag(Qt::ItemIsEditable) && FView->editTriggers() &&
        (OnTaken || HoldsNumbers(*Model(), FView->currentIndex().column()))) {
        FRefusal.Begin(*FView, QStringLiteral("Nie ma tu wiersza „%1”. Naciśnij Esc i wskaż właściwy.").arg(FText));
        FRefusal.HoldAll();
        FRefusal.Note(FText);
        return FRefusal.Stops(*FView, event);
    }
    const bool ends = event.key() == Qt::Key_Space || IsPlainEnter(event);
    if (IsLost() && OnTaken && ends && FindsWhole(FText) && event.key() == Qt::Key_Space) {
        TickFound();
        return true;
    }
    if (IsLost() && IsPlainEnter(event) && FView->property(Signs::OnlyTicks).toBool()) {
        PassLost();
        const bool goesOn = EndSearches(*FView);
        if (goesOn)
            End();
        return !goesOn;
    }
    // The fields below are another row's.
    if (IsLost() && (IsPlainEnter(event) || event.key() == Qt::Key_Tab)) {
        PassLost();
        if (FView->window()->isModal())
            return true;
        if (!FView->editTriggers() && IsPlainEnter(event))
            FMissed.start(1000);
        return true;
    }
    if (isSearching && IsPlainEnter(event) && (OnTaken || FView->editTriggers())) {
        End();             // what is typed next is for the cell of the row that was found
        FIsChosen = false; // and where rows are taken by their numbers, for the next one
        if (OnTaken)
            OnTaken();
        return true;
    }
    const bool isNumber = !OnTaken || std::ranges::any_of(FText, [](QChar sign) { return sign.isDigit(); }); // no "FV "
    if (isSearching && FLine->Found && isNumber && event.key() == Qt::Key_Space) {
        // One that no row has there ticks the row that was found, unless more of a name follows at once.
        FText += u' ';
        const bool isThere = PlaceOfTyped(Sought()) >= 0, isEnough = isThere && IsEnoughToTick();
        FText.chop(1);
        constexpr int betweenLetters = 400, betweenWords = 800; // milliseconds
        if (isEnough) {
            FTick.start(betweenWords);
            return true;
        }
        if (!isThere) {
            const TDataSet &rows = *Model()->DataSet();
            const bool isWhole =
                rows.DisplayTextAt(rows.RecNo() - 1, &Sought()).compare(FText, Qt::CaseInsensitive) == 0;
            isWhole ? TickFound() : FTick.start(betweenLetters);
            return true;
        }
    }
    if (isSearching && event.key() == Qt::Key_Escape)
        End();
    else if (isSearching && event.key() == Qt::Key_Backspace) {
        FText.chop(1);
        Find();
    } else if (IsText(event) && (isSearching || event.key() != Qt::Key_Space))
        Type(event.text());
    else {
        const bool isHeld =
            OnTaken && IsLost() && event.modifiers().testFlag(Qt::ControlModifier); // a command, by that word
        if (FView->editTriggers() && event.key() < Qt::Key_Shift && !isHeld)
            End(); // what is typed next is for the row that was found
        return false;
    }
    return true;
}

bool TViewSearch::IsLost() const
{
    return !FText.isEmpty() && !FLine->Found;
}

void TViewSearch::Type(const QString &text)
{
    const TDataSet *const rows = Model()->DataSet();
    if (FLine->property(Signs::TypesAnew).toBool())
        FText.clear();
    if (!rows || (!rows->IsEmpty() && FText.isEmpty() && OnBegin && OnBegin(text)))
        return;
    if (FText.isEmpty() && rows->RecordCount() > 0) // and none comes any more, which would end the search
        FBegun = rows->Bookmark();
    FText += text;
    Find();
    FLine->setProperty(Signs::TypesAnew, text.size() > 1 && IsLost()); // nobody goes on with a word from elsewhere
}

void TViewSearch::Find()
{
    FLine->setProperty(Signs::TypesAnew, false);
    TField *const field = Field ? Field() : nullptr;
    if (FText.isEmpty() || !field)
        return End();
    FSought = field->FieldName();
    if (Model()->DataSet()->IsEmpty()) // a command must not take a row of the table beside it
        return PassesOn() ? void() : Show(false);
    TApplication::Safely([&] {
        int place = PlaceOfTyped(*field);
        for (const TField *const other : place < 0 && OtherFields ? OtherFields() : QList<TField *>())
            if (place < 0 && (place = PlaceOfTyped(*other)) >= 0)
                FSought = other->FieldName();
        const QScopedValueRollback moving(FMoving, true);
        // A command would take what the first letters have found.
        place >= 0 ? Model()->DataSet()->SetRecNo(place + 1) : Model()->DataSet()->GotoBookmark(FBegun);
        Q_EMIT Model()->CursorMoved(true);
        FView->scrollTo(FView->currentIndex());
        if (place >= 0 || !PassesOn())
            Show(place >= 0);
    });
}

bool TViewSearch::PassesOn()
{
    return OnMissed && !FView->editTriggers() && OnMissed(QString(FText));
}

const TField &TViewSearch::Sought() const
{
    return *Model()->DataSet()->FieldByName(FSought);
}

/// The row that is it as a whole, else the first that begins with it, or whose number or day is as great. Where people
/// read something else than what the row holds, such as "Tak" for 1, that is what they type.
int TViewSearch::PlaceOfTyped(const TField &field) const
{
    TDataSet &dataSet = *Model()->DataSet();
    const int known = dataSet.FindTyped(&field, FText), column = Model()->ColumnOf(field.FieldName());
    if (column < 0)
        return known;
    const TElementProps &props = Model()->Column(column);
    const auto isTyped = [&](int place) { // who chooses a row by its number means no greater one
        QString shown = Model()->CellText(place, column);
        shown.removeIf([](QChar sign) { return sign.isSpace(); });
        return !(OnTaken || FView->window()->isModal()) || !field.IsNumeric() || shown.startsWith(FText);
    };
    const bool isShownSo = props.Choices.isEmpty() && props.Edit != ekLookup && (known >= 0 || !field.OnGetText);
    if (field.IsText() ? isShownSo : known >= 0 && isTyped(known))
        return known;
    int first = -1;
    for (int place = 0; place < dataSet.RecordCount(); ++place)
        if (const QString shown = Model()->CellText(place, column); shown.startsWith(FText, Qt::CaseInsensitive)) {
            if (shown.size() == FText.size())
                return place;
            first = first < 0 ? place : first;
        }
    return first;
}

/// Where rows are chosen by ticks nobody needs to type the rest of the only name that begins so.
bool TViewSearch::IsEnoughToTick() const
{
    const auto *const table = qobject_cast<const TDBGridMT *>(FView);
    const int column = Model()->ColumnOf(FSought);
    if (!table || !table->GetIndicators().testFlag(inCheck) || !table->window()->isModal() || column < 0)
        return false;
    int found = 0;
    for (int place = 0; place < Model()->DataSet()->RecordCount() && found < 2; ++place)
        found += Model()->CellText(place, column).startsWith(FText, Qt::CaseInsensitive);
    return found == 1;
}

void TViewSearch::Show(bool found)
{
    const int column = Model()->ColumnOf(FSought);
    if (auto *const cells = qobject_cast<TCellDelegate *>(FView->itemDelegate()))
        cells->SetFound(column, found ? int(FText.size()) : 0);
    ShowLine(column >= 0 ? FText : Sought().DisplayLabel() + QStringLiteral(": ") + FText, found, column);
}

void TViewSearch::ShowLine(const QString &text, bool found, int column)
{
    FLine->Found = found;
    FLine->Text = text;
    FLine->setProperty(Signs::Lost, IsLost());
    // Over the column's title, or as near as it can be seen.
    const QRect rows = FView->viewport()->geometry();
    const QRect cell = FView->visualRect(FView->currentIndex().siblingAtColumn(qMax(0, column)));
    const int width = qMin(
        rows.width(), qMax(cell.width(), FView->fontMetrics().averageCharWidth() * qMax(20, int(text.size()) + 6)));
    const auto *const titles = FView->findChild<TTitleHeader *>();
    const bool hasTitle = titles && column >= 0 && !titles->isHidden();
    const int height = hasTitle ? titles->TitleRect(column).height() : FView->fontMetrics().height() * 2;
    const int left = qBound(rows.left(), rows.left() + cell.left(), rows.right() + 1 - width);
    const int top = qMax(0, rows.top() - height);
    const bool hidesRow = top + height > rows.top() + cell.top();
    FLine->setGeometry(left, hidesRow ? rows.top() + cell.bottom() + 1 : top, width, height);
    FLine->show();
    FLine->raise();
    FLine->update();
}

/// He goes on behind a word that no row has: the right one, or the next on his paper, comes in its place.
void TViewSearch::PassLost()
{
    if (FView->window()->isModal() && !FLine->property(Signs::TypesAnew).toBool())
        FElsewhere += FText + QStringLiteral("; ");
    FLine->setProperty(Signs::TypesAnew, true);
}

/// No word goes on behind a command. Ctrl+A marks one that no row has, as in any field, and else all rows.
bool TViewSearch::EndsWord(QEvent &event)
{
    const bool isKey = event.type() == QEvent::ShortcutOverride || event.type() == QEvent::KeyPress;
    const auto &key = static_cast<const QKeyEvent &>(event);
    if (!isKey || FText.isEmpty() || UseOf(key) == kuModifier || !key.modifiers().testFlag(Qt::ControlModifier))
        return false;
    const bool isMarked = key.matches(QKeySequence::SelectAll);
    if (!IsLost()) {
        if (isMarked)
            End();
        return false;
    }
    isMarked ? void(FLine->setProperty(Signs::TypesAnew, true)) : PassLost();
    event.setAccepted(isMarked);
    return isMarked;
}

/// Words that no row of a dialog has. One alone was a slip that he has mended; several are what he had on his paper.
void TViewSearch::TellMissed()
{
    const QString missed = FMissed.isActive() ? QString() : std::exchange(FElsewhere, {});
    if (missed.count(u';') > 1)
        TellUnplaced(*FView, missed.chopped(2));
}

void TViewSearch::End()
{
    if (FText.isEmpty() && FLine->isHidden())
        return;
    if (!IsLost())
        TellMissed();
    FText.clear();
    FRefusal.End();
    QToolTip::hideText(); // why he was led back to it
    FTick.stop();
    FLine->hide();
    if (auto *const cells = qobject_cast<TCellDelegate *>(FView->itemDelegate()))
        cells->SetFound(-1, 0);
}
