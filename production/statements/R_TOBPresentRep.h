#pragma once

#include "reports/print/TRPresentRepPersist.h"
#include "shell/start/TModule.h"

class TShellPrintStatement;

/// Prints the statements of production, each for its shell, with the rows as the server orders them, however its window
/// shows them.
class TRTOBPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
protected:
    bool ResolveScenario() override { return true; }
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;
    void DoBeforePrepareReport(TFRCollectorItem &item, TReport &report) override;

private:
    const TShellPrintStatement &StatementShell() const;
    QString Title() const;

    QString FOrder;
};

extern TModule<TRTOBPresentRep> RTOBPresentRep;
