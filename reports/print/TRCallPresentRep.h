#pragma once

#include "TRPresentRepPersist.h"
#include "framework/lists/IPresentRep.h"
#include "shell/start/TModule.h"

/// Prints scenarios whose first section names up to ten statements itself (CALL1 to CALL10); templates know their rows
/// as frxCALLCDS1 to frxCALLCDS10, and those of the list that is printed as frxCALLSHELL.
///
/// Lists print the company's scenarios with it.
class TRCallPresentRep : public TRPresentRepPersist, public IPresentRep
{
    Q_OBJECT
public:
    TRCallPresentRep() { PresentRep = this; }
    ~TRCallPresentRep() override { PresentRep = nullptr; }

    void PresentList(const QString &scenario, TPersistentDataSetBrowseShell *shell, TPrintKind kind) override;

protected:
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;
};

extern TModule<TRCallPresentRep> RCallPresentRep;
