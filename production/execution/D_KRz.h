#pragma once

#include <QDate>

#include "framework/forms/TPopupPresenterItems.h"
#include "masterdata/TChosenToday.h"
#include "platform/data/TSqlText.h"

// What is done to work-execution cards, whatever window it begins in.

/// A change that the server makes as a whole; lists show it at once.
void ChangeKRz(const TSqlText &statement, const QVariantList &cards);

/// Prints a card in that form, such as "STAN_REALIZACJI"; without one in that of its kind. Cards that came out on paper
/// are marked as printed. False when the user gave up.
bool PrintKRz(const QString &card, const QString &form, TPrintKind kind, bool noDialogs = false);

/// Issues new cards; the code is the kind of card to begin with. False when none were made.
bool ExecuteKRzWizard(const QString &code = {});
/// The sub-orders that the planner chose from last. They begin a month ago.
struct TKRzPeriod
{
    QDate From = QDate::currentDate().addMonths(-1), To = QDate::currentDate();
};
inline TChosenToday<TKRzPeriod> KRzPeriod;

/// "LOCK" or "unLOCK": whether positions may be settled.
bool ExecuteKRzStatusLockWizard(const QString &mode);
