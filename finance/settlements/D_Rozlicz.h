#pragma once

#include "C_NgKwota.h"
#include "documents/settlement/C_Settling.h"
#include "shell/start/TModule.h"

/// What documents need of the settlements.
class TRozliczeniaGUIEx : public TRozliczeniaGUI
{
public:
    bool SelectAndSettle(TINgPoCOMDokumenty &document) override;
    void PayAtOnce(const QString &guid, int formerMethod) override;
};

/// Settles documents against each other. What they have settled the server alone works out.
class TDRozlicz : public QObject
{
    Q_OBJECT
public:
    TDRozlicz();
    ~TDRozlicz() override;

    /// Inside the caller's save. What the document settles with those in "undone" is taken back first. Raises when that
    /// is more than remains on either side.
    void Settle(const QString &document, const QList<TSettlement> &with, const QStringList &undone = {});
    /// The user settles a saved document; true when something has changed.
    bool SettleDocument(const QString &guid);

    /// May settle and take it back.
    static bool MaySettle();

private:
    TRozliczeniaGUIEx FGUI;
};

extern TModule<TDRozlicz> DRozlicz;
