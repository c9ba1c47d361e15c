#pragma once

#include <QTimer>

#include "TInstances.h"
#include "TModule.h"
#include "framework/export/TDIDBExport.h"
#include "framework/props/JPlaces.h"
#include "shell/user/TVerolanLog.h"

/// The product's general module. Its making logs the user in; from then on it keeps rights, settings and the company's
/// data up to date and the log of who came and went.
class TDVerolan : public QObject, private IPlacesActor
{
    Q_OBJECT
public:
    TDVerolan();
    ~TDVerolan() override;

    /// Rights, settings and the company's data as they are by now. Runs every quarter of an hour, too.
    void RefreshModel();
    /// Login and password once more, maybe a colleague's. False when nobody has proved who he is.
    bool ReLogin(bool allowOther, bool isOther = false);

    /// The user's level for documents of a kind (operdoc.rodzaj), and the right that decides it: that of the kind's
    /// group, or of the kind itself when something lower is said about that. 0 without a name for an unknown kind.
    struct TKindLevel
    {
        int Level = 0;
        QString Place;
    };
    TKindLevel DocumentKindLevel(int kind) const;
    /// The program locks itself after so many minutes without work; never when 0.
    int IdleLockMinutes() const;

    /// Rates of VAT (idn, Opis, Value), the usual one first. Those of earlier years come in sight without the filter.
    TClientDataSet &VatRates();
    int DefaultVatId();

private:
    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;
    void CheckDatabaseVersion() const;
    void LogIn();
    void LogOut();

    TVerolanLog FLog;
    TInstances FInstances;
    TDIDBExport FExport;
    std::unique_ptr<TClientDataSet> FVatRates;
    QHash<int, std::pair<QString, QString>> FKindRights; // that of the group and its own
    QTimer FTimerUprawnien;
};

extern TModule<TDVerolan> DVerolan;
