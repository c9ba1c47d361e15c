#pragma once

#include <QDate>
#include <QVariantList>

#include "framework/data/TClientDataSetBrowseShell.h"

/// Who worked on which task card and when: the events that begin or end on one day. Most come from readers in the hall;
/// whoever changes one here stands in its log.
class TShellKartyZadaniowe : public TClientDataSetBrowseShell
{
    Q_OBJECT

public:
    TShellKartyZadaniowe();

    QDate Day = QDate::currentDate();
    /// From the next opening on. Without the right everything can only be read.
    void SetEditable(bool editable);

    // Both save what was changed, and read the day again.
    void AddEvent(const QString &workerGUID, const QString &card = "");
    void DeleteEvent();
    /// What was added here and never filled in goes again.
    void DropEmptyEvents();
    /// False when it was refused; what was typed stays then.
    bool Save();

protected:
    TSqlText GetDefaultSQL() override;
    void BeforePostHook() override;
    bool CanApply() override;

private:
    TClientDataSetBrowseShell FStartCodes, FEndCodes;
    QVariantList FProposed{""}; // their cards
    QVariantList FAdded;
};
