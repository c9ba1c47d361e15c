#include "TDBTextEx.h"

TDBTextEx::TDBTextEx(const TElementProps &field, QWidget *owner)
    : TFormControl(new QLabel(owner)), FLabel(static_cast<QLabel *>(Widget())), FFormat(field.Format)
{
    FLabel->setTextInteractionFlags(Qt::TextSelectableByMouse);
    FLabel->setTextFormat(Qt::PlainText);
    QFont font = FLabel->font();
    font.setBold(true);
    FLabel->setFont(font);
}

void TDBTextEx::Show(const TFormValue &value)
{
    const QString text = value.Text(true);
    FLabel->setText(FFormat.contains(QStringLiteral("%s")) ? QString(FFormat).replace(QStringLiteral("%s"), text)
                                                           : text);
}

void TDBTextEx::Allow(bool enabled, bool)
{
    FLabel->setEnabled(enabled);
}
