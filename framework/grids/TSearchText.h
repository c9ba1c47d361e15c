#pragma once

#include <QLineEdit>

class QAbstractItemView;
class QLabel;

/// A text that is looked for in the list below: the arrows move about there, and what was typed goes on when the field
/// gets the focus.
class TSearchText : public QLineEdit
{
public:
    TSearchText(const QString &text, QAbstractItemView *list);

    /// What stands over it in the search dialogs.
    QLabel *NewCaption();

protected:
    void focusInEvent(QFocusEvent *event) override;
};
