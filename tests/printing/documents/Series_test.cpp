// Several documents at once: in one preview, and by mail.

#include "documents/register/C_Operacje.h"
#include "finance/settlements/R_Rozrachunki.h"
#include "framework/reports/IApplicationMailSender.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/mail/Smtp.h"
#include "platform/reports/TPreparedPages.h"
#include "platform/reports/TReportPreview.h"
#include "printing/contractors/R_Kontrahent.h"
#include "printing/documents/C_DocumentTotals.h"
#include "printing/documents/C_KpirTax.h"
#include "printing/documents/C_PrintedDocument.h"
#include "printing/documents/R_STZTMGPresentRep.h"
#include "support/TTestDocuments.h"
#include "support/TTestMailServer.h"

namespace {

/// Takes letters, but for one document.
struct TPostbox : IApplicationMailSender
{
    TPostbox() : Former(std::exchange(ApplicationMailSender, this)) {}
    ~TPostbox() override { ApplicationMailSender = Former; }
    bool SendDirect(TMail mail) override
    {
        for (const QString &file : mail.Attachments)
            EXPECT_TRUE(QFile::exists(file)) << qPrintable(file);
        if (mail.Subject.endsWith(Refuses))
            return false;
        if (mail.Subject.endsWith(IsSilentAt))
            throw EUnconfirmedLetter("?");
        Letters += mail;
        return true;
    }
    void SendDirectPlain(TMail mail) override { SendDirect(mail); }

    IApplicationMailSender *const Former;
    QList<TMail> Letters;
    QString Refuses = "nothing", IsSilentAt = "nothing";
};

class TSeriesOfDocuments : public TTestDocuments
{
protected:
    TSeriesOfDocuments()
    {
        List.Reopen();
        for (List.Last(); Keys.size() < 3 && !List.GetDataSet()->Bof(); List.GetDataSet()->Prior()) {
            if (List["rodzaj"]->AsInteger() != dkFaktura || List["FVRUdoWZ"]->AsInteger() != 0)
                continue;
            Keys.prepend(List.KeyValueAsString());
            Numbers.prepend(List["nrdokfin"]->AsString());
            SqlWork->ExecSQL({"UPDATE opng SET status = 0 WHERE GUID = ?", Keys.first()});
            List.CheckCurrent();
        }
        EXPECT_EQ(Keys.size(), 3);
    }
    /// Statuses of the three documents, as "111".
    QString Statuses() const
    {
        QString all;
        for (const QString &key : Keys)
            all += SqlWork->GetStringValue({"SELECT status FROM opng WHERE GUID = ?", key});
        return all;
    }

