// Documents of the sample company, from the key to the pages that a customer gets.

#include <QProcess>

#include <QTemporaryDir>

#include "documents/buffer/D_OpngE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/corrections/C_KorektaPo.h"
#include "documents/register/C_Operacje.h"
#include "documents/sources/C_InvoiceSource.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "printing/documents/C_DocumentVariables.h"
#include "printing/documents/C_KpirTax.h"
#include "printing/documents/C_PrintedDocument.h"
#include "reports/print/TRAutoPresentRep.h"
#include "reports/print/TRCallPresentRep.h"
#include "support/Decimals.h"
#include "support/TTestDocuments.h"
#include "support/TTestModules.h"

namespace {

class TDocumentPrintouts : public TTestDocuments
{
protected:
    explicit TDocumentPrintouts(const QString &login = "biuro") : TTestDocuments(login) {}

    /// The text of the PDF; with TEST_PICTURES set to a folder the file stays there.
    QString Pdf(const QString &document, const QString &name, const QString &scenario = {}, const QVariant &layout = {},
                const QVariant &optionB = {})
    {
        EXPECT_TRUE(FAny.PresentObject(scenario, document, ToFile(name),
                                       document.isEmpty() ? QVariant("NoDialog") : layout, optionB))
            << qPrintable(name);
        return TextOf(name);
    }
    QString Pdf(TShellOperacje &list, const QString &name, const QString &scenario)
    {
        EXPECT_TRUE(FAny.PresentShell(scenario, &list, ToFile(name))) << qPrintable(name);
        return TextOf(name);
    }

    QString Output() const { return qEnvironmentVariable("TEST_PICTURES", Folder.path()); }

    /// As it stands on paper: "12 345,60".
    static QString OnPaper(const TDecimal &amount) { return FormatNumber("#,##0.00", amount).simplified(); }

    QTemporaryDir Folder;

private:
    QString ToFile(const QString &name) const
    {
        return "PrintMode=PDF;PrintWithNoDialogs=1;ExportFilename=" + name + ";OutputPath=" + Output();
    }
    QString TextOf(const QString &name) const
    {
        const QString text = LayoutOf(name).simplified();
        EXPECT_FALSE(text.contains("V_")) << "a name that nobody answers\n" << qPrintable(text);
        return text;
    }

protected:
    /// Line by line, as it stands on the paper that was printed under that name.
    QString LayoutOf(const QString &name) const
    {
        const QStringList files = QDir(Output()).entryList({name + "*.pdf"});
        if (files.isEmpty())
            return {};
        QProcess reader;
        reader.start("pdftotext", {"-layout", Output() + '/' + files.last(), "-"});
        reader.waitForFinished();
        return QString::fromUtf8(reader.readAllStandardOutput());
    }

    /// Who adds up the rows with a pencil gets the total, and both have the sign that the register shows. Corrections
    /// are the sum of their differences.
    void ExpectRowsAddUp(const QString &guid)
    {
        const auto found = SqlWork->OpenQuery(
            {"SELECT N.rodzaj, (SELECT IF(N.grupaoper = 2 OR N.rodzaj = 64, SUM(IF(P.guidkorpo = '', D.TypedSign, 1) * "
             "SIGN(P.ilosc) * P.wartmag), IF(N.kurs <> 1, N.BruttoWal, N.brutto)) FROM oppo P WHERE P.idnoper = "
             "N.GUID) AS razem FROM opng N JOIN operdoc D ON D.rodzaj = N.rodzaj WHERE N.GUID = ? UNION ALL SELECT "
             "rodzaj, IF(kurs <> 1, (SELECT SUM(wartbrtWal) FROM zmpo WHERE idnNG = N.GUID AND wersja = N.wersja), "
             "brutto) FROM zmng N WHERE GUID = ?",
             guid, guid});
        const TDataSet &document = *found;
        static const QRegularExpression amounts("(-?\\d{1,3}(?: \\d{3})*,\\d\\d)(?: [A-Z]{3})?$"),
            total("^\\s*(Razem|Total|Summe)\\b"), difference("\\b(zmiana|change|Differenz)\\b");
        const QString name = "suma" + document["rodzaj"]->AsString() + '_' + guid.mid(1, 8);
        Pdf(guid, name);
        const QString text = LayoutOf(name);
        const bool corrects = text.contains(difference);
        TDecimal rows, sum;
        int count = 0;
        for (const QString &line : text.split('\n')) {
            const auto amount = amounts.match(line.trimmed());
            if (!amount.hasMatch() || (corrects && !line.contains(total) && !line.contains(difference)))
                continue;
            const TDecimal value = ParseNumber(amount.captured(1)).value_or(0);
            if (line.contains(total)) {
                sum = value;
                break;
            }
            rows += value;
            ++count;
        }
        const TDecimal rounded = text.contains("Podatek obliczono od sumy") ? D("0.01") * count : TDecimal();
        EXPECT_TRUE(count > 0 && sum == document["razem"]->AsDecimal() && (rows - sum).Abs() <= rounded)
            << qPrintable(document["rodzaj"]->AsString() + ": " + rows.ToString() + ", " + sum.ToString() + ", " +
                          document["razem"]->AsString() + '\n' + text);
    }

private:
    TRAutoPresentRep FAny;
};

/// Nothing is worked out a second time: what was stored stands on the page.
TEST_F(TDocumentPrintouts, EveryKindHasItsStoredTotals)
{
    const auto documents = SqlWork->OpenQuery(
        "SELECT rodzaj, GUID, IF(brutto = 0, ABS(CKwotaWal), IF(kurs <> 1, BruttoWal, brutto)) AS total, vat FROM opng "
        "WHERE idn IN (SELECT MAX(idn) FROM opng WHERE grupaoper NOT IN (2, 11) AND rodzaj NOT IN (22, 38, 64) GROUP "
        "BY "
        "rodzaj) "
        "UNION ALL "
        "SELECT rodzaj, GUID, brutto, vat FROM zmng WHERE idn IN (SELECT MAX(idn) FROM zmng WHERE rodzaj NOT IN (73, "
        "91) GROUP BY rodzaj)");
    EXPECT_GT(documents->RecordCount(), 0);
    for (; !documents->Eof(); documents->Next()) {
        const TDataSet &document = *documents;
        const QString kind = document["rodzaj"]->AsString(), text = Pdf(document["GUID"]->AsString(), "dok" + kind);
        for (const char *const amount : {"total", "vat"})
            EXPECT_TRUE(document[amount]->AsDecimal().IsZero() || text.contains(OnPaper(document[amount]->AsDecimal())))
                << qPrintable(kind + ' ' + amount + '\n' + text);
    }
}

TEST_F(TDocumentPrintouts, RowsAddUpToTheTotalOfTheRegister)
{
    // The newest of each kind, and whatever takes advances off or sells several things as one. Those left out have no
    // values, or columns of their own.
    const auto documents = SqlWork->OpenQuery(
        "SELECT GUID FROM opng WHERE idn IN (SELECT MAX(idn) FROM opng WHERE grupaoper <= 4 AND deleted = 0 AND rodzaj "
        "NOT IN (10, 16, 39, 70) GROUP BY rodzaj, KorektaGUID = '') OR GUID IN (SELECT idnoper FROM oppo "
        "WHERE usluga = 8 OR grp_GUID <> '') UNION ALL SELECT GUID FROM zmng WHERE idn IN (SELECT MAX(idn) FROM zmng "
        "WHERE rodzaj IN (27, 28, 52, 74, 87) GROUP BY rodzaj)");
    EXPECT_GT(documents->RecordCount(), 0);
    for (; !documents->Eof(); documents->Next())
        ExpectRowsAddUp((*documents)["GUID"]->AsString());
}

TEST_F(TDocumentPrintouts, AnInternalOrderTellsFromWhereToWhere)
{
    const QString text = Pdf(SqlWork->GetStringValue("SELECT MAX(GUID) FROM zmng WHERE rodzaj = 91"), "wewnetrzne");
    EXPECT_TRUE(text.contains("Magazyn materiałów Magazyn główny") && !text.contains("PLN")) << qPrintable(text);
}

/// Who may not know what goods cost does not learn it from paper.
struct TForemansPrintouts : TDocumentPrintouts
{
    TForemansPrintouts() : TDocumentPrintouts("mistrz") {}
};

TEST_F(TForemansPrintouts, TellNoCosts)
{
    const auto documents = SqlWork->OpenQuery(
        "SELECT n.rodzaj, n.GUID, MAX(p.wartmag) AS cost, MAX(p.towrsymb) AS symbol FROM opng n "
        "JOIN oppo p ON p.idnoper = n.GUID WHERE n.idn IN (SELECT MAX(idn) FROM opng "
        "WHERE rodzaj IN (5, 9, 11, 12, 13, 39) GROUP BY rodzaj) GROUP BY n.GUID UNION ALL "
        "SELECT n.rodzaj, n.GUID, MAX(p.wartnet), MAX(p.towrsymb) FROM zmng n JOIN zmpo p ON "
        "p.idnNG = n.GUID WHERE n.idn = (SELECT MAX(idn) FROM zmng WHERE rodzaj = 28) GROUP BY n.GUID");
    EXPECT_EQ(documents->RecordCount(), 7);
    for (; !documents->Eof(); documents->Next()) {
        const TDataSet &document = *documents;
        QString text = Pdf(document["GUID"]->AsString(), "mistrz" + document["rodzaj"]->AsString());
        if (document["rodzaj"]->AsInteger() == dkInwentaryzacja)
            text += Pdf(document["GUID"]->AsString(), "mistrz_roznice", "R_OP_ROZBIEZNOSCI");
        EXPECT_TRUE(text.contains(document["symbol"]->AsString()) &&
                    !text.contains(OnPaper(document["cost"]->AsDecimal())))
            << qPrintable(text);
    }
}

/// A kind that nobody prints here would not be missed.
TEST_F(TDocumentPrintouts, TheSampleCompanyHasEveryKind)
{
    const struct
    {
        const char *Table;
        QList<int> Kinds;
    } cases[]{
        {"opng",
         {dkParagon, dkFaktura, dkKorektaFaktury, dkFakturaZakupu, dkMM, dkWZ, dkRW, dkPZ, dkPW, dkKP, dkKW,
          dkDostawaUE, dkFakturaEksportowa, dkImport, dkMinusRW, dkMinusPW, dkMinusWZ, dkMinusPZ, dkKorektaZakupu}},
        {"zmng", {dkZamowienieOdbiorcy, dkZamowienieDoDostawcy, dkZamowienieWewnetrzne, dkOferta}}};
    for (const auto &one : cases)
        for (const int kind : one.Kinds)
            EXPECT_GT(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM " + TSqlText::Name(one.Table) +
                                               TSqlText(" WHERE rodzaj = ?", kind)),
                      0)
                << kind;
}

