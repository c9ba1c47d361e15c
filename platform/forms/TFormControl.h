#pragma once

#include <QWidget>

#include <functional>
#include <memory>

#include "TFormValue.h"

/// A widget that edits one value of a form: shows it, and takes over what was typed.
class TFormControl : public QObject
{
public:
    /// The control for the kind of value the field has.
    static TFormControl *Make(const TElementProps &field, QWidget *owner);

    QWidget *Widget() const { return FWidget; }
    virtual void Show(const TFormValue &value) = 0;
    /// Raises an error when what was typed is no such value, or is refused.
    virtual void Take(TFormValue &value) = 0;
    /// He has been led back to what was refused. Where that can't be seen, going on takes what stands there.
    virtual void SeenRefused() {}
    /// Texts that may not be changed can still be read and copied.
    virtual void Allow(bool enabled, bool change) { FWidget->setEnabled(enabled && change); }

    // Told to the form.
    std::function<void()> Typed;           // the user changed something
    std::function<void()> Done;            // and has finished: it can be taken over
    std::function<void()> GivenUp = [] {}; // he has taken back what he typed

protected:
    explicit TFormControl(QWidget *widget) : QObject(widget), FWidget(widget) { widget->installEventFilter(this); }
    bool eventFilter(QObject *watched, QEvent *event) override;
    virtual bool TakesFiles() const { return false; }
    /// A text that may only be read stands on the colour of the window.
    static void Shade(QWidget *text, bool readOnly);
    /// One click that says all.
    void Chosen() { Typed(), Done(); }
    /// There some keys belong to the table.
    bool IsInCell() const;

private:
    QWidget *FWidget;
};
