#pragma once

#include "masterdata/dictionaries/F_DBCSlowniki.h"

class TFRAsortyment;
class TShellAsortymentFolders;

/// The assortment: its folders and items.
class TFDBCErp_Asort_types : public TFDBCSlowniki
{
    Q_OBJECT
public:
    explicit TFDBCErp_Asort_types(TShellAsortymentFolders &folders);

    IDBGUIViewer *MainViewer() override;

protected:
    void DoNew() override;
    void DoEdit() override;
    void FocusView() override;

private:
    /// The goods of a folder. Folders themselves are made where their structure is edited.
    void EditItems(bool isNew);

    TShellAsortymentFolders &FFolders;
    TFRAsortyment *FAssortment;
};
