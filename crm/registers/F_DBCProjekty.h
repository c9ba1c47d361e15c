#pragma once

#include "F_DBCCommisions.h"

class TFRTreeComs;

/// Plans and projects, and on a second page everything that belongs to the current one. They are given another status,
/// and never deleted.
class TFDBCProjekty : public TFDBCCommisions
{
public:
    explicit TFDBCProjekty(TShlPlany &list);
    ~TFDBCProjekty() override;

    IDBGUIViewer *MainViewer() override;

protected:
    void PresentationChanged() override;
    void DoDelete() override;
    void PresentReport(int number, TPrintKind kind) override;

private:
    bool IsTree() const { return Presentation() == 1; }

    TFRTreeComs *const FTree;
};
