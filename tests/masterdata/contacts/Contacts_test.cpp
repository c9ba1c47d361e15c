#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "masterdata/contacts/C_DetalPim.h"
#include "masterdata/contacts/C_SerialMail.h"
#include "masterdata/contacts/C_TelList.h"
#include "masterdata/contacts/E_ShowPhoneNumber.h"
#include "masterdata/contacts/FR_Email.h"
#include "masterdata/contacts/FR_PimAdr.h"
#include "platform/data/TDataSetProvider.h"
#include "support/TTestBooks.h"
#include "support/TTestDesktop.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"
#include "support/Waits.h"

namespace {

/// As much of a card's shell as contacts need.
struct TCardWithContacts : TDBAppShellModify
{
    explicit TCardWithContacts(const QVariant &key, const char *table = "kontrah", const char *link = "kontrGUID")
        : Kontakty(this, link)
    {
        SetupShell(kmRecord, "K", "GUID");
        DefaultSQL = "SELECT K.* FROM " + TSqlText::Name(table) + " K";
        OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
        OpenForKeyWithDetails(key, omEdit);
    }
    void Add(TMedium medium, const QString &address)
    {
        Kontakty.Append();
        Kontakty.GetDataSet()->SetFieldValues("typ_medium;adres", QVariantList{int(medium), address});
        Kontakty.Post();
    }
    void Change(const QString &address, const QString &field, const QVariant &value)
    {
        ASSERT_TRUE(Kontakty.Locate("adres", address));
        Kontakty.EditIfNeeded();
        Kontakty[field]->SetValue(value);
        Kontakty.Post();
    }

    TShellEPimExt Kontakty;
};

class TContacts : public TTestMasterdata
{
protected:
    TContacts() : TTestMasterdata("biuro") {}

    static QString NewFirm()
    {
        const QString key = QUuid::createUuid().toString();
        SqlWork->ExecSQL({"INSERT INTO kontrah (GUID, platnikGUID, Symbol, nazwa) VALUES (?, ?, ?, 'Tartak')", key, key,
                          key.mid(1, 8)});
        SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, kontrGUID, adres) VALUES (UUID(), ?, '+48581234567w12')", key});
        return key;
    }
    static QString Stored(const QString &firm)
    {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(adres, ':', opis ORDER BY adres SEPARATOR ' ') FROM kontakty WHERE kontrGUID = ?",
             firm});
    }

    TTestDesktop Desktop;
};

TEST_F(TContacts, NumbersAreStoredInOneFormAndShownAlikeByProgramAndServer)
{
    const std::tuple<const char *, TMedium, const char *, const char *> cases[]{
        {"+48 601 234 567", mdKomorka, "+48601234567", "+48 601 234 567"},
        {"(058) 123-45-67 w. 25", mdTelefon, "+48581234567w25", "+48 58 123 45 67 wew.25"},
        {"(0-22) 654 32 10 wew. 1234", mdFaks, "+48226543210w1234", "+48 22 654 32 10 wew.1234"},
        {"0048 22 123 45 67#7", mdTelefon, "+48221234567w7", "+48 22 123 45 67 wew.7"},
        {"1234567", mdTelefon, "+48991234567", "+48 99 123 45 67"}, // the company's own area
        {"+49 (0)30 12345678", mdTelefon, "+493012345678", "+49 30 123 45 678"},
        {"112", mdTelefon, "112", "112"},
        {"#12", mdTelefon, "#12", "#12"},
        {"123 45 67 lub 765 43 21", mdTelefon, "123 45 67 lub 765 43 21", "123 45 67 lub 765 43 21"},
        {"601234567", mdEmail, "601234567", "601234567"},
    };
    for (const auto &[typed, medium, stored, shown] : cases) {
        EXPECT_EQ(StoredAddress(typed, medium), stored);
        EXPECT_EQ(StoredAddress(shown, medium), stored);
        EXPECT_EQ(ShownAddress(stored, medium), shown);
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT PIM_PhoneNumber('FMT1', ?, ?)", stored, int(medium)}), shown);
    }
}

