#pragma once

class QString;

/// Working papers of a range of days: lists for cutters and packers, strips, matrices, and the loading cards of a plan.
/// The kind may be given, such as "PP_ZALADUNEK"; else the user chooses it. True when he went to the end.
bool ExecuteProductionPrintouts(const QString &plan, const QString &kind = {});
