#pragma once

#include "TFormControl.h"

class QLabel;

/// A value that is only read: plain text in the form, not a field that looks as if it could be filled in. Its format
/// may hold "%s" for the text: "Nr %s".
class TDBTextEx : public TFormControl
{
public:
    TDBTextEx(const TElementProps &field, QWidget *owner);

    void Show(const TFormValue &value) override;
    void Take(TFormValue &) override {}
    void Allow(bool enabled, bool change) override;

private:
    QLabel *FLabel;
    QString FFormat;
};
