#pragma once

#include "C_TOPRules.h"
#include "framework/data/NextNumber.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TSessionTables.h"

// The technology (TOP) of an object of the construction: its operations, which are rows of zmpo.

/// The labour operations of its master's object, a row of pr_tob. One that stands on a work card or a work-execution
/// card keeps its work centre and its hours, and cannot be deleted.
class TShellETOPZmPo : public TDBAppShellModify
{
    Q_OBJECT

public:
    explicit TShellETOPZmPo(TDBAppShellModify &object);

    QString GetTobGUID() const { return FObject.KeyValueAsString(); }
    QString GetCaseGUID() const { return FObject["Case_GUID"]->AsString(); }
    /// The object's pieces in the whole sub-order; never 0.
    TDecimal Pieces() const;
    TDecimal PiecesLeft(bool insteadOfOthers) const;

    // What the current operation is
    bool IsLocked() const;
    bool IsOfDefinition(const QString &guid) const;
    TOperationInput Input() const;
    /// "Karta pracy nr: 12"; empty for a free one.
    QString CardText() const;

    /// Offers to mend free operations that are planned for other pieces than the object has. False when the user would
    /// not.
    bool CheckLabourSeries();
    /// Hours and values of the operations changed here, after a colleague's figures have come in under them.
    void ComputeChanged();

    // The clipboard is the server's: it takes what is saved, and lasts as long as the session.
    void CopyOperationsToClipboard(bool all);
    /// Behind the others, not saved yet. Tells how many.
    int PasteOperationsFromClipboard();

protected:
    void BeforeInsertHook() override;
    void NewRecordHook() override;
    bool CanPost() override;
    void BeforePostHook() override;
    void AfterPostHook() override;
    void BeforeDeleteHook() override;
    void ApplyRecord() override;

private:
    void FollowChanges();
    QList<int> OtherRows() const;
    int MaxOperationNumber() const;
    void DefinitionChosen();
    void CopyOperationDefinition(const QString &guid);
    void ReadNames();
    void Compute();
    bool AreHoursChanged() const;
    void WarnOfCard() const;
    void CheckStillFree();
    void RenumberUnseen();

    TDBAppShellModify &FObject;
    QString FDefinition; // that the row being edited was filled from
    bool FIsRenumbering = false;
    TAddedMeanwhile FAddedMeanwhile{*this, "lp_int", "towrsymb", NextOperationNumber(0)};
    const TSessionTables FClipboard{"t_top_clipboard"};
};

/// One object with its operations, saved together.
class TShellETOB_TOP : public TDBAppShellModify
{
    Q_OBJECT

public:
    TShellETOB_TOP();

    int DefObj() const { return HasRecords() ? FieldByName("Def_Obj")->AsInteger() : 0; }

    TShellETOPZmPo Operations{*this};

    void RefreshRecord() override;

protected:
    void AfterOpenHook() override;
    void ApplyRecord() override;
};

/// One save that changes the technology on the server; open trees show it afterwards.
void SaveTechnology(const QList<TSqlText> &statements);
