#include "integration/mail/D_Mail.h"

#include <QCryptographicHash>
#include <QRandomGenerator>

#include "framework/props/IUser.h"
#include "framework/props/TDRegOvra.h"
#include "integration/mail/C_MailTexts.h"
#include "platform/data/EError.h"
#include "platform/mail/Smtp.h"
#include "platform/mail/TLetter.h"
#include "printing/contractors/R_Kontrahent.h"
#include "support/TTestMailServer.h"
#include "support/TTestRegister.h"
#include "support/TTestTable.h"
#include "support/Waits.h"

namespace {

const QString Wielbud = "{20000000-0000-4000-8000-000000000001}";

class TMailOffice : public TTestRegister
{
protected:
    TMailOffice() : TTestRegister("biuro") { Smtp.AddSender("firma@brzezina.example"); }
    ~TMailOffice() override { Administer("DELETE FROM com_mailer_queue"); }

    static QString Administer(const TSqlText &sql) { return TTestServer::Instance().Administer(sql).toString(); }
    static QString FailureOf(const TMail &mail)
    {
        try {
            DMail->SendDirectPlain(mail);
        } catch (const EError &error) {
            return error.Message();
        }
        return {};
    }
    /// "envelope|field" of each letter that has arrived.
    QStringList Arrived(const QString &field) const
    {
        QStringList letters;
        for (const QJsonObject &letter : Smtp.Take())
            letters += letter["envelope"].toString() + '|' +
                       (field == u"body" ? letter[field] : letter["head"][field]).toString();
        return letters;
    }