TEST_F(TDocumentPrintouts, WarehouseDocumentsListTheirGoods)
{
    const auto documents =
        SqlWork->OpenQuery("SELECT n.rodzaj, n.GUID, MIN(p.towrsymb) AS symbol FROM opng n JOIN oppo p "
                           "ON p.idnoper = n.GUID WHERE n.idn IN (SELECT MAX(idn) FROM opng "
                           "WHERE grupaoper = 2 GROUP BY rodzaj) GROUP BY n.GUID");
    EXPECT_GT(documents->RecordCount(), 0);
    for (; !documents->Eof(); documents->Next()) {
        const TDataSet &document = *documents;
        EXPECT_TRUE(Pdf(document["GUID"]->AsString(), "mag" + document["rodzaj"]->AsString())
                        .contains(document["symbol"]->AsString()));
    }
}

/// What realises an order moves goods where they were ordered.
TEST_F(TDocumentPrintouts, APositionNamesAWarehouseOtherThanItsDocuments)
{
    const QString other = "Magazyn: Narzędziownia";
    for (const int kind : {dkRW, dkPW, dkWZ}) {
        const QVariantList document = SqlWork->GetRowValues(
            {"SELECT n.GUID, n.KontrGUID, MIN(p.GUID) FROM opng n JOIN oppo p ON p.idnoper = n.GUID AND p.usluga = 0 "
             "WHERE n.rodzaj = ? AND n.kurs = 1 GROUP BY n.GUID ORDER BY n.idn DESC LIMIT 1",
             kind});
        const QString guid = document[0].toString();
        EXPECT_FALSE(Pdf(guid, "magazyn").contains("Magazyn: ")) << kind;
        SqlWork->ExecSQL({"UPDATE oppo SET zmagazynu = IF(zmagazynu = 0, 0, 201), domagazynu = IF(domagazynu = 0, 0, "
                          "201) WHERE GUID = ?",
                          document[2]});
        for (int form = 0; form <= 4; ++form) {
            if (kind == dkWZ)
                SqlWork->ExecSQL({"UPDATE kontrah SET WydrukWZpostac = ? WHERE GUID = ?", form, document[1]});
            else
                SettingsRegistry->WriteInteger("WydrukRWpostac", form % 3, "Wydruki");
            EXPECT_EQ(Pdf(guid, "inny_magazyn").count(other), 1) << kind << ' ' << form;
        }
    }
    SettingsRegistry->WriteInteger("WydrukRWpostac", 1, "Wydruki");
}

TEST_F(TDocumentPrintouts, WhatAnOrderCanBePrintedAsIsOffered)
{
    Person.Expect([](QDialog &choice) {
        EXPECT_TRUE(TTestUser::Sees(choice, "Wybierz scenariusz"));
        TTestUser::Press(choice, "Anuluj");
    });
    const QString order = SqlWork->GetStringValue("SELECT GUID FROM zmng WHERE rodzaj = 27 LIMIT 1");
    EXPECT_FALSE(TRAutoPresentRep().PresentObject({}, order, "WybierzWydruk=1"));
}

TEST_F(TDocumentPrintouts, APayerAndASiteStandBesideTheBuyer)
{
    const QVariantList invoice = SqlWork->GetRowValues(
        "SELECT GUID, KontrGUID FROM opng WHERE rodzaj = 1 AND nierozliczony = 2 ORDER BY idn DESC LIMIT 1");
    SqlWork->ExecSQL(
        {"UPDATE opng SET platnikGUID = ?, spedycja = 3 WHERE GUID = ?", Contractor("HALMET"), invoice[0]});
    SqlWork->ExecSQL({"UPDATE kontrah SET W_ulica = 'Budowlana 7', W_ZipCode = '62-200', W_NazwaMiasta = 'Gniezno' "
                      "WHERE GUID = ?",
                      invoice[1]});
    const QVariantList debt = SqlWork->GetRowValues(
        {"SELECT GUID, nrdokfin FROM opng WHERE rodzaj = 1 AND CWN = 1 AND CKwota > CRozliczone AND GUID <> ? "
         "ORDER BY dataplatnosci LIMIT 1",
         invoice[0]});
    SqlWork->ExecSQL({"UPDATE opng SET platnikGUID = ? WHERE GUID = ?", Contractor("HALMET"), debt[0]});
    SqlWork->ExecSQL({"UPDATE kontrah SET Druk_zaleglosci_na_FV = 1 WHERE GUID = ?", invoice[1]});
    const QString text = Pdf(invoice[0].toString(), "platnik");
    EXPECT_TRUE(text.contains(debt[1].toString())) << "whoever pays is reminded\n" << qPrintable(text);
    EXPECT_TRUE(text.contains("Płatnik: ") && text.contains("Adres dostawy: Budowlana 7, 62-200 Gniezno"))
        << qPrintable(text);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT SpedycjaStr FROM v_print_opng WHERE GUID = ?", invoice[0]}),
              "Odbiór własny");
    // What was chosen for the order holds for what is delivered of it.
    const QVariantList line = SqlWork->GetRowValues(
        "SELECT l.GUID, n.GUID FROM zmpo l JOIN zmng n ON n.GUID = l.idnNG ORDER BY l.GUID DESC LIMIT 1");
    SqlWork->ExecSQL({"UPDATE oppo SET GUIDzm = ? WHERE idnoperfin = ?", line[0], invoice[0]});
    for (const auto &[purpose, street] : {std::pair("Dost", "Składowa"), {"Odbior", "Portowa"}})
        SqlWork->ExecSQL(
            {"INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, AdrTyp, ulica_not_GUS, NrPos) VALUES (UUID(), "
             "?, 'zmng', ?, ?, '3')",
             line[1], purpose, street});
    SqlWork->ExecSQL({"UPDATE zmng SET nrzamwkontr = 'PO-4500', warunki_dostawy = 'z rozładunkiem', rodzaj = 27 WHERE "
                      "GUID = ?",
                      line[1]});
    const QString ordered = Pdf(invoice[0].toString(), "platnik");
    EXPECT_TRUE(ordered.contains("Adres dostawy: Składowa 3 Adres odbioru: Portowa 3") &&
                ordered.contains("Numer u zamawiającego: PO-4500 Warunki dostawy: z rozładunkiem"))
        << qPrintable(ordered);
    SqlWork->ExecSQL("UPDATE geo_int_adr_link SET IDCountry = 'CZ' WHERE ulica_not_GUS = 'Składowa'");
    const QString carried = Pdf(invoice[0].toString(), "cmr", "R_CMR");
    EXPECT_TRUE(carried.contains("Czechy (CZ)") && carried.contains("Portowa 3, Polska (PL)")) << qPrintable(carried);
    const QString confirmed = SqlWork->GetStringValue("SELECT MAX(GUID) FROM zmng WHERE rodzaj = 27");
    SqlWork->ExecSQL({"UPDATE zmng SET kontrGUID = ? WHERE GUID = ?", invoice[1], confirmed});
    EXPECT_TRUE(Pdf(confirmed, "faks", "STZTMGZM_TELEFAX").contains("Adres dostawy: Budowlana 7"));
    const QString order = SqlWork->GetStringValue("SELECT MAX(GUID) FROM zmng WHERE rodzaj = 28");
    SqlWork->ExecSQL({"UPDATE zmng SET kontrGUID = ? WHERE GUID = ?", invoice[1], order});
    EXPECT_FALSE(Pdf(order, "dostawca").contains("Adres dostawy")) << "a supplier does not deliver to himself";
}

TEST_F(TDocumentPrintouts, MoneyInACurrencyGoesToItsAccount)
{
    const QString order = SqlWork->GetStringValue("SELECT MAX(GUID) FROM zmng WHERE rodzaj = 27");
    SqlWork->ExecSQL({"UPDATE zmng SET waluta = 978, kurs = 4.2 WHERE GUID = ?", order});
    for (const char *const scenario : {"", "STZTMGZM_TELEFAX"})
        EXPECT_TRUE(Pdf(order, "waluta", scenario).contains("Razem EUR")) << scenario;
    const QVariant invoice = SqlWork->GetValue("SELECT MAX(GUID) FROM opng WHERE rodzaj = 80 AND Waluta = 978");
    for (const int chosen : {1, 0}) { // whether anybody has ticked it for papers
        SqlWork->ExecSQL({"UPDATE banki SET drukowac = ? WHERE Waluta = 978", chosen});
        EXPECT_TRUE(Pdf(invoice.toString(), "konto").contains("PL55 9990 0012 0000 5500 1234 7890")) << chosen;
    }
    SqlWork->ExecSQL("UPDATE banki SET drukowac = 1 WHERE Waluta = 978");

    // Within the Union nothing is taxed, unless the buyer could not prove where the goods went.
    SqlWork->ExecSQL({"UPDATE opng SET lang_id = 'pl', warunki_dostawy_2 = 'FCA Gniezno' WHERE GUID = ?", invoice});
    const QString union_ = Pdf(invoice.toString(), "unia");
    EXPECT_TRUE(union_.contains("stawka VAT 0%") && union_.contains("Warunki dostawy: FCA Gniezno"));
    SqlWork->ExecSQL({"UPDATE opng_vat SET idVat = 15 WHERE idnoper = ?", invoice});
    EXPECT_FALSE(Pdf(invoice.toString(), "unia_23").contains("stawka VAT 0%"));
}

