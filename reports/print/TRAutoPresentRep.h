#pragma once

#include "TRPresentRepPersist.h"
#include "framework/lists/IPresentRep.h"
#include "shell/start/TModule.h"

/// Prints any object by its key alone: finds out what it is, which printouts there are for it, and whose they are.
/// Lists print the company's scenarios with it.
class TRAutoPresentRep : public TRPresentRepPersist, public IPresentRep
{
    Q_OBJECT
public:
    TRAutoPresentRep() { PresentRep = this; }
    ~TRAutoPresentRep() override { PresentRep = nullptr; }

    /// Who prints the scenarios of a family: "CRM", "TOWR", "CALL", DocumentFamily.
    static void SetPresenter(const QString &family, TRPresentRepPersist *presenter);

    /// Without a scenario the user chooses one of those for documents of this kind, or the object's presenter does.
    bool PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params = {},
                       const QVariant &optionA = {}, const QVariant &optionB = {},
                       TPresentMode mode = pmPreview) override;
    bool PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell, const QString &params = {},
                      const QVariant &optionA = {}, const QVariant &optionB = {},
                      TPresentMode mode = pmPreview) override;
    bool PresentKey(const QString &scenario, const QVariant &secondKey, const QString &params = {},
                    const QVariant &optionA = {}, const QVariant &optionB = {}, TPresentMode mode = pmPreview) override;
    bool PresentText(const QString &scenario, const QString &text, const QString &params = {},
                     const QVariant &optionA = {}, const QVariant &optionB = {},
                     TPresentMode mode = pmPreview) override;
    void PresentList(const QString &scenario, TPersistentDataSetBrowseShell *shell, TPrintKind kind) override;

private:
    static TRPresentRepPersist &PresenterOf(const QString &scenario);
};

extern TModule<TRAutoPresentRep> RAutoPresentRep;
