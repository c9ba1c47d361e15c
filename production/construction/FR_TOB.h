#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/lists/TFRGridView.h"

class TFormView;

/// Has a list of objects show the picture of each one's kind, and set off those that are made outside or are on hold.
/// Its rows have Def_Obj and znacznik_tob.
void ShowAsTobObjects(TFGridList &list);

/// Objects of a construction as a part of a window: a table, or with a parent field a tree.
class TFRTOB : public TFRGridView
{
    Q_OBJECT

public:
    TFRTOB(const QString &storedId, TPersistentDataSetShell &objects, const QString &parentField = {});
};

/// "Szukaj:" among the objects of a shell.
class TFRTOBSearch : public QWidget
{
    Q_OBJECT

public:
    TFRTOBSearch(TClientDataSetBrowseShell &objects, std::function<void(const QString &guid)> found);
    ~TFRTOBSearch() override;

    void Begin();

private:
    TClientDataSetBrowseShell FObjects;
    TFormView *FView;
    int FBy = 0;
    QString FSought;
};
