#include "TDVerolan.h"

#include <QVariantList>

#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/TSetting.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSqlResult.h"
#include "shell/login/TDMain.h"
#include "shell/login/TFVerolanHello.h"
#include "shell/user/TIUser60.h"

#include "Diagnostics.h"
#include "TOwnerApp.h"

static const TSetting<bool> EndsOtherInstances("", "UsunIstniejaceInstancjeAplikacji", true);

using namespace std::chrono_literals;

TModule<TDVerolan> DVerolan;

// What the log knows these two by.
enum { LoggedIn = -1, LoggedOut = -2 };

TDVerolan::TDVerolan()
{
    SplashStep(QStringLiteral("Łączenie z serwerem..."));
    DMain->Login(*LoginProvider);
    CheckDatabaseVersion();
    RefreshModel();
    FTimerUprawnien.callOnTimeout(this, &TDVerolan::RefreshModel);
    FTimerUprawnien.start(15min);
    LogIn();
    DBExport = &FExport;
}

TDVerolan::~TDVerolan()
{
    DBExport = nullptr;
    try {
        LogOut();
    } catch (const EDatabaseError &) {
        // The server is gone, or the user has ended the program because of it.
    }
}

/// The user may work on: most of the program gets along with a slightly older database.
void TDVerolan::CheckDatabaseVersion() const
{
    constexpr int needed = 68;
    if (const int version = SqlWork->GetIntegerValue("SELECT nr FROM wersja"); version < needed)
        DBScreenApp->ShowWarning(
            QStringLiteral("Baza danych jest w wersji %1.\nPotrzebna jest uaktualizacja do wersji %2.")
                .arg(version)
                .arg(needed));
}

void TDVerolan::LogIn()
{
    if (EndsOtherInstances())
        FInstances.Join(User->GetLogin(), DMain->Connection.Params());
    EventLog->WriteText(0, LoggedIn,
                        QStringLiteral("Rejestracja do systemu programem %1 (%2)")
                            .arg(QCoreApplication::applicationFilePath(), GetProgramVersionText()));
}

void TDVerolan::LogOut()
{
    ClearTempSubFolders();
    EventLog->WriteText(
        0, LoggedOut,
        QStringLiteral("Wyrejestrowanie z systemu programem \"%1\"").arg(QCoreApplication::applicationFilePath()));
}

void TDVerolan::Notify(const QString &message, const QVariant &, const QVariant &)
{
    if (message == USERCHANGING)
        LogOut();
}

void TDVerolan::RefreshModel()
{
    if (DMain->Connection.Busy())
        return; // the user is being asked about a server that has gone
    SettingsRegistry->Refresh();
    OwnerApp.Load();
    const auto kinds = DMain->Connection.Select("SELECT rodzaj, upr_optyp, upr_rodzaj FROM operdoc");
    FKindRights.clear();
    for (int row = 0; row < kinds->RowCount(); ++row)
        FKindRights[kinds->Value(row, "rodzaj").toInt()] = {kinds->Value(row, "upr_optyp").toString(),
                                                            kinds->Value(row, "upr_rodzaj").toString()};
    DMain->LoggedInUser().ReloadRights();
}

bool TDVerolan::ReLogin(bool allowOther, bool isOther)
{
    const QString before = User->GetUserGUID();
    if (!DMain->ReLogin(allowOther, isOther))
        return false;
    RefreshModel();
    if (User->GetUserGUID() != before) {
        LogIn();
        TPlaces::Broadcast(USERCHANGED);
    }
    return true;
}

TDVerolan::TKindLevel TDVerolan::DocumentKindLevel(int kind) const
{
    const auto rights = FKindRights.constFind(kind);
    if (rights == FKindRights.cend())
        return {};
    const auto &[group, own] = *rights;
    const int level = User->GetLevel(group), ownLevel = User->HasPlace(own) ? User->GetLevel(own) : level;
    return ownLevel < level ? TKindLevel{ownLevel, own} : TKindLevel{level, group};
}

int TDVerolan::IdleLockMinutes() const
{
    constexpr int usual = 100;
    const QString right = QStringLiteral("ExpiredLoginTime");
    return User->HasPlace(right) ? User->GetLevelNoAdmin(right) : usual;
}

TClientDataSet &TDVerolan::VatRates()
{
    if (!FVatRates) {
        FVatRates = SqlWork->OpenClientDataSet(
            "SELECT ID AS idn, shortname AS Opis, name, `Value`, visible, IdOrder, PrevYear FROM erp_vat "
            "WHERE country_code = 'PL' AND not_used = 0 ORDER BY IdOrder");
        FVatRates->SetFilter("visible = 1");
        FVatRates->SetFiltered(true);
    }
    return *FVatRates;
}

int TDVerolan::DefaultVatId()
{
    return VatRates().ValueAt(0, VatRates()["idn"]).toInt();
}
