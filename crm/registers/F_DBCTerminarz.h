#pragma once

#include "F_DBCCommisions.h"

class TFRPimNotes;

/// Terms and working hours, as a list or as the calendar with all that stands there.
class TFDBCTerminarz : public TFDBCCommisions
{
public:
    explicit TFDBCTerminarz(TShlTerminarz &list);

protected:
    void DoNew() override;
    void DoEdit() override;
    void DoDelete() override;
    void DoPresent(int kind) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void InitView() override;
    void FocusView() override;
    void LoadStoredProps() override;
    void SaveStoredProps() override;

private:
    bool IsCalendar() const;
    void ShowCalendar(bool calendar);

    TFRPimNotes *FCalendar;
    QAction *FPresentations[2];
    QList<QWidget *> FListOnly;
    bool FShowsDetails = true;
};