TEST_F(TDocumentPrintouts, ACustomerAbroadReadsWhatHeHasBoughtInHisLanguage)
{
    const QVariantList invoice = SqlWork->GetRowValues("SELECT N.GUID, P.idntowr, P.GUID FROM opng N JOIN oppo P ON "
                                                       "P.idnoper = N.GUID WHERE N.lang_id = 'en' LIMIT 1");
    SqlWork->ExecSQL({"INSERT INTO lang_translations (GUID, context, to_lang, fromstr, tostr, object_name, object_key) "
                      "SELECT UUID(), GUID, 'en', GUID, 'Steel thing', 'TowrNg', GUID FROM TowrNg WHERE GUID = ?",
                      invoice[1]});
    SqlWork->ExecSQL(
        {"UPDATE opng SET lang_id = 'de', platnikGUID = ? WHERE GUID = ?", Contractor("HALMET"), invoice[0]});
    SqlWork->ExecSQL(
        {"UPDATE oppo SET towrnazwa = 'Zaliczka' WHERE idnoper = ? AND GUID <> ?", invoice[0], invoice[2]});
    const QString german = Pdf(invoice[0].toString(), "german");
    for (const char *const words : {"SWIFT BLEHPLPP", "Polen, USt-IdNr. PL", "Stk.", "Anzahlung"})
        EXPECT_TRUE(german.contains(words)) << words << '\n' << qPrintable(german);
    SqlWork->ExecSQL({"UPDATE opng SET lang_id = 'en' WHERE GUID = ?", invoice[0]});
    EXPECT_TRUE(Pdf(invoice[0].toString(), "abroad").contains("Steel thing"));
    SqlWork->ExecSQL({"UPDATE oppo SET towrnazwa = 'Typed by hand' WHERE GUID = ?", invoice[2]});
    EXPECT_TRUE(Pdf(invoice[0].toString(), "typed").contains("Typed by hand"));
}

TEST_F(TDocumentPrintouts, ACorrectionTellsWhatWasAndWhatIs)
{
    const QString invoice =
        SqlWork->GetStringValue("SELECT n.GUID FROM opng n WHERE n.rodzaj = 1 AND (SELECT COUNT(*) "
                                "FROM oppo p WHERE p.idnoper = n.GUID AND p.ilosc > 1 AND p.wartnet > 0) > 1 "
                                "ORDER BY n.idn DESC LIMIT 1");
    SqlWork->ExecSQL({"UPDATE opng SET numerKSeF = '7841122337-20261224-AB' WHERE GUID = ?", invoice});
    SqlWork->ExecSQL({"UPDATE oppo SET towrnazwa2 = 'do hali nr 3' WHERE idnoper = ?", invoice});
    for (const char *const field : {"ilosc", "cenanet"}) { // the second one begins where the first has ended
        TCorrectionSource source(invoice);
        TDSprzedaz correction;
        ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
        TINgPoCOMSprzed &document = correction.GetDocObject();
        document.Set("korektatytulem", "pomyłka w zamówieniu");
        TClientDataSet &changes = *document.Changes()->GetDataSet();
        changes.First();
        const TDecimal before = changes[field]->AsDecimal(), now = before - 1;
        const QString untouched = changes.ValueAt(1, changes["towrnazwa"]).toString();
        document.Changes()->Set(field, QVariant::fromValue(now));
        document.Changes()->Post();
        ASSERT_TRUE(document.ApplyChanges());
        const QString text = Pdf(document.GetHeaderGUID(), QString("korekta_") + field);
        EXPECT_TRUE(text.contains("było") && text.contains("pomyłka w zamówieniu") && text.contains("Do zwrotu") &&
                    text.contains("Numer KSeF: 7841122337-20261224-AB") &&
                    text.contains("Podatek zmniejszono o kwotę") && text.contains("do hali nr 3") &&
                    text.contains(OnPaper(document["brutto"]->AsDecimal().Abs())))
            << qPrintable(text);
        EXPECT_FALSE(text.contains(untouched)) << "only what has changed";
        EXPECT_EQ(text.contains("dotychczasowe korekty"), field == QLatin1String("cenanet"));
    }

    // A discount gives the price that an invoice would have: its value is that price times the quantity.
    TCorrectionSource source(invoice);
    TDSprzedaz discount;
    ASSERT_TRUE(discount.NewDocument(source.Start(), &source));
    TShellKorektaPo &changes = *discount.GetDocObject().Changes();
    changes.GetDataSet()->First();
    for (const auto &[field, value] : {std::pair("cenanet", "33.33"), {"rabat", "10"}, {"ilosc", "3"}})
        changes.Set(field, QVariant::fromValue(D(value)));
    changes.Post();
    ASSERT_TRUE(discount.GetDocObject().ApplyChanges());
    const QString text = Pdf(discount.GetDocObject().GetHeaderGUID(), "korekta_rabat");
    EXPECT_TRUE(text.contains(" 30,00 90,00 ")) << qPrintable(text);

    // Positions of closed years stand in tables of their own.
    for (const TSqlText &step : {TSqlText("CREATE TABLE oppo2020 LIKE oppo"),
                                 TSqlText("GRANT SELECT ON oppo2020 TO 'verolan_routines'@'localhost'"),
                                 TSqlText("INSERT INTO oppo2020 SELECT * FROM oppo WHERE idnoper = ?", invoice),
                                 TSqlText("DELETE FROM oppo WHERE idnoper = ?", invoice),
                                 TSqlText("UPDATE opng SET RokKorekty = 2020 WHERE KorektaGUID = ?", invoice)})
        TTestServer::Instance().Administer(step);
    const QString corrected =
        SqlWork->GetStringValue({"SELECT GUID FROM opng WHERE KorektaGUID = ? ORDER BY idn LIMIT 1", invoice});
    EXPECT_TRUE(Pdf(corrected, "korekta_archiwum").contains("było"));
}

/// Taxed on the margin: the buyer reads what he pays, and nothing of which the tax could be reckoned.
TEST_F(TDocumentPrintouts, UnderTheMarginSchemeNoTaxIsShown)
{
    const QString service = NewGoods("WÓZEK-UŻYWANY");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
    for (const int currency : {0, 978}) {
        TDSprzedaz sale;
        ASSERT_TRUE(sale.NewDocument(
            {.Kind = dkFaktura, .KontrGUID = Contractor("AGROŁĘG"), .Currency = currency, .SourceWarehouse = 1}));
        sale.GetDocObject().Set("jpkflags", "TP;MR_UZ");
        sale.AddPosition(service, 2, 900);
        ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
        const auto expect = [&](const QString &text, const char *gross) {
            EXPECT_TRUE(text.contains("Procedura marży - towary używane") && text.contains(gross)) << qPrintable(text);
            for (const char *const tax : {"VAT 23", "23 %", "Kwota VAT", "netto", "1 800,00", "414,00", "207,00"})
                EXPECT_FALSE(text.contains(tax)) << tax << '\n' << qPrintable(text);
        };
        expect(Pdf(sale.GetDocObject().GetHeaderGUID(), "faktura_na_marzy"), "2 214,00");

        TCorrectionSource source(sale.GetDocObject().GetHeaderGUID());
        TDSprzedaz correction;
        ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
        correction.GetDocObject().Changes()->Set("ilosc", 1);
        correction.GetDocObject().Changes()->Post();
        ASSERT_TRUE(correction.GetDocObject().ApplyChanges());
        expect(Pdf(correction.GetDocObject().GetHeaderGUID(), "korekta_na_marzy"),
               "jest 1 szt 1 107,00 1 107,00 zmiana -1 -1 107,00");
    }

    TDSprzedaz receipt;
    ASSERT_TRUE(receipt.NewDocument({.Kind = dkParagon, .KontrGUID = Contractor("DETAL"), .SourceWarehouse = 1}));
    receipt.GetDocObject().Set("jpkflags", "MR_UZ");
    receipt.AddPosition(service, 2, 900);
    ASSERT_TRUE(receipt.GetDocObject().ApplyChanges());
    const QString text = Pdf(receipt.GetDocObject().GetHeaderGUID(), "paragon_na_marzy");
    EXPECT_TRUE(text.contains("2 214,00") && !text.contains("23 %") && !text.contains("414,00")) << qPrintable(text);
}

TEST_F(TDocumentPrintouts, ACollectiveCorrectionGivesBackWhatTheCustomerPaid)
{
    const QVariantList sold = SqlWork->GetRowValues(
        "SELECT n.KontrGUID, p.idntowr, p.zmagazynu, t.cenazkpnet FROM opng n JOIN oppo p ON p.idnoper = n.GUID JOIN "
        "TowrNg t ON t.GUID = p.idntowr WHERE n.rodzaj = 1 AND n.Waluta = 0 AND p.usluga = 0 ORDER BY p.idn DESC "
        "LIMIT 1");
    TDSprzedaz back;
    ASSERT_TRUE(back.NewDocument(
        {.Kind = dkKorektaZbiorcza, .KontrGUID = sold[0].toString(), .TargetWarehouse = sold[2].toInt()}));
    back.AddPosition(sold[1].toString(), -1);
    EXPECT_GT(back.Positions()["cenanet"]->AsDecimal(), sold[3].value<TDecimal>());
    TINgPoCOMSprzed &document = back.GetDocObject();
    document.Set("korektanrdokfin", "FV/1, FV/2");
    ASSERT_TRUE(document.ApplyChanges());
    const QString text = Pdf(document.GetHeaderGUID(), "zbiorcza");
    EXPECT_TRUE(text.contains("Korekta dokumentów: FV/1, FV/2") && text.contains("Do zwrotu")) << qPrintable(text);
}

