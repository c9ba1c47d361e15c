#pragma once

#include <QVariant>

#include "platform/data/TSqlText.h"

class EDatabaseError;

/// Where a business shell says what is special about its records: every hook, in the order in which it is called.
/// A shell overrides the few it needs and calls the inherited one.
///
/// An error raised in a hook ends what was going on and is shown to the user, EAbort ends it silently.
class TShellHooks
{
public:
    virtual ~TShellHooks() = default;

protected:
    friend class TJClientDataSet; // calls those marked with *

    // A list opens
    virtual TSqlText GetDefaultSQL() = 0;                         // the SELECT
    virtual TSqlText PrepareBaseSQL() = 0;                        // with what always holds, such as a chosen view
    virtual void PrepareFilterHook() {}                           // the filters are about to be shown or used
    virtual int AskFilters() = 0;                                 // the user chooses them: 0 goes on, -1 stops
    virtual TSqlText PrepareFilteredSQL(const TSqlText &sql) = 0; // with the filters
    virtual TSqlText GetPreOpenSQL() { return {}; }               // runs first, to fill a temporary table
    virtual void BeforeOpenHook() {}                              // *
    virtual void CreateExtraFields() {}                           // * beside those of the SELECT; formats and labels
    virtual void PrepareViewHook() {}                             // captions that the company chooses
    virtual void AfterOpenHook() {}                               // *

    // A single record opens: as above, with these round it
    virtual void BeforeOpenForKey(const QVariant &key) { Q_UNUSED(key); } // for example to lock it
    virtual void BeforeEditEvents() = 0;                                  // the right to open it is checked
    virtual bool IsOwnRecord() { return false; }                          // for those who may change only their own
    virtual void AfterEditEvents() = 0;                                   // it is there

    // People work
    virtual void AfterScrollHook() {}       // *
    virtual void CalcFieldsHook() {}        // * gives calculated fields their values
    virtual void BeforeInsertHook() {}      // *
    virtual void NewRecordHook() {}         // * values of a new row
    virtual bool CanPost() { return true; } // * false leaves the row as it is being edited
    virtual void BeforePostHook() {}        // *
    virtual void AfterPostHook() {}         // *
    virtual void BeforeDeleteHook() {}      // *

    // They save
    virtual bool CanApply() = 0;                // questions belong here: none may come during a save
    virtual int ApplyRecord(int maxErrors) = 0; // one save: the record, then details and links; an error undoes it all
    virtual void AfterApplyErrors(const EDatabaseError &error) = 0; // may raise one that says it better
    virtual void AfterApplyChanges() {}                             // saved or not

    virtual void AfterCloseHook() {} // *
};
