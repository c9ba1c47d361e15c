#include "TJcxLookupComboBox.h"

#include <QCompleter>
#include <QToolTip>
#include <QTreeView>

#include "platform/data/EError.h"
#include "platform/data/TDataSet.h"

#include "DroppedDown.h"
#include "TApplication.h"
#include "TDBGridMT.h"
#include "TFormView.h"

/// Small letters without accents: "Żółw" is found by "zolw".
static QString Folded(const QString &text)
{
    QString result;
    result.reserve(text.size());
    for (const QChar letter : text.normalized(QString::NormalizationForm_D).toCaseFolded())
        if (letter.category() != QChar::Mark_NonSpacing)
            result += letter == u'ł' ? u'l' : letter;
    return result;
}

/// Whoever types a number means none that only ends like it: 80 is no 180, though 19 is 0019. As a whole one it doesn't
/// stand behind a letter either: 2 is in PAL2, but may be anything.
static bool Holds(const QString &texts, const QString &word, bool isWhole = false)
{
    for (qsizetype place = texts.indexOf(word); place >= 0; place = texts.indexOf(word, place + 1)) {
        qsizetype before = place;
        while (word.front().isDigit() && texts[before - 1] == u'0')
            --before;
        const QChar left = texts[before - 1];
        if (!word.front().isDigit() || !(left.isDigit() || (isWhole && before == place && left.isLetter())))
            return true;
    }
    return false;
}

/// The rows that fit, read from the list's dataset when they are painted.
class TJcxLookupComboBox::TRows : public QAbstractTableModel
{
public:
    explicit TRows(const TLookupList &list, QObject *owner) : QAbstractTableModel(owner), FList(list) {}

    bool Open() const
    {
        if (FList.DataSet && !FList.DataSet->Active())
            FList.DataSet->Open();
        return FList.DataSet && FList.DataSet->Active();
    }

    /// Rows whose texts hold every word. First come those of which it is a whole text, such as a country's code, then
    /// those that begin with it.
    void Filter(const QString &text)
    {
        beginResetModel();
        FFound.clear();
        if (Open())
            Find(text.simplified());
        endResetModel();
    }

    void Clear()
    {
        beginResetModel();
        FFound.clear();
        endResetModel();
    }

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(FFound.size()); }
    /// Known without reading the rows.
    int columnCount(const QModelIndex & = {}) const override
    {
        return FList.DataSet ? int(FList.Shown.split(u';', Qt::SkipEmptyParts).size()) : 0;
    }

    QVariant data(const QModelIndex &index, int role) const override
    {
        if (role == Qt::TextAlignmentRole)
            return QVariant::fromValue(Fields()[index.column()]->Alignment() | Qt::AlignVCenter);
        return role == Qt::DisplayRole || role == Qt::EditRole ? TextAt(FFound[index.row()], index.column())
                                                               : QVariant();
    }

    QString TextAt(int row, int column) const { return FList.DataSet->DisplayTextAt(row, Fields()[column]); }
    QString Text(int found) const { return TextAt(FFound[found], 0); }
    QVariant Key(int found) const
    {
        return FList.DataSet->ValueAt(FFound[found], FList.DataSet->FieldByName(FList.Key));
    }

    /// The first row with exactly that text; -1 when there is none.
    int PlaceOf(const QString &text) const
    {
        const QString wanted = Folded(text.trimmed());
        for (int i = 0; i < FFound.size(); ++i)
            if (Folded(Text(i)) == wanted)
                return i;
        return -1;
    }

    int PlaceOfKey(const QVariant &key) const
    {
        const TField *const field = FList.DataSet->FieldByName(FList.Key);
        const auto found =
            std::ranges::find_if(FFound, [&](int row) { return FList.DataSet->ValueAt(row, field) == key; });
        return found == FFound.end() ? -1 : int(found - FFound.begin());
    }

    /// The row that the text stands for; -1 when none or several do. Of namesakes it is the one picked in the list,
    /// else the one that the field holds.
    int Meant(const QString &text, const QVariant &held) const
    {
        const QString wanted = Folded(text);
        QList<int> alike, same;
        for (int column = 0; alike.isEmpty() && column < columnCount(); ++column)
            for (int i = 0; i < FFound.size(); ++i) {
                const QString one = TextAt(FFound[i], column);
                if (Folded(one) == wanted)
                    alike += i;
                if (one == text)
                    same += i;
            }
        if (alike.isEmpty())
            return (FFound.size() == 1 || IsOnlyBeginning(wanted)) && !IsShared(text) ? 0 : -1;
        const QList<int> &rows = same.isEmpty() ? alike : same;
        for (const QVariant &key : {Picked, held})
            for (const int row : rows)
                if (key.isValid() && Key(row) == key)
                    return row;
        const bool isOne = std::all_of(rows.begin(), rows.end(), [&](int row) { return Key(row) == Key(rows[0]); });
        return isOne ? rows[0] : -1;
    }

    /// Of the first row's symbol, whoever else has it within; a figure may be a quantity.
    bool IsOnlyBeginning(const QString &word) const
    {
        const auto begins = [&](int found) { return found < FFound.size() && Folded(Text(found)).startsWith(word); };
        return begins(0) && !begins(1) && !std::ranges::all_of(word, [](QChar one) { return one.isDigit(); });
    }

    /// A whole word with which several rows begin, as a surname that several people have, means none of them. Nor does
    /// a figure that only stands within symbols, unless it is too long for a quantity, as a tax number behind "PL".
    bool IsShared(const QString &typed) const
    {
        constexpr int longest = 4;
        const QString word = Folded(typed.trimmed());
        const bool isFigure =
            word.size() <= longest && std::ranges::all_of(word, [](QChar one) { return one.isDigit(); });
        const auto begins = [&](int row) { return Folded(TextAt(row, 0)).startsWith(word + u' '); };
        const auto isWithin = [&](int row) {
            QString all(u'\n');
            for (int column = 0; column < columnCount(); ++column)
                all += Folded(TextAt(row, column)) + u'\n';
            return !Holds(all, word, true);
        };
        return !word.isEmpty() && PlaceOf(word) < 0 &&
               (std::ranges::count_if(FFound, begins) > 1 ||
                (isFigure && !FFound.isEmpty() && std::ranges::all_of(FFound, isWithin)));
    }

    /// The key of the row that the user went to in the list, until he types again.
    QVariant Picked;

