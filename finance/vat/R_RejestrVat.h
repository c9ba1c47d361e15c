#pragma once

#include "C_RejestrVat.h"
#include "reports/print/TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints a VAT register as the list shows it, with the sums of each rate. For a document it is that of its month.
class TRRejVatPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
public:
    TRRejVatPresentRep();

protected:
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;
    void FinishPresent() override;

private:
    const TShellRejestrVat &Register() const;

    std::unique_ptr<TShellRejestrVat> FOfDocument;
};

extern TModule<TRRejVatPresentRep> RRejVatPresentRep;
