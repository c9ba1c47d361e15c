#include "D_Rozlicz.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "E_Rozlicz.h"
#include "finance/cash/D_KasaBank.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "masterdata/prices/C_Rounding.h"
#include "shell/places/SysIds.h"

TModule<TDRozlicz> DRozlicz{ssModules};

TDRozlicz::TDRozlicz()
{
    RozliczeniaGUI = &FGUI;
}

static constexpr char SettlementsRight[] = "opng|rodzaj|RO";

TDRozlicz::~TDRozlicz()
{
    RozliczeniaGUI = nullptr;
}

static QString ToJson(const QJsonArray &values)
{
    return QString::fromUtf8(QJsonDocument(values).toJson(QJsonDocument::Compact));
}

bool TDRozlicz::MaySettle()
{
    return User->GetLevel(SettlementsRight) >= rlEdit;
}

void TDRozlicz::Settle(const QString &document, const QList<TSettlement> &with, const QStringList &undone)
{
    constexpr int settled = 5;
    QJsonArray pairs;
    QStringList told;
    QVariantList changed{document};
    for (const TSettlement &one : with) {
        const QString amount = RoundTo2(one.Amount).ToString();
        pairs += QJsonArray{one.Document, amount};
        told += one.Document + ": " + amount;
        changed += one.Document;
    }
    for (const QString &other : undone) {
        told += "cofnięte " + other;
        changed += other;
    }
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL kelt_rozrach_tools('SETTLE', ?, ?, ?, '', '')", document, ToJson(pairs),
                      ToJson(QJsonArray::fromStringList(undone))});
    if (EventLog)
        EventLog->WriteText(siRozrachunki, settled, "Rozliczenie " + told.join("; "), "opng", document);
    TSaveScope::AfterCommit(*SqlWork->GetConnection(), [changed] {
        for (const int place : {siSprzedaz, siKasa, siBank, siRozrachunki})
            if (IDBPlacesPersistant *const lists = TPlaces::Find(place))
                lists->RefreshRows(changed);
    });
    save.Commit();
}

bool TDRozlicz::SettleDocument(const QString &guid)
{
    TINgPoCOMDokumenty document;
    return OpenAndSettle(document, guid);
}

// For documents

bool TRozliczeniaGUIEx::SelectAndSettle(TINgPoCOMDokumenty &document)
{
    if (TDRozlicz::MaySettle())
        return TERozlicz(document).Execute();
    ShowPermissionMessage(rlEdit, SettlementsRight);
    return false;
}

void TRozliczeniaGUIEx::PayAtOnce(const QString &guid, int formerMethod)
{
    if (formerMethod != 0)
        DKasaBank->TakeBackFormerPayment(guid, formerMethod);
    DKasaBank->CreatePaymentForDocument(guid);
}
