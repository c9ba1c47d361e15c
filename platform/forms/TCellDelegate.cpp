#include "TCellDelegate.h"

#include <QCompleter>
#include <QTableView>
#include <QToolTip>

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TRowView.h"

#include "Colours.h"
#include "Later.h"
#include "Signs.h"
#include "TApplication.h"
#include "TDBGridMT.h"
#include "TDataSetModel.h"
#include "TFieldNote.h"
#include "TFormControl.h"
#include "TFormValue.h"
#include "TFormView.h"
#include "TViewSearch.h"
#include "ViewColours.h"

/// Some pages show the same rows in two tables, or have fields of the current one.
static bool IsInTableOf(const TDataSet *rows, const QWidget *widget)
{
    for (; widget; widget = widget->parentWidget())
        if (const auto *const source =
                qobject_cast<const TDataSource *>(widget->property(Signs::Rows).value<QObject *>()))
            return source->DataSet() == rows;
        else if (const auto *const table = qobject_cast<const QAbstractItemView *>(widget))
            if (const auto *const model = qobject_cast<const TDataSetModel *>(table->model()))
                return model->DataSet() == rows;
    return false;
}

TCellDelegate::TCellDelegate(QAbstractItemView *view)
    : QStyledItemDelegate(view), FView(view), FModel(static_cast<TDataSetModel *>(view->model()))
{
    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *, const QWidget *now) {
        const TDataSet *const rows = now && now->window() == FView->window() ? FModel->DataSet() : nullptr;
        if (rows && !IsInTableOf(rows, now) && !FView->property(Signs::KeepsOrder).toBool())
            TApplication::Safely([rows] { TRowView::KeepOrder(*rows, false); });
    });
}

TCellDelegate::~TCellDelegate() = default;

void TCellDelegate::SetFound(int column, int length)
{
    FFoundColumn = column;
    FFoundLength = length;
    FView->viewport()->update();
}

int TCellDelegate::RowHeight() const
{
    const QFontMetrics type = FView->fontMetrics();
    return (type.lineSpacing() + qMax(4, type.height() / 3)) * FModel->RecordLines();
}

QRect TCellDelegate::LineRect(const QRect &place, int column) const
{
    const QList<int> &stack = FModel->StackOf(column);
    if (stack.size() < 2)
        return place;
    const int height = place.height() / FModel->RecordLines();
    return {place.left(), place.top() + height * int(stack.indexOf(column)), place.width(), height};
}

QSize TCellDelegate::sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const
{
    return {QStyledItemDelegate::sizeHint(option, index).width(), RowHeight()};
}

// Looks

int TCellDelegate::FirstColumn() const
{
    const auto &table = static_cast<const QTableView &>(*FView);
    int column = 0;
    while (column < FModel->columnCount() - 1 && table.isColumnHidden(column))
        ++column;
    return column;
}

int TCellDelegate::IndentOf(const QModelIndex &index) const
{
    if (!FModel->HasBranches() || FModel->TopOf(index.column()) != FirstColumn())
        return 0;
    return (FModel->LevelOf(index) + (FModel->IsFooter(index) ? 0 : 1)) * IconSizeOf(FView);
}

/// Over all lines of the record.
QRect TCellDelegate::RecordRect(const QModelIndex &index) const
{
    QRect place = FView->visualRect(index);
    if (FModel->RecordLines() > 1 && place.isValid())
        place.setHeight(RowHeight());
    return place;
}

QRect TCellDelegate::MarkRect(const QModelIndex &index) const
{
    if (!FModel->HasBelow(index))
        return {};
    const QRect cell = RecordRect(index.siblingAtColumn(FirstColumn()));
    const int size = IconSizeOf(FView);
    return {cell.left() + FModel->LevelOf(index) * size, cell.top(), size, cell.height()};
}

void TCellDelegate::PaintMark(QPainter &painter, const QModelIndex &index) const
{
    QStyleOption mark;
    mark.initFrom(FView);
    mark.rect = MarkRect(index);
    mark.state = QStyle::State_Enabled | QStyle::State_Children;
    mark.state.setFlag(QStyle::State_Open, FModel->IsOpen(index));
    FView->style()->drawPrimitive(QStyle::PE_IndicatorBranch, &mark, &painter, FView);
}

