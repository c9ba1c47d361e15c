#pragma once

#include "TLineControl.h"

/// A time of the day. The arrows turn the hours or the minutes, wherever the cursor stands. Of a moment it changes the
/// time alone; where there was none, the moment is of today.
class TDBTimeEdit : public TLineControl
{
public:
    TDBTimeEdit(const TElementProps &field, QWidget *owner);

    void Show(const TFormValue &value) override;
    void Take(TFormValue &value) override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// One step of the part at the cursor, round and round.
    void Turn(int step);

    bool FSeconds;
};