    TShellOperacje List;
    QStringList Keys, Numbers;
};

/// Each as its own kind is printed: a correction among invoices says what was, and what is.
TEST_F(TSeriesOfDocuments, StandInOnePreview)
{
    ASSERT_TRUE(List.ShowDocument(SqlWork->GetValue("SELECT MAX(GUID) FROM opng WHERE rodzaj = 3")));
    List.CheckCurrent();
    Person.Expect([this, first = List["nrdokfin"]->AsString()](QDialog &dialog) {
        const auto pages = dialog.findChild<TReportPreview *>()->Pages();
        QString text;
        for (int page = 0; page < pages->PageCount(); ++page)
            for (const auto &item : pages->Page(page).Items)
                text += item.Text + '\n';
        for (const QString &number : Numbers)
            EXPECT_TRUE(text.contains(number)) << qPrintable(number);
        EXPECT_TRUE(text.contains("Korekta dokumentu: Faktura VAT Nr FV/") && text.contains("było"));
        EXPECT_TRUE(dialog.windowTitle().contains(first + " (razem 4)")) << qPrintable(dialog.windowTitle());
        dialog.reject();
    });
    EXPECT_TRUE(RSTZTMGPresentRep->PresentShellAlt(List, pmPreview));
    EXPECT_EQ(Statuses(), "000") << "a look changes nothing";
}

/// The customer's original does not tell how the company books it.
TEST_F(TSeriesOfDocuments, PostingsStandOnCopiesAlone)
{
    SettingsRegistry->WriteBool("Konta_Na_FV_Widoczne", true, "Wydruk");
    const auto restore = qScopeGuard([] { SettingsRegistry->WriteBool("Konta_Na_FV_Widoczne", false, "Wydruk"); });
    Person.Expect([](QDialog &dialog) {
        const auto pages = dialog.findChild<TReportPreview *>()->Pages();
        QStringList booked;
        for (int page = 0; page < pages->PageCount(); ++page) {
            QStringList texts;
            for (const auto &item : pages->Page(page).Items)
                texts += item.Text;
            if (texts.contains("Dekretacja:"))
                booked += texts.contains("KOPIA") ? "KOPIA" : texts.join('\n');
        }
        EXPECT_EQ(booked, QStringList("KOPIA")) << qPrintable(booked.join('|'));
        dialog.reject();
    });
    EXPECT_TRUE(RSTZTMGPresentRep->PresentObject({}, Keys[0], {}, "NoDialog", {}, pmPreview));
}

TEST_F(TSeriesOfDocuments, GoByMailAndAreMarkedWhenTheyHaveGone)
{
    SettingsRegistry->WriteBool("Przestaw_status_po_wydruku_mailem", true);
    TPostbox post;
    post.IsSilentAt = Numbers[1];
    Person.Expect([this](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "nie wiadomo, czy doszły:\n" + Numbers[1]));
        EXPECT_FALSE(TTestUser::Sees(dialog, "Nie wysłano"));
        dialog.accept();
    });
    EXPECT_FALSE(RSTZTMGPresentRep->PresentShellAlt(List, pmMail));
    ASSERT_EQ(post.Letters.size(), 2) << "the series goes on";
    EXPECT_TRUE(post.Letters[1].Subject.endsWith(Numbers[2]));
    EXPECT_TRUE(post.Letters[0].Subject == "Wysłanie dokumentu " + Numbers[0]) << qPrintable(post.Letters[0].Subject);
    EXPECT_TRUE(post.Letters[0].To.value(0).contains('@'));
    EXPECT_TRUE(post.Letters[0].Body.contains("przesyłamy dokument " + Numbers[0])) << qPrintable(post.Letters[0].Body);
    EXPECT_EQ(post.Letters[0].Attachments.size(), 1) << "the original alone";
    EXPECT_EQ(Statuses(), "101");

    List.UncheckAll();
    List.ShowDocument(Keys[0]);
    EXPECT_TRUE(RSTZTMGPresentRep->PresentShellAlt(List, pmMail)) << "the current one alone";
    EXPECT_TRUE(post.Letters.last().Subject.endsWith(Numbers[0]));
}

/// Nobody cancels a hundred letters one by one when the mail server is gone.
TEST_F(TSeriesOfDocuments, AreLeftWhenTwoInARowCannotBeSent)
{
    TPostbox post;
    post.Refuses = "";
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Czy próbować z następnymi?"));
        TTestUser::Press(dialog, "Nie");
    });
    Person.Expect([this](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Nie wysłano:\n" + Numbers.join('\n')));
        dialog.accept();
    });
    EXPECT_FALSE(RSTZTMGPresentRep->PresentShellAlt(List, pmMail));
}

/// Whoever sends them: a series, the window of one letter, or the server.
TEST_F(TSeriesOfDocuments, GoToTheAddressForInvoices)
{
    const TTestMailServer smtp;
    smtp.AddSender("firma@brzezina.example");
    const QString invoice = Keys[0],
                  contractor = SqlWork->GetStringValue({"SELECT kontrGUID FROM opng WHERE GUID = ?", invoice});
    TPostbox post;
    const auto ticked = [&] {
        const TMail &mail = post.Letters.last();
        for (const auto rows = SqlWork->OpenQuery(
                 {"CALL crm_GetMailAddr_For(?, ?, 0)", mail.AddressSourceKind, mail.AddressSources.value(0)});
             !rows->Eof(); rows->Next())
            if ((*rows)["checked"]->AsString() == u"1")
                return (*rows)["email"]->AsString();
        return QString();
    };
    const auto queued = [&] {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"INSERT INTO dokumenty (GUID, Nazwa, dokument, Tabela, Klucz, doc_status) "
                          "VALUES (_New_GUID(), 'fv.pdf', 'abc', 'opng', ?, -10)",
                          invoice});
        SqlWork->ExecSQL({"CALL com_mailer('SEND_OPER', ?, '', '', '', '')", invoice});
        save.Commit();
        return TTestServer::Instance().Administer("SELECT adres FROM com_mailer_queue ORDER BY idn DESC").toString();
    };
    SqlWork->ExecSQL({"DELETE FROM kontakty WHERE kontrGUID = ? AND typ_medium = 3", contractor});
    for (const auto &[address, description, priority] : {std::tuple{"biuro@a.example", "E-mail", 5},
                                                         {"archiwum@a.example", "Dokumenty", 0},
                                                         {"fv@a.example", "e-faktura", 0}}) {
        SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, kontrGUID, typ_medium, adres, opis, priorytet) "
                          "VALUES (?, ?, 3, ?, ?, ?)",
                          address, contractor, address, description, priority});
        EXPECT_TRUE(RSTZTMGPresentRep->PresentObject("STZTMGZM_FV_SERYJNA", invoice, {}, {}, {}, pmMail));
        EXPECT_EQ(post.Letters.last().To, QStringList(address));
        EXPECT_EQ(ticked(), address);
        EXPECT_EQ(queued(), address);
    }
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT _Mail_Address_Of(?, FALSE)", contractor}), "biuro@a.example");
    TTestServer::Instance().Administer("DELETE FROM com_mailer_queue");
}

