#include "TViewSearch.h"

#include "platform/data/TDataSet.h"

#include "TApplication.h"
#include "TCellDelegate.h"
#include "TDataSetModel.h"
#include "ViewColours.h"

TViewSearch::TViewSearch(QAbstractItemView *view) : QObject(view), FView(view), FLine(new QLabel(view))
{
    FLine->hide();
    FLine->setAutoFillBackground(true);
    FLine->setFrameStyle(QFrame::Box);
    view->installEventFilter(this);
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

bool TViewSearch::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress && !FView->editTriggers())
        return Pressed(*static_cast<QKeyEvent *>(event));
    if (event->type() == QEvent::FocusOut)
        End();
    return QObject::eventFilter(watched, event);
}

bool TViewSearch::Pressed(const QKeyEvent &event)
{
    const bool isSearching = !FText.isEmpty();
    if (isSearching && event.key() == Qt::Key_Escape)
        End();
    else if (isSearching && event.key() == Qt::Key_Backspace) {
        FText.chop(1);
        Find();
    } else if (!event.text().isEmpty() && event.text().front().isPrint() &&
               !(event.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) &&
               (isSearching || event.key() != Qt::Key_Space))
        Type(event.text());
    else
        return false;
    return true;
}

void TViewSearch::Type(const QString &text)
{
    if (!Model()->DataSet() || Model()->DataSet()->IsEmpty())
        return;
    if (FText.isEmpty() && OnBegin && OnBegin(text))
        return;
    FText += text;
    Find();
}

void TViewSearch::Find()
{
    TField *const field = Field ? Field() : nullptr;
    if (FText.isEmpty() || !field)
        return End();
    TApplication::Safely([&] {
        TDataSet *const dataSet = Model()->DataSet();
        const int place = dataSet->FindTyped(field, FText);
        const QScopedValueRollback moving(FMoving, true);
        if (place >= 0)
            dataSet->SetRecNo(place + 1);
        Show(place >= 0);
    });
}

void TViewSearch::Show(bool found)
{
    const int column = Model()->ColumnOf(Field()->FieldName());
    if (auto *const cells = qobject_cast<TCellDelegate *>(FView->itemDelegate()))
        cells->SetFound(column, found ? int(FText.size()) : 0);
    QPalette colours = FView->palette();
    colours.setColor(QPalette::Window, colours.color(QPalette::Base));
    if (!found)
        colours.setColor(QPalette::WindowText, QColor(0xda, 0x44, 0x53));
    FLine->setPalette(colours);
    FLine->setText(column >= 0 ? FText : Field()->DisplayLabel() + QStringLiteral(": ") + FText);
    FLine->setMargin(MarginOf(FView));
    const QRect rows = FView->viewport()->geometry();
    const QSize size = FLine->sizeHint().expandedTo({FView->fontMetrics().averageCharWidth() * 16, 0});
    const int left = rows.left() + FView->visualRect(FView->currentIndex().siblingAtColumn(qMax(0, column))).left();
    const int top = qMax(0, rows.top() - size.height());
    FLine->setGeometry(QRect({qBound(rows.left(), left, rows.right() - size.width()), top}, size));
    FLine->show();
    FLine->raise();
}

void TViewSearch::End()
{
    if (FText.isEmpty() && FLine->isHidden())
        return;
    FText.clear();
    FLine->hide();
    if (auto *const cells = qobject_cast<TCellDelegate *>(FView->itemDelegate()))
        cells->SetFound(-1, 0);
}
