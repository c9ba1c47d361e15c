#pragma once

#include "TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints any object by its key alone: finds out what it is, which printouts there are for it, and whose they are.
class TRAutoPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
public:
    using TRPresentRepPersist::TRPresentRepPersist;

    /// Who prints the scenarios of a family: "CRM", "TOWR", "CALL"; documents have an empty name. Null takes him away.
    static void SetPresenter(const QString &family, TRPresentRepPersist *presenter);

    /// Without a scenario the user chooses one of those for documents of this kind.
    bool PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params = {},
                       const QVariant &optionA = {}, const QVariant &optionB = {},
                       TPresentMode mode = pmPreview) override;
    bool PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell, const QString &params = {},
                      const QVariant &optionA = {}, const QVariant &optionB = {},
                      TPresentMode mode = pmPreview) override;

private:
    static TRPresentRepPersist &PresenterOf(const QString &scenario);
};

extern TModule<TRAutoPresentRep> RAutoPresentRep;
