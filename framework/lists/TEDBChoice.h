#pragma once

#include "framework/forms/StandardActions.h"
#include "platform/forms/TFormDialog.h"

class TClientDataSet;
class TClientDataSetBrowseShell;
class TFGridList;
class TPersistentDataSetShell;
struct TCellParams;

/// A small window to choose a record from a list, or to tick several.
class TEDBChoice : public TFormDialog, public IMainViewer
{
public:
    TEDBChoice(const QString &caption, TPersistentDataSetShell &shell);

    TFGridList *FGL() const { return FGrid; }
    IDBGUIViewer *MainViewer() override;

    /// With a column to tick records in.
    void SetCheckMode(bool needsTick = false) { FCheckMode = true, FNeedsTick = needsTick; }
    /// Cells are edited instead of rows looked at.
    void SetEditable();
    /// The list's own records can be deleted.
    void OfferDelete();

    /// For a list that comes by itself behind a typed text, which goes with all its rows: Tab takes the current one, as
    /// in the list of a field, and who saves means the window below. The same text typed once more chooses none.
    void SetFoundBy(const QString &text) { FFoundBy = text; }

    /// Begins with the search for a text; true when the user chose.
    bool Execute(const QString &locateText = {});

protected:
    /// What is being typed is the record's before the window closes: a value that is refused keeps it open.
    bool CanAccept() override;
    bool focusNextPrevChild(bool next) override;
    bool event(QEvent *event) override;

private:
    void ShowPosition();

    TPersistentDataSetShell &FShell;
    TFGridList *FGrid;
    QString FPosition;
    bool FCheckMode = false, FNeedsTick = false;
    QString FFoundBy;
};

struct TChoiceLook
{
    QIcon Icon;
    QSize Size; // none: as big as it needs
    QString LocateText;
    std::function<void(TCellParams &cell)> OnGetCellParams;
    bool NeedsTick = false; // nothing comes of a choice of none: OK says so
    QString FoundBy;        // a typed text has brought the list
};

// All answer true when the user ended with OK. The record chosen is the shell's current one.

bool EDBChoiceExecute(const QString &caption, TPersistentDataSetShell &shell, const TChoiceLook &look = {});
bool EDBChoiceExecuteDataSet(const QString &caption, TClientDataSet &dataSet, const TChoiceLook &look = {});
/// The records ticked are the shell's checked ones, also after a refusal.
bool EDBChoiceExecuteChecked(const QString &caption, TPersistentDataSetShell &shell, const TChoiceLook &look = {});
/// The columns whose names contain the text can be filled in for the records ticked.
bool EDBChoiceExecuteEditable(const QString &caption, TClientDataSetBrowseShell &shell, const QString &editableText,
                              const TChoiceLook &look = {});
bool EDBChoiceExecuteDeletable(const QString &caption, TPersistentDataSetShell &shell, const TChoiceLook &look = {});
