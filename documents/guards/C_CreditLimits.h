#pragma once

#include <QStringList>

#include <optional>

#include "platform/data/TDecimal.h"

class TDataSet;

/// What a contractor's payer may owe, and what he does.
struct TCreditState
{
    TDecimal CreditLimit, FactoringLimit;
    int OverdueLimit = 0; // days
    bool NoLimit = false;
    TDecimal OpenCredit, OpenFactoring;
    int OverdueDays = 0; // of the oldest open invoice
};

/// What the company checks, and what the seller may do.
struct TCreditPolicy
{
    bool ChecksOverdue = true, ChecksCredit = true;
    bool ChecksTotal = true;             // credit and factoring as one limit
    std::optional<TDecimal> SellerLimit; // by how much he may exceed a limit
};

struct TCreditVerdict
{
    bool Passes = true;
    bool AsksSeller = false; // who may exceed limits, but not by so much: it passes if he says so
    QStringList Messages;
};

/// May he have a document of that amount? Nothing here reads the database.
TCreditVerdict CreditByRules(const TCreditState &state, const TDecimal &amount, bool paysLater,
                             const TCreditPolicy &policy);

/// Delivery notes without an invoice count as if they had one. Some documents, as that in question, do not.
TCreditState GetContractorCreditState(const QString &kontrGUID, const QStringList &without = {QString()});
/// The rule on the company's books and settings. It tells the user, and asks those who may overrule it.
bool CheckContractorLimits(const QString &kontrGUID, const QStringList &documents, const TDecimal &amount,
                           bool paysLater);
/// Asks about debts when a document is only begun: the user sees all that the contractor owes. Who owes too much may
/// still pay at once, and then `paysLater` is no longer true.
bool MayBeginDocument(const QString &kontrGUID, const QString &document, bool &paysLater, bool noQuestion = false);
/// A document is about to be saved that adds to what its contractor owes. One for the goods of delivery notes, and one
/// that corrects another, is refused only if more leave with it: the rest have left.
bool CheckLimitsOfDocument(const TDataSet &header, const QStringList &notes = {}, bool issuesMore = false);
/// Within the save of a new document: a colleague may have sold to the same payer since he was asked. Who may exceed
/// the limits has decided already.
void HoldToLimits(const QString &document);
/// Whether documents of this kind are held against the limits.
bool KindUsesCredit(int kind);
/// Anything but cash or card on the spot.
bool IsPaidLater(int paymentMethod);
/// The given method if it is cash or card, or else the company's first such one.
int PaidAtOnce(int paymentMethod);

/// What is to be said of advances that were invoiced and not used up, where the company wants that.
QString CheckAdvances(const QString &kontrGUID);
