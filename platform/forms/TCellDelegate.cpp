#include "TCellDelegate.h"

#include <QTableView>
#include <QToolTip>

#include "platform/data/TDataSet.h"
#include "platform/data/TDataSource.h"

#include "TApplication.h"
#include "TDataSetModel.h"
#include "TFormControl.h"
#include "TFormValue.h"
#include "ViewColours.h"

TCellDelegate::TCellDelegate(QAbstractItemView *view)
    : QStyledItemDelegate(view), FView(view), FModel(static_cast<TDataSetModel *>(view->model()))
{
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
    return type.lineSpacing() * Lines + qMax(4, type.height() / 3);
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
    return FModel->HasBranches() && index.column() == FirstColumn() ? (FModel->LevelOf(index) + 1) * IconSizeOf(FView)
                                                                    : 0;
}

QRect TCellDelegate::MarkRect(const QModelIndex &index) const
{
    if (!FModel->HasBelow(index))
        return {};
    const QRect cell = FView->visualRect(index.siblingAtColumn(FirstColumn()));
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

/// Its name runs over the columns of which it has nothing to say.
void TCellDelegate::PaintHeading(QPainter &painter, const QStyleOptionViewItem &option, const QModelIndex &index) const
{
    const QPalette &palette = option.palette;
    const bool isSelected = option.state & QStyle::State_Selected, isStrong = isSelected && FView->hasFocus();
    const QRect &cell = option.rect;
    painter.save();
    painter.setClipRect(cell);
    painter.fillRect(cell, isSelected ? Mixed(palette, QPalette::Base, QPalette::Highlight, isStrong ? 1 : 0.25)
                                      : Mixed(palette, QPalette::Base, QPalette::WindowText, 0.06));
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
    while (to < FModel->columnCount() && text(to).isEmpty())
        ++to;
    if (index.column() >= to) {
        painter.drawText(cell.adjusted(0, 0, -margin, 0), index.data(Qt::TextAlignmentRole).toInt(),
                         text(index.column()));
    } else {
        const QModelIndex first = index.siblingAtColumn(from);
        QRect place = FView->visualRect(first);
        place.setLeft(place.left() + IndentOf(first) + margin);
        for (int column = from + 1; column < to; ++column)
            place.setRight(qMax(place.right(), FView->visualRect(index.siblingAtColumn(column)).right()));
        place.setRight(place.right() - margin);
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
    const TCellParams cell = FModel->CellParams(index);
    const QPalette &palette = option.palette;
    const bool isSelected = option.state & QStyle::State_Selected;
    const bool isStrong = isSelected && FView->hasFocus();
    QRect place = option.rect;
    // Of several lists on a window one has the keyboard.
    if (isSelected)
        painter->fillRect(place, Mixed(palette, QPalette::Base, QPalette::Highlight, isStrong ? 1 : 0.25));
    else if (cell.Background.isValid())
        painter->fillRect(place, cell.Background);
    if (RowLines)
        painter->fillRect(place.left(), place.bottom(), place.width(), 1, RowLineColour(palette));
    if (ColLines)
        painter->fillRect(place.right(), place.top(), 1, place.height(), RowLineColour(palette));

    const int margin = MarginOf(FView);
    if (const int indent = IndentOf(index)) {
        if (FModel->HasBelow(index))
            PaintMark(*painter, index);
        place.setLeft(place.left() + indent);
    }
    place.adjust(margin, 0, -margin, 0);
    if (!cell.Icon.isNull() && ShowGraphics) {
        const int size = IconSizeOf(FView);
        cell.Icon.paint(painter, QRect(place.left(), place.center().y() - size / 2, size, size));
        place.setLeft(place.left() + size + margin);
    }
    if (isStrong)
        painter->setPen(palette.color(QPalette::HighlightedText));
    else
        painter->setPen(cell.Color.isValid() ? cell.Color : palette.color(QPalette::Text));
    const bool ownFont = cell.Bold || cell.StrikeOut;
    if (ownFont) {
        QFont font = option.font;
        font.setBold(cell.Bold);
        font.setStrikeOut(cell.StrikeOut);
        painter->setFont(font);
    }
    PaintText(*painter, place, index, Qt::Alignment(index.data(Qt::TextAlignmentRole).toInt()));
    if (ownFont)
        painter->setFont(option.font);
    if (option.state & QStyle::State_HasFocus && FView->editTriggers()) {
        painter->setPen(palette.color(isStrong ? QPalette::HighlightedText : QPalette::Highlight));
        painter->drawRect(option.rect.adjusted(0, 0, -1, -2));
    }
}

void TCellDelegate::PaintText(QPainter &painter, const QRect &place, const QModelIndex &index,
                              Qt::Alignment alignment) const
{
    QString text = index.data().toString();
    if (text.isEmpty())
        return;
    if (Lines > 1) {
        painter.drawText(place, int(alignment | Qt::AlignTop) | Qt::TextWordWrap, text);
        return;
    }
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
    const int room = option.rect.width() - 2 * MarginOf(view);
    if (event->type() != QEvent::ToolTip || view->fontMetrics().size(0, text).width() <= room)
        return QStyledItemDelegate::helpEvent(event, view, option, index);
    QToolTip::showText(event->globalPos(), text, view->viewport(), option.rect);
    return true;
}

// Editing

QWidget *TCellDelegate::createEditor(QWidget *owner, const QStyleOptionViewItem &, const QModelIndex &index) const
{
    TElementProps props = FModel->Column(index.column());
    props.Caption.clear();
    props.Wide = true;
    FValue = ValuesOf(FModel->DataSource())(props);
    if (props.Edit == ekMemo && Lines == 1)
        props.Edit = ekText;
    FControl = TFormControl::Make(props, owner);
    FTyped = false;
    FControl->Typed = [this] {
        FTyped = true;
        TApplication::Safely([this] { FValue->BeginEdit(); });
    };
    FControl->Done = [] {};
    FControl->Entered = [] {};
    if (auto *const line = qobject_cast<QLineEdit *>(FControl->Widget()))
        for (const auto &button : props.SideButtons) {
            QAction *const action = line->addAction(QIcon::fromTheme(QStringLiteral("view-more-horizontal-symbolic")),
                                                    QLineEdit::TrailingPosition);
            action->setToolTip(button.Hint);
            connect(action, &QAction::triggered, this, [run = button.Action] { run(); });
        }
    return FControl->Widget();
}

void TCellDelegate::setEditorData(QWidget *, const QModelIndex &) const
{
    if (!FTyped && FControl)
        FControl->Show(*FValue);
}

void TCellDelegate::TakeOver()
{
    if (!FControl || !FTyped)
        return;
    FControl->Take(*FValue);
    FTyped = false;
}

bool TCellDelegate::Accepts(QWidget *editor)
{
    try {
        TakeOver();
        return true;
    } catch (const std::exception &error) {
        QToolTip::showText(editor->mapToGlobal(QPoint(0, editor->height())), QString::fromUtf8(error.what()), editor);
    }
    return false;
}

void TCellDelegate::setModelData(QWidget *editor, QAbstractItemModel *, const QModelIndex &) const
{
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
    QStyledItemDelegate::destroyEditor(editor, index);
}

/// A cell is not left with a text that its field refuses.
bool TCellDelegate::eventFilter(QObject *watched, QEvent *event)
{
    auto *const editor = qobject_cast<QWidget *>(watched);
    const auto leaves = [&] {
        if (event->type() == QEvent::FocusOut)
            return !editor->isAncestorOf(QApplication::focusWidget()) && !QApplication::activePopupWidget();
        if (event->type() != QEvent::KeyPress)
            return false;
        const int key = static_cast<QKeyEvent *>(event)->key();
        return key == Qt::Key_Tab || key == Qt::Key_Backtab || key == Qt::Key_Return || key == Qt::Key_Enter;
    };
    if (editor && FControl && editor == FControl->Widget() && leaves() && !Accepts(editor)) {
        if (event->type() == QEvent::FocusOut)
            QMetaObject::invokeMethod(
                editor, [editor] { editor->setFocus(); }, Qt::QueuedConnection);
        return true;
    }
    return QStyledItemDelegate::eventFilter(watched, event);
}