private:
    QList<TField *> Fields() const { return Open() ? FList.DataSet->FieldList(FList.Shown) : QList<TField *>(); }

    void Find(const QString &typed)
    {
        const QString text = Folded(typed);
        const QStringList words = text.split(QLatin1Char(' '), Qt::SkipEmptyParts);
        const QList<TField *> fields = Fields();
        const QString whole = u'\n' + text + u'\n';
        QList<int> same, begin, later;
        const int count = FList.DataSet->RecordCount();
        for (int row = 0; row < count; ++row) {
            QString all(u'\n');
            if (!words.isEmpty())
                for (const TField *const field : fields)
                    all += Folded(FList.DataSet->DisplayTextAt(row, field)) + QLatin1Char('\n');
            if (!std::all_of(words.begin(), words.end(), [&](const QString &word) { return Holds(all, word); }))
                continue;
            if (all.contains(whole))
                FFound += row;
            else if (!QStringView(all).mid(1).startsWith(text))
                later += row;
            else // who types an accent means it
                (FList.DataSet->DisplayTextAt(row, fields.first()).startsWith(typed, Qt::CaseInsensitive) ? same
                                                                                                          : begin) +=
                    row;
        }
        FFound += same + begin + later;
    }

    TLookupList FList;
    QList<int> FFound;
};

static TElementProps Described(TElementProps field)
{
    field.MaxLength = 0; // the key's, not the text's
    return field;
}

/// The small arrow of drop-down lists.
static QIcon DropIcon(const QPalette &colours)
{
    constexpr int size = 64; // scaled down to the type's
    QPixmap picture(size, size);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(colours.color(QPalette::ButtonText));
    painter.setOpacity(0.65);
    painter.drawPolygon(QPolygon({{size / 4, size * 3 / 8}, {size * 3 / 4, size * 3 / 8}, {size / 2, size * 5 / 8}}));
    return picture;
}