TEST_F(TContacts, TwoCardsAreOpenAndOnlyTheSavedOneLeavesATrace)
{
    const QString first = NewFirm(), second = NewFirm();
    TCardWithContacts saved(first), cancelled(second);
    saved.Add(mdEmail, "a@b.example");
    saved.Add(mdFaks, "");
    saved.Kontakty.Append();
    saved.Kontakty["opis"]->SetValue("biuro");
    EXPECT_THROW(saved.ApplyChanges(), EDatabaseError); // without a number
    saved.Kontakty.Delete();
    EXPECT_THROW(saved.Add(mdEmail, "biuro.b.example"), EDatabaseError);
    saved.CancelIfEditing();
    EXPECT_THROW(saved.Add(mdTelefon, "Faks"), EDatabaseError) << "typed in another column";
    try {
        saved.CancelIfEditing();
        saved.Add(mdTelefon, "jan@b.example");
        ADD_FAILURE();
    } catch (const EDatabaseError &refusal) {
        EXPECT_EQ(refusal.Field, "adres") << "the column that the card shows";
    }
    saved.Kontakty.Delete();
    saved.Change("+48581234567w12", "ex_Numer_Ext", "3");
    cancelled.Add(mdEmail, "c@d.example");
    ASSERT_TRUE(saved.ApplyChanges());
    cancelled.RefreshRecord();
    EXPECT_EQ(cancelled.Kontakty.GetDataSet()->RecordCount(), 2);
    cancelled.CancelChanges();
    EXPECT_EQ(Stored(first), "+48581234567w3: a@b.example:");
    EXPECT_EQ(Stored(second), "+48581234567w12:");

    saved.Change("a@b.example", "opis", "biuro");
    saved.EditIfNeeded();
    saved["nazwa"]->SetValue("Tartak i stolarnia"); // which the deleted contact shows, too
    ASSERT_TRUE(saved.Kontakty.Locate("typ_medium", 0) && saved.Kontakty.Delete());
    ASSERT_TRUE(saved.ApplyChanges());
    EXPECT_EQ(Stored(first), "a@b.example:biuro");
    ExpectBooksInOrder();
}

TEST_F(TContacts, AColleaguesWorkIsNotOverwrittenAndTheWholeSaveIsUndone)
{
    const QString firm = NewFirm();
    TCardWithContacts mine(firm), his(firm);
    his.Change("+48581234567w12", "opis", "jego");
    his.Add(mdEmail, "jego@b.example");
    ASSERT_TRUE(his.ApplyChanges());
    mine.EditIfNeeded();
    mine["nazwa"]->SetValue("Stolarnia");
    mine.Change("+48581234567w12", "opis", "mój");
    EXPECT_THROW(mine.ApplyChanges(), EUpdateConflict);
    EXPECT_EQ(mine.Kontakty.OwnerName(), "Tartak");
    mine.RefreshRecord();
    ASSERT_TRUE(mine.ApplyChanges());
    EXPECT_EQ(Stored(firm), "+48581234567w12:mój jego@b.example:");
}

TEST_F(TContacts, APersonsOwnContactsAreNotHisEmployers)
{
    const QString firm = NewFirm(), next = NewFirm();
    const QString person = SqlWork->GetStringValue("SELECT GUID FROM osoby WHERE idnuser = 'gosc'");
    SqlWork->ExecSQL({"UPDATE osoby SET kontrGUID = ? WHERE GUID = ?", firm, person});
    TCardWithContacts card(person, "osoby", "osobaGUID");
    card.Add(mdEmail, "praca@b.example");
    card.Add(mdEmail, "dom@b.example");
    card.Change("dom@b.example", "RecordMode", "OO");
    ASSERT_TRUE(card.ApplyChanges());
    EXPECT_EQ(Stored(firm), "+48581234567w12: praca@b.example:");

    TCardWithContacts employer(firm);
    EXPECT_EQ(employer.Kontakty.GetDataSet()->RecordCount(), 1);
    TShellDetalPim holders(&employer, "kontrGUID");
    holders.Reopen();
    EXPECT_EQ(holders.Addresses("A_Tel"), QStringList{"+48 58 123 45 67 wew.12"});
    holders.Next();
    EXPECT_EQ(holders.Addresses("A_Tel") + holders.Addresses("A_Email"), QStringList{"praca@b.example"});
}

