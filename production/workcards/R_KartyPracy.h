#pragma once

#include "framework/forms/TPopupPresenterItems.h"
#include "reports/print/TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints the shop floor's own cards: work cards, and the anti-corrosion card of what the coating wizard has chosen.
class TRKartyPracyPresentRep : public TRPresentRepPersist
{
    Q_OBJECT

public:
    TRKartyPracyPresentRep();

    /// A card that was really printed is asked about: from then on it is being worked on.
    bool PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params = {},
                       const QVariant &optionA = {}, const QVariant &optionB = {},
                       TPresentMode mode = pmPreview) override;

protected:
    bool ResolveScenario() override { return true; }
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;
};

extern TModule<TRKartyPracyPresentRep> RKartyPracyPresentRep;

/// The papers of work cards, one for each department.
struct TWorkCardPaper
{
    const char *Scenario, *Caption;
    const char *Part; // of fr_pr_KP
};
const QList<TWorkCardPaper> &WorkCardPapers();

/// On the paper of the card's department, unless another is named.
void PrintWorkCard(const QString &cardGUID, TPrintKind kind, const QString &scenario = {});