    TTestMailServer Smtp;
};

TEST_F(TMailOffice, ALetterArrivesAsItWasWritten)
{
    const QTemporaryDir folder;
    QFile drawing(folder.filePath("Żuraw, \"rzut\" 1.pdf"));
    QByteArray bytes(3'000'000, 0);
    std::ranges::generate(bytes, [] { return char(QRandomGenerator::global()->generate()); });
    ASSERT_TRUE(drawing.open(QIODevice::WriteOnly) && drawing.write(bytes) && drawing.flush());
    const QString subject = QString("Zażółć gęślą jaźń ").repeated(9) + "\r\nBcc: obcy@x.example";
    EXPECT_EQ(FailureOf({.Subject = subject,
                         .Body = "Łódź\r.\nkoniec",
                         .Attachments = {drawing.fileName()},
                         .To = {"Jan Kos <jan@a.example>"},
                         .Cc = {"ewa@żółw.example"},
                         .Bcc = {"szef@a.example"}}),
              "");
    const QJsonObject letter = Smtp.Take().value(0), head = letter["head"].toObject();
    EXPECT_EQ(letter["envelope"].toString(), "jan@a.example ewa@" + QUrl::toAce("żółw.example") + " szef@a.example");
    EXPECT_EQ(head["Subject"].toString(), subject.simplified());
    EXPECT_TRUE(head["From"].toString().contains("Brzezina") && head.contains("Cc") && head.contains("Date"));
    EXPECT_FALSE(QJsonDocument(head).toJson().contains("szef@") || head.contains("Bcc"));
    EXPECT_EQ(letter["body"].toString(), "Łódź\n.\nkoniec");
    EXPECT_EQ(letter["files"]["Żuraw, \"rzut\" 1.pdf"].toString(),
              QCryptographicHash::hash(bytes, QCryptographicHash::Md5).toHex());
}

TEST_F(TMailOffice, WhatIsNotOneAddressIsRefused)
{
    for (const char *const address :
         {"a@b.example\r\nRCPT TO:<c@d.example>", "a@b.example, c@d.example", "a@b", "a b@c.example",
          "a@b.example>\nBcc: <c@d.example", "c@d.example <a@b.example>", "jan"})
        EXPECT_TRUE(FailureOf({.To = {address}}).contains("nie jest adresem")) << address;
    EXPECT_TRUE(Smtp.Take().isEmpty());
    EXPECT_EQ(SplitMailAddresses("\"Kos, Jan\" <a@b.pl>; c@d.pl,\r\n"),
              (QStringList{"\"Kos, Jan\" <a@b.pl>", "c@d.pl"}));
}

TEST_F(TMailOffice, AFailureHasItsReason)
{
    const TMail mail{.To = {"jan@a.example"}};
    EXPECT_TRUE(FailureOf({.To = {"jan@a.example", "nikt@a.example"}}).contains("<nikt@a.example> 550 No such user"));
    EXPECT_TRUE(FailureOf({.Attachments = {"/nie/ma.pdf"}, .To = mail.To}).contains("/nie/ma.pdf"));
    const auto keep = [](const QString &password) { Administer({"UPDATE user_account SET haslo = ?", password}); };
    keep(TTestServer::Instance().Sealed("inne"));
    EXPECT_TRUE(FailureOf(mail).contains("loginu lub hasła"));
    keep("U2FsdGVkX18AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=");
    EXPECT_TRUE(FailureOf(mail).contains("verolan.key")) << "enciphered with another key";
    Smtp.AddSender("firma@brzezina.example");
    Administer("UPDATE servers SET serverName = '127.0.0.1'");
    EXPECT_TRUE(FailureOf(mail).contains("certyfikatem")) << "made out to another name";
    Smtp.AddSender("firma@brzezina.example");
    Smtp.Distrust();
    EXPECT_TRUE(FailureOf(mail).contains("certyfikatem"));
    const TTestMailServer careless("plain");
    careless.AddSender("firma@brzezina.example");
    EXPECT_TRUE(FailureOf(mail).contains("szyfrowanego"));
    Administer("UPDATE user_account SET `status` = 0");
    for (int time = 0; time < 2; ++time)
        EXPECT_TRUE(FailureOf(mail).contains("Nie odnaleziony nadawca"));
    EXPECT_TRUE(Smtp.Take().isEmpty() && careless.Take().isEmpty());
}

TEST_F(TMailOffice, EachSendsFromHisOwnAccountsAlone)
{
    Smtp.AddSender("faktury@brzezina.example", "ALL", "eFV");
    Smtp.AddSender("ja@brzezina.example", User->GetUserGUID());
    Smtp.AddSender("mistrz@brzezina.example", Ask("SELECT osobaGUID FROM user_logins WHERE login = 'mistrz'"));
    const QStringList to{"jan@a.example"};
    const std::pair<TMail, const char *> cases[]{{{.To = to}, "Małgorzata Zielińska <ja@"},
                                                 {{.To = to, .FromCompany = true}, "<firma@"},
                                                 {{.To = to, .EInvoice = true}, "<faktury@"}};
    for (const auto &[mail, from] : cases) {
        EXPECT_EQ(FailureOf(mail), "");
        EXPECT_TRUE(Arrived("From").value(0).contains(from)) << from;
    }
    EXPECT_NE(FailureOf({.To = to, .AccountKey = "mistrz@brzezina.example"}), "");
    EXPECT_THROW(Ask("CALL user_account_tools('PASSWORD', 'mistrz@brzezina.example')"), EError);
    // Whoever has others run his statements learns nothing that opens their mailbox: the program alone reads the
    // answer, and even that is enciphered.
    const QString told = Ask("CALL user_account_tools('PASSWORD', 'firma@brzezina.example')");
    EXPECT_FALSE(QByteArray::fromBase64(told.toLatin1()).startsWith("Salted__"));
    const QString read = DMain->JConnection.ReadAnswer(told);
    EXPECT_TRUE(QByteArray::fromBase64(read.toLatin1()).startsWith("Salted__"));
}

TEST_F(TMailOffice, TheCompanyAddsItsFooterAndCopies)
{
    SettingsRegistry->WriteMemo("Stopka dopisywana na koniec tresci maila", "Brzezina", "Mail");
    SettingsRegistry->WriteString("Ukryta kopia maila", "archiwum@a.example", "Mail");
    SettingsRegistry->WriteBool("Kopia maila do nadawcy", true, "Mail");
    const auto restore = qScopeGuard([] {
        SettingsRegistry->WriteMemo("Stopka dopisywana na koniec tresci maila", "", "Mail");
        SettingsRegistry->WriteString("Ukryta kopia maila", "", "Mail");
        SettingsRegistry->WriteBool("Kopia maila do nadawcy", false, "Mail");
    });
    EXPECT_EQ(FailureOf({.Body = "Treść", .To = {"jan@a.example"}}), "");
    EXPECT_EQ(Arrived("body"), (QStringList{"jan@a.example archiwum@a.example|Treść\n\n--\nBrzezina\n",
                                            "firma@brzezina.example|Treść"}));
    EXPECT_NE(FailureOf({.To = {"nikt@a.example"}}), "");
    EXPECT_TRUE(Smtp.Take().isEmpty()) << "no copy of what did not go";
}

TEST_F(TMailOffice, ASeriesAsksOnceWhereItGoesOutFrom)
{
    Smtp.AddSender("ja@brzezina.example", User->GetUserGUID());
    Person.Expect([](QDialog &choice) {
        EXPECT_TRUE(TTestUser::Sees(choice, "Wybierz konto przez które wysyłasz..."));
        TTestUser::Key(choice, Qt::Key_Down);
        TTestUser::Press(choice, "OK");
    });
    QString account;
    for (const char *const to : {"jan@a.example", "ewa@b.example"})
        EXPECT_TRUE(DMail->SendDirect({.Body = "Treść", .To = {to}, .AccountOfSeries = &account}));
    const QStringList from = Arrived("From");
    EXPECT_TRUE(from.size() == 2 && from.join(' ').count("<firma@") == 2) << qPrintable(from.join('\n'));
}

TEST_F(TMailOffice, CustomersDoNotSeeEachOther)
{
    for (const TSendMode mode : {smBlindCopies, smEachHisOwn}) {
        EXPECT_EQ(FailureOf({.To = {"jan@a.example", "ewa@b.example"}, .Cc = {"szef@c.example"}, .SendMode = mode}),
                  "");
        const QList<QJsonObject> letters = Smtp.Take();
        ASSERT_EQ(letters.size(), 1);
        EXPECT_EQ(letters[0]["envelope"].toString().count("example"), 3);
        const QByteArray head = QJsonDocument(letters[0]["head"].toObject()).toJson();
        EXPECT_FALSE(head.contains("jan@") || head.contains("ewa@")) << head.constData();
    }
}

TEST_F(TMailOffice, OfASeriesOnlyTheFailedLetterStaysOnTheScreen)
{
    const QString woman = Ask({"SELECT k.adres FROM kontakty k JOIN osoby o ON o.GUID = k.osobaGUID "
                               "WHERE k.typ_medium = 3 AND o.GUID = ?",
                               User->GetUserGUID()});
    Person.Expect([&](QDialog &letter) {
        EXPECT_TRUE(TTestUser::Sees(letter, "550 No such user"));
        EXPECT_EQ(Arrived("body"), QStringList{woman + "|Szanowna Pani Małgorzata Zielińska"});
        TTestUser::Key(letter, Qt::Key_End);
        TTestUser::Type(letter, " x");
        TTestUser::Press(letter, "Wyślij");
        EXPECT_TRUE(letter.isVisible() && TTestUser::Sees(letter, "„nikt@a.example x” nie jest adresem"));
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(letter, "Anuluj");
        TTestUser::TurnTo(letter);
        TTestUser::Key(letter, Qt::Key_D, Qt::AltModifier);
        TTestUser::Key(letter, Qt::Key_A, Qt::ControlModifier);
        TTestUser::Type(letter, "ktos@a.example");
        TTestUser::Key(letter, Qt::Key_Return);
        EXPECT_TRUE(letter.isVisible() && Smtp.Take().isEmpty());
        TTestUser::Press(letter, "Wyślij");
    });
    EXPECT_TRUE(DMail->SendDirect({.Body = "[Szanowny_Pan] [Imie_Nazwisko]",
                                   .To = {"nikt@a.example", woman},
                                   .SendMode = smEachHisOwn,
                                   .AddressSourceKind = "G",
                                   .AddressSources = {User->GetUserGUID()}}));
    EXPECT_EQ(Arrived("body"), QStringList{"ktos@a.example|Szanowni Państwo "});
}

TEST_F(TMailOffice, AnOpenLetterLearnsThatItsServerHasBeenMended)
{
    Administer("UPDATE servers SET serverPort = 1");
    Person.Expect([&](QDialog &letter) {
        EXPECT_TRUE(TTestUser::Sees(letter, "Nie można połączyć się z serwerem"));
        Smtp.AddSender("firma@brzezina.example");
        TTestUser::Press(letter, "Wyślij");
    });
    EXPECT_TRUE(DMail->SendDirect({.Body = "Treść", .To = {"jan@a.example"}}));
    EXPECT_EQ(Arrived("body"), QStringList{"jan@a.example|Treść"});
}

/// A letter must not be sent because somebody wants to keep it.
TEST_F(TMailOffice, WhoLeavesALetterMayGoOnWithIt)
{
    Administer("UPDATE servers SET serverPort = 1");
    Person.Expect([&](QDialog &letter) {
        Smtp.AddSender("firma@brzezina.example");
        TTestUser::Type(letter, "ktos@a.example");
        for (const char *const answer : {"Nie", "Tak"}) {
            ExpectTold(Person, "Czy porzucić", answer);
            TTestUser::Press(letter, "Anuluj");
            EXPECT_EQ(letter.isVisible(), answer == QByteArray("Nie"));
        }
    });
    EXPECT_FALSE(DMail->SendDirect({.To = {"jan@a.example"}}));
    EXPECT_EQ(Arrived("body"), QStringList());
}

TEST_F(TMailOffice, WhoeverLosesHisTickGetsNoLetter)
{
    const auto tick = [](QDialog &choice) {
        TTestUser::Key(choice, Qt::Key_Space);
        TTestUser::Press(choice, "OK");
    };
    QString both;
    Person.Expect([&both](QDialog &letter) {
        TTestUser::Key(letter, Qt::Key_D, Qt::AltModifier); // he has been led to the text
        const auto *const to = qobject_cast<QLineEdit *>(letter.focusWidget());
        TTestUser::Type(letter, "ala@firma.example");
        TTestUser::Key(letter, Qt::Key_F4);
        both = to->text();
        TTestUser::Key(letter, Qt::Key_F4);
        TTestUser::Press(letter, "Wyślij");
    });
    Person.Expect(tick);
    Person.Expect(tick);
    EXPECT_TRUE(DMail->SendDirect(
        {.Subject = "Oferta", .AddressSourceKind = "K", .AddressSources = {Wielbud}, .EditMessage = true}));
    EXPECT_TRUE(both.startsWith("ala@firma.example, ") && both.endsWith("@wielbud.example")) << both.toStdString();
    EXPECT_EQ(Arrived("Subject"), QStringList{"ala@firma.example|Oferta"});
}

TEST_F(TMailOffice, AContractorsTermsGoToHim)
{
    Person.Expect([](QDialog &letter) { TTestUser::Press(letter, "Wyślij"); });
    EXPECT_TRUE(RKontrahentPresentRep->SendByMail("KontrahPresent_KUWH", Wielbud));
    const QJsonObject letter = Smtp.Take().value(0);
    EXPECT_TRUE(letter["envelope"].toString().endsWith("@wielbud.example"));
    EXPECT_TRUE(letter["files"].toObject().keys().value(0).endsWith(".pdf"));
    EXPECT_EQ(letter["body"].toString(), EnclosureText);

    TMail mail;
    LoadDocumentMailInfo(mail, Wielbud);
    EXPECT_EQ(mail.Subject, "Wysłanie dokumentu");
}

/// Whoever sends it once more knows that it may arrive twice.
TEST_F(TMailOffice, ALetterThatMayHaveGoneIsNotCalledUnsent)
{
    const auto giveUp = [this] {
        Person.Expect([this](QDialog &letter) {
            EXPECT_TRUE(TTestUser::Sees(letter, "nie wiadomo, czy doszła"));
            EXPECT_FALSE(TTestUser::Sees(letter, "nie została wysłana"));
            TTestUser::Press(letter, "Anuluj");
        });
    };
    giveUp();
    EXPECT_FALSE(DMail->SendDirect({.Body = "Treść", .To = {"cisza@a.example"}}));
    EXPECT_EQ(Smtp.Take().size(), 1);
    giveUp();
    QString account;
    EXPECT_THROW(DMail->SendDirect({.Body = "Treść", .To = {"cisza@a.example"}, .AccountOfSeries = &account}),
                 EUnconfirmedLetter);
}

TEST_F(TMailOffice, ADocumentIsSentOnceItsLetterHasGone)
{
    const QString invoice = Ask("SELECT MAX(GUID) FROM opng WHERE rodzaj = 1 AND deleted = 0");
    SqlWork->ExecSQL({"UPDATE opng SET `status` = 0 WHERE GUID = ?", invoice});
    const auto status = [&] { return Ask({"SELECT `status` FROM opng WHERE GUID = ?", invoice}); };
    for (const char *const to : {"nikt@a.example", "jan@a.example"}) {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"INSERT INTO dokumenty (GUID, Nazwa, dokument, Tabela, Klucz, doc_status) "
                          "VALUES (_New_GUID(), 'fv.pdf', 'abc', 'opng', ?, -10)",
                          invoice});
        SqlWork->ExecSQL({"CALL com_mailer('SEND_OPER', ?, '', '', ?, '')", invoice, to});
        SqlWork->ExecSQL({"CALL com_mailer('SENT_STATUS', ?, '', 1, '', '')", invoice});
        save.Commit();
        EXPECT_EQ(status(), "0");
        DMail->SendQueuedSoon();
        EXPECT_SOON(Administer("SELECT GROUP_CONCAT(proby) FROM com_mailer_queue WHERE `status` <> 1")
                        .endsWith(QString(to).startsWith("jan") ? "1,1" : "1"));
    }
    EXPECT_EQ(status(), "1");
}