/// An advance says what it was paid for, the final invoice which advances it deducts. Neither goes out of the
/// warehouse.
TEST_F(TDocumentPrintouts, AFinalInvoiceNamesItsAdvances)
{
    const QString customer = Contractor("AGROŁĘG");
    const QVariantList order = SqlWork->GetRowValues("SELECT GUID, nrzamw, brutto FROM zmng WHERE rodzaj = 27 ORDER BY "
                                                     "idn DESC LIMIT 1");
    SqlWork->ExecSQL({"UPDATE zmng SET kontrGUID = ? WHERE GUID = ?", customer, order[0]});
    const auto issue = [&](const std::vector<std::pair<QString, int>> &positions, int kind = dkFaktura,
                           const QString &concerns = "Umowa 7") {
        TDSprzedaz sale;
        EXPECT_TRUE(sale.NewDocument({.Kind = kind, .KontrGUID = customer, .SourceWarehouse = 1}));
        for (const auto &[goods, net] : positions)
            sale.AddPosition(goods, net < 0 ? -1 : 1, TDecimal(std::abs(net)));
        sale.GetDocObject().Set("dotyczy", concerns);
        EXPECT_TRUE(sale.GetDocObject().ApplyChanges());
        return sale.GetDocObject().GetHeaderGUID();
    };
    const QString advance = Goods("Zaliczka"), service = NewGoods("MONTAŻ");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
    const auto number = [](const QString &document, const char *column = "nrdokfin") {
        return SqlWork->GetStringValue("SELECT " + TSqlText::Name(column) +
                                       TSqlText(" FROM opng WHERE GUID = ?", document));
    };
    const QString first = issue({{advance, 1000}}), second = issue({{advance, 500}});
    EXPECT_FALSE(Pdf(first, "zaliczka").contains("Data otrzymania zapłaty")) << "nobody has paid it yet";
    SqlWork->ExecSQL({"UPDATE opng SET datasprzed = datawystaw - INTERVAL 1 DAY WHERE GUID = ?", first});
    const QString text = Pdf(first, "zaliczka");
    EXPECT_TRUE(text.contains("Faktura zaliczkowa") && text.contains("Data otrzymania zapłaty") &&
                text.contains("Zapłacono") && !text.contains("Do zapłaty"))
        << qPrintable(text);
    EXPECT_EQ(number(first, "nrdokmag"), "");

    const QString third = issue({{advance, 700}}),
                  ofThird = Pdf(issue({{service, 5000}, {advance, -700}}), "koncowa").section("Rozliczone", 1);
    EXPECT_TRUE(ofThird.contains(number(third)) && !ofThird.contains(number(first))) << qPrintable(ofThird);
    const struct
    {
        int Deducted;
        bool First, Second;
    } finals[]{{-800, true, false}, {-300, true, true}, {-400, false, true}}; // the oldest is used up first
    for (const auto &one : finals) {
        const QString final =
            Pdf(issue({{service, 5000}, {advance, one.Deducted}}), "koncowa").section("Rozliczone", 1);
        EXPECT_EQ(final.contains(number(first)), one.First) << qPrintable(final);
        EXPECT_EQ(final.contains(number(second)), one.Second) << qPrintable(final);
    }
    EXPECT_FALSE(Pdf(issue({{service, 100}}), "uslugi", "STZTMGZM_FV_SPEC").contains("Specyfikacja"))
        << "nothing is packed";
    for (const int kind : {dkParagon, dkRachunek})
        EXPECT_FALSE(Pdf(issue({{advance, 100}}, kind), "bez_faktury").contains("Faktura")) << kind;

    // It is paid for an order, and says what was ordered. When all of it is paid in advance there is no final invoice:
    // the last of them names the others.
    SqlWork->ExecSQL({"UPDATE opng SET dotyczy = ? WHERE GUID IN (?, ?)", order[1].toString() + " ...nr-u zamówienia",
                      first, second});
    const QString ordered = Pdf(first, "zamowione");
    EXPECT_TRUE(ordered.contains("Zamówienie " + order[1].toString() + ": ") && !ordered.contains("nr-u") &&
                ordered.contains("Wartość zamówienia") && ordered.contains(OnPaper(order[2].value<TDecimal>())))
        << qPrintable(ordered);
    EXPECT_TRUE(Pdf(second, "zaliczka").contains("Wcześniejsze faktury zaliczkowe: " + number(first)));
    EXPECT_FALSE(Pdf(first, "zaliczka").contains("Wcześniejsze"));
    issue({{advance, 800}}); // there must be as much left of what he has paid
    TCorrectionSource source(first);
    TDSprzedaz back;
    ASSERT_TRUE(back.NewDocument(source.Start(), &source));
    back.GetDocObject().Changes()->Set("ilosc", 0);
    back.GetDocObject().Changes()->Post();
    ASSERT_TRUE(back.GetDocObject().ApplyChanges());
    EXPECT_FALSE(Pdf(second, "zaliczka").contains("Wcześniejsze")) << "he got it back";
    const QString returned = Pdf(back.GetDocObject().GetHeaderGUID(), "korekta_zaliczki");
    EXPECT_TRUE(returned.contains("Faktura zaliczkowa Nr " + number(first)) &&
                returned.contains("Zamówienia: " + order[1].toString()) && !returned.contains("Data sprzedaży"))
        << qPrintable(returned);
}

TEST_F(TDocumentPrintouts, WhatIsOpenSpeaksToThePayerAndSaysWhereToPay)
{
    const auto openItemsOf = [&](const char *payer) {
        return Pdf(SqlWork->GetStringValue({"SELECT GUID FROM v_rozrachunki WHERE platnikGUID = ? AND deleted = 0 AND "
                                            "nierozliczony <> 0 AND grupaoper = 0 LIMIT 1",
                                            Contractor(payer)}),
                   payer, "ROZRACH_OTWARTE");
    };
    const QString german = openItemsOf("STAHLWALD"), abroad = openItemsOf("FJELLBYGG"),
                  athome = openItemsOf("ŁAZIENKI");
    EXPECT_TRUE(german.contains("Offene Posten") && german.contains("Korrekturrechnung") &&
                german.contains("DEUTSCHLAND, USt-IdNr. DE274079471"))
        << qPrintable(german);
    EXPECT_TRUE(abroad.contains("Open items") && abroad.contains("NORWAY, VAT ID 914362087") &&
                abroad.contains("IBAN PL55 9990"))
        << qPrintable(abroad);
    EXPECT_TRUE(athome.contains("Faktura VAT") && athome.contains("44 9990") && !athome.contains("ST FV"))
        << qPrintable(athome);
}

TEST_F(TDocumentPrintouts, AnAdvanceForNobodyKnowsWhatIsAskedAbout)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("AGROŁĘG"), .SourceWarehouse = 1}));
    sale.AddPosition(Goods("Zaliczka"), 1, 100);
    ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "co zamówiono"));
        TTestUser::Press(dialog, "Tak");
    });
    EXPECT_TRUE(Pdf(sale.GetDocObject().GetHeaderGUID(), "zaliczka_na_nic").contains("Faktura zaliczkowa"));
}

/// Whoever reckons it gets the value that stands there.
TEST_F(TDocumentPrintouts, PricesTimesQuantitiesGiveTheValues)
{
    const QString service = NewGoods("WYNAJEM");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
    const auto sell = [&](int kind, const char *quantity, const char *price, const char *discount) {
        TDSprzedaz sale;
        EXPECT_TRUE(sale.NewDocument({.Kind = kind, .KontrGUID = Contractor("AGROŁĘG"), .SourceWarehouse = 1}));
        sale.AddPosition(service, D(quantity), D(price));
        sale.Positions().Set("rabat", QVariant::fromValue(D(discount)));
        EXPECT_TRUE(sale.GetDocObject().ApplyChanges());
        return sale.GetDocObject().GetHeaderGUID();
    };
    const QString receipt = Pdf(sell(dkRachunek, "30", "4.37", "0"), "mnozenie_brutto");
    EXPECT_TRUE(receipt.contains("5,375 ") && receipt.contains("161,25")) << qPrintable(receipt);
    const QString discounted = Pdf(sell(dkFaktura, "7", "741", "7.5"), "mnozenie_rabat", {}, "RFV.fr3");
    EXPECT_TRUE(discounted.contains("741,00") && discounted.contains("685,43") && discounted.contains("4 798,01"))
        << qPrintable(discounted);
}

/// The sample company sells mesh on pallets.
TEST_F(TDocumentPrintouts, PackagingThatComesBackIsPrintedWhereThereIsNothingElse)
{
    EXPECT_TRUE(Pdf("{D9000000-0000-4000-8000-000000000060}", "oddane_palety").contains("Paleta zwrotna"));
    const QString invoice = "{D9000000-0000-4000-8000-000000000059}";
    EXPECT_FALSE(Pdf(invoice, "siatka").contains("Paleta zwrotna"));
    TCorrectionSource source(invoice);
    TDSprzedaz correction;
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    TShellKorektaPo &changes = *correction.GetDocObject().Changes();
    for (changes.First(); !changes.Eof(); changes.Next()) {
        changes.Set("ilosc", 1);
        changes.Post();
    }
    ASSERT_TRUE(correction.GetDocObject().ApplyChanges());
    const QString text = Pdf(correction.GetDocObject().GetHeaderGUID(), "korekta_siatki");
    EXPECT_TRUE(text.contains("Siatka") && !text.contains("Paleta zwrotna")) << qPrintable(text);
}

TEST_F(TDocumentPrintouts, ACorrectionOfWordsAloneTellsThem)
{
    const QString service = NewGoods("SERWIS");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("AGROŁĘG"), .SourceWarehouse = 1}));
    sale.AddPosition(service, 1, 100);
    sale.Positions().Set("uwagi", "montaż jednej bramy");
    ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
    TCorrectionSource source(sale.GetDocObject().GetHeaderGUID());
    TDSprzedaz correction;
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    correction.GetDocObject().Changes()->Set("uwagi", "montaż dwóch bram");
    correction.GetDocObject().Changes()->Post();
    ASSERT_TRUE(correction.GetDocObject().ApplyChanges());
    const QString text = Pdf(correction.GetDocObject().GetHeaderGUID(), "korekta_slow");
    EXPECT_TRUE(text.contains("montaż dwóch bram") && text.contains("montaż jednej bramy")) << qPrintable(text);
}

TEST_F(TDocumentPrintouts, ACashReportSaysWhatCameAndWhatWent)
{
    const auto row = SqlWork->OpenQuery(
        "SELECT MIN(GUID) AS GUID, SUM(IF(bilans, 0, wplata)) AS came, SUM(IF(bilans, 0, wyplata)) AS went, "
        "SUM(wplata - wyplata) AS final FROM v_kasa_bank WHERE grupaoper = 6 GROUP BY nrkasy, nrraportu "
        "HAVING came > 0 AND went > 0 AND came <> went LIMIT 1");
    const TDataSet &raport = *row;
    ASSERT_FALSE(raport.IsEmpty());
    const auto amount = [&](const char *column) { return OnPaper(raport[column]->AsDecimal()); };
    const TTestModules printing{{&RCallPresentRep}};
    const QString text = Pdf(raport["GUID"]->AsString(), "raport", "RAPKAS");
    for (const QString &line : {QString("Przychód Rozchód Saldo"), "Obroty " + amount("came") + ' ' + amount("went"),
                                "Stan końcowy: " + amount("final")})
        EXPECT_TRUE(text.contains(line)) << qPrintable(line + '\n' + text);
}

