#pragma once

#include "printing/documents/C_SpokenLanguage.h"
#include "reports/print/TRCallPresentRep.h"

/// What is open between the company and a payer. He reads it in his own language, and learns where to pay.
class TRRozrachunkiPresentRep : public TRCallPresentRep
{
    Q_OBJECT
public:
    TRRozrachunkiPresentRep();

    /// Prints a list: each payer of the chosen documents gets his own.
    bool PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell, const QString &params = {},
                      const QVariant &optionA = {}, const QVariant &optionB = {},
                      TPresentMode mode = pmPreview) override;

protected:
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;
    void FinishPresent() override;

private:
    TSpokenLanguage FLanguage;
    QDate FDay; // that of the list; invalid for today
};

extern TModule<TRRozrachunkiPresentRep> RRozrachunkiPresentRep;