TEST_F(TSeriesOfDocuments, WhatIsOpenIsMailedToThePayer)
{
    TPostbox post;
    ASSERT_TRUE(RRozrachunkiPresentRep->PresentObject("ROZRACH_OTWARTE", Keys[0], {}, {}, {}, pmMail));
    EXPECT_EQ(post.Letters.last().AddressSources.value(0),
              SqlWork->GetStringValue({"SELECT platnikGUID FROM opng WHERE GUID = ?", Keys[0]}));

    post.Letters.clear();
    ASSERT_TRUE(RRozrachunkiPresentRep->PresentShell("ROZRACH_OTWARTE", &List, {}, {}, {}, pmMail));
    QSet<QString> payers;
    for (const TMail &letter : post.Letters)
        payers += letter.AddressSources.value(0);
    EXPECT_EQ(payers.size(), post.Letters.size()) << "each of them one letter";
    EXPECT_EQ(payers.size(), SqlWork->GetIntegerValue({"SELECT COUNT(DISTINCT platnikGUID) FROM opng WHERE GUID IN (?)",
                                                       List.ChosenKeys()}));
}

/// What a letter is about is asked once, and the customer never reads what we call it among ourselves.
TEST_F(TSeriesOfDocuments, LettersGoToAllWithOneSubject)
{
    TPostbox post;
    QVariantList customers;
    for (const auto rows = SqlWork->OpenQuery("SELECT GUID FROM kontrah WHERE deleted = 0 AND _Mail_Address_Of(GUID, "
                                              "FALSE) <> '' ORDER BY GUID LIMIT 2");
         !rows->Eof(); rows->Next())
        customers += (*rows)["GUID"]->Value();
    Person.Expect([](QDialog &subject) {
        TTestUser::Type(subject, "Nowy adres");
        TTestUser::Press(subject, "OK");
    });
    EXPECT_TRUE(RKontrahentPresentRep->PresentShell("KONTRAH_SERYJNY", nullptr, {}, customers, {}, pmMail));
    ASSERT_EQ(post.Letters.size(), 2);
    for (const TMail &letter : post.Letters)
        EXPECT_TRUE(letter.Subject == "Nowy adres" && letter.To.value(0).contains('@') && letter.AccountOfSeries);
    EXPECT_TRUE(RKontrahentPresentRep->SendByMail("KONTRAH_SERYJNY", customers[0].toString()));
    EXPECT_TRUE(post.Letters.last().Subject.startsWith("Pismo od firmy ")) << qPrintable(post.Letters.last().Subject);
}

TEST_F(TSeriesOfDocuments, ACustomerAbroadReadsTheSubjectToo)
{
    TPostbox post;
    SqlWork->ExecSQL({"UPDATE opng SET lang_id = 'en' WHERE GUID = ?", Keys[0]});
    for (const char *const scenario : {"", "STZTMGZM_FV_SERYJNA"}) {
        EXPECT_TRUE(RSTZTMGPresentRep->PresentObject(scenario, Keys[0], {}, "NoDialog", {}, pmMail));
        EXPECT_EQ(post.Letters.last().Subject, "Invoice " + Numbers[0]);
    }
    SqlWork->ExecSQL({"UPDATE opng SET lang_id = 'pl' WHERE GUID = ?", Keys[0]});
}