TEST_F(TDocumentPrintouts, WhatIsSoldWithoutGoodsHasALineToo)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = 29, .KontrGUID = Contractor("AGROŁĘG")}));
    sale.GetDocObject().Set("opis", "Najem placu");
    ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
    const auto isWorth = [](const QString &document, int net) {
        SqlWork->ExecSQL(
            {"REPLACE INTO opng_vat (idnoper, idVat, netto, vat, brutto) VALUES (?, 3, ?, 0, ?)", document, net, net});
    };
    const QString invoice = sale.GetDocObject().GetHeaderGUID();
    isWorth(invoice, 1000);
    const QString text = Pdf(invoice, "najem");
    EXPECT_TRUE(text.contains("Najem placu 1 1 000,00 1 000,00 zw.") && text.contains("ORYGINAŁ")) << qPrintable(text);
    for (const QString &change : {QString("było 1 1 000,00 1 000,00"), QString("było 1 900,00 900,00")}) {
        TCorrectionSource source(invoice);
        TDSprzedaz correction;
        ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
        ASSERT_TRUE(correction.GetDocObject().ApplyChanges());
        isWorth(correction.GetDocObject().GetHeaderGUID(), -100);
        const QString corrected = Pdf(correction.GetDocObject().GetHeaderGUID(), "najem_korekta");
        EXPECT_TRUE(corrected.contains(change) && corrected.contains("Korekta dokumentu: Faktura VAT"))
            << qPrintable(corrected);
    }
}

/// A supplier's invoice is not printed as if it were the company's own, but one for a farmer is.
TEST_F(TDocumentPrintouts, APurchaseIsATranscript)
{
    const QString purchase =
        SqlWork->GetStringValue("SELECT GUID FROM opng WHERE rodzaj = 5 AND kurs = 1 ORDER BY idn DESC LIMIT 1");
    const QString transcript = Pdf(purchase, "zakup"), farmers = Pdf(purchase, "rolnik", "STZTMGZM_RFV_RR");
    EXPECT_TRUE(transcript.contains("ODPIS DOKUMENTU DOSTAWCY") && !transcript.contains("do wystawienia faktury"));
    EXPECT_TRUE(farmers.contains("ORYGINAŁ") && farmers.contains("art. 43 ust. 1 pkt 3")) << qPrintable(farmers);
    const QString foreign = Pdf(SqlWork->GetStringValue("SELECT GUID FROM opng WHERE nrdokfin = 'KR 140'"), "import");
    EXPECT_TRUE(foreign.contains("Date of issue") && foreign.contains("COPY OF SUPPLIER")) << qPrintable(foreign);

    // What the company paid to have the goods brought is in their value, but not on the supplier's paper.
    TCorrectionSource source(purchase);
    TDSprzedaz correction;
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    TINgPoCOMSprzed &document = correction.GetDocObject();
    document.Changes()->Set("cenanet",
                            QVariant::fromValue((*document.Changes()->GetDataSet())["cenanet"]->AsDecimal() - 1));
    document.Changes()->Post();
    ASSERT_TRUE(document.ApplyChanges());
    const QString corrected = Pdf(document.GetHeaderGUID(), "korekta_zakupu");
    SqlWork->ExecSQL({"UPDATE oppo SET koszt_nabycia = 25, wartnet = wartnet + 25, wartbrt = wartbrt + 25 "
                      "WHERE idnoperfin = ?",
                      purchase});
    EXPECT_EQ(Pdf(purchase, "zakup"), transcript);
    EXPECT_EQ(Pdf(document.GetHeaderGUID(), "korekta_zakupu"), corrected);

    // The farmer gets the original of what the company corrects for him, and the company keeps a copy.
    TRAutoPresentRep().PresentObject("STZTMGZM_RFV_KRR", document.GetHeaderGUID(),
                                     "PrintMode=HTML;PrintWithNoDialogs=1;ExportFilename=korekta_rr;OutputPath=" +
                                         Output());
    QFile pages(Output() + "/korekta_rr_1.html");
    ASSERT_TRUE(pages.open(QFile::ReadOnly));
    const QString papers = QString::fromUtf8(pages.readAll());
    EXPECT_TRUE(papers.contains("ORYGINAŁ") && papers.contains("KOPIA"));

    // Most farmers have no tax number.
    SqlWork->ExecSQL({"UPDATE opng n JOIN kontrah k ON k.GUID = n.KontrGUID SET n.kontrnip = '', k.pesel = "
                      "'44051401359' WHERE n.GUID = ?",
                      purchase});
    EXPECT_TRUE(Pdf(purchase, "rolnik", "STZTMGZM_RFV_RR").contains("PESEL 44051401359"));
}

TEST_F(TDocumentPrintouts, ADeliveryNoteTellsWhatTheCustomerWantsToKnow)
{
    const QVariantList note = SqlWork->GetRowValues(
        "SELECT n.GUID, n.KontrGUID, p.wartnet, p.wartbrt, p.wartmag FROM opng n JOIN oppo p ON p.idnoper = n.GUID "
        "WHERE n.rodzaj = 10 AND n.kurs = 1 AND p.wartmag NOT IN (0, p.wartnet) ORDER BY p.idn DESC LIMIT 1");
    for (int form = 0; form <= 4; ++form) {
        SqlWork->ExecSQL({"UPDATE kontrah SET WydrukWZpostac = ? WHERE GUID = ?", form, note[1]});
        for (const QString scenario : {"", "STPRN_MAGAZYNOWY"}) {
            const QString text = Pdf(note[0].toString(), "wz", scenario);
            const bool tellsCosts = form == 4 || (form == 0 && !scenario.isEmpty());
            for (const auto &[value, shown] : {std::pair(2, form == 2 || form == 3), {3, form == 3}, {4, tellsCosts}})
                EXPECT_EQ(text.contains(OnPaper(note[value].value<TDecimal>())), shown) << form << qPrintable(text);
        }
    }

    SqlWork->ExecSQL({"UPDATE kontrah SET WydrukWZpostac = 1 WHERE GUID = ?", note[1]});
    SqlWork->ExecSQL({"UPDATE oppo SET nrseryjny = 'SN-77' WHERE idnoper = ?", note[0]});
    EXPECT_TRUE(Pdf(note[0].toString(), "wz").contains("SN-77"));

    // What is sold by the kilogram weighs what is sold of it, also where its card has no weight.
    SqlWork->ExecSQL({"UPDATE oppo p JOIN TowrNg t ON t.GUID = p.idntowr SET p.waga = 0, t.waga = 0, t.jednostka = "
                      "(SELECT MIN(idn) FROM Jednostki WHERE EDI_index = 'KGM') WHERE p.idnoper = ?",
                      note[0]});
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT SUM(waga) = SUM(ilosc) FROM v_print_oppo WHERE idnoper = ?", note[0]}),
              1);

    // Of other papers the company alone decides.
    const QVariantList issue = SqlWork->GetRowValues("SELECT n.GUID, p.wartmag FROM opng n JOIN oppo p ON p.idnoper = "
                                                     "n.GUID WHERE n.rodzaj = 11 AND p.wartmag > 0 LIMIT 1");
    for (const int form : {0, 1, 2}) {
        SettingsRegistry->WriteInteger("WydrukRWpostac", form, "Wydruki");
        EXPECT_EQ(Pdf(issue[0].toString(), "rw").contains(OnPaper(issue[1].value<TDecimal>())), form > 0) << form;
    }
    SettingsRegistry->WriteInteger("WydrukRWpostac", 1, "Wydruki");
}

/// What came back of a delivery is told by itself, and stands behind what was delivered on the invoice of both.
TEST_F(TDocumentPrintouts, AReturnNamesItsDeliveryNote)
{
    TDSprzedaz note;
    ASSERT_TRUE(note.NewDocument({.Kind = dkWZ, .KontrGUID = Contractor("AGROŁĘG"), .SourceWarehouse = 1}));
    note.AddPosition(Goods("BLN-0002"), 3);
    note.AddPosition(Goods("BLN-0003"), 2);
    ASSERT_TRUE(note.GetDocObject().ApplyChanges());
    const QString delivered = note.GetDocObject().GetHeaderGUID();

    TCorrectionSource source(delivered, true);
    TDSprzedaz back;
    ASSERT_TRUE(back.NewDocument(source.Start(), &source));
    TINgPoCOMSprzed &document = back.GetDocObject();
    document.Set("korektatytulem", "uszkodzony arkusz");
    document.Changes()->GetDataSet()->First();
    document.Changes()->Set("ilosc", 2);
    document.Changes()->Post();
    ASSERT_TRUE(document.ApplyChanges());
    const QString text = Pdf(document.GetHeaderGUID(), "zwrot");
    EXPECT_TRUE(text.contains(SqlWork->GetStringValue({"SELECT nrdokmag FROM opng WHERE GUID = ?", delivered})) &&
                text.contains("Przyczyna korekty: uszkodzony arkusz") && text.contains("BLN-0002") &&
                !text.contains("BLN-0003") && text.contains("przyjął") && !text.contains("pobrał"))
        << qPrintable(text);
    const QString returned =
        Pdf(SqlWork->GetStringValue({"SELECT MIN(GUID) FROM opng WHERE rodzaj = ?", int(dkZwrot)}), "zwrot_towaru");
    EXPECT_TRUE(returned.contains("Ilość") && !returned.contains("Cena") && !returned.contains("PLN"))
        << qPrintable(returned);

    TInvoiceSource both({delivered, document.GetHeaderGUID()});
    TDSprzedaz invoice;
    ASSERT_TRUE(invoice.NewDocument(both.Start(), &both));
    ASSERT_TRUE(invoice.GetDocObject().ApplyChanges());
    const QString paper = Pdf(invoice.GetDocObject().GetHeaderGUID(), "faktura_ze_zwrotem");
    EXPECT_GT(paper.indexOf(" -1 kg"), paper.indexOf(" 3 kg")) << qPrintable(paper);
    EXPECT_GT(paper.indexOf(" 3 kg"), 0) << qPrintable(paper);
}

