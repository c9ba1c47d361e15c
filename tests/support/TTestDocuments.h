#pragma once

#include "documents/sales/D_Sprzedaz.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Values.h"
#include "support/Decimals.h"
#include "support/TTestBooks.h"
#include "support/TTestMasterdata.h"

/// Tests that issue documents without a window, as the office does.
class TTestDocuments : public TTestMasterdata
{
protected:
    explicit TTestDocuments(const QString &login = "biuro") : TTestMasterdata(login) {}

    static QString Contractor(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM kontrah WHERE Symbol = ?", symbol});
    }

    static QString Goods(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol});
    }

    /// Goods that have never been in stock; their key.
    static QString NewGoods(const QString &symbol, int vat = 15)
    {
        const QString guid = NewGUIDString();
        SqlWork->ExecSQL({"INSERT INTO TowrNg (GUID, symbol, Nazwa, vat, jednostka) VALUES (?, ?, ?, ?, 1)", guid,
                          symbol, "Towar " + symbol, vat});
        return guid;
    }

    /// Takes "netto=100 vat=23".
    static void ExpectValues(const TDataSet &row, const QString &values)
    {
        for (const QString &pair : values.split(' ', Qt::SkipEmptyParts)) {
            const TDecimal value = row[pair.section('=', 0, 0)]->AsDecimal();
            EXPECT_TRUE(value == D(pair.section('=', 1))) << qPrintable(pair + ", but it is " + value.ToString());
        }
    }
};
