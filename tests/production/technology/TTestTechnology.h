#pragma once

#include "../construction/TTestConstruction.h"
#include "support/TTestServer.h"

/// Tests of the technology. The sample's purlins (sub-order 5) have no operations yet.
class TTestTechnology : public TTestConstruction
{
protected:
    enum TDefinition { Sawing = 1, Burning, Drilling, Deburring, Assembling, Welding };
    static QString Definition(TDefinition number)
    {
        return QString("{75000000-0000-4000-8000-%1}").arg(int(number), 12, 10, QChar(u'0'));
    }

    /// As before the cutting shop got its execution cards: its operations can be changed again.
    static void TakeCardsBack()
    {
        SqlWork->ExecSQL("UPDATE zmpo SET pr_krpo_GUID = '' WHERE pr_krpo_GUID <> ''");
        SqlWork->ExecSQL("UPDATE in_rejestracje SET przeniesiony = 0");
        TTestServer::Instance().Administer(
            "INSERT INTO crm_money_changes (GUID) SELECT DISTINCT PodZlecGUID FROM pr_krng");
        for (const char *table : {"pr_krwork", "pr_krpo_r", "pr_krpo", "pr_krng"})
            SqlWork->ExecSQL("DELETE FROM " + TSqlText(table));
    }

    /// "005 CP 6.55 622.25": number, symbol, hours and value of each saved operation, with "; " between.
    static QString OperationsOf(const QString &guid)
    {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(CONCAT_WS(' ', lp_vc, towrsymb, ROUND(ilosc, 2), "
             "ROUND(wartnet, 2)) ORDER BY lp_int SEPARATOR '; ') FROM zmpo WHERE TobGUID = ? AND rodzaj = 73",
             guid});
    }
};