/// Some customers want discounts on their papers, or a cash voucher with them.
TEST_F(TDocumentPrintouts, ACustomersCardSaysWhatHeGets)
{
    const QVariantList invoice = SqlWork->GetRowValues(
        "SELECT n.GUID, n.KontrGUID, p.towrsymb FROM opng n JOIN oppo p ON p.idnoper = n.GUID WHERE n.rodzaj = 1 AND "
        "p.usluga = 0 ORDER BY n.idn DESC LIMIT 1");
    EXPECT_FALSE(Pdf(invoice[0].toString(), "bez_rabatu").contains(invoice[2].toString()));
    SqlWork->ExecSQL({"UPDATE kontrah SET rabat_na_FV = 1 WHERE GUID = ?", invoice[1]});
    EXPECT_TRUE(Pdf(invoice[0].toString(), "z_rabatem").contains(invoice[2].toString()));

    enum { WithInvoice = 1, WithNote, WithReceipt };
    for (const auto &[kind, choice] :
         {std::pair(int(dkFaktura), WithInvoice), {dkWZ, WithNote}, {dkParagon, WithReceipt}})
        for (const bool wanted : {false, true}) {
            const QString document = SqlWork->GetStringValue(
                {"SELECT GUID FROM opng WHERE rodzaj = ? AND brutto > 0 AND kurs = 1 ORDER BY idn DESC LIMIT 1", kind});
            SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = 2, dataplatnosci = datawystaw WHERE GUID = ?", document});
            SqlWork->ExecSQL(
                {"REPLACE INTO kelt_kontrah_info (KontrGUID, druk_KP_z_WZ_FV) SELECT KontrGUID, ? FROM opng "
                 "WHERE GUID = ?",
                 wanted ? choice : 0, document});
            const QString name = QString("kp%1_%2").arg(kind).arg(wanted);
            TRAutoPresentRep().PresentObject(
                {}, document, "PrintMode=HTML;PrintWithNoDialogs=1;ExportFilename=" + name + ";OutputPath=" + Output());
            QFile pages(Output() + '/' + name + "_1.html");
            ASSERT_TRUE(pages.open(QFile::ReadOnly));
            const QString papers = QString::fromUtf8(pages.readAll());
            EXPECT_EQ(papers.contains("KS KP (Kasa)"), wanted) << kind;
            // Nobody is asked for money that a voucher beside it acknowledges.
            EXPECT_EQ(papers.contains("Do zapłaty"), kind == dkFaktura && !wanted) << kind;
            // Unless it is cash that he brings in a week.
            SqlWork->ExecSQL({"UPDATE opng SET dataplatnosci = datawystaw + INTERVAL 7 DAY WHERE GUID = ?", document});
            EXPECT_EQ(Pdf(document, "kp_pozniej").contains("Do zapłaty"), kind == dkFaktura) << kind;
        }
}

/// Two cash documents in one folder are two files.
TEST_F(TDocumentPrintouts, FilesAreCalledByTheNumberOfTheirRegister)
{
    const QVariantList receipt =
        SqlWork->GetRowValues("SELECT GUID, nrdokkas FROM opng WHERE rodzaj = 20 ORDER BY idn DESC LIMIT 1");
    Pdf(receipt[0].toString(), "[nrdokfin]");
    const QString number = receipt[1].toString().replace('/', '_');
    EXPECT_FALSE(number.isEmpty());
    EXPECT_TRUE(QFile::exists(Output() + '/' + number + "_p1.pdf")) << qPrintable(QDir(Output()).entryList().join(' '));
}

/// Whoever writes a template finds every name, and each one can be asked for.
TEST_F(TDocumentPrintouts, TheReferenceListsTheVariables)
{
    QFile reference(QFileInfo(QCoreApplication::applicationDirPath() + "/database").canonicalFilePath() +
                    "/../printing/documents/VARIABLES.md");
    ASSERT_TRUE(reference.open(QFile::ReadOnly));
    const QString text = QString::fromUtf8(reference.readAll());
    for (const QString &name : DocumentVariables()) {
        EXPECT_TRUE(text.contains('`' + name + '`')) << qPrintable(name);
        QVariant value;
        GetDocumentVariable({}, name, value);
    }
}

TEST_F(TDocumentPrintouts, TheYearlyBookEndsWithTheIncomeTax)
{
    const int year = QDate::currentDate().year();
    TKpirYear{.SocialInsurance = 1234, .Reliefs = D("56.78")}.Save(year);
    const TDecimal sold = SqlWork->GetFloatValue(
        {"SELECT SUM(IF(grupaoper = 0, netto_bez_zaliczki, netto)) FROM opng WHERE grupaoper IN (0, 3) AND "
         "kolumnaKPR <> 0 AND deleted = 0 AND Tymczasowa = 0 AND YEAR(datawplywu) = ?",
         year});
    const QString text = Pdf({}, "ksiega", "STZTMGZM_KPIR_ROCZNE");
    for (const QString &fact : {QString("Podatek do zapłaty"), QString("Podstawa opodatkowania"), QString("1 234,00"),
                                QString("56,78"), OnPaper(sold)})
        EXPECT_TRUE(text.contains(fact)) << qPrintable(fact + '\n' + text);
}

/// The customer sees the clerk's group as one position, and reads why there is no tax.
TEST_F(TDocumentPrintouts, AGroupIsOnePositionForTheCustomer)
{
    const QVariantList pair = SqlWork->GetRowValues(
        "SELECT a.idnoper, a.GUID, b.GUID, b.towrnazwa, a.wartnet + b.wartnet FROM oppo a JOIN oppo b ON b.idnoper = "
        "a.idnoper AND b.LP > a.LP AND b.IdnVat = a.IdnVat AND b.towrnazwa <> a.towrnazwa WHERE a.rodzaj = 1 AND "
        "a.kurs = 1 AND a.usluga <> 2 AND b.usluga <> 2 ORDER BY a.idn DESC LIMIT 1");
    ASSERT_FALSE(pair.isEmpty());
    SqlWork->ExecSQL({"UPDATE oppo SET grp_GUID = ? WHERE GUID IN (?, ?)", pair[1], pair[1], pair[2]});
    SqlWork->ExecSQL(
        {"UPDATE oppo SET grp_TowrNazwa = 'Zestaw ogrodzeniowy', grp_Ilosc = 2, grp_Jednostka = 1 WHERE GUID = ?",
         pair[1]});
    SqlWork->ExecSQL({"INSERT INTO opng_ext (guid, jpkP19, jpkP19a) VALUES (?, 1, 'art. 43 ust. 1 pkt 2')", pair[0]});
    const QString text = Pdf(pair[0].toString(), "grupa");
    EXPECT_TRUE(text.contains("Zestaw ogrodzeniowy") && !text.contains(pair[3].toString()) &&
                text.contains(OnPaper(pair[4].value<TDecimal>())) && text.contains("art. 43 ust. 1 pkt 2"))
        << qPrintable(text);
}

TEST_F(TDocumentPrintouts, ACorrectionQuotesAGroupAsTheInvoiceSaidIt)
{
    const QString service = NewGoods("MONTAZ");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
    TDOpngE sale, correction;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("AGROŁĘG"), .SourceWarehouse = 1}));
    const TDecimal price = D("10.02"); // 2.30 of tax each, 4.61 of both
    sale.AddPosition(service, 1, price);
    sale.AddPosition(service, 1, price);
    ASSERT_TRUE(sale.ApplyChanges());
    const QString invoice = sale.Header.KeyValueAsString();
    SqlWork->ExecSQL({"UPDATE oppo p JOIN (SELECT MIN(GUID) AS leader FROM oppo WHERE idnoper = ?) g SET p.grp_GUID = "
                      "g.leader, p.grp_TowrNazwa = 'Zestaw', p.grp_Ilosc = 1, p.grp_Jednostka = 1 WHERE p.idnoper = ?",
                      invoice, invoice});
    EXPECT_TRUE(Pdf(invoice, "grosz").contains("24,65"));
    TCorrectionSource source(invoice);
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    correction.Corrections.Set("j_cenanet", D("5"));
    correction.Corrections.Post();
    ASSERT_TRUE(correction.ApplyChanges());
    const QString text = Pdf(correction.Header.KeyValueAsString(), "grosz_korekta");
    EXPECT_TRUE(text.contains("24,65") && !text.contains("24,64")) << qPrintable(text);

    // What a correction calls it, and counts it in, the next one quotes.
    const auto correct = [&](const QMap<QString, QVariant> &values) {
        TDOpngE next;
        TCorrectionSource again(invoice);
        EXPECT_TRUE(next.NewDocument(again.Start(), &again));
        EXPECT_TRUE(next.Corrections.GetDataSet()->Locate(
            "GUID_orig", SqlWork->GetValue({"SELECT MAX(grp_GUID) FROM oppo WHERE idnoper = ?", invoice})));
        for (const auto &[field, value] : values.asKeyValueRange())
            next.Corrections.Set(field, value);
        next.Corrections.Post();
        EXPECT_TRUE(next.ApplyChanges());
        ExpectRowsAddUp(next.Header.KeyValueAsString());
        return Pdf(next.Header.KeyValueAsString(), "grupa_korekta");
    };
    const QString named = correct({{"j_grp_TowrNazwa", "Komplet"}}),
                  counted = correct({{"j_grp_Jednostka", 2}, {"j_grp_Ilosc", 3}}), priced = correct({{"j_cenanet", 4}});
    EXPECT_TRUE(named.contains("Komplet") && named.contains("Zestaw")) << qPrintable(named);
    EXPECT_TRUE(counted.contains("było 1 szt") && counted.contains("jest 3 kg") && !counted.contains("Zestaw"))
        << qPrintable(counted);
    EXPECT_TRUE(priced.contains("było 3 kg") && priced.contains("jest 3 kg")) << qPrintable(priced);

    // One thing has one rate.
    for (const QMap<QString, QVariant> &change : {QMap<QString, QVariant>{{"j_idnvat", 16}}, {{"j_cenanet", 3}}}) {
        const QString single = correct(change);
        EXPECT_TRUE(single.contains("Komplet: Towar MONTAZ") && single.contains("jest 1 szt") &&
                    single.contains("23 %") == change.contains("j_idnvat"))
            << qPrintable(single);
    }
}

TEST_F(TDocumentPrintouts, AStockTakingTellsWhatIsMissingFromWhatIsTooMuch)
{
    const QVariantList counted = SqlWork->GetRowValues(
        "SELECT n.GUID, n.ewidenc FROM opng n WHERE n.rodzaj = 39 AND n.ewidenc < 0 ORDER BY n.idn LIMIT 1");
    const QString text = Pdf(counted.value(0).toString(), "spis");
    EXPECT_EQ(text.count(OnPaper(counted.value(1).value<TDecimal>())), 2) << qPrintable(text);
}

