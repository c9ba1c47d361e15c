#pragma once

#include "TLineControl.h"

class QCalendarWidget;

/// A month's sheet as Polish calendars have it.
QCalendarWidget *NewCalendar(QWidget *owner = nullptr);

/// A date, typed or chosen from a calendar; the arrows go day by day. Of a moment it changes the day alone.
class TJDBDateEdit : public TLineControl
{
public:
    TJDBDateEdit(const TElementProps &field, QWidget *owner);

    void Show(const TFormValue &value) override;
    void Take(TFormValue &value) override;
    void Allow(bool enabled, bool change) override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool Pressed(QKeyEvent *event);
    void OpenCalendar();

    QAction *FCalendar;
    bool FWithTime;
};
