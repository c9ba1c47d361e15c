#pragma once

#include "production/construction/C_TOB.h"

/// All objects of one sub-order in a flat list, with what they are made of.
class TShellNotatnikZapotrzebowanTOB : public TShellTOB_
{
    Q_OBJECT
public:
    TShellNotatnikZapotrzebowanTOB();
};

/// One of them. A new one is a whole object of the sub-order in the Context.
class TShellENotatnikZapotrzebowanTOB : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellENotatnikZapotrzebowanTOB();

protected:
    void NewRecordHook() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;

private:
    QStringList FToLookAt;
};
