#include "printing/edi/C_EdiInvoice.h"

#include <QDomDocument>
#include <QTemporaryDir>

#include "documents/corrections/C_CorrectionSource.h"
#include "documents/corrections/C_KorektaPo.h"
#include "documents/sources/C_InvoiceSource.h"
#include "printing/edi/C_EdiDocument.h"
#include "support/TTestDocuments.h"

namespace {

/// The values of all elements with that name, with blanks between.
QString Values(const QByteArray &xml, const char *element)
{
    QDomDocument document;
    EXPECT_TRUE(document.setContent(xml.trimmed())) << xml.constData();
    QStringList values;
    const QDomNodeList found = document.elementsByTagName(element);
    for (int i = 0; i < found.size(); ++i)
        values += found.at(i).toElement().text();
    return values.join(' ');
}

TEST(TEdiFile, IsWhatReadersExpect)
{
    TEdiInvoice invoice{.Number = "FV/1", .Buyer = {.Name = "Łąka & \"Café\" €"}};
    const QByteArray xml = EdiInvoiceXml(invoice);
    EXPECT_TRUE(xml.startsWith("\r\n\r\n  <Document-Invoice>\r\n    <Invoice-Header>\r\n"));
    EXPECT_TRUE(xml.endsWith("\r\n  </Document-Invoice>\r\n\r\n"));
    EXPECT_TRUE(xml.contains("<Name>Łąka &amp; &quot;Caf&#xe9;&quot; &#x20ac;</Name>")) << xml.constData();
    EXPECT_TRUE(xml.contains("<BuyerOrderNumber/>") && xml.contains("<DeliveryDate/>") &&
                !xml.contains("Invoice-Lines"));
    EXPECT_EQ(EdiFileName("AB-1", "FV/12/2024"), "AB1_FV122024.xml");
    EXPECT_EQ(EdiFileName("..\\..", "FV:1"), "_FV1.xml");
}

TEST(TEdiFile, OrdersAndRates)
{
    TEdiPosition shelf{.BuyerOrder = "Z1", .OrderDate = "2026-05-04", .IdnVat = 8, .Quantity = 3, .Value = {10, 1}};
    TEdiInvoice invoice{.Positions = {shelf, shelf}, .Rates = {{8, {20, 1}}}};
    const QByteArray together = EdiInvoiceXml(invoice);
    EXPECT_EQ(Values(together, "BuyerOrderNumber"), "Z1");
    EXPECT_FALSE(together.contains("Line-Order"));
    EXPECT_EQ(Values(together, "InvoiceUnitNetPrice"), "3.33 3.33");
    EXPECT_EQ(Values(together, "TotalTaxAmount"), "1.00") << "as stored";

    invoice.Positions[1].BuyerOrder = "Z2";
    invoice.Positions[1].IdnVat = 3;
    const QByteArray apart = EdiInvoiceXml(invoice);
    EXPECT_EQ(Values(apart, "BuyerOrderNumber"), "Z1 Z2");
    EXPECT_FALSE(apart.contains("<Order>"));
    EXPECT_EQ(Values(apart, "TaxCategoryCode"), "S E S") << "two lines, and the only rate of the summary";
}

TEST(TEdiFile, CorrectionsInTheUnitsOfTheBuyer)
{
    TEdiPosition flour{
        .Unit = "KGM", .Quantity = 0, .UnitFactor = D("2.5"), .QuantityBefore = 4, .ValueBefore = {20, 1}};
    TEdiInvoice invoice{.IsCorrection = true, .Buyer = {.Gln = "5909002675605"}, .Positions = {flour}};
    const QByteArray own = EdiInvoiceXml(invoice);
    EXPECT_EQ(Values(own, "PreviousInvoiceQuantity") + ' ' + Values(own, "CorrectionInvoiceQuantity"), "10.00 -10.00");
    EXPECT_EQ(Values(own, "InvoiceUnitNetPrice"), "5.00");
    invoice.Positions[0].Unit = "PCE";
    EXPECT_EQ(Values(EdiInvoiceXml(invoice), "PreviousInvoiceQuantity"), "4.00");
    invoice.Positions[0].QuantityBefore = 0;
    EXPECT_EQ(Values(EdiInvoiceXml(invoice), "PreviousInvoiceUnitNetPrice"), "0.00");
}

/// Tax is counted for each position, but stored for the rate.
TEST(TEdiFile, SumsOfACorrectionAgree)
{
    const TEdiPosition returned{
        .IdnVat = iv23, .IdnVatBefore = iv23, .QuantityBefore = 1, .ValueBefore = {D("10.07"), D("2.32")}};
    const QByteArray xml = EdiInvoiceXml(
        {.IsCorrection = true, .Positions = {returned, returned}, .Rates = {{iv23, {D("-20.14"), D("-4.63")}}}});
    EXPECT_EQ(Values(xml, "TotalTaxAmount") + ' ' + Values(xml, "PreviousTotalTaxAmount") + ' ' +
                  Values(xml, "CorrectionTotalTaxAmount"),
              "0.00 4.63 -4.63");
}

class TEdiExport : public TTestDocuments
{
protected:
    QByteArray Export(const QString &document) const
    {
        const QTemporaryDir folder;
        EXPECT_TRUE(ExportEdiInvoice(document, folder.path() + '/'));
        const QStringList files = QDir(folder.path()).entryList({"*.xml"});
        QFile file(folder.filePath(files.value(0)));
        EXPECT_TRUE(file.open(QFile::ReadOnly));
        return file.readAll();
    }
    static QString Money(const TDecimal &amount) { return amount.Rounded(2).ToString(); }
};

TEST_F(TEdiExport, InvoicesOfTheCompany)
{
    for (const int kind : {dkFaktura, dkDostawaUE}) {
        const QVariantList stored = SqlWork->GetRowValues(
            {"SELECT GUID, IF(kurs <> 1, nettoWal, netto), IF(kurs <> 1, BruttoWal, brutto), Waluta FROM opng "
             "WHERE rodzaj = ? AND deleted = 0 ORDER BY idn DESC LIMIT 1",
             kind});
        SqlWork->ExecSQL(
            {"INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, AdrTyp, ulica_not_GUS, NrPos, ZipCode, "
             "AdrDescr) VALUES (UUID(), ?, 'opng', 'Dost', 'Budowlana', '7', '62-200', 'Gniezno')",
             stored[0]});
        const QByteArray xml = Export(stored[0].toString());
        EXPECT_EQ(Values(xml, "TotalNetAmount"), Money(stored[1].value<TDecimal>())) << xml.constData();
        EXPECT_EQ(Values(xml, "TotalGrossAmount"), Money(stored[2].value<TDecimal>()));
        EXPECT_EQ(Values(xml, "LineNumber").split(' ').size(), Values(xml, "TotalLines").toInt());
        // As the paper says them
        EXPECT_EQ(Values(xml, "AccountNumber"),
                  stored[3].toInt() == 978 ? "55999000120000550012347890" : "44999002560001234500006789");
        EXPECT_TRUE(Values(xml, "StreetAndNumber").contains("Budowlana 7") &&
                    Values(xml, "CityName").contains("Gniezno"))
            << xml.constData();
    }
}

TEST_F(TEdiExport, ACorrectionTellsWhatWasAndWhatIs)
{
    const QString invoice =
        SqlWork->GetStringValue("SELECT n.GUID FROM opng n WHERE n.rodzaj = 1 AND (SELECT COUNT(*) FROM "
                                "oppo p WHERE p.idnoper = n.GUID AND p.ilosc > 1) > 1 "
                                "ORDER BY n.idn DESC LIMIT 1");
    TCorrectionSource source(invoice);
    TDSprzedaz correction;
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    TINgPoCOMSprzed &document = correction.GetDocObject();
    document.Set("korektatytulem", "pomyłka");
    document.Changes()->GetDataSet()->First();
    document.Changes()->Set("ilosc", QVariant::fromValue((*document.Changes())["ilosc"]->AsDecimal() - 1));
    document.Changes()->Post();
    ASSERT_TRUE(document.ApplyChanges());
    const QByteArray xml = Export(document.GetHeaderGUID());
    EXPECT_EQ(Values(xml, "DocumentFunctionCode") + Values(xml, "CorrectionReason"), "Cpomyłka");
    EXPECT_FALSE(Values(xml, "InvoiceReferenceNumber").isEmpty());
    const auto total = [&](const char *name) { return *TDecimal::Parse(Values(xml, name)); };
    EXPECT_TRUE(total("CorrectionTotalNetAmount") == document["netto"]->AsDecimal()) << xml.constData();
    for (const char *const amount : {"TotalNetAmount", "TotalTaxAmount"})
        EXPECT_TRUE(total(amount) - total(QByteArray("Previous") + amount) == total(QByteArray("Correction") + amount));
}

/// One invoice for deliveries to a site and to the customer's own address.
TEST_F(TEdiExport, EachDeliveryNoteSaysWhereItsGoodsWent)
{
    const QString customer = Contractor("AGROŁĘG");
    SqlWork->ExecSQL({"UPDATE kontrah SET W_ulica = 'Polna 1' WHERE GUID = ?", customer});
    QStringList notes;
    for (int i = 0; i < 2; ++i) {
        TDSprzedaz note;
        ASSERT_TRUE(note.NewDocument({.Kind = dkWZ, .KontrGUID = customer, .SourceWarehouse = 1}));
        note.AddPosition(Goods("BLN-0002"), 2, 100);
        ASSERT_TRUE(note.GetDocObject().ApplyChanges());
        notes += note.GetDocObject().GetHeaderGUID();
    }
    const auto sendTo = [](const QString &document, const char *street) {
        SqlWork->ExecSQL({"INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, AdrTyp, ulica_not_GUS) VALUES "
                          "(UUID(), ?, 'opng', 'Dost', ?)",
                          document, street});
    };
    sendTo(notes[0], "Budowlana 7");
    TInvoiceSource source(notes);
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument(source.Start(), &source));
    ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
    const QString invoice = sale.GetDocObject().GetHeaderGUID();
    EXPECT_TRUE(Values(Export(invoice), "StreetAndNumber").endsWith("Budowlana 7 Polna 1"));
    const auto onPaper = [](const QString &document) {
        return SqlWork->GetStringValue({"SELECT adres_dostawy FROM v_print_opng WHERE GUID = ?", document});
    };
    EXPECT_TRUE(onPaper(invoice).startsWith("Polna 1")) << "they name no one place";
    SqlWork->ExecSQL({"UPDATE opng SET wyjazdGUID = 'oba miejsca' WHERE GUID = ?", invoice});
    const QString loaded = SqlWork->GetStringValue(
        "SELECT GROUP_CONCAT(odbiorca) FROM v_print_trip_loaded WHERE wyjazdGUID = 'oba miejsca'");
    EXPECT_TRUE(loaded.contains("Budowlana 7") && loaded.contains("Polna 1")) << qPrintable(loaded);
    sendTo(notes[1], "Budowlana 7");
    EXPECT_EQ(onPaper(invoice), "Budowlana 7");

    TCorrectionSource corrected(invoice);
    TDSprzedaz correction;
    ASSERT_TRUE(correction.NewDocument(corrected.Start(), &corrected));
    correction.GetDocObject().Changes()->Set("cenanet", 90);
    correction.GetDocObject().Changes()->Post();
    ASSERT_TRUE(correction.GetDocObject().ApplyChanges());
    EXPECT_EQ(onPaper(correction.GetDocObject().GetHeaderGUID()), "Budowlana 7");
}

} // namespace
