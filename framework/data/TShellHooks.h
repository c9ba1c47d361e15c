#pragma once

#include <QVariant>

#include "platform/data/TSqlText.h"

class EDatabaseError;
class TDataSet;
class TField;
struct TSetFieldsFromServer;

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
    friend void PasteRowsFromClipboard(TDataSet *dataSet);

    virtual void AfterAttach() {} // the shell has got its dataset
    virtual void ApplyRights() {} // the user has other rights now

    // A list opens
    virtual TSqlText GetDefaultSQL() = 0;                         // the SELECT
    virtual TSqlText PrepareBaseSQL() = 0;                        // with what always holds, such as a chosen view
    virtual void PrepareFilterHook() {}                           // the filters are about to be shown and used
    virtual void ProposeFilterHook() {}                           // the same, only once for each user
    virtual int AskFilters() = 0;                                 // the user chooses them: 0 goes on, -1 stops
    virtual TSqlText PrepareFilteredSQL(const TSqlText &sql) = 0; // with the filters
    virtual void OpenData() = 0;                                  // the rows are read
    virtual TSqlText GetPreOpenSQL() { return {}; }               // runs first, to fill a temporary table
    /// The keys of the rows that stand first in this order: a long list shows these while it reads the others.
    virtual TSqlText GetFirstKeysSQL(const QString & /* order */) { return {}; }
    virtual void BeforeOpenHook() {}    // *
    virtual void CreateExtraFields() {} // * beside those of the SELECT; formats and labels
    virtual void AfterOpenHook() {}     // *
    virtual void PrepareViewHook() {}   // captions that the company chooses

    // A single record opens: as above, with these round it and the user's right checked before both "EditEvents"
    virtual QVariant NewKeyValue() = 0;                        // of a new record
    virtual void BeforeOpenForKey(const QVariant & /*key*/) {} // for example to lock it
    virtual void BeforeEditEvents() {}
    virtual bool IsOwnRecord() { return false; } // for those who may change only their own
    virtual void AfterEditEvents() {}            // it is there
    virtual void BeforeOpenDetails() {}          // the shells of its details open next, each with all of this
    virtual void AfterOpenDetails() {}

    // People work
    virtual void AfterScrollHook() {}       // *
    virtual void CalcFieldsHook() {}        // * gives calculated fields their values
    virtual void BeforeInsertHook() {}      // *
    virtual void NewRecordHook() {}         // * values of a new row
    virtual bool CanPost() { return true; } // * false leaves the row as it is being edited
    virtual void BeforePostHook() {}        // *
    virtual void AfterPostHook() {}         // *
    virtual void BeforeDeleteHook() {}      // *
    /// A row that was copied elsewhere, by column, is about to be typed into the new one: what it means here.
    virtual void BeforePasteHook(QVariantMap & /*copied*/) {}

    // For shells whose keys fill other fields (SetLookupDefinition): what is read for a typed one, then the row or null
    virtual bool BeforeServerLookup(const TField & /*key*/, TSetFieldsFromServer & /*lookup*/) { return true; }
    virtual void AfterServerLookup(const TField & /*key*/, const TDataSet * /*row*/) {}

    // Hooks of a save
    virtual bool CanApply() = 0;    // questions belong here: none may come during a save
    virtual void AddNamed() {}      // first in the save, before it locks anything: to SqlWork->Named
    virtual void ApplyRecord() = 0; // one save: the record, then details and links; an error undoes it all
    virtual void AfterApplyErrors(const EDatabaseError & /*error*/) {} // may raise one that says it better
    virtual void AfterApplyChanges() {}                                // saved or not

    // Hooks of marking a record as deleted, and of bringing it back
    virtual bool CanMarkDeleted(const QVariant & /*key*/, bool /*deleted*/) { return true; }

    virtual void AfterCloseHook() {} // *
};
