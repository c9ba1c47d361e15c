#pragma once

#include "TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints scenarios whose first section names up to ten statements itself (CALL1 to CALL10); templates know their rows
/// as frxCALLCDS1 to frxCALLCDS10, and those of the list that is printed as frxCALLSHELL.
class TRCallPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
public:
    using TRPresentRepPersist::TRPresentRepPersist;

protected:
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;
    TMail NewMail() override;

    const TClientDataSet *Rows = nullptr; // of the first statement

private:
    QString FAddressee; // the contractor whom the first statement's column "adresatGUID" names
};

extern TModule<TRCallPresentRep> RCallPresentRep;
