#pragma once

class QKeySequence;
class QMenu;
class QPushButton;
class QWidget;

/// Gives every caption, button and page of a window an Alt key of its own. Those marked by "&" are kept where they are
/// unique; the others find a free letter. Fields on different pages may share one.
void AssignMnemonics(QWidget *window);
/// Every entry that can be seen has a letter.
void AssignMnemonics(QMenu *menu);

/// Alt with it leads to that field, or to the one around it; empty for none.
QKeySequence LetterOf(const QWidget &field);
/// Whether a field in that part of a window has the letter.
bool HasFieldOf(const QWidget &part, const QKeySequence &letter);

/// Enter presses it when the keyboard has led to it. One that was clicked has done its work: Enter is the dialog's
/// again. Arrows lead from it to no command.
void LetEnterPress(QPushButton *button);
/// What somebody types on a button goes nowhere, and he learns that.
void TellToTypeElsewhere(const QPushButton &button);