/// A heading's name runs over the columns of which it has nothing to say.
void TCellDelegate::PaintHeading(QPainter &painter, const QStyleOptionViewItem &option, const QModelIndex &index) const
{
    const QPalette &palette = option.palette;
    const bool isSelected = option.state & QStyle::State_Selected, isStrong = isSelected && FView->hasFocus();
    const QRect &cell = option.rect;
    const bool isFooter = FModel->IsFooter(index);
    painter.save();
    painter.setClipRect(cell);
    painter.fillRect(cell, isSelected ? Mixed(palette, QPalette::Base, QPalette::Highlight, isStrong ? 1 : 0.25)
                                      : Mixed(palette, QPalette::Base, QPalette::WindowText, isFooter ? 0.02 : 0.06));
    if (isFooter)
        painter.fillRect(cell.left(), cell.top(), cell.width(), 1, LineColour(palette));
    painter.fillRect(cell.left(), cell.bottom(), cell.width(), 1, LineColour(palette));
    painter.setPen(palette.color(isStrong ? QPalette::HighlightedText : QPalette::Text));
    QFont bold = option.font;
    bold.setBold(true);
    painter.setFont(bold);
    const int margin = MarginOf(FView);
    const int from = FirstColumn();
    const auto text = [&](int column) {
        return column > 0 ? index.siblingAtColumn(column).data().toString() : QString();
    };
    int to = from + 1;
    const auto isSilent = [&](int column) {
        const QList<int> &stack = FModel->StackOf(column);
        return FModel->TopOf(column) != column ||
               std::all_of(stack.begin(), stack.end(), [&](int below) { return text(below).trimmed().isEmpty(); });
    };
    while (to < FModel->columnCount() && isSilent(to))
        ++to;
    if (index.column() >= to) {
        for (const int column : FModel->StackOf(index.column()))
            painter.drawText(LineRect(cell, column).adjusted(0, 0, -margin, 0),
                             index.siblingAtColumn(column).data(Qt::TextAlignmentRole).toInt(), text(column));
    } else {
        const QModelIndex first = index.siblingAtColumn(from);
        QRect place = RecordRect(first);
        place.setLeft(place.left() + IndentOf(first) + margin);
        for (int column = from + 1; column < to; ++column)
            place.setRight(qMax(place.right(), FView->visualRect(index.siblingAtColumn(column)).right()));
        place.setRight(place.right() - margin);
        if (!isFooter)
            PaintMark(painter, index);
        painter.drawText(place, Qt::AlignVCenter | Qt::TextSingleLine,
                         painter.fontMetrics().elidedText(index.siblingAtColumn(0).data().toString(), Qt::ElideRight,
                                                          place.width()));
    }
    painter.restore();
}

void TCellDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const
{
    if (FModel->IsHeading(index))
        return PaintHeading(*painter, option, index);
    if (FModel->RecordLines() == 1)
        return PaintCell(*painter, option, index);
    QStyleOptionViewItem line = option;
    for (const int column : FModel->StackOf(index.column())) {
        const QModelIndex cell = index.siblingAtColumn(column);
        line.rect = LineRect(option.rect, column);
        line.state.setFlag(QStyle::State_HasFocus, FView->hasFocus() && cell == FView->currentIndex());
        PaintCell(*painter, line, cell);
    }
    painter->fillRect(option.rect.left(), option.rect.bottom(), option.rect.width(), 1, LineColour(option.palette));
}

