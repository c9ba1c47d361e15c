#pragma once

#include "TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints what belongs to no business object of its own and whose data the database puts together: the weighing
/// specification of a document (Kelt_WAZENIE) and the statement of a cost order (SL_ZLEC_KOSZTOWE).
class TRDefaultPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
public:
    using TRPresentRepPersist::TRPresentRepPersist;

protected:
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;
};

extern TModule<TRDefaultPresentRep> RDefaultPresentRep;
