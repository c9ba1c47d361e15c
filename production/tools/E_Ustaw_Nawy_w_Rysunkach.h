#pragma once

#include <QString>

/// Has the user give each drawing of the sub-order its bay of the hall, and makes the transport there anew.
bool ExecuteHallBays(const QString &caseGUID);
/// But for what stands on a card.
void DeleteTransport(const QString &caseGUID);

/// The digits of a bay's name; the company's usual bay for a name without any.
int BayNumber(const QString &name);