TEST_F(TDocumentPrintouts, AnInvoiceOf120PositionsRunsOverPages)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("AGROŁĘG"), .SourceWarehouse = 1}));
    const QString service = NewGoods("PRZEGLAD");
    SqlWork->ExecSQL(
        {"UPDATE TowrNg SET usluga = 1, Nazwa = 'Przegląd i regulacja bramy przesuwnej' WHERE GUID = ?", service});
    for (int i = 1; i <= 120; ++i)
        sale.AddPosition(service, i, TDecimal(100 + i));
    ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
    const QString text = Pdf(sale.GetDocObject()["GUID"]->AsString(), "dluga");
    EXPECT_TRUE(text.contains("Strona 1 z 4") && text.contains("Strona 4 z 4")) << qPrintable(text.right(3000));
    EXPECT_EQ(text.count("Do zapłaty"), 1);
}

/// Names of several lines, other currencies and whatever else a customer may have: each layout holds it.
TEST_F(TDocumentPrintouts, EveryLayoutHoldsMuch)
{
    const QString longName =
        "Konstrukcja wsporcza pod jednostki wentylacyjne z kształtowników gorącowalcowanych, ocynkowana "
        "ogniowo i malowana proszkowo, z podestem serwisowym";
    SqlWork->ExecSQL("UPDATE kursy SET kurs = 4.3215 WHERE idnwaluty = 978 AND data > CURDATE() - INTERVAL 5 DAY");
    const QString service = NewGoods("KONSTRUKCJA-WSPORCZA-2026");
    SqlWork->ExecSQL(
        {"UPDATE TowrNg SET usluga = 1, Nazwa = ?, pkwiu = '25.11.23.0' WHERE GUID = ?", longName, service});
    SqlWork->ExecSQL(
        {"UPDATE kontrah SET nazwa = 'Zakład Produkcyjno-Usługowy Konstrukcji Stalowych i Urządzeń Wentylacyjnych "
         "spółka z ograniczoną odpowiedzialnością spółka komandytowa' WHERE GUID = ?",
         Contractor("AGROŁĘG")});
    const auto issue = [&](int currency, int positions) {
        TDSprzedaz sale;
        EXPECT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("AGROŁĘG"), .SourceWarehouse = 1}));
        if (currency != 0)
            sale.GetDocObject().Set("Waluta", currency);
        for (int i = 1; i <= positions; ++i)
            sale.AddPosition(service, i, TDecimal(12000 + i));
        EXPECT_TRUE(sale.GetDocObject().ApplyChanges());
        return sale.GetDocObject()["GUID"]->AsString();
    };
    const auto print = [&](const QString &document, const char *name, const char *scenario, const char *layout) {
        const QString text = Pdf(document, name, scenario, layout);
        EXPECT_TRUE(text.contains("podestem serwisowym") && !text.contains("##") && !text.contains(u'…'))
            << name << '\n'
            << qPrintable(text.left(3000));
        return text;
    };
    constexpr int euro = 978;
    const QString invoice = issue(0, 1), abroad = issue(euro, 20), many = issue(0, 120);
    EXPECT_TRUE(print(invoice, "uklad_RFV", "STZTMGZM_EXPORT", "RFV.fr3").contains("PKWiU 25.11.23.0"));
    OPNGInfo.PrintSWW.Set(false);
    const QString inEuro = print(abroad, "uklad_RFV_EUR", "STZTMGZM_EXPORT", "RFV.fr3");
    EXPECT_TRUE(inEuro.contains("w przeliczeniu na PLN") && !inEuro.contains("PKWiU"));
    print(abroad, "uklad_RFV_1L_EUR", "STZTMGZM_EXPORT", "RFV_1L.fr3");
    print(many, "uklad_RFV_120", "STZTMGZM_EXPORT", "RFV.fr3");
    print(many, "uklad_R_Mg_120", "STPRN_MAGAZYNOWY", "R_Mg.fr3");
    print(many, "uklad_R_ZM_120", "STZTMGZM_ZAMOWIENIE", "R_ZM.fr3");

    for (const QString &corrected : {invoice, abroad}) {
        TCorrectionSource source(corrected);
        TDSprzedaz correction;
        ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
        TINgPoCOMSprzed &document = correction.GetDocObject();
        document.Set("korektatytulem", "błędna liczba sztuk");
        for (int row = 1; row <= document.Changes()->GetDataSet()->RecordCount(); ++row) {
            document.Changes()->GetDataSet()->SetRecNo(row);
            document.Changes()->Set("ilosc", QVariant::fromValue(TDecimal(row + 1)));
            document.Changes()->Post();
        }
        ASSERT_TRUE(document.ApplyChanges());
        EXPECT_TRUE(print(document.GetHeaderGUID(), corrected == invoice ? "uklad_R_FVCorr" : "uklad_R_FVCorrWal",
                          corrected == invoice ? "STZTMGZM_KOREKTA" : "STZTMGZM_KOREKTAWAL",
                          corrected == invoice ? "R_FVCorr.fr3" : "R_FVCorrWal.fr3")
                        .contains("Należność ogółem"));
    }
}

/// All that an order or an invoice can become on paper, beside its own kind's document.
TEST_F(TDocumentPrintouts, OtherPrintoutsOfADocument)
{
    const auto newest = [](const char *table, int kind) {
        return SqlWork->GetStringValue("SELECT GUID FROM " + TSqlText::Name(table) +
                                       TSqlText(" WHERE rodzaj = ? ORDER BY idn DESC LIMIT 1", kind));
    };
    const QString order = newest("zmng", dkZamowienieOdbiorcy), invoice = newest("opng", dkFaktura);
    const QString sale = SqlWork->GetStringValue(
        "SELECT GUID FROM opng WHERE rodzaj = 1 AND FVRUdoWZ = 0 AND nrdokmag <> '' ORDER BY idn DESC LIMIT 1");
    const struct
    {
        const char *Scenario, *Text;
        QString Document;
    } cases[]{{"STZTMGZM_PROFORMA", "Faktura pro forma", order},
              {"STZTMGZM_TELEFAX", "Potwierdzamy przyjęcie zamówienia", order},
              {"STZTMGZM_DRUK_WYKON", "Zlecenie serwisowe", order},
              {"STZTMGZM_UMOWY", "Przedmiot", order},
              {"CALL_ZESTPROD", "Matryca produkcyjna", order},
              {"CALL_PAKOWACZ", "Lista pakowacza", order},
              {"CALL_PAKOWACZ2", "Lista pakowacza", order},
              {"CALL_PAKOWACZ3", "Lista pakowacza", order},
              {"CALL_PAKOWACZ4", "Lista pakowacza", order},
              {"CALL_KROJCZY", "Lista krojczego", order},
              {"CALL_KROJCZY2", "Lista krojczego", order},
              {"PR_ETYKIETYPALET", "Zamówienie", order},
              {"STZTMGZM_FV_SPEC", "ORYGINAŁ", invoice},
              {"STZTMGZM_FV_SPEC", "Specyfikacja do faktury", sale},
              {"STZTMGZM_RFV_RR", "rolnikiem ryczałtowym", newest("opng", dkFakturaZakupu)},
              {"STZTMGZM_ZFRON", "Kwota obniżenia wpłaty", invoice},
              {"R_CMR", "(PL)", invoice},
              {"KELT_KANCELARIA_NALEPKI_KS_POD", "Nr w rejestrze", invoice}};
    for (const auto &one : cases) {
        const QString text = Pdf(one.Document, QString("inny_") + one.Scenario, one.Scenario);
        EXPECT_TRUE(text.contains(one.Text)) << one.Scenario << '\n' << qPrintable(text);
    }
    SqlWork->ExecSQL({"UPDATE opng SET jpkflags = 'MR_UZ' WHERE GUID = ?", sale});
    const QString onMargin = Pdf(sale, "marza_specyfikacja", "STZTMGZM_FV_SPEC");
    EXPECT_TRUE(onMargin.contains("Masa kg") && !onMargin.contains("netto")) << qPrintable(onMargin);
    SqlWork->ExecSQL({"UPDATE opng SET jpkflags = '' WHERE GUID = ?", sale});

    // On paper all comes along that an invoice has.
    SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = 2 WHERE GUID = ?", sale});
    SqlWork->ExecSQL({"REPLACE INTO kelt_kontrah_info (KontrGUID, druk_KP_z_WZ_FV) SELECT KontrGUID, 1 FROM opng "
                      "WHERE GUID = ?",
                      sale});
    TRAutoPresentRep().PresentObject("STZTMGZM_FV_SPEC", sale,
                                     "PrintMode=HTML;PrintWithNoDialogs=1;ExportFilename=specyfikacja;OutputPath=" +
                                         Output());
    QFile pages(Output() + "/specyfikacja_1.html");
    ASSERT_TRUE(pages.open(QFile::ReadOnly));
    const QString papers = QString::fromUtf8(pages.readAll());
    EXPECT_TRUE(papers.contains("Wydanie zewnętrzne WZ") && papers.contains("KS KP (Kasa)"));
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT PrintSend FROM ulga_pfron WHERE operGUID = ?", invoice}), 1)
        << "the buyer knows of his relief";
}

