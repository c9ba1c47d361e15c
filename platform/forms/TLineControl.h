#pragma once

#include <QLineEdit>

#include "TFormControl.h"

/// Qt's edit line for one value, as wide as the number of characters it is to hold. The first press takes the whole
/// value, so that typing replaces it, also where the Tab key has done so already; the next one sets the cursor.
class TEditLine : public QLineEdit
{
public:
    explicit TEditLine(QWidget *owner);

    int Characters = 0;
    /// A double click takes a word, else the value.
    bool IsSentence = false;
    /// The keyboard goes to another field, or Enter was pressed. Who looks into another window is still typing.
    std::function<void()> Done;

    /// Without what surrounds a copied text. Raises when several values were pasted over the one before.
    QString Value(const QString &before = {}) const;
    /// What is typed next replaces the text, also after a click.
    void TakeAll();
    /// The same behind a command. Who has only looked up something in its window goes on where he was.
    void TakeForCommand();
    /// What is typed next is not added to it.
    void Display(const QString &text);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    bool event(QEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    bool FUntouched = true; // since the keyboard or another value has come
    std::optional<QPoint> FFirstPress;
    bool FPasted = false;
    int FGoesOnAt = -1;
};

/// Texts, numbers and whatever else is typed in one line.
class TLineControl : public TFormControl
{
public:
    TLineControl(const TElementProps &field, QWidget *owner);

    void Show(const TFormValue &value) override;
    void Take(TFormValue &value) override { value.SetText(FLine->Value(value.Text(false))); }
    void Allow(bool enabled, bool change) override;

protected:
    /// A text that the user could have typed.
    void Enter(const QString &text);
    /// A small button inside the field.
    QAction *AddButton(const char *icon, const QString &hint, const std::function<void()> &action);

    TEditLine *const FLine;
};

/// A text that is an address: opened by its button or a double click.
class TLinkControl : public TLineControl
{
public:
    TLinkControl(const TElementProps &field, QWidget *owner);

    void Show(const TFormValue &value) override;
    /// What the desktop is asked to open for a text: pages without "https://", mailboxes, telephones, files.
    static QUrl UrlOf(const QString &text);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool TakesFiles() const override { return true; }

private:
    void Open() const;
    QAction *FOpen;
};
