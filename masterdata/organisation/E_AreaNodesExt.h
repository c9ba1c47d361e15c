#pragma once

#include "framework/editors/TEData.h"

/// The bonuses of places, month by month.
class TEAreaNodesExt : public TEData
{
    Q_OBJECT
public:
    TEAreaNodesExt();

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void BindShell() override;
    void DoNew() override;
    void DoDelete() override;

private:
    bool IsSaved() const;
    void CopyMonth();
};
