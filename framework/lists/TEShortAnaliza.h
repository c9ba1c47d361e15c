#pragma once

#include "framework/forms/StandardActions.h"
#include "platform/forms/TFormDialog.h"

class TFGridList;

/// A small window with the result of one analysis: its rows, to be sorted, printed and exported, and a picture of them.
/// What is analysed says the class derived from it:
///
///     class TEObrotyTowKontr : public TEShortAnaliza
///     {
///         bool BeforeReload() override
///         {
///             FRows.SetCommandText(Statement());
///             return true;
///         }
///     };
class TEShortAnaliza : public TFormDialog, public IMainViewer
{
    Q_OBJECT
public:
    /// Without a picture there is no page for it.
    explicit TEShortAnaliza(const QString &caption, QWidget *picture = nullptr);

    /// False when there was nothing to show, or the user did not end with OK.
    bool ShowAnalysis();
    /// Reads the rows again.
    bool Reload();

    TFGridList *FGL() const { return FGrid; }
    IDBGUIViewer *MainViewer() override;

protected:
    /// The rows; the derived window owns them.
    void SetDataSet(TDataSet *dataSet) { FDataSet = dataSet; }
    /// Before the rows are read: the place to change what is asked for. False when nothing is to be shown.
    virtual bool BeforeReload() { return true; }

private:
    QWidget *Tools();
    void SaveSheet();

    TFGridList *FGrid;
    TDataSet *FDataSet = nullptr;
};
