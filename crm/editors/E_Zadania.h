#pragma once

#include "E_CommisionCard.h"

/// The card of a task. Over a shell that holds all that stands under an event, it shows these in a table first, and its
/// other pages belong to the current row.
class TEZadania : public TECommisionCard
{
    Q_OBJECT
public:
    explicit TEZadania(TShlEComsTaskPersist &tasks) : TEZadania("EZadania", tasks) {}

protected:
    TEZadania(const QString &name, TShlEComsTaskPersist &tasks);

    bool IsList() const { return FTasks.KeyMode == kmList; }
    /// Above the table.
    virtual QString ListCaption() const { return "Lista zadań podległa zdarzeniu..."; }

    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void AfterFormShow() override;
    void Navigate(TNavigate where) override;
    void DoNew() override;
    void DoDelete() override;
    QString GetPageStateSuffix() const override;

private:
    void DescribeList(TEditorPages &pages);
    TFormElement ProgressForm();
    void TakePlannedTime();

    TShlEComsTaskPersist &FTasks;
};