TJcxLookupComboBox::TJcxLookupComboBox(const TElementProps &field, QWidget *owner)
    : TLineControl(Described(field), owner), FList(field.List), FAnyText(field.AnyText),
      FRows(new TRows(field.List, this)), FCompleter(new QCompleter(FRows, this))
{
    auto *const table = new QTreeView;
    table->setRootIsDecorated(false);
    table->setHeaderHidden(true);
    table->setUniformRowHeights(true);
    table->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff); // it would lie over the only line
    FCompleter->setPopup(table);
    FCompleter->setWrapAround(false); // behind the last row the old value would come back
    FCompleter->setCompletionMode(QCompleter::UnfilteredPopupCompletion);
    FCompleter->setMaxVisibleItems(12);
    FLine->setCompleter(FCompleter);
    table->installEventFilter(this);
    table->viewport()->installEventFilter(this);
    FDrop = AddButton("", QStringLiteral("Lista (F4)"), [this] { DropDown(); });
    FDrop->setIcon(DropIcon(FLine->palette()));

    FDelay.setParent(this);
    FDelay.setSingleShot(true);
    FDelay.setInterval(300);
    connect(&FDelay, &QTimer::timeout, this, [this] { TApplication::Safely([this] { Search(); }); });
    connect(FLine, &QLineEdit::textEdited, this,
            [this](const QString &text) { TApplication::Safely([&] { Edited(text); }); });
    const auto pick = [this](const QModelIndex &row) {
        if (row.isValid() && !FAnyText)
            FRows->Picked = FRows->Key(row.row());
    };
    connect(FCompleter, qOverload<const QModelIndex &>(&QCompleter::highlighted), this, pick);
    connect(FCompleter, qOverload<const QModelIndex &>(&QCompleter::activated), this, pick);
    connect(
        FCompleter, qOverload<const QString &>(&QCompleter::activated), this, [this] { Chosen(), FLine->TakeAll(); },
        Qt::QueuedConnection);
}

TJcxLookupComboBox::~TJcxLookupComboBox() = default;

void TJcxLookupComboBox::Show(const TFormValue &value)
{
    if (FList.DataSet && FList.DataSet->State() == dsOpening)
        return; // its rows are on their way
    FDelay.stop();
    // Asked once for each value: the text may come from the database.
    if (const QVariant key = value.Value(); !FShown || *FShown != key) {
        FText = LookupText(FList, key);
        FShown = key;
        FRows->Picked.clear();
    }
    FLine->Display(FText);
}

void TJcxLookupComboBox::Take(TFormValue &value)
{
    if (FDelay.isActive() && !FAnyText) // whoever goes on at once means what he would have seen
        Find();
    FDelay.stop();
    FLine->setModified(false);
    const QString text = FLine->Value().trimmed();
    if (FAnyText) {
        const int place = text.isEmpty() ? -1 : FRows->PlaceOf(text);
        return place < 0 ? value.SetText(text) : value.SetValue(FRows->Key(place));
    }
    if (text.isEmpty())
        return value.SetValue(value.Value().typeId() == QMetaType::QString ? QVariant(QString()) : QVariant());
    if (FRows->PlaceOf(text) < 0) {
        if (FList.Search)
            FList.Search(text);
        FRows->Filter(text);
    }
    const int place = FRows->Meant(text, value.Value());
    if (place < 0)
        throw EError(FRows->rowCount() == 0 ? QStringLiteral("„%1” nie ma na liście.").arg(text)
                     : FRows->rowCount() == 1
                         ? QStringLiteral("„%1” to tylko część „%2”; wybierz z listy.").arg(text, FRows->Text(0))
                         : QStringLiteral("„%1” pasuje do kilku pozycji; wybierz jedną.").arg(text));
    value.SetValue(FRows->Key(place));
}

void TJcxLookupComboBox::Allow(bool enabled, bool change)
{
    TLineControl::Allow(enabled, change && (FList.DataSet || FAnyText));
    FDrop->setVisible(enabled && change && FList.DataSet);
}

/// What fits so little is not asked for.
static bool IsTooShort(const QString &text)
{
    return text.trimmed().size() < 2;
}

void TJcxLookupComboBox::Edited(const QString &text)
{
    FIsLonger = text.size() > FBefore.size() || !FBefore.startsWith(text);
    FAskedFor = false;
    FBefore = text;
    FRows->Picked.clear();
    if (FList.Search) {
        FDelay.stop();
        return IsTooShort(text) ? FRows->Clear() : FDelay.start();
    }
    Filter(text);
    Complete(text);
}

void TJcxLookupComboBox::Filter(const QString &text)
{
    FRows->Filter(text);
    auto *const table = static_cast<QTreeView *>(FCompleter->popup());
    for (int column = 0; column < FRows->columnCount() - 1; ++column)
        table->resizeColumnToContents(column);
    table->setMinimumWidth(WantedWidth());
}

/// The columns as wide as their texts, but no wider than half a screen.
int TJcxLookupComboBox::WantedWidth() const
{
    const QAbstractItemView *const table = FCompleter->popup();
    int width = table->verticalScrollBar()->sizeHint().width() + 2 * table->frameWidth();
    for (int column = 0; column < FRows->columnCount(); ++column)
        width += table->sizeHintForColumn(column);
    return qMax(FLine->width(), qMin(width, FLine->screen()->availableSize().width() / 2));
}

