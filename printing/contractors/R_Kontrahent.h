#pragma once

#include "reports/print/TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints the scenarios of the family "KONTRAH": lists and labels of the contractors ticked in a list, and cards,
/// statements and letters for one. Nothing comes out about a contractor whom the user may not see.
class TRKontrahentPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
public:
    TRKontrahentPresentRep();

    /// With a list of keys as the first option each of those contractors gets a printout.
    bool PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell, const QString &params = {},
                      const QVariant &optionA = {}, const QVariant &optionB = {},
                      TPresentMode mode = pmPreview) override;
    bool PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params = {},
                       const QVariant &optionA = {}, const QVariant &optionB = {},
                       TPresentMode mode = pmPreview) override;
    /// A printout for each of them, all in one preview.
    bool PresentEach(const QString &scenario, const QVariantList &keys, TPresentMode mode);

protected:
    bool CanPresent() const override;
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;
    TMail NewMail() override;
    void FinishPresent() override;

private:
    /// Fills t_kontraguid; without anybody for it the user gets the message.
    bool ChooseContractors(const QString &whenNone);
    bool OpenContactList();
    bool OpenAnalysis();
    bool OpenDriversCard();
    bool OpenObjects();

    // The card of trade terms
    bool OpenTradeTerms();
    void ReadSupplier();
    bool ReadRecipient(const TDataSet &contractor);
    void ReadAgreement();

    QHash<QString, QVariant> FValues;
    QString FSubject; // of the letters that are being sent
};

extern TModule<TRKontrahentPresentRep> RKontrahentPresentRep;