TEST_F(TMailOffice, ALetterThatMayHaveGoneIsNotSentAgain)
{
    Administer("INSERT INTO com_mailer_queue (akcja, objTable, adres) VALUES ('SEND_WYDRUK', 'kontrah', "
               "'cisza@a.example')");
    DMail->SendQueuedSoon();
    EXPECT_SOON(Administer("SELECT blad FROM com_mailer_queue").contains("nie wiadomo, czy doszła"));
    EXPECT_EQ(Administer("SELECT `status` FROM com_mailer_queue"), "9");
    EXPECT_EQ(Smtp.Take().size(), 1);
}

TEST_F(TMailOffice, QueuedLettersGoOnceAndFailuresAreTold)
{
    const auto queue = [](const QString &name, const QString &to) {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"INSERT INTO dokumenty (GUID, Nazwa, dokument, Tabela, Klucz, doc_status) "
                          "VALUES (_New_GUID(), ?, 'abc', 'kontrah', ?, -10)",
                          name, Wielbud});
        SqlWork->ExecSQL({"CALL com_mailer('SEND_WYDRUK', ?, '', '', ?, '')", Wielbud, to});
        save.Commit();
    };
    const auto states = [] {
        return Administer("SELECT GROUP_CONCAT(`status`, '/', proby ORDER BY idn) FROM com_mailer_queue");
    };
    Administer("INSERT INTO com_mailer_queue (akcja, objTable, adres, tresc) VALUES ('SEND_PLACE', 'osoby', "
               "'jan@a.example', 'hasło')");
    queue("u kolegi.pdf", "Wielbud");
    EXPECT_NE(Ask("CALL com_mailer_queue_tools('TAKE', 0, '')"), "0");
    queue("warunki.pdf", "a@a.example,b@a.example");
    queue("odrzucony.pdf", "nikt@a.example");
    DMail->SendQueuedSoon();
    EXPECT_SOON(states() == u"0/0,1/1,2/1,0/1");
    const QList<QJsonObject> letters = Smtp.Take();
    ASSERT_EQ(letters.size(), 1);
    EXPECT_EQ(letters[0]["envelope"].toString(), "a@a.example b@a.example");
    EXPECT_EQ(letters[0]["files"].toObject().keys(), QStringList{"warunki.pdf"});

    Administer("UPDATE com_mailer_queue SET proby = 2, taken_at = NOW() - INTERVAL 10 MINUTE WHERE blad <> ''");
    bool told = false;
    Person.Expect([&](QDialog &warning) {
        told = TTestUser::Sees(warning, "550 No such user");
        TTestUser::Press(warning, "OK");
    });
    DMail->SendQueuedSoon();
    EXPECT_SOON(told);
    EXPECT_EQ(states(), "0/0,1/1,2/1,9/3");

    Administer({"UPDATE osoby SET administrator = 1 WHERE GUID = ?", User->GetUserGUID()});
    DMail->SendQueuedSoon();
    EXPECT_SOON(states() == u"2/1,1/1,2/1,9/3");
    Administer({"UPDATE osoby SET administrator = 0 WHERE GUID = ?", User->GetUserGUID()});
    EXPECT_EQ(Arrived("body"), QStringList{"jan@a.example|hasło"});
    EXPECT_EQ(Administer("SELECT COUNT(tresc) FROM com_mailer_queue WHERE objTable = 'osoby'"), "0");
}

} // namespace
