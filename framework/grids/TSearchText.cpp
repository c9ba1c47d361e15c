#include "TSearchText.h"

TSearchText::TSearchText(const QString &text, QAbstractItemView *list) : QLineEdit(text), FList(list)
{
    list->setFocusProxy(this);
}

QLabel *TSearchText::NewCaption()
{
    auto *const caption = new QLabel(QStringLiteral("Wypisz pierwsze znaki &szukanej sekwencji"));
    caption->setBuddy(this);
    return caption;
}

void TSearchText::keyPressEvent(QKeyEvent *event)
{
    const int key = event->key();
    if (key == Qt::Key_Up || key == Qt::Key_Down || key == Qt::Key_PageUp || key == Qt::Key_PageDown)
        QCoreApplication::sendEvent(FList, event);
    else
        QLineEdit::keyPressEvent(event);
}

void TSearchText::focusInEvent(QFocusEvent *event)
{
    QLineEdit::focusInEvent(event);
    end(false);
}
