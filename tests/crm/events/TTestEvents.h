#pragma once

#include "crm/events/C_ECommision.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "support/Decimals.h"
#include "support/TTestMasterdata.h"

/// Tests of events: a clerk is logged in, and makes them as any other area would.
class TTestEvents : public TTestMasterdata
{
protected:
    TTestEvents() : TTestMasterdata("biuro") {}

    /// Saved; answers with its key.
    static QString Event(TKindKey kind, const QString &parent = {}, const QVariantMap &values = {})
    {
        TShlEComsPersist event(kind);
        EXPECT_TRUE(event.NewEvent());
        event["ParentGUID"]->SetValue(parent);
        for (const auto &[name, value] : values.asKeyValueRange())
            event[name]->SetValue(value);
        EXPECT_TRUE(event.ApplyChanges());
        return event.GetKeyValue();
    }
    static QVariant Saved(const QString &event, const char *column)
    {
        return SqlWork->GetValue("SELECT " + TSqlText(column) + TSqlText(" FROM crm_commisions WHERE GUID = ?", event));
    }
    static TDecimal Amount(const QString &event, const char *column) { return Saved(event, column).value<TDecimal>(); }
    static QString Logged(const QString &event)
    {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(zmiana_dotyczy ORDER BY idn SEPARATOR ' ') FROM crm_log WHERE commissionguid = ?",
             event});
    }
    static QString Colleague(const QString &login = "admin")
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM osoby WHERE idnuser = ? AND rodzaj = 1", login});
    }
    static QDateTime At(const QString &text) { return QDateTime::fromString(text, "yyyy-MM-dd hh:mm"); }
};
