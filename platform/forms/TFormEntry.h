#pragma once

#include "TFieldNote.h"
#include "TFormControl.h"
#include "TFormValue.h"
#include "TFormView.h"

/// A field with its value and its control.
struct TFormView::TEntry
{
    TElementProps Field;
    std::unique_ptr<TFormValue> Value;
    TFormControl *Control = nullptr;
    QVariant Before;
    std::optional<QVariant> Begun; // the value that is being typed over
    bool Typed = false, BeingTaken = false;
    /// What was taken over while the keyboard stayed: its text stands as it was typed, for more may follow.
    std::optional<QVariant> Taken;
    QPointer<TFieldNote> Reason;
    QList<QToolButton *> SideButtons;
    bool IsOther = false; // its row, since the keyboard was there
};

/// Also while another window is in front.
bool HasKeyboard(const QWidget *control);
/// With a space or a click, and not typed in.
bool IsTicked(const QWidget &control);