void TJcxLookupComboBox::Complete(const QString &typed)
{
    if (!FIsLonger || FAnyText || typed.isEmpty() || FRows->rowCount() == 0 || FRows->IsShared(typed))
        return; // any text may be all that is meant: "Kiel", not "Kielce"
    const QString whole = FRows->Text(0);
    if (whole.size() <= typed.size() || Folded(whole.left(typed.size())) != Folded(typed))
        return;
    FLine->setText(typed + whole.mid(typed.size()));
    FLine->setSelection(int(whole.size()), int(typed.size() - whole.size()));
}

void TJcxLookupComboBox::Find()
{
    const QString typed = FBefore;
    FDelay.stop();
    FList.Search(typed);
    Filter(typed);
    Complete(typed);
}

void TJcxLookupComboBox::Search()
{
    Find();
    if (!FLine->hasFocus())
        return;
    if (FRows->rowCount() > 0)
        FCompleter->complete();
    else
        FCompleter->popup()->hide();
}

void TJcxLookupComboBox::DropDown()
{
    FLine->setFocus();
    if (FDelay.isActive())
        return Search();
    if (FList.Search && IsTooShort(FBefore))
        FRows->Clear();
    else
        Filter(FList.Search ? FBefore : QString());
    if (FRows->rowCount() > 0)
        FCompleter->complete();
    if (!FLine->isModified()) {
        // The arrows lead on from the present value.
        const int now = FShown && FRows->rowCount() > 0 ? FRows->PlaceOfKey(*FShown) : -1;
        FCompleter->popup()->setCurrentIndex(FCompleter->completionModel()->index(now, 0));
        FLine->TakeAll(); // what is typed over the list is no addition
    }
    FIsTold = FRows->rowCount() == 0 && !FAnyText;
    if (FIsTold)
        QToolTip::showText(
            FLine->mapToGlobal(QPoint(0, FLine->height() / 2)),
            FList.Search ? QStringLiteral("Wpisz początek, aby szukać.") : QStringLiteral("Lista jest pusta."), FLine);
}

/// False when there was nothing to take back. Whoever closes a list by Escape also closes what is said instead of it.
bool TJcxLookupComboBox::GiveUp()
{
    if (FLine->text() == FText && !FCompleter->popup()->isVisible()) {
        const bool isTold = std::exchange(FIsTold, false) && QToolTip::isVisible();
        QToolTip::hideText();
        return isTold;
    }
    if (FLine->text() != FText)
        TakenBack.start();
    FDelay.stop();
    FCompleter->popup()->hide();
    FBefore.clear();
    FRows->Picked.clear();
    FLine->Display(FText);
    FLine->TakeAll();
    GivenUp();
    return true;
}

/// What it is about is chosen there, and what belongs to that stands beside it.
static bool BeginsRow(const TDBGridMT &table)
{
    const QModelIndex cell = table.currentIndex();
    const QString &named = table.Paper.BeginsWith;
    if (!named.isEmpty())
        return table.GetCurrentFieldName().compare(named, Qt::CaseInsensitive) == 0;
    int first = 0;
    while (first < cell.column() && (table.isColumnHidden(first) || table.Model()->IsCheck(first) ||
                                     !cell.siblingAtColumn(first).flags().testFlag(Qt::ItemIsEditable)))
        ++first;
    return first == cell.column();
}

/// In a column Down leads on where there is nothing left to choose, unless he has asked for the list: behind what a row
/// begins with to the cell beside it, else to the next row.
bool TJcxLookupComboBox::LeadsDown(const QKeyEvent &key)
{
    if (key.key() != Qt::Key_Down || (key.modifiers() & ~Qt::KeypadModifier) || !IsInCell() || FBefore.isEmpty() ||
        FAskedFor || FRows->rowCount() != 1 || (FAnyText && FRows->PlaceOf(FLine->text()) < 0))
        return false;
    FCompleter->popup()->hide();
    const QPointer table = qobject_cast<TDBGridMT *>(FLine->parentWidget()->parentWidget());
    const QPersistentModelIndex cell = table && !BeginsRow(*table) ? table->currentIndex() : QModelIndex();
    QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
    QCoreApplication::sendEvent(FLine, &enter);
    if (table && cell.isValid() && cell != table->currentIndex() && cell.row() == table->currentIndex().row()) {
        QKeyEvent down(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier);
        QCoreApplication::sendEvent(table, &down);
    }
    return true;
}

/// The arrows have led to another row, whose text the field shows.
bool TJcxLookupComboBox::IsInList() const
{
    const QModelIndex row = FCompleter->popup()->currentIndex();
    return row.isValid() && FCompleter->popup()->selectionModel()->isSelected(row) &&
           row.siblingAtColumn(0).data().toString() != FText;
}