TEST_F(TContacts, TheListOfPersonsHasTheirNewAddresses)
{
    TClientDataSetBrowseShell &list = TPlaces::Shell(siHR);
    list.Reopen();
    ASSERT_TRUE(list.Locate("idnuser", "gosc"));
    const QString person = list.KeyValueAsString(), before = list["mail1"]->AsString();
    TShellEPimExt own(okOsoba, person);
    ASSERT_TRUE(own.OpenForKey({}, omEdit));
    own.Append();
    own.GetDataSet()->SetFieldValues("typ_medium;adres", QVariantList{int(mdEmail), "a@b.example"});
    ASSERT_TRUE(own.ApplyChanges());
    EXPECT_EQ(list["mail1"]->AsString(), before + ", a@b.example");

    TCardWithContacts colleagues(person, "osoby", "osobaGUID");
    colleagues.Add(mdEmail, "c@d.example");
    ASSERT_TRUE(colleagues.ApplyChanges());
    list.ReopenKeepPosition(); // F5
    EXPECT_EQ(list["mail1"]->AsString(), before + ", a@b.example, c@d.example");
}

TEST_F(TContacts, TheServerShowsAndDeletesSingleContacts)
{
    const QString firm = NewFirm();
    const auto view = SqlWork->OpenClientDataSet({"CALL PIM_E_Tool('FR_VIEW', 'K', ?)", firm});
    EXPECT_EQ(view->FieldValues("ex_Numer_Clear;ex_Numer_CC_Opis;ex_media_TAB").toStringList().join('|'),
              "48581234567|Polska|PHONE");
    SqlWork->ExecSQL({"CALL PIM_E_Tool('DELETE', '', ?)", view->FieldValues("GUID")});
    EXPECT_EQ(Stored(firm), "");
    EXPECT_EQ(
        SqlWork->OpenClientDataSet("CALL PIM_E_Tool('SELECT_COUNTRY_CODES', '1', '')")->Lookup("Code", "PL", "Prefix"),
        "48");
}

TEST_F(TContacts, TheEditorAddsAContactLikeAnExampleByKeyboard)
{
    const QString firm = NewFirm();
    Person.Expect([&](QDialog &editor) {
        EXPECT_TRUE(TTestUser::Sees(editor, "Kontakty firmowe  -  Tartak"));
        Person.Expect([](QDialog &list) {
            for (int row = 0; row < 4; ++row)
                TTestUser::Key(list, Qt::Key_Down);
            TTestUser::Key(list, Qt::Key_Return);
        });
        TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
        TTestUser::TurnTo(editor);
        ExpectTold(Person, "Podaj numer lub adres");
        TTestUser::Press(editor, "OK");
        WaitForErrors();
        TTestUser::TurnTo(editor);
        TTestUser::Type(editor, "fv@b.example");
        TTestUser::TakePicture(editor);
        TTestUser::Press(editor, "OK");
    });
    EXPECT_TRUE(TPlaces::Place(siKontakty)->Browse(firm));
    EXPECT_EQ(Stored(firm), "+48581234567w12: fv@b.example:e-faktura");
}

TEST_F(TContacts, OnlyWebPagesAreOpenedAsSuch)
{
    for (const char *const address : {"www.a.example", "https://a.example/x?y=1", "a.example:8080"})
        OpenWebAddress(address);
    for (const char *const address : {"file:///bin/sh", "/bin/sh", "javascript:alert(1)", "ftp://a.example"})
        EXPECT_THROW(OpenWebAddress(address), EError) << address;
    EXPECT_EQ(Desktop.Opened.join(' '), "http://www.a.example https://a.example/x?y=1 http://a.example:8080");
}

TEST_F(TContacts, ANumberIsShownAndDialled)
{
    Person.Expect([](QDialog &dialog) {
        TTestUser::Press(dialog, "Zadzwoń");
        TTestUser::Press(dialog, "Przejdź do karty kontrah.");
    });
    EXPECT_EQ(ShowPhoneNumberDialog(NewFirm(), "+48 58 123 45 67 wew.12", "Tartak"), pdContractor);
    EXPECT_EQ(Desktop.Opened, QStringList{"tel:+48581234567"});
}

