#include "TFormControl.h"

#include "ChoiceControls.h"
#include "TDBTextEx.h"
#include "TDBTimeEdit.h"
#include "TJDBDateEdit.h"
#include "TJcxLookupComboBox.h"
#include "TMemoControl.h"
#include "TPictureControl.h"

bool TFormControl::eventFilter(QObject *watched, QEvent *event)
{
    // The wheel scrolls the page, or a long text; it must not change values it happens to pass.
    if (event->type() == QEvent::Wheel && !(FWidget->hasFocus() && qobject_cast<QAbstractScrollArea *>(FWidget))) {
        event->ignore();
        return true;
    }
    // The key that takes changes back deletes nothing when there are none.
    if (event->type() == QEvent::KeyPress &&
        static_cast<QKeyEvent *>(event)->keyCombination() == (Qt::ALT | Qt::Key_Backspace))
        return true;
    // Files are for the window, wherever in it they are dropped.
    if (event->type() == QEvent::DragEnter && !TakesFiles()) {
        const QList<QUrl> urls = static_cast<QDragEnterEvent *>(event)->mimeData()->urls();
        if (!urls.isEmpty() && urls.first().isLocalFile()) {
            event->ignore();
            return true;
        }
    }
    return QObject::eventFilter(watched, event);
}

bool TFormControl::IsInCell() const
{
    const QWidget *around = FWidget;
    while (!around->isWindow() && !qobject_cast<const QAbstractItemView *>(around))
        around = around->parentWidget();
    return !around->isWindow();
}

void TFormControl::Shade(QWidget *text, bool readOnly)
{
    QPalette colours = text->palette();
    colours.setColor(QPalette::Base, QApplication::palette().color(readOnly ? QPalette::Window : QPalette::Base));
    text->setPalette(colours);
}

TFormControl *TFormControl::Make(const TElementProps &field, QWidget *owner)
{
    switch (field.Edit) {
    case ekDate:
    case ekDateTime:
        return new TJDBDateEdit(field, owner);
    case ekTime:
        return new TDBTimeEdit(field, owner);
    case ekMemo:
        return new TMemoControl(field, owner);
    case ekLookup:
        return new TJcxLookupComboBox(field, owner);
    case ekPicture:
        return new TPictureControl(field, owner);
    case ekShown:
        return new TDBTextEx(field, owner);
    case ekSpin:
    case ekCheck:
    case ekChoice:
    case ekCombo:
    case ekRadio:
    case ekList:
    case ekCheckList:
        return NewChoiceControl(field, owner);
    default:
        return field.Link ? new TLinkControl(field, owner) : new TLineControl(field, owner);
    }
}