TEST_F(TSeriesOfDocuments, AMailedDocumentIsIssuedWhenTheCompanyWantsThat)
{
    TPostbox post;
    EXPECT_TRUE(RSTZTMGPresentRep->SendByMail({}, Keys[0]));
    EXPECT_EQ(Statuses(), "000");
    SettingsRegistry->WriteBool("Przestaw_status_opng_po_wydruku_mailem", true);
    EXPECT_TRUE(RSTZTMGPresentRep->SendByMail("X", Keys[0]));
    EXPECT_EQ(Statuses(), "100");
    SettingsRegistry->WriteBool("Przestaw_status_opng_po_wydruku_mailem", false);
}

TEST_F(TSeriesOfDocuments, TotalsThatDisagreeAreAskedAbout)
{
    EXPECT_TRUE(VerifyDocumentTotals(Keys[0]));
    EXPECT_TRUE(VerifyDocumentTotals("nie ma")) << "no positions, no question";
    SqlWork->ExecSQL({"UPDATE oppo SET wartnetWal = wartnetWal - 0.01 WHERE idnoper = ? ORDER BY LP LIMIT 1", Keys[0]});
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Wystąpiła niezgodność nagłówka dokumentu"));
        TTestUser::Press(dialog, "Nie");
    });
    EXPECT_FALSE(VerifyDocumentTotals(Keys[0]));
    SqlWork->ExecSQL({"UPDATE oppo SET wartnetWal = wartnetWal + 0.01 WHERE idnoper = ? ORDER BY LP LIMIT 1", Keys[0]});
}

TEST_F(TSeriesOfDocuments, TheBalanceOfTheContractor)
{
    const auto invoice = SqlWork->OpenClientDataSet({"SELECT * FROM v_print_opng WHERE GUID = ?", Keys[0]});
    TPrintedDocument document;
    EXPECT_EQ(LoadContractorBalance(document)["V_SaldoOstatniaDataZaplaty"], "b/d");
    document.Header = invoice.get();
    const QDate before = document.Value("datawystaw").toDate().addDays(-1);
    SqlWork->ExecSQL({"INSERT INTO opng SET GUID = 't-kp', rodzaj = 20, KontrGUID = ?, CKwota = 12.5, datawystaw = ?",
                      document.Text("KontrGUID"), before});
    const auto balance = LoadContractorBalance(document);
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID = 't-kp'");
    EXPECT_EQ(balance["V_SaldoOstatniaWplata"], "12,50");
    EXPECT_EQ(balance["V_SaldoOstatniaDataZaplaty"], before.toString(Qt::ISODate));
}

TEST_F(TSeriesOfDocuments, ACorrectedExchangeRateIsOwedInZloty)
{
    const auto correction =
        SqlWork->OpenClientDataSet("SELECT 'EUR' AS WalutaStr, 0.00 AS BruttoWal, 0.00 AS brutto_dok, 0.00 AS "
                                   "vat_dok, 100.00 AS brutto, 18.70 AS vat");
    TPrintedDocument document;
    document.Kind = dkKorektaFaktury;
    document.Header = correction.get();
    EXPECT_EQ(document.Currency(), "PLN");
    EXPECT_EQ(document.Due(), 100);
    EXPECT_EQ(document.InWords(document.Due()), "sto zł.");
}

TEST(TKpirTax, FollowsTheScale)
{
    const TIncomeTaxScale scale{530, 10000, 20000, 19, 30, 40, 20, 35};
    const struct
    {
        int Revenue;
        const char *Rate, *Tax;
    } cases[] = {
        {-5, "19", "0"}, {10000, "19", "1370"}, {10001, "30", "1370.30"}, {20000, "30", "4370"}, {20100, "40", "5410"}};
    for (const auto &year : cases) {
        EXPECT_TRUE(IncomeTaxRate(scale, false, year.Revenue) == D(year.Rate)) << year.Revenue;
        EXPECT_TRUE(ComputeKpirTax(scale, {.Revenue = year.Revenue})["PodatekDochodowy"] == D(year.Tax))
            << year.Revenue;
    }
    EXPECT_TRUE(IncomeTaxRate(scale, true, 15000) == 20 && IncomeTaxRate(scale, true, 30000) == 35);
    const auto year = ComputeKpirTax(scale, {.Revenue = 9000,
                                             .Purchases = 1000,
                                             .OpeningStock = 500,
                                             .ClosingStock = 700,
                                             .SocialInsurance = 200,
                                             .Reliefs = 5000});
    EXPECT_TRUE(year["Koszty"] == 800 && year["Dochod"] == 8200 && year["PodstawaObliczPodat"] == 8000);
    EXPECT_TRUE(year["PodatekDochodowy"] == 990 && year["PodatekDochodowyLast"].IsZero());
}

} // namespace
