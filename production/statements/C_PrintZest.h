#pragma once

#include "C_PrintTOB.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TPopupPresenterItems.h"

/// A statement of the shop floor: of one sub-order, or without one of all that the user sees. It asks with the filters
/// that its entry names.
class TShellZestPrint : public TShellPrintStatement
{
    Q_OBJECT
public:
    explicit TShellZestPrint(const TStatement &statement, const QString &caseGUID = "");

    TSqlText CallFor(const TStatementTable &table) const override;
};

/// Asks for its filters, then prints it. False when the user gave up.
bool PrintZest(const TStatement &statement, const QString &caseGUID, TPrintKind kind = pkPreview);

/// The function gives the sub-order then; without a value nothing is printed.
using TZestOrder = std::function<std::optional<QString>(const TStatement &statement)>;
TCommand ZestCommand(const TStatement &statement, const TZestOrder &order, TPrintKind kind = pkPreview);
/// One for each statement of the shop floor, and one without a caption before each of their groups.
QList<TCommand> ZestCommands(const TZestOrder &order, TPrintKind kind = pkPreview);
