#pragma once

#include "framework/lists/TFDBChild.h"

class TShellZamowienia;
struct TCellParams;

/// The list of orders, with the positions of the current one below it.
class TFDBCZamowienia : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCZamowienia(TShellZamowienia &list);

    bool GetPresentVisible(TGUIPresentType type) const override;

protected:
    void InitView() override;
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;

private:
    enum { PrintoutOfCurrent = 1 };

    void MarkRow(TCellParams &cell) const;
    void MarkPosition(TCellParams &cell) const;
    void AddStatusCommands();
    void AddRelatedCommands();
    /// Greyed while there is no current order.
    TCommand WithOrder(TCommand command, const std::function<bool()> &fits = {}) const;

    TShellZamowienia &FList;
};