TEST_F(TContacts, TheLastFiveContactsAreRemembered)
{
    TTelList list;
    list.AddLines("Biuro=(0-22) 654 32 10\r\nbez znaku\r\n2Szef=601234567\r\nstrona www=a.example/?b=c\r\n"
                  "E-mail=a@b.example\r\nA=111\r\nB=222");
    for (const int entry : {0, 1, 2, 1, 3, 4, 5})
        TelActivateEntry(list[entry]);
    EXPECT_EQ(Desktop.Opened.first(5).join(' '),
              "tel:+48226543210 tel:+48601234567 http://a.example/?b=c tel:+48601234567 mailto:a@b.example");
    ASSERT_EQ(TelHistory().size(), 5);
    EXPECT_EQ(TelHistory().first().Caption(), "Szef: 601234567");
}

TEST_F(TContacts, ASerialMailIsEncodedAndNotedBehindTheWholeRemarks)
{
    const QString silent = NewFirm(), wordy = NewFirm(), remarks(300, 'x');
    SqlWork->ExecSQL(
        {"UPDATE kontrah SET uwagi = IF(GUID = ?, ?, NULL) WHERE GUID IN (?, ?)", wordy, remarks, wordy, silent});
    const auto list = SqlWork->OpenClientDataSet(
        {"SELECT 1 AS checked, 'a&b@c.example' AS adres, ? AS GUID UNION ALL SELECT 1, 'd@e.example', ? "
         "UNION ALL SELECT 0, 'nie@e.example', ''",
         silent, wordy});
    ASSERT_TRUE(SendSerialMail("Ceny & rabaty", "ż?", list.get(), smSend));
    EXPECT_EQ(Desktop.Opened,
              QStringList{"mailto:?bcc=a%26b@c.example,d@e.example&Subject=Ceny%20%26%20rabaty&Body=%C5%BC%3F"});
    const auto noted = [](const QString &firm) {
        return SqlWork->GetStringValue({"SELECT uwagi FROM kontrah WHERE GUID = ?", firm}).section(':', 0, 0);
    };
    EXPECT_EQ(noted(silent), "Wysłano e-mail dnia");
    EXPECT_EQ(noted(wordy), remarks + "\nWysłano e-mail dnia");
}

TEST_F(TContacts, AddressesAreFoundTickedAndAdded)
{
    const QString firm = NewFirm();
    TEmailAddresses addresses{
        {"biuro@b.example", "Adres firmowy", "E-mail", TEmailAddress::Company, firm, "", "Tartak"},
        {"jan@b.example", "Żak Jan", "", TEmailAddress::Business, firm, "J", "Tartak"},
        {"jan2@b.example", "Żak Jan", "", TEmailAddress::Business, firm, "J", "Tartak"}};
    // A name has blanks, and a message goes to whom people see.
    TEmailAddresses others = addresses;
    others[0].Checked = true;
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "żak ja");
        EXPECT_EQ(dialog.findChild<TGridList *>()->DataSet()->RecordCount(), 1);
        TTestUser::Press(dialog, "OK");
    });
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tylko widoczne"); });
    ASSERT_TRUE(ChooseEmailAddresses(others, "Wybierz konto e-mail", firm));
    EXPECT_EQ(CheckedEmails(others), QStringList{"jan@b.example"});

    Person.Expect([](QDialog &dialog) {
        EXPECT_EQ(dialog.findChild<TGridList *>()->DataSet()->RecordCount(), 2);
        TTestUser::Type(dialog, "jan");
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Key(dialog, Qt::Key_N, Qt::ControlModifier);
        TTestUser::TakePicture(dialog);
        TTestUser::Press(dialog, "OK");
    });
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "o'neil@b.example");
        TTestUser::Press(dialog, "OK");
    });
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    ASSERT_TRUE(ChooseEmailAddresses(addresses, "Wybierz konto e-mail", firm));
    EXPECT_EQ(CheckedEmails(addresses).join(' '), "jan@b.example o'neil@b.example");
    EXPECT_EQ(Stored(firm), "+48581234567w12: o'neil@b.example:E-mail");
}

} // namespace
