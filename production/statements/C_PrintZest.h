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

/// A line for each statement of the shop floor, and one without a caption before each of their groups. The function gives
/// the sub-order then; nothing is printed when it has no value.
QList<TCommand> ZestCommands(const std::function<std::optional<QString>(const TStatement &)> &caseGUID,
                             TPrintKind kind = pkPreview);