/// What the sample company has no use for: a trip, a declaration, extinguishers, the fund for disabled workers.
TEST_F(TDocumentPrintouts, StatementsHaveTheirRows)
{
    const QString order = SqlWork->GetStringValue("SELECT MAX(GUID) FROM zmng WHERE rodzaj = 27"),
                  invoice = SqlWork->GetStringValue(
                      "SELECT N.GUID FROM opng N JOIN oppo P ON P.idnoper = N.GUID WHERE N.rodzaj = 1 "
                      "AND N.Tymczasowa = 0 AND P.usluga = 0 ORDER BY N.CKwota = N.CRozliczone, N.idn DESC LIMIT 1"),
                  count = SqlWork->GetStringValue("SELECT MAX(GUID) FROM opng WHERE rodzaj = 39");
    SqlWork->ExecSQL({"UPDATE zmpo SET towrsymb = 'S.GP6-ABC' WHERE idnNG = ?", order});
    SqlWork->ExecSQL({"UPDATE opng SET wyjazdGUID = 'wyjazd', sposobplatn = 2, CWN = 1, CRozliczone = 0, "
                      "CRozliczoneWal = 0 WHERE GUID = ?",
                      invoice});
    SqlWork->ExecSQL(
        {"UPDATE oppo SET GUIDzm = (SELECT MAX(GUID) FROM zmpo WHERE idnNG = ?) WHERE idnoper = ?", order, invoice});
    // Paid by transfer, and made from delivery notes: nothing to collect, but much to load.
    const QVariantList joined = SqlWork->GetRowValues(
        "SELECT N.GUID, P.towrsymb FROM opng N JOIN oppo P ON P.idnoperfin = N.GUID WHERE N.FVRUdoWZ = 1 LIMIT 1");
    SqlWork->ExecSQL({"UPDATE opng SET wyjazdGUID = 'wyjazd' WHERE GUID = ?", joined[0]});
    SqlWork->ExecSQL({"UPDATE oppo SET iloscjest = iloscbylo + 3 WHERE idnoper = ?", count});
    SqlWork->ExecSQL(
        {"INSERT INTO ulga_pfron (operGUID, kontrGUID, kwota, ulga, znizka) SELECT GUID, KontrGUID, 1000, 250, 250 "
         "FROM opng WHERE GUID = ?",
         invoice});
    SqlWork->ExecSQL(
        "INSERT INTO e_dekl (GUID, typ, rok, miesiac, tresc) VALUES ('jpk', 'JPK_V7M', 2026, 11, '<JPK><Podmiot1><NIP>"
        "7841122337</NIP></Podmiot1><PozycjeSzczegolowe><P_38>2300</P_38></PozycjeSzczegolowe><SprzedazCtrl>"
        "<PodatekNalezny>2300.15</PodatekNalezny></SprzedazCtrl></JPK>')");
    const struct
    {
        QString Scenario, Key, Text;
        QVariant OptionB = {};
    } cases[]{{"STZTMGZM_CERTYFIKAT", order, "przegląd gaśnic proszkowych"},
              {"R_KELT_LP1", "wyjazd", "Lista załadunkowa"},
              {"R_KELT_LP1B", "wyjazd", "Masa kg"},
              {"R_KELT_LP1C", "wyjazd", joined[1].toString()},
              {"R_KELT_RK1", "wyjazd", "FV/"},
              {"R_KELT_RK1B", "wyjazd", "FV/"},
              {"R_KELT_RK1C", "wyjazd", "Do pobrania"},
              {"R_KELT_ZM1", "wyjazd", "ZO/"},
              {"R_KELT_ZM1B", "wyjazd", "ZO/"},
              {"R_KELT_LP1", invoice, "Masa kg"},
              {"R_OP_ROZBIEZNOSCI", count, "Różnica"},
              {"STZTMGZM_ZESTZBIORSPISZNAT", count, "Zestawienie spisów z natury"},
              {"STZTMGZM_ZFRONGRP", "x", "250,00"},
              {"STZTMGZM_ZFRON", invoice, "dwieście pięćdziesiąt", "GUIDoper"},
              {"JPK_V7", "jpk", "2300.15"}};
    for (const auto &one : cases) {
        const QString text = Pdf(one.Key, "wykaz_" + one.Scenario + '_', one.Scenario, {}, one.OptionB);
        EXPECT_TRUE(text.contains(one.Text)) << qPrintable(one.Scenario + '\n' + text);
        EXPECT_TRUE(!one.Scenario.startsWith("R_KELT_RK") || text.count("FV/") < 2) << qPrintable(text);
    }
    // What another trip has brought already is not loaded again.
    const TSqlText loaded("SELECT COUNT(*) FROM v_print_trip_goods WHERE GUID = ?", joined[0]);
    EXPECT_GT(SqlWork->GetIntegerValue(loaded), 0);
    SqlWork->ExecSQL({"UPDATE opng w JOIN oppo p ON p.idnoper = w.GUID SET w.wyjazdGUID = 'wczorajszy' "
                      "WHERE p.idnoperfin = ?",
                      joined[0]});
    EXPECT_EQ(SqlWork->GetIntegerValue(loaded), 0);
    SqlWork->ExecSQL("INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, `Status`) VALUES ('wczorajszy', 13, 5, 8)");
    EXPECT_GT(SqlWork->GetIntegerValue(loaded), 0) << "that trip was called off";

    // The driver collects what is paid at once, and so does a carrier.
    const struct
    {
        int Payment, Days;
        const char *Collected;
    } payments[]{{0, 0, "11"}, {0, 7, "00"}, {1, 0, "00"}, {2, 0, "11"}, {3, 0, "00"}, {4, 0, "00"}};
    for (const auto &one : payments) {
        SqlWork->ExecSQL({"UPDATE platnosc SET rodzaj = ?, dni = ? WHERE idn = 2", one.Payment, one.Days});
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT(t.kwota > 0, c.pobranie > 0) FROM v_print_trip t JOIN "
                                           "v_print_consignment c ON c.GUID = t.GUID WHERE t.GUID = ?",
                                           invoice}),
                  one.Collected)
            << one.Payment << ' ' << one.Days;
    }
}

TEST_F(TDocumentPrintouts, ReliefsOfTheFundAreThoseOfTheRegister)
{
    SqlWork->ExecSQL(
        "INSERT INTO ulga_pfron (operGUID, kontrGUID, kwota, ulga) SELECT GUID, KontrGUID, 1000, "
        "IF(ROW_NUMBER() OVER (ORDER BY idn) = 1, 10, 20) FROM opng WHERE rodzaj = 1 ORDER BY idn LIMIT 2");
    SqlWork->ExecSQL("UPDATE opng O JOIN ulga_pfron U ON U.operGUID = O.GUID SET O.datawplywu = IF(U.ulga = 10, "
                     "'2025-12-31', '2026-01-02')");
    TShellOperacje documents;
    documents.Reopen();
    TFilterItem &period = *documents.GetFilters()->Filters.FindByField("datawplywu");
    period.Flag = ffGreater;
    period.ValueDown = QDate(2026, 1, 1);
    const QString text = Pdf(documents, "ulgi", "STZTMGZM_ZFRONGRP");
    EXPECT_TRUE(text.contains("od 2026-01-02 do 2026-01-02") && text.contains("20,00") && !text.contains("10,00"))
        << qPrintable(text);
}

/// What is packed, cut and carried are goods that somebody still waits for.
TEST_F(TDocumentPrintouts, ListsOfGoodsHoldWhatIsStillWanted)
{
    const QString order = SqlWork->GetStringValue(
        "SELECT MIN(N.GUID) FROM zmng N JOIN v_print_order_goods G ON G.idnNG = N.GUID WHERE N.rodzaj = 27");
    const auto isListed = [&] {
        return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM v_print_order_goods WHERE idnNG = ?", order}) > 0;
    };
    const QVariantList was = SqlWork->GetRowValues({"SELECT deleted, `status` FROM zmng WHERE GUID = ?", order});
    for (const auto &[deleted, status] : {std::pair(1, was[1].toInt()), {0, 4}}) {
        SqlWork->ExecSQL({"UPDATE zmng SET deleted = ?, `status` = ? WHERE GUID = ?", deleted, status, order});
        EXPECT_FALSE(isListed());
    }
    SqlWork->ExecSQL({"UPDATE zmng SET deleted = ?, `status` = ? WHERE GUID = ?", was[0], was[1], order});
    EXPECT_TRUE(isListed());
    SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = ilosc WHERE idnNG = ?", order});
    EXPECT_FALSE(isListed());
    SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = ilosc / 2 WHERE idnNG = ?", order});
    EXPECT_TRUE(isListed());
    SqlWork->ExecSQL({"UPDATE zmpo SET usluga = 1 WHERE idnNG = ?", order});
    EXPECT_FALSE(isListed());
}

/// The printouts before ask for the company's last documents.
struct TUnusualPrintouts : TDocumentPrintouts
{
};

/// Corrected twice, also in a currency, with discounts and more rates than one.
TEST_F(TUnusualPrintouts, RowsAddUp)
{
    const auto correct = [&](const QString &document, const QString &field, const QVariant &value) {
        TCorrectionSource source(document);
        TDSprzedaz correction;
        EXPECT_TRUE(correction.NewDocument(source.Start(), &source));
        TINgPoCOMSprzed &changed = correction.GetDocObject();
        changed.Changes()->Set(field, value);
        changed.Changes()->Post();
        EXPECT_TRUE(changed.ApplyChanges());
        ExpectRowsAddUp(changed.GetHeaderGUID());
    };
    const QVariant third = QVariant::fromValue(D("2.333"));
    QStringList services;
    for (const int rate : {15, 16, 8, 3}) {
        services += NewGoods(QString("STAWKA-%1").arg(rate), rate);
        SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", services.last()});
    }
    for (const int currency : {0, 978}) {
        SCOPED_TRACE(currency);
        TDSprzedaz sale;
        ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura,
                                      .KontrGUID = Contractor("AGROŁĘG"),
                                      .Currency = currency,
                                      .Rate = currency == 0 ? D("1") : D("4.2137"),
                                      .SourceWarehouse = 1}));
        TINgPoCOMSprzed &invoice = sale.GetDocObject();
        for (const QString &service : std::as_const(services)) {
            sale.AddPosition(service, D("3.333"), D("17.77"));
            invoice.Positions.Set("rabat", 7);
            invoice.Positions.Post();
        }
        ASSERT_TRUE(invoice.ApplyChanges());
        ExpectRowsAddUp(invoice.GetHeaderGUID());
        correct(invoice.GetHeaderGUID(), "ilosc", third);
        correct(invoice.GetHeaderGUID(), "cenanet", 11);
        correct(invoice.GetHeaderGUID(), "idnvat", 16);
    }

    const QString goods = NewGoods("OCLONE");
    for (const int dutyRate : {0, 10}) {
        SCOPED_TRACE(dutyRate);
        TDSprzedaz purchase;
        TINgPoCOMSprzed &document = purchase.GetDocObject();
        ASSERT_TRUE(purchase.NewDocument({.Kind = dkPZ, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1}));
        purchase.AddPosition(goods, 10, 5);
        document.Positions.Set("stawkacla", dutyRate);
        document.Positions.Post();
        document.Set("koszt_nabycia", 20);
        document.Set("wartclo", 30);
        ASSERT_TRUE(document.ApplyChanges());
        const QString note = document.GetHeaderGUID();
        ExpectRowsAddUp(note);
        TInvoiceSource source({note});
        ASSERT_TRUE(purchase.NewDocument(source.Start(), &source));
        ASSERT_TRUE(document.ApplyChanges());
        const QString invoice = document.GetHeaderGUID();
        ExpectRowsAddUp(invoice);
        document.Positions.Set("cenanet", 6);
        ASSERT_TRUE(document.ApplyChanges());
        ExpectRowsAddUp(invoice);
        ExpectRowsAddUp(note);
        correct(invoice, "ilosc", 5);
        correct(invoice, "cenanet", 4);
    }
}

} // namespace
