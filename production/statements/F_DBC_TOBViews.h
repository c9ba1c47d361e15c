#pragma once

#include "framework/lists/TFDBChild.h"

class TShellPrintTOB;
struct TStatement;

/// A statement of construction or technology on the screen, by its groups and with its sums.
class TFDBC_TOBViews : public TFDBChild
{
public:
    explicit TFDBC_TOBViews(TShellPrintTOB &rows);

protected:
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;
    void UpdateCaption() override;
    void InitView() override;

private:
    TShellPrintTOB &FRows;
    QString FOrder;
};

/// Asks for its filters first.
void ShowStatement(const TStatement &statement, const QString &caseGUID);
/// A command for each of those that stand in menus, for the sub-order that the function gives then.
QList<TCommand> StatementCommands(const QList<TStatement> &statements, const std::function<QString()> &caseGUID);
