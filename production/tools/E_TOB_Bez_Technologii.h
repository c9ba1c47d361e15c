#pragma once

#include <QString>

enum TMissingPage { mpWithoutTechnology, mpStatuses };

/// Shows the objects of a sub-order that have no technology yet, and those in a status. Answers with the one chosen;
/// empty when the user chose none.
QString ChooseWithoutTechnology(const QString &caseGUID, TMissingPage page);
