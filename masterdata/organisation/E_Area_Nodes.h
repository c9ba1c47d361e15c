#pragma once

#include "masterdata/trees/E_TreeNodes.h"

/// Places of the company with their departments.
class TEErp_Area_Nodes : public TETreeNodes
{
    Q_OBJECT
public:
    TEErp_Area_Nodes();

protected:
    TFormElement Fields() override;
};

/// The company's departments and branches.
class TEErp_Division_Schema : public TETreeNodes
{
    Q_OBJECT
public:
    TEErp_Division_Schema();

protected:
    TFormElement Fields() override;
};

/// The bonuses of places, month by month.
class TEAreaNodesExt : public TEData
{
    Q_OBJECT
public:
    TEAreaNodesExt();

protected:
    void Describe(TEditorPages &pages) override;
    void BindShell() override;
    void DoNew() override;
    void DoDelete() override;

private:
    bool IsSaved() const;
    void CopyMonth();
};
