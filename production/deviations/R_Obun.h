#pragma once

#include "framework/forms/TPopupPresenterItems.h"

// The two papers of a deviation card: what it says with the work that it adds, and the same for the constructors.
inline constexpr char DeviationPaper[] = "PR_TOP_OBUN", ConstructionDeviationPaper[] = "PR_TOP_OBUN2";

void PrintDeviationCard(const QString &scenario, const QString &caseGUID, const QString &cardGUID, TPrintKind kind);

/// The saved card as a letter with its paper, which the user completes. Hidden where nobody sends mail.
bool CanMailDeviationCard();
void MailDeviationCard(const QString &cardGUID);
