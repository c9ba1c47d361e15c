#pragma once

#include "finance/cash/D_KasaBank.h"
#include "finance/settlements/D_Rozlicz.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"

/// Invoices for services, which need no stock, and what pays them.
class TTestFinance : public TTestDocuments
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }

    /// With VAT at 23 %.
    QString Invoice(const TDecimal &net, const char *customer = "HALMET", const TNgTransact &start = {})
    {
        TNgTransact begin = start;
        begin.Kind = begin.Kind ? begin.Kind : int(dkFaktura);
        begin.KontrGUID = Contractor(customer);
        begin.SourceWarehouse = 1;
        const QString service = NewGoods("U-" + NewGUIDString().mid(1, 8));
        SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
        EXPECT_TRUE(Sale.NewDocument(begin));
        Sale.AddPosition(service, 1, net);
        EXPECT_TRUE(Sale.GetDocObject().ApplyChanges());
        return Sale.GetDocObject().GetHeaderGUID();
    }

    QString BankPayment(const TDecimal &amount, const char *customer = "HALMET")
    {
        TINgPoCOMKasaBank payment(DKasaBank->OpenRaport({dgBank, 1}));
        EXPECT_TRUE(payment.NewPayment(true, Contractor(customer), QDate::currentDate()));
        payment.Set("zaplacono", amount);
        EXPECT_TRUE(payment.ApplyChanges());
        return payment.GetHeaderGUID();
    }

    static void Settle(const QString &document, const QList<TSettlement> &with, const QStringList &undone = {})
    {
        TSaveScope save(*SqlWork->GetConnection());
        DRozlicz->Settle(document, with, undone);
        save.Commit();
    }

    static void ExpectDocument(const QString &guid, const QString &values)
    {
        SCOPED_TRACE(values.toStdString());
        ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ?", guid}), values);
    }

    TDSprzedaz Sale;
};