void TCellDelegate::PaintCell(QPainter &painter, const QStyleOptionViewItem &option, const QModelIndex &index) const
{
    const TCellParams cell = FModel->CellParams(index);
    const QPalette &palette = option.palette;
    const bool isSelected = option.state & QStyle::State_Selected;
    const bool isStrong = isSelected && FView->hasFocus();
    QRect place = option.rect;
    // Of several lists on a window one has the keyboard.
    const QColor ground = isSelected ? Mixed(palette, QPalette::Base, QPalette::Highlight, isStrong ? 1 : 0.25)
                          : cell.Background.isValid() ? GroundOf(palette, cell.Background)
                                                      : palette.color(QPalette::Base);
    if (isSelected || cell.Background.isValid())
        painter.fillRect(place, ground);
    if (RowLines)
        painter.fillRect(place.left(), place.bottom(), place.width(), 1, RowLineColour(palette));
    if (ColLines)
        painter.fillRect(place.right(), place.top(), 1, place.height(), RowLineColour(palette));

    const int margin = MarginOf(FView);
    if (const int indent = IndentOf(index)) {
        if (FModel->HasBelow(index))
            PaintMark(painter, index);
        place.setLeft(place.left() + indent);
    }
    if (HasButton(index)) {
        const QRect button = ButtonRect(index);
        PaintButton(painter, button, index.column());
        place.setRight(button.left() - 1);
    }
    place.adjust(margin, 0, -margin, 0);
    const int size = IconSizeOf(FView), width = qRound(size * cell.IconWidth);
    const TField *const field = FModel->FieldAt(index.column());
    // In a group there may be room for one of both, and no number can be shortened.
    const bool yields =
        field && field->IsNumeric() && IndentOf(index) &&
        painter.fontMetrics().horizontalAdvance(index.data().toString()) > place.width() - width - margin;
    if (yields)
        place.setLeft(option.rect.left() + margin);
    if (!cell.Icon.isNull() && ShowGraphics && !yields) {
        cell.Icon.paint(&painter, QRect(place.left(), place.center().y() - size / 2, width, size));
        place.setLeft(place.left() + width + margin);
    }
    if (cell.Bar > 0) {
        // Its frame keeps it apart from the colour of a selected row.
        const QRect whole = option.rect.adjusted(4, 2, -4, -3);
        const QRect bar(whole.topLeft(), QSize(qRound(whole.width() * cell.Bar), whole.height()));
        const QColor base = palette.color(QPalette::Base);
        painter.fillRect(bar.adjusted(-1, -1, 1, 1), base);
        painter.fillRect(bar, LegibleOn(base, cell.Color));
    }
    if (isStrong)
        painter.setPen(palette.color(QPalette::HighlightedText));
    else
        painter.setPen(cell.Color.isValid() ? LegibleOn(ground, cell.Color) : palette.color(QPalette::Text));
    const bool ownFont = cell.Bold || cell.Italic || cell.Underline || cell.StrikeOut;
    if (ownFont) {
        QFont font = option.font;
        font.setBold(cell.Bold);
        font.setItalic(cell.Italic);
        font.setUnderline(cell.Underline);
        font.setStrikeOut(cell.StrikeOut);
        painter.setFont(font);
    }
    if (FModel->IsCheck(index.column()))
        PaintCheck(painter, option.rect, index);
    else
        PaintText(painter, place, index, Qt::Alignment(index.data(Qt::TextAlignmentRole).toInt()));
    if (ownFont)
        painter.setFont(option.font);
    if (option.state & QStyle::State_HasFocus && FView->editTriggers()) {
        painter.setPen(palette.color(isStrong ? QPalette::HighlightedText : QPalette::Highlight));
        painter.drawRect(option.rect.adjusted(0, 0, -1, -2));
    }
}

static QRect CheckRect(const QRect &cell, const QWidget *view)
{
    const int size = CheckBoxSizeOf(view);
    return QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, {size, size}, cell);
}

void TCellDelegate::PaintCheck(QPainter &painter, const QRect &cell, const QModelIndex &index) const
{
    QStyleOptionViewItem box;
    box.initFrom(FView);
    box.rect = CheckRect(cell, FView);
    box.state = QStyle::State_Enabled |
                (index.data(Qt::CheckStateRole).toInt() == Qt::Checked ? QStyle::State_On : QStyle::State_Off);
    FView->style()->drawPrimitive(QStyle::PE_IndicatorItemViewItemCheck, &box, &painter, FView);
}

bool TCellDelegate::DropsDown(int column) const
{
    const TField *const field = FModel->FieldAt(column);
    const TEditKind kind = FModel->Column(column).Edit;
    if (kind == ekAuto && field)
        return field->FieldKind() == fkLookup || (field->IsDateOrTime() && field->DataType() != ftTime);
    return kind == ekChoice || kind == ekCombo || kind == ekLookup || kind == ekDate || kind == ekDateTime;
}