/// One Enter or Tab chooses and goes on, unless the dialog would go before the user has seen his choice.
bool TJcxLookupComboBox::PressedInList(QKeyEvent &key)
{
    if (FDelay.isActive() && !ChangesText(key) && UseOf(key) != kuModifier && key.key() != Qt::Key_Escape)
        TApplication::Safely([this] { Search(); }); // what he chooses from is what he would have seen
    if (key.key() == Qt::Key_Escape)
        return GiveUp();
    if (LeadsDown(key))
        return true;
    const bool isTab =
        (key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab) && (FLine->isModified() || IsInList());
    if (!IsPlainEnter(key) && !isTab)
        return false;
    const bool closesDialog = !isTab && qobject_cast<QDialog *>(FLine->window()) && !IsInCell() && !EnterLeadsOn(FLine);
    const QModelIndex row = FCompleter->popup()->currentIndex();
    // Qt begins at the first row, which nobody has gone to yet.
    const bool isChosen = row.isValid() && ((!FAnyText && !FRows->IsShared(FBefore)) ||
                                            FCompleter->popup()->selectionModel()->isSelected(row));
    if (closesDialog && isChosen)
        return false;
    // Whoever has gone to a line is done with this cell, and types on beside it.
    for (QWidget *around = FLine; around && IsInList(); around = around->parentWidget())
        if (auto *const grid = qobject_cast<TDBGridMT *>(around))
            grid->GoOnAlong();
    FCompleter->popup()->hide();
    if (isChosen)
        Enter(row.siblingAtColumn(0).data().toString());
    if (!closesDialog)
        QCoreApplication::sendEvent(FLine, &key);
    return true;
}

/// Who doesn't look takes back as many letters as he has typed, and what was completed with them.
void TJcxLookupComboBox::TakeBack()
{
    const int typed = FLine->selectionStart();
    if (typed > 0 && typed == FBefore.size() && FLine->selectionEnd() == FLine->text().size())
        FLine->setSelection(typed - 1, int(FLine->text().size()) - typed + 1);
}

bool TJcxLookupComboBox::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress &&
        static_cast<QKeyEvent *>(event)->keyCombination() == QKeyCombination(Qt::Key_Backspace))
        TakeBack();
    FAskedFor |= event->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(event)->key() == Qt::Key_F4;
    // X11 tells a list that it has the keyboard when it may have closed already, and its field would take it back.
    if (watched != FLine && event->type() == QEvent::Hide)
        FCompleter->popup()->setFocusProxy(nullptr);
    if (watched == FCompleter->popup() && event->type() == QEvent::Show) // wider than its field, it stays on the screen
        FCompleter->popup()->move(
            qMin(FCompleter->popup()->x(), FLine->screen()->availableGeometry().right() - FCompleter->popup()->width()),
            FCompleter->popup()->y());
    // A command's key may have been on its way to the window when the list opened: it has led elsewhere.
    if (watched == FLine &&
        (event->type() == QEvent::Hide ||
         (event->type() == QEvent::FocusOut && static_cast<QFocusEvent *>(event)->reason() == Qt::ShortcutFocusReason)))
        FCompleter->popup()->hide();
    if (watched != FLine && event->type() == QEvent::KeyPress)
        return PressedInList(*static_cast<QKeyEvent *>(event));
    if (watched != FLine)
        return GoesBeyond(*event, *FCompleter->popup(), *FLine, [this] {
            if (IsInList())
                Enter(FCompleter->popup()->currentIndex().siblingAtColumn(0).data().toString());
        });
    if (event->type() == QEvent::KeyPress && !FLine->isReadOnly()) {
        const auto *const key = static_cast<QKeyEvent *>(event);
        if ((key->key() == Qt::Key_Escape && GiveUp()) || LeadsDown(*key))
            return true;
        const bool drops = key->key() == Qt::Key_Down || key->key() == Qt::Key_F4;
        if (drops && !(key->modifiers() & ~(Qt::AltModifier | Qt::KeypadModifier)) &&
            !FCompleter->popup()->isVisible()) {
            const bool goesOn = FDelay.isActive() && key->key() == Qt::Key_Down && !key->modifiers();
            TApplication::Safely([this] { DropDown(); });
            if (goesOn && FCompleter->popup()->isVisible()) // as if he had waited for it
                QCoreApplication::sendEvent(FCompleter->popup(), event);
            return true;
        }
    }
    return TLineControl::eventFilter(watched, event);
}
