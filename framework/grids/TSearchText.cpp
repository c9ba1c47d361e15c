#include "TSearchText.h"

#include "ListKeys.h"

TSearchText::TSearchText(const QString &text, QAbstractItemView *list) : QLineEdit(text)
{
    new TListKeys(this, list);
}

QLabel *TSearchText::NewCaption()
{
    auto *const caption = new QLabel(QStringLiteral("Wypisz pierwsze znaki &szukanej sekwencji"));
    caption->setBuddy(this);
    return caption;
}

void TSearchText::focusInEvent(QFocusEvent *event)
{
    QLineEdit::focusInEvent(event);
    end(false);
}