/// The current cell shows that there is more to it than typing.
bool TCellDelegate::HasButton(const QModelIndex &index) const
{
    if (!FView->editTriggers())
        return false;
    const TElementProps &column = FModel->Column(index.column());
    return (column.InTable.ShowEditButtons || index == FView->currentIndex()) &&
           (!column.SideButtons.empty() || DropsDown(index.column())) && index.flags().testFlag(Qt::ItemIsEditable);
}

QRect TCellDelegate::ButtonRect(const QModelIndex &index) const
{
    if (!FView->editTriggers() || !index.flags().testFlag(Qt::ItemIsEditable))
        return {};
    QRect place = FView->visualRect(index);
    if (FModel->IsCheck(index.column()))
        return CheckRect(place, FView).adjusted(-2, -2, 2, 2);
    place.setLeft(place.right() - IconSizeOf(FView) - 2);
    return HasButton(index) ? place.adjusted(0, 1, -1, -2) : QRect();
}

void TCellDelegate::PaintButton(QPainter &painter, const QRect &place, int column) const
{
    painter.fillRect(place, FView->palette().color(QPalette::Button));
    if (FModel->Column(column).SideButtons.empty()) {
        const int size = IconSizeOf(FView) * 3 / 4;
        QIcon::fromTheme("arrow-down")
            .paint(&painter, QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, {size, size}, place));
    } else {
        painter.setPen(FView->palette().color(QPalette::ButtonText));
        painter.drawText(place, Qt::AlignCenter, "…");
    }
}

void TCellDelegate::PaintText(QPainter &painter, const QRect &place, const QModelIndex &index,
                              Qt::Alignment alignment) const
{
    QString text = index.data().toString();
    if (text.isEmpty())
        return;
    text.replace(u'\n', u' ');
    // Measuring costs as much as painting: most texts fit by far.
    const QFontMetrics type = painter.fontMetrics();
    if (text.size() * type.maxWidth() / 2 > place.width())
        text = type.elidedText(text, Qt::ElideRight, place.width());
    if (index.column() == FFoundColumn && index.row() == FView->currentIndex().row()) {
        const int found = type.horizontalAdvance(text, FFoundLength);
        const int bottom = place.center().y() + type.height() / 2;
        painter.fillRect(place.left(), bottom - 2, found, 2, painter.pen().color());
    }
    painter.drawText(place, int(alignment) | Qt::TextSingleLine, text);
}

bool TCellDelegate::helpEvent(QHelpEvent *event, QAbstractItemView *view, const QStyleOptionViewItem &option,
                              const QModelIndex &index)
{
    const QString text = index.data().toString();
    const bool hasPicture = index.isValid() && FModel->HasPictures(index.column());
    const int room = option.rect.width() - 2 * MarginOf(view) - (hasPicture ? IconSizeOf(view) + MarginOf(view) : 0);
    if (event->type() != QEvent::ToolTip || view->fontMetrics().size(0, text).width() <= room)
        return QStyledItemDelegate::helpEvent(event, view, option, index);
    QToolTip::showText(event->globalPos(), text, view->viewport(), option.rect);
    return true;
}

// Editing

TElementProps TCellDelegate::EditedProps(int column) const
{
    TElementProps props = FModel->Column(column);
    props.Caption.clear();
    props.Wide = true;
    if (const TField *const field = FModel->FieldAt(column); field->FieldKind() == fkLookup) {
        const TField::TLookup &lookup = field->Lookup();
        props.Name = lookup.KeyFields;
        props.Edit = ekLookup;
        props.List = {lookup.DataSet, lookup.LookupKeyFields, lookup.ResultField};
    }
    return props;
}

void TCellDelegate::Toggle(const QModelIndex &index)
{
    TElementProps props = EditedProps(index.column());
    const std::unique_ptr<TFormValue> value = ValuesOf(FModel->DataSource())(props);
    const bool checked = index.data(Qt::CheckStateRole).toInt() != Qt::Checked;
    BeginEdit(*value);
    value->SetValue(props.Checked.isEmpty()
                        ? QVariant(checked)
                        : QVariant((checked ? props.Checked : props.Unchecked).section(u';', 0, 0)));
    PostIfImmediate(index.column());
}

