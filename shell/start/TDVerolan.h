#pragma once

#include <QTimer>

#include "TInstances.h"
#include "TModule.h"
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
    bool ReLogin(bool allowOther);

    /// The user's level for one of the groups of documents, 0 to 17.
    int DocumentGroupLevel(int group) const;
    /// Opens a document by its key in whichever area it belongs to; false when none knows it.
    bool GoToDocument(const QString &key) const;
    /// The program locks itself after so many minutes without work; never when 0.
    int IdleLockMinutes() const;

private:
    bool Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;
    void LogIn();
    void LogOut();

    TVerolanLog FLog;
    TInstances FInstances;
    QTimer FTimerUprawnien;
};

extern TModule<TDVerolan> DVerolan;
