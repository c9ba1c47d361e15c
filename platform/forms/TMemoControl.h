#pragma once

#include "TFormControl.h"

class QPlainTextEdit;

/// Text in several lines.
class TMemoControl : public TFormControl
{
public:
    TMemoControl(const TElementProps &field, QWidget *owner);

    void Show(const TFormValue &value) override;
    void Take(TFormValue &value) override;
    void Allow(bool enabled, bool change) override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QPlainTextEdit *FMemo;
    bool FShowing = false;
    QSet<QString> FTaken;
};