bool TCellDelegate::PressButton(const QModelIndex &index)
{
    if (!index.flags().testFlag(Qt::ItemIsEditable) || FModel->Column(index.column()).SideButtons.empty())
        return false;
    Run(FModel->Column(index.column()).SideButtons.front().Action);
    return true;
}

/// As in forms: F4 where nothing drops down, Shift+F4 always; and Ctrl+Enter.
bool TCellDelegate::IsButtonKey(const QKeyEvent &event, const QModelIndex &index) const
{
    if (!index.isValid() || FModel->Column(index.column()).SideButtons.empty())
        return false;
    const Qt::KeyboardModifiers modifiers = event.modifiers() & ~Qt::KeypadModifier;
    if (event.key() == Qt::Key_F4)
        return modifiers == Qt::ShiftModifier || (!modifiers && !DropsDown(index.column()));
    return (event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter) && modifiers == Qt::ControlModifier;
}

/// What was typed is given up, but for a list: that begins with it.
void TCellDelegate::Run(std::function<void()> button)
{
    const QPersistentModelIndex cell = FView->currentIndex();
    const int column = cell.column();
    const auto *const line = FControl && FTyped ? qobject_cast<const QLineEdit *>(FControl->Widget()) : nullptr;
    FView->setProperty(SoughtInCell, line ? line->text().trimmed() : QString());
    const auto done = qScopeGuard([this] { FView->setProperty(SoughtInCell, {}); });
    GiveUp();
    const QString before = cell.data().toString();
    TApplication::Safely([&] {
        button();
        PostIfImmediate(column);
        if (auto *const table = qobject_cast<TDBGridMT *>(FView); table && cell.data().toString() != before)
            table->PassCell(cell);
    });
}

/// A new row waits for its other values.
void TCellDelegate::PostIfImmediate(int column) const
{
    TDataSet *const dataSet = FModel->DataSet();
    if (dataSet && column >= 0 && column < FModel->columnCount() && FModel->Column(column).InTable.ImmediatePost &&
        dataSet->State() == dsEdit && dataSet->Modified())
        dataSet->Post();
}

/// Who types down a column finds the next row below, also where the table is sorted by what he types.
void TCellDelegate::BeginEdit(TFormValue &value) const
{
    FView->setProperty(Signs::Typed, true); // whoever closes the window may ask
    TRowView::KeepOrder(*FModel->DataSet(), true);
    value.BeginEdit();
}

QWidget *TCellDelegate::createEditor(QWidget *owner, const QStyleOptionViewItem &, const QModelIndex &index) const
{
    if (FModel->IsCheck(index.column()))
        return nullptr;
    TElementProps props = EditedProps(index.column());
    FValue = ValuesOf(FModel->DataSource())(props);
    if (props.Edit == ekMemo)
        props.Edit = ekText;
    FControl = TFormControl::Make(props, owner);
    FTyped = FHasTyped = false;
    FControl->Typed = [this] {
        FTyped = true;
        delete FReason;
        TApplication::Safely([this] { BeginEdit(*FValue); });
    };
    FControl->Done = [] {};
    SetUpEditor(props);
    return FControl->Widget();
}

void TCellDelegate::SetUpEditor(const TElementProps &props) const
{
    auto *const self = const_cast<TCellDelegate *>(this);
    const TColumnProps &column = props.InTable;
    QWidget *const editor = FControl->Widget();
    if (auto *const combo = qobject_cast<QComboBox *>(editor)) {
        if (column.DropDownRows > 0)
            combo->setMaxVisibleItems(column.DropDownRows);
        combo->view()->setMinimumWidth(column.DropDownWidth > 0 ? column.DropDownWidth : combo->sizeHint().width());
        combo->view()->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff); // it would lie over the only line
        if (column.ImmediatePost)
            connect(combo, &QComboBox::activated, self, [self, combo] {
                if (self->Accepts(combo))
                    Q_EMIT self->closeEditor(combo);
            });
    }
    auto *const line = qobject_cast<QLineEdit *>(editor);
    if (!line)
        return;
    if (auto *const list = line->findChild<QCompleter *>()) {
        if (column.DropDownRows > 0)
            list->setMaxVisibleItems(column.DropDownRows);
        if (column.DropDownWidth > 0)
            list->popup()->setMinimumWidth(column.DropDownWidth);
    }
    for (const auto &button : props.SideButtons) {
        QAction *const action = line->addAction(QIcon::fromTheme(QStringLiteral("view-more-horizontal-symbolic")),
                                                QLineEdit::TrailingPosition);
        action->setToolTip(button.Hint);
        connect(action, &QAction::triggered, self, [self, run = button.Action] { self->Run(run); });
    }
}

