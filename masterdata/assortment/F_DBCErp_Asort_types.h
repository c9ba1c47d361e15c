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
    bool GetPresentVisible(TGUIPresentType type) const override;

protected:
    /// The items of the folder.
    void DoEdit() override;
    void FocusView() override;

private:
    TShellAsortymentFolders &FFolders;
    TFRAsortyment *FAssortment;
};
