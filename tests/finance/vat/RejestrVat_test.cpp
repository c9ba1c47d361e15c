#include <QTemporaryDir>

#include "../TTestFinance.h"
#include "documents/buffer/C_BufferSave.h"
#include "documents/buffer/D_OpngE.h"
#include "finance/vat/R_RejestrVat.h"
#include "platform/data/Formats.h"
#include "support/TTestTable.h"

class RejestrVat : public TTestFinance
{
protected:
    /// Fuel for the company's car, as the clerk types it.
    QString Fuel(const TDecimal &net, const TDecimal &notDeducted)
    {
        TDOpngE purchase;
        EXPECT_TRUE(
            purchase.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1}));
        purchase.AddPosition(FService, 1, net);
        purchase.Header.Set("nrdokfin", "PALIWO " + net.ToString());
        purchase.Header.Set("vat_bez_odliczenia_paliwo", notDeducted);
        EXPECT_TRUE(purchase.ApplyChanges());
        return purchase.Header.KeyValueAsString();
    }
    static TDecimal Sum(const TDataSet &rows, const char *column)
    {
        TDecimal sum;
        for (int row = 0; row < rows.RecordCount(); ++row)
            sum += rows.ValueAt(row, rows[column]).value<TDecimal>();
        return sum;
    }
    static QString Print(TShellRejestrVat &list)
    {
        const QTemporaryDir folder;
        TRRejVatPresentRep presenter;
        EXPECT_TRUE(presenter.PresentShell("REJ_VAT", &list,
                                           "PrintMode=HTML;PrintWithNoDialogs=1;ExportFilename=rejestr;OutputPath=" +
                                               folder.path()));
        QString text;
        for (const QFileInfo &page : QDir(folder.path()).entryInfoList(QDir::Files, QDir::Name)) {
            QFile file(page.filePath());
            EXPECT_TRUE(file.open(QFile::ReadOnly));
            text += QString::fromUtf8(file.readAll()).remove(QRegularExpression("<style[^\\0]*?</style>|<[^>]*>"));
        }
        return text.simplified();
    }

    QString FService = [] {
        const QString fuel = NewGoods("PALIWO");
        SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", fuel});
        return fuel;
    }();
};

TEST_F(RejestrVat, WhatMayNotBeDeductedIsToldApart)
{
    TShellRejestrVat list;
    ASSERT_TRUE(list.OpenRegister(2020));
    EXPECT_FALSE(list.HasVatNotDeducted());
    EXPECT_FALSE(Print(list).contains("Bez odliczenia"));
    const TDecimal net = Sum(*list.GetDataSet(), "netto"), tax = Sum(*list.GetDataSet(), "vat");
    EXPECT_EQ(Sum(*list.GetDataSet(), "vat23") + Sum(*list.GetDataSet(), "vat8") +
                  Sum(*list.GetDataSet(), "pozostalyvat"),
              tax);

    const QString fuel = Fuel(200, 23), later = Fuel(1000, 0);
    const TSqlText enter("UPDATE opng SET data_vat = ? WHERE GUID = ?", QDate::currentDate(), later);
    SqlWork->ExecSQL({"UPDATE opng SET data_vat = NULL WHERE GUID = ?", later});
    list.Reopen();
    ASSERT_TRUE(list.LocateKey(fuel));
    ExpectValues(*list.GetDataSet(), "netto23=200 vat23=46 netto=200 vat=23 bezodliczen=23 brutto=246");
    EXPECT_EQ(Sum(*list.GetDataSet(), "vat"), tax + 23);
    const auto ledger =
        SqlWork->OpenQuery({"SELECT col10 FROM v_print_kpir JOIN opng USING (idn) WHERE GUID = ?", fuel});
    EXPECT_TRUE((*ledger)["col10"]->AsDecimal() == 223);

    // A colleague enters another one after the list was read: the paper has one total, and that of the list.
    SqlWork->ExecSQL(enter);
    const auto rates = SqlWork->OpenClientDataSet(list.RatesSQL());
    for (const char *const column : {"netto", "vat", "brutto"})
        EXPECT_EQ(Sum(*rates, column), Sum(*list.GetDataSet(), column)) << column;
    EXPECT_EQ(Sum(*rates, "netto"), net + 200);
    const QString paper = Print(list);
    EXPECT_TRUE(paper.contains("Bez odliczenia") && paper.contains(FormatNumber("#,##0.00", net + 200).simplified()))
        << qPrintable(paper);
}

/// The register goes by the amounts of the document, not by its positions.
TEST_F(RejestrVat, ADocumentLeavesWhatItsPositionsDo)
{
    TDOpngE purchase;
    ASSERT_TRUE(
        purchase.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1}));
    purchase.AddPosition(FService, 1, 200);
    purchase.Positions.Set("odliczenieVAT", 1);
    purchase.Header.Set("nrdokfin", "AUTO 1");
    purchase.Header.Interactive = true;
    const auto check = [&](const char *left, const char *told, const char *answer = "OK") {
        purchase.Header.Set("vat_bez_odliczenia_pojazd", D(left));
        if (*told)
            ExpectTold(Person, told, answer);
        EXPECT_EQ(TBufferSave(purchase.Header).Check(), !*told) << left;
    };
    check("0", "nie podlega 23,00 VAT", "Nie");
    check("46.01", "(46,01) jest większy niż VAT dokumentu (46,00)");
    check("23", "");
    purchase.Positions.Set("ilosc", 2);
    check("23", "nie podlega 46,00 VAT", "Nie");
    check("46", "");
}