void TCellDelegate::setEditorData(QWidget *editor, const QModelIndex &) const
{
    if (FTyped || !FControl)
        return;
    FControl->Show(*FValue);
    SelectText(editor);
}

/// A field may show a message about its new value, and the focus goes there: the editor has to stay meanwhile.
static bool IsBeingTaken(const QObject *editor)
{
    return editor->property("isBeingTaken").toBool();
}

void TCellDelegate::TakeOver()
{
    if (!FControl || !FTyped || IsBeingTaken(FControl->Widget()))
        return;
    const QPointer<QWidget> editor = FControl->Widget();
    editor->setProperty("isBeingTaken", true);
    const auto taken = qScopeGuard([editor] { editor && editor->setProperty("isBeingTaken", false); });
    if (FGivenUp) {
        SelectText(editor);
        throw EAbort();
    }
    FAsked = false;
    auto refused = qScopeGuard([&] {
        FGivenUp = FAsked;
        SelectText(editor);
        // A save that is under way asks for no other place: he stands where something is to be mended.
        if (auto *const table = qobject_cast<TDBGridMT *>(FView); table && !FRefusal.IsPassed())
            table->HoldTyping({});
    });
    try {
        FControl->Take(*FValue);
    } catch (const EAbort &) {
        if (FAsked && editor) { // he wants nothing of what was offered, and is not asked again when he goes elsewhere
            FTyped = false;
            FControl->Show(*FValue);
        }
        throw;
    }
    refused.dismiss();
    FTyped = false;
    if (auto *const table = qobject_cast<TDBGridMT *>(FView); table && FAsked)
        Later(table, [table, cell = QPersistentModelIndex(table->currentIndex())] { table->PassCell(cell); });
    if (const TField *const field = FControl ? FModel->FieldAt(FView->currentIndex().column()) : nullptr;
        field && field->IsText()) // a number that is none may have been answered by a choice
        FControl->Show(*FValue);
}

bool TCellDelegate::Accepts(QWidget *editor, bool byMouse)
{
    const QPointer<QWidget> open = editor; // what the value has asked for may have closed it
    try {
        TakeOver();
        return true;
    } catch (const std::exception &error) {
        // The mouse takes tool tips away. What he types when he has read the message is for this cell.
        if (byMouse || !open) {
            TApplication::HandleException();
            FRefusal.End();
        } else {
            FRefusal.Begin(*editor);
            delete FReason;
            FReason = new TFieldNote(editor, QString::fromUtf8(error.what()));
            connect(editor, &QObject::destroyed, FReason, &QObject::deleteLater);
        }
    }
    return false;
}

bool TCellDelegate::Finish(bool byMouse)
{
    if (!FControl)
        return true;
    const QPointer<QWidget> editor = FControl->Widget();
    FGivenUp &= !byMouse;
    if (!Accepts(editor, byMouse)) {
        if (editor) {
            editor->setFocus();
            SelectText(editor);
        }
        return false;
    }
    if (FControl)
        Q_EMIT closeEditor(FControl->Widget());
    return true;
}

void TCellDelegate::HoldTyping(const QString &why)
{
    if (!FControl)
        return;
    FRefusal.Begin(*FControl->Widget(), why);
    FRefusal.HoldAll();
}

bool TCellDelegate::Holds(QKeyEvent &key)
{
    return FControl && FRefusal.Stops(*FControl->Widget(), key);
}

bool TCellDelegate::GiveUp()
{
    const bool wasTyped = FControl && std::exchange(FTyped, false);
    if (FControl)
        Q_EMIT closeEditor(FControl->Widget());
    return wasTyped;
}

void TCellDelegate::setModelData(QWidget *editor, QAbstractItemModel *, const QModelIndex &) const
{
    FGivenUp = false;
    const_cast<TCellDelegate *>(this)->Accepts(editor);
}

