#include "TDBTimeEdit.h"

#include "platform/data/Formats.h"

TDBTimeEdit::TDBTimeEdit(const TElementProps &field, QWidget *owner)
    : TLineControl(field, owner), FSeconds(field.Format.contains(QStringLiteral("ss")))
{
    FLine->setPlaceholderText(QStringLiteral("(brak)"));
}

void TDBTimeEdit::Show(const TFormValue &value)
{
    const QTime time = value.Value().toTime();
    FLine->Display(time.isValid() ? time.toString(FSeconds ? u"HH:mm:ss" : u"HH:mm") : QString());
}

void TDBTimeEdit::Take(TFormValue &value)
{
    const QVariant time = ReadTyped(FLine->Value(), ekTime), moment = value.Value();
    if (time.isValid() && moment.typeId() == QMetaType::QDateTime)
        value.SetValue(
            QDateTime(moment.toDateTime().isValid() ? moment.toDate() : QDate::currentDate(), time.toTime()));
    else
        value.SetValue(time);
}

bool TDBTimeEdit::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress && !FLine->isReadOnly()) {
        const auto *const key = static_cast<QKeyEvent *>(event);
        const bool alone = !(key->modifiers() & ~Qt::KeypadModifier) && !IsInCell();
        if (alone && (key->key() == Qt::Key_Up || key->key() == Qt::Key_Down)) {
            if (!FLine->isModified()) // as in dates
                Turn(key->key() == Qt::Key_Up ? 1 : -1);
            return true;
        }
    }
    return TLineControl::eventFilter(watched, event);
}

void TDBTimeEdit::Turn(int step)
{
    const int cursor = FLine->hasSelectedText() ? FLine->selectionStart() : FLine->cursorPosition();
    const int part = cursor < 2 ? 0 : cursor < 5 || !FSeconds ? 1 : 2;
    const QTime time = ParseTime(FLine->text()).value_or(QTime::currentTime());
    int parts[] = {time.hour(), time.minute(), time.second()};
    const int size = part == 0 ? 24 : 60;
    parts[part] = (parts[part] + step + size) % size;
    Enter(QTime(parts[0], parts[1], parts[2]).toString(FSeconds ? u"HH:mm:ss" : u"HH:mm"));
    FLine->setSelection(part * 3, 2);
}
