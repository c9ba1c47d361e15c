#pragma once

#include "C_Obun.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/lists/TFDBChild.h"

/// The deviation cards of a sub-order.
class TFDBCTob_Obun : public TFDBChild
{
    Q_OBJECT

public:
    explicit TFDBCTob_Obun(TShell_Obun &list);

protected:
    void InitView() override;
    void DoNew() override;
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;

private:
    void ShowCase();

    TShell_Obun &FList;
    TZlecTIP FOrder;
};
