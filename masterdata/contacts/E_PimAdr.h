#pragma once

#include "C_PimAdr.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/forms/TEOkCancelDlg.h"

class QTabBar;
class TGridList;

/// All that can be said of contacts, a tab for each kind. Those of a card are saved with the card, others at once.
class TEPimAdr : public TEOkCancelDlg
{
public:
    /// Begins at the current contact if it is of that record mode, or none is given.
    TEPimAdr(TShellEPimExt &contacts, const QString &recordMode);
    ~TEPimAdr() override;

    void reject() override;

protected:
    bool CanAccept() override;

private:
    void AddTabs(const QString &recordMode);
    void AddCommands();
    QString RecordMode() const;
    QString Title() const;
    void ApplyTabs();
    std::vector<TFormElement> Columns() const;
    void AddContact();
    void DeleteContact();
    void FinishRow();

    TShellEPimExt &FContacts;
    const qint64 FBeginning;
    const QString FOwnerName;
    TFlatCDSShell FExamples;
    QTabBar *const FOwnerTabs, *const FMediaTabs;
    TGridList *const FGrid;
};
