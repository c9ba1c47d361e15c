#pragma once

#include "F_DBCCommisions.h"

class TFRPimNotes;

/// A single event, with all that the lists say of it.
class TShlCalendarEvent : public TShlComsPersist
{
public:
    TShlCalendarEvent() : TShlComsPersist(TKindSet()) {}

    /// Reads it; empty for none.
    void SetEventGUID(const QString &event);

protected:
    TSqlText PrepareBaseSQL() override;

private:
    QString FEvent;
};

/// Terms and working hours, as a list or as the calendar with all that stands there.
class TFDBCTerminarz : public TFDBCCommisions
{
public:
    explicit TFDBCTerminarz(TShlTerminarz &list);

    void Notify(const QString &message, const QVariant &event, const QVariant &place) override;

protected:
    TShlComsPersist &Current() const override;
    void DoNew() override;
    void DoEdit() override;
    void DoDelete() override;
    void DoPresent(int kind) override;
    bool GetPresentVisible(TGUIPresentType type) const override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void InitView() override;
    void FocusView() override;
    void LoadStoredProps() override;
    void SaveStoredProps() override;

private:
    bool IsCalendar() const;
    void ShowCalendar(bool calendar);

    mutable TShlCalendarEvent FCurrent; // of the calendar
    TFRPimNotes *FCalendar;
    QAction *FPresentations[2];
    QList<QWidget *> FListOnly;
    bool FShowsDetails = true;
};
