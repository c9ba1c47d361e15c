#pragma once

#include "C_KRz.h"
#include "framework/lists/TFDBChild.h"

/// The list of work-execution cards, with the positions of the current one.
class TFDBCKRz : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCKRz(TShellKRz &list);

protected:
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;
    void DoDelete() override;

private:
    void ShowStates();
    void AddPositions();
    void AddCardCommands();
    void AddSettlementCommands();
    void AddLockCommands();
    void AddSendingCommands();

    void EditFound();
    void Settle(int sign, int level);
    void CancelCards();
    void Lock(bool lock);

    TShellKRz &FList;
};
