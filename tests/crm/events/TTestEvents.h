#pragma once

#include <QPlainTextEdit>

#include "crm/events/C_ECommision.h"
#include "crm/frames/FR_CrmLog.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "support/Decimals.h"
#include "support/TTestCard.h"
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
    /// A comment beside the log of an event's card.
    static void Note(TEData &card, const QString &comment)
    {
        auto &view = *card.findChild<TFormView *>();
        view.GoTo(card.findChild<TFRCrmLog *>());
        for (auto *const memo : card.findChildren<QPlainTextEdit *>())
            if (memo->isVisible())
                memo->setFocus();
        TTestUser::Type(card, comment);
        EXPECT_TRUE(view.TakeOver());
    }
    static QDateTime At(const QString &text) { return QDateTime::fromString(text, "yyyy-MM-dd hh:mm"); }
};