void TCellDelegate::updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                                         const QModelIndex &index) const
{
    editor->setGeometry(option.rect.adjusted(IndentOf(index), 0, 0, 0));
}

/// Whatever was typed and not taken over is given up.
void TCellDelegate::destroyEditor(QWidget *editor, const QModelIndex &index) const
{
    FControl = nullptr;
    FTyped = false;
    // Qt sees to it only in the window in front, and a message or a list of choices may be there.
    if (editor->isAncestorOf(editor->window()->focusWidget()))
        FView->setFocus();
    QStyledItemDelegate::destroyEditor(editor, index);
    // The view is still busy with the cell.
    QMetaObject::invokeMethod(
        FView, [this, column = index.column()] { TApplication::Safely([&] { PostIfImmediate(column); }); },
        Qt::QueuedConnection);
}

/// None in a list that takes no other texts.
static QLineEdit *LineIn(QObject *editor)
{
    auto *const list = qobject_cast<QComboBox *>(editor);
    return list ? list->lineEdit() : qobject_cast<QLineEdit *>(editor);
}

/// In a card the arrows change a day or a time under the cursor; a column is typed down by them. Lists keep theirs.
/// With Ctrl they come here from the first or the last row, where no command has taken them.
static bool IsForTable(const QKeyEvent &key, QWidget *editor)
{
    const Qt::KeyboardModifiers modifiers = key.modifiers() & ~Qt::KeypadModifier;
    const bool isFar = (!modifiers && (key.key() == Qt::Key_PageUp || key.key() == Qt::Key_PageDown)) ||
                       (modifiers == Qt::ControlModifier && (key.key() == Qt::Key_Home || key.key() == Qt::Key_End));
    if (isFar) // the editor would let it pass, with a text that is refused
        return true;
    // Behind a text that he has typed anew, as in a spreadsheet; who moves in it mends it.
    const QLineEdit *const line = LineIn(editor);
    const auto *const list = qobject_cast<const QComboBox *>(editor);
    if (key.key() == Qt::Key_Right && !modifiers && line && editor->property("begun").toBool())
        return !line->hasSelectedText() && line->cursorPosition() == line->text().size();
    if ((key.key() == Qt::Key_Right || key.key() == Qt::Key_Left) && !modifiers && list && !line)
        return true;
    const bool isTyped = editor->property(Signs::HasText).toBool() || (line && (!list || line->isModified()));
    return (key.key() == Qt::Key_Up || key.key() == Qt::Key_Down) && isTyped &&
           (modifiers == Qt::ControlModifier ||
            (!modifiers && (key.key() == Qt::Key_Up || !editor->findChild<QCompleter *>()))); // which Down opens
}

/// The page of the editor may have been left by then.
static void GoBackTo(QWidget *editor)
{
    for (QWidget *around = editor->parentWidget(); around; around = around->parentWidget())
        if (auto *const form = qobject_cast<TFormView *>(around))
            form->GoTo(editor);
    editor->setFocus();
}

/// Where rows are found by their numbers, "228 " and "12/" are no amounts.
bool TCellDelegate::GoesOnAsNumber(const QKeyEvent &key, const QLineEdit *line)
{
    auto *const search = FView->findChild<TViewSearch *>();
    const QString next = key.text(), typed = line ? line->text() : QString();
    const bool ends = UseOf(key) == kuText && (next == u" " || next == u"/" || next.front().isLetter());
    if (!ends || !search || !search->OnTaken || !FHasTyped || typed.isEmpty() ||
        !std::ranges::all_of(typed, [](QChar sign) { return sign.isDigit(); }))
        return false;
    GiveUp();
    search->TypeNumber(typed, next);
    return true;
}

