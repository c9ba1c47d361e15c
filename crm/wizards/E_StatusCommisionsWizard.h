#pragma once

#include <QVariantList>

/// The user chooses it.
constexpr int AnyStatus = -1;

enum TStatusWizardMode {
    swFull,      // status, comment, a task's actual time, and what is to follow
    swSimple,    // the status alone
    swFollowOnly // no change, only what is to follow
};

/// Changes the status of an event. Gives the key of the event made to follow it, else its own; empty when the user gave
/// up.
QString ExecuteStatusCommisionsWizard(const QString &key, int status = AnyStatus, TStatusWizardMode mode = swFull);
/// Gives several events the same status, after a question, each with its log and its sums; one that fails does not hold
/// up the others.
void ChangeStatusOfEvents(const QVariantList &keys, int status = AnyStatus);
