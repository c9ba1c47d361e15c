#pragma once

class QWidget;
class QComboBox;
class TFormControl;
struct TElementProps;

/// A control for what is chosen rather than typed: yes or no, one of a few, some of a few.
TFormControl *NewChoiceControl(const TElementProps &field, QWidget *owner);
/// The same list outside a form, such as in a tool bar.
QComboBox *NewDropDownList();