/// A cell is not left with a text that its field refuses.
bool TCellDelegate::eventFilter(QObject *watched, QEvent *event)
{
    const QPointer<QWidget> editor = qobject_cast<QWidget *>(watched); // a message may close it
    // Whoever looks into another window goes on typing when he is back.
    // It may have lost the keyboard before the question came.
    if ((event->type() == QEvent::FocusOut || event->type() == QEvent::WindowDeactivate) && IsBeingTaken(watched))
        FAsked = true;
    if (event->type() == QEvent::KeyPress ||
        (event->type() == QEvent::FocusOut && static_cast<QFocusEvent *>(event)->reason() == Qt::MouseFocusReason))
        FGivenUp = false;
    if (event->type() == QEvent::FocusOut &&
        (IsBeingTaken(watched) || static_cast<QFocusEvent *>(event)->reason() == Qt::ActiveWindowFocusReason))
        return false;
    if (FRefusal.Stops(*watched, *event))
        return true;
    FHasTyped |= event->type() == QEvent::KeyPress && ChangesText(*static_cast<QKeyEvent *>(event));
    auto *const table = qobject_cast<TDBGridMT *>(FView);
    if (event->type() == QEvent::MouseButtonPress && table)
        table->TypeDown();
    if (const QLineEdit *const line = LineIn(watched); line && event->type() == QEvent::KeyPress) {
        const auto &key = *static_cast<QKeyEvent *>(event);
        if (UseOf(key) == kuText && line->selectedText() == line->text())
            watched->setProperty("begun", true);
        else if (key.key() == Qt::Key_Left || key.key() == Qt::Key_Home)
            watched->setProperty("begun", false);
    }
    if (event->type() == QEvent::KeyPress && table && table->AllowDelete &&
        static_cast<QKeyEvent *>(event)->keyCombination() ==
            (Qt::CTRL | Qt::Key_Delete)) { // the row, not the end of a text
        GiveUp();
        TApplication::Safely([table] { table->DeleteSelected(); });
        return true;
    }
    if (event->type() == QEvent::KeyPress && GoesOnAsNumber(*static_cast<QKeyEvent *>(event), LineIn(watched)))
        return true;
    if (event->type() == QEvent::KeyPress && table && IsForTable(*static_cast<QKeyEvent *>(event), editor)) {
        // Numbers may stand one below the other, before all else.
        const QLineEdit *const line = LineIn(watched);
        const bool isListed = table->property(Signs::ListsNumbers).toBool() && line && ParseNumber(line->text());
        if (static_cast<QKeyEvent *>(event)->keyCombination() == QKeyCombination(Qt::Key_Down) &&
            table->IsRowsSubject() && !isListed) {
            QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, QStringLiteral("\r"));
            return QCoreApplication::sendEvent(watched, &enter);
        }
        FAsked = false;
        const bool isFigure = HoldsNumbers(*FModel, table->CurrentColumnIndex());
        if (Finish() && (!FAsked || isFigure)) // what was chosen from a list leads on along the row
            table->LeaveCellBy(*static_cast<QKeyEvent *>(event));
        return true;
    }
    const auto leaves = [&] {
        if (event->type() == QEvent::FocusOut)
            return !editor->isAncestorOf(QApplication::focusWidget()) && !QApplication::activePopupWidget();
        if (event->type() != QEvent::KeyPress)
            return false;
        const int key = static_cast<QKeyEvent *>(event)->key();
        return key == Qt::Key_Tab || key == Qt::Key_Backtab || key == Qt::Key_Return || key == Qt::Key_Enter;
    };
    if (event->type() == QEvent::KeyPress && IsButtonKey(*static_cast<QKeyEvent *>(event), FView->currentIndex()))
        return PressButton(FView->currentIndex());
    if (editor && FControl && editor == FControl->Widget() && leaves() && !Accepts(editor)) {
        SelectText(editor);
        if (editor)
            editor->setProperty(Signs::HasText, false);
        if (event->type() == QEvent::FocusOut && editor)
            QMetaObject::invokeMethod(
                editor, [editor] { GoBackTo(editor); }, Qt::QueuedConnection);
        return true;
    }
    // Enter leads on as Tab does: who stayed would type over what he entered. Behind the last cell the table knows
    // more.
    if (event->type() == QEvent::KeyPress && IsPlainEnter(*static_cast<QKeyEvent *>(event)) && table) {
        const QPersistentModelIndex cell = FView->currentIndex();
        if (!table->LeadOn(*editor))
            return true;
        if (FControl) // the next one waits for digits, the space bar and the arrows
            Q_EMIT closeEditor(FControl->Widget());
        else if (cell == FView->currentIndex())
            QCoreApplication::sendEvent(FView, event);
        return true;
    }
    return QStyledItemDelegate::eventFilter(watched, event);
}
