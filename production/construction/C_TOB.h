#pragma once

#include "C_TOBColumns.h"
#include "C_TOBRules.h"
#include "framework/data/IDBExtRecord.h"
#include "framework/data/TDBAppShellModify.h"

// The construction of a sub-order (TOB): a tree of drawings, elements and details in pr_tob. TShellTOB_ shows it and
// TShellETOB_ (C_ETOB.h) edits it; TShellTOBPersist_ and TShellETOBPersist_ are what each shares with its neighbours.

/// Objects of one sub-order, whose key is the shell's Context, with the names that stand for their codes.
class TShellTOBPersist_ : public TDBAppShellModify
{
    Q_OBJECT

public:
    QString CaseGUID() const { return Context.toString(); }

    // What the current object is; nothing without one
    QString GUID() const { return KeyValueAsString(); }
    int DefObj() const { return HasRecords() ? FieldByName("Def_Obj")->AsInteger() : 0; }
    /// As a question names it; equal details stand in many elements.
    QString ObjectName() const;

protected:
    explicit TShellTOBPersist_(TTobView view);

    TSqlText GetDefaultSQL() override;
};

/// The tree that a main window shows: of the construction without details, or all of it for the technology.
class TShellTOB_ : public TShellTOBPersist_, public IDBExtRecord
{
    Q_OBJECT

public:
    explicit TShellTOB_(TTobView view = tvConstruction);

    /// Reads another sub-order. One without any object gets its root.
    void ShowCase(const QString &caseGUID);
    /// Has the user choose it; false when he chose none.
    bool ChooseCase();
    /// The one that he chose last time; empty when there is none, or none that he may see.
    QString LastCase();

    QString GetKeyValue() const override { return GUID(); }
    QString GetTableName() const override { return "pr_tob"; }

protected:
    TSqlText GetDefaultSQL() override;
    int AskFilters() override;
    void OpenData() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    const TTobView FView;
};

/// The details of the tree's current object.
class TShellTOBDetale : public TShellTOBPersist_
{
    Q_OBJECT

public:
    explicit TShellTOBDetale(TShellTOB_ &tree);

protected:
    TSqlText GetDefaultSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    TShellTOB_ &FTree;
};

TDimensions DimensionsOf(const TDataSet &object);
/// An allowance without an upper limit is exactly the lower one that the user types, also when he corrects it.
void LetMostAllowancesFollow(
    TDataSet &object, const std::function<bool()> &isTyped = [] { return true; });

// For whoever changes a tree by SQL
/// Within his save or as one of its own: pieces, masses, areas, drawings, series, and the pieces of free operations.
void RecalcAfterEdit(const QString &caseGUID);
/// After his save: every open tree reads its objects again.
void TobChanged();

/// Empty when there is no such object.
QString CaseOfObject(const QString &guid);
/// The root, which carries the indicator operations; made when the sub-order has none. Empty for anything but a
/// sub-order.
QString GetTOBForCase(const QString &caseGUID);
/// The drawing that the object is on, or is; empty above drawings.
QString FindDrawing(const TDataSet &objects, const QString &guid, bool byTechnology);

/// Whether a saved object may go. The reasons say what speaks against it, or goes with it.
bool CheckEnableDelete(const QString &guid, QStringList &reasons);
/// Warns of them; true when there are any.
bool ShowDuplicateSymbols(const QString &caseGUID);
/// Gives one detail, or all of the sub-order, the goods card of its material and the symbol of these goods.
void ComputeGoodsSymbols(const QString &caseGUID, const QString &detailGUID = {});

// The technology of an object
/// The editor of technology is there, and the user may open it.
bool CanEditTechnology();
/// Edits the technology of the object, or that of its series, when the current object is in one.
void EditTechnologyOf(const TDataSet &object);
/// Asks of which kinds of objects; false when the user chose none.
bool DeleteOperations(const QString &guid, bool withChildren);

// Series. Both tell the user how it went.
bool AddDetailToSeries(const QString &detailGUID);
bool RemoveDetailFromSeries(const QString &detailGUID);
