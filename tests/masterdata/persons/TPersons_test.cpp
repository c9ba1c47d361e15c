#include <QDropEvent>
#include <QMimeData>

#include "framework/data/SqlWork.h"
#include "framework/lists/TFDBChild.h"
#include "masterdata/contacts/FR_Email.h"
#include "masterdata/persons/C_EHR.h"
#include "masterdata/persons/C_HR.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/persons/PersonVCard.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"

namespace {

class TPersons : public TTestMasterdata
{
protected:
    using TTestMasterdata::TTestMasterdata;
    void TearDown() override { ExpectBooksInOrder(); }

    static QString KeyOf(const char *login)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM osoby WHERE idnuser = ? AND rodzaj = 1", login});
    }
    static QString Firm(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM kontrah WHERE Symbol = ?", symbol});
    }
    static QString Stored(const char *columns, const QVariant &key)
    {
        return SqlWork->GetStringValue("SELECT CONCAT_WS('|', " + TSqlText(columns) +
                                       TSqlText(") FROM osoby WHERE GUID = ?", key));
    }
    static void Open(TShellEHR &person, const char *login)
    {
        ASSERT_TRUE(person.OpenForKeyWithDetails(KeyOf(login), omEdit));
        person.EditIfNeeded();
    }
    static void OpenNew(TShellEHR &person, const char *surname)
    {
        ASSERT_TRUE(person.OpenForKeyWithDetails({}, omNew));
        person["Nazwisko"]->SetValue(surname);
    }
    void ExpectMessage(const QString &text)
    {
        Person.Expect([text](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << qPrintable(text);
            TTestUser::Press(dialog, "OK");
        });
    }
};

/// A clerk who may edit persons, but sees neither their personal data nor the hidden ones.
class TPersonsOfAClerk : public TPersons
{
protected:
    TPersonsOfAClerk() : TPersons((TakeRights(), "biuro")) {}

private:
    static void TakeRights()
    {
        TTestServer::Instance().Administer(
            "DELETE FROM uprawnienia WHERE miejsce = 'HR_SECURE_DATA_ACCESS' OR miejsce LIKE '%niewidocznych%'");
        TTestServer::Instance().Administer(
            "INSERT INTO uprawnienia (osobaguid, miejsce, poziom) SELECT 'ALL', miejsce, 0 FROM uprawnienia_dict "
            "WHERE miejsce = 'HR_SECURE_DATA_ACCESS' OR miejsce LIKE '%niewidocznych%'");
    }
};

TEST_F(TPersonsOfAClerk, TheWizardMakesAPersonForTheContractorShown)
{
    TTestMain main(AppCenter->Find(siHR)->NewWindow());
    TShellHR &list = TPlaces::Shell<TShellHR>(siHR);
    list.SetFilterText(Firm("HALMET"));
    Person.Expect([&](QDialog &wizard) {
        ExpectMessage("osoby o podobnym nazwisku");
        TTestUser::Press(wizard, "Następny >");
        EXPECT_FALSE(TTestUser::Sees(wizard, "Zakończ")) << "the surname is missing";
        TTestUser::Type(wizard, "nowak");
        TTestUser::Key(wizard, Qt::Key_Return);
        TTestUser::Type(wizard, "kuba");
        TTestUser::Press(wizard, "&Mężczyzna");
        TTestUser::Key(wizard, Qt::Key_I, Qt::AltModifier);
        TTestUser::Type(wizard, "kosma");
        TTestUser::Press(wizard, "Następny >");
        EXPECT_TRUE(TTestUser::Sees(wizard, "Znaleziono pozycji: 1"));
        EXPECT_FALSE(wizard.findChild<QTableView *>()->isEnabled()) << "a click there would say nothing";
        TTestUser::Key(wizard, Qt::Key_Return);
        TTestUser::Press(wizard, "Zakończ");
    });
    TTestCard::With(main, Qt::Key_N, [](TEData &card) { card.close(); });
    EXPECT_EQ(Stored("Nazwisko, Imiona, plec, kontrGUID", list.KeyValue()), "Nowak|Kosma|1|" + Firm("HALMET"));
}

TEST_F(TPersonsOfAClerk, TheWizardTakesAKnownPersonUnlessHeIsAnothers)
{
    const auto choose = [&](QDialog &wizard, const char *surname) {
        ExpectMessage("osoby o podobnym nazwisku");
        TTestUser::Type(wizard, surname);
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Wybieram osobę z listy");
    };
    const int before = SqlWork->GetIntegerValue("SELECT COUNT(*) FROM osoby");
    Person.Expect([&](QDialog &wizard) {
        choose(wizard, "Weiß");
        ExpectMessage("Osoba jest już przypisana do innego kontrahenta");
        TTestUser::Press(wizard, "Następny >");
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); }); // what was typed is lost
        TTestUser::Key(wizard, Qt::Key_Escape);
    });
    EXPECT_FALSE(TPlaces::Place(siHR)->ModifyItem({}, omNew, Firm("BIURKO")));

    Person.Expect([&](QDialog &wizard) {
        choose(wizard, "Jabło");
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Zakończ");
    });
    TTestCard::With([] { EXPECT_TRUE(TPlaces::Place(siHR)->ModifyItem({}, omNew, Firm("BIURKO"))); },
                    [](TEData &card) { card.close(); });
    EXPECT_EQ(GetPersonContractor(KeyOf("mjablonski")), Firm("BIURKO"));
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM osoby"), before);
}

TEST_F(TPersonsOfAClerk, PersonalDataAndHiddenPersonsStayOnTheServer)
{
    SqlWork->ExecSQL("UPDATE osoby SET niewidoczna_w_HR = 1 WHERE idnuser = 'kwrzos'");
    TShellEHR person;
    Open(person, "lsliwa");
    TClientDataSetBrowseShell &list = TPlaces::Shell(siHR), &skills = TPlaces::Shell(siUmiejetnosci);
    list.Reopen();
    skills.Reopen();
    EXPECT_FALSE(list.LocateKey(KeyOf("kwrzos")));
    TClientDataSetBrowseShell &workers = TPlaces::Shell(siPracownicy);
    workers.Reopen();
    const int shown = workers.GetDataSet()->RecordCount();
    SqlWork->ExecSQL({"UPDATE osoby SET niewidoczna_w_HR = 1 WHERE GUID = ?", workers.KeyValue()});
    workers.Reopen();
    EXPECT_EQ(workers.GetDataSet()->RecordCount(), shown - 1);
    for (const TClientDataSetBrowseShell *const shell : QList<TClientDataSetBrowseShell *>{&person, &list, &skills})
        for (const char *const field :
             {"NrPesel", "stawka_h", "AZAM_Adres", "AMEL_Adres", "DataUrodzenia", "NrPaszportu"})
            EXPECT_FALSE(shell->FindField(field)) << field;
    EXPECT_FALSE(WriteVCard(PersonToVCard(person)).contains("Ogrodowa"));

    person["Imie2"]->SetValue("Maria");
    ASSERT_TRUE(person.ApplyChanges());
    EXPECT_EQ(Stored("Imiona, NrPesel, AZAM_Ulica", KeyOf("lsliwa")), "Łukasz Maria|88053024871|ul. Ogrodowa");
}

TEST_F(TPersonsOfAClerk, ADroppedVCardBecomesANewPerson)
{
    TFormMerge *const window = AppCenter->Find(siHR)->NewWindow();
    TTestMain main(window);
    QMimeData data;
    data.setText("BEGIN:VCARD\nVERSION:3.0\nN:Gżegżółka;Żaneta\nEMAIL:zg@x.example\nBDAY:1990-01-01\nEND:VCARD");
    Person.Expect([](QDialog &ways) { TTestUser::Key(ways, Qt::Key_Return); });
    Person.Expect([](QDialog &wizard) {
        for (const char *const step : {"Następny >", "Następny >", "Zakończ"})
            TTestUser::Press(wizard, step);
    });
    bool shown = false;
    TTestCard::With(
        [&] {
            QDragEnterEvent enter({}, Qt::CopyAction, &data, {}, {});
            QDropEvent drop({}, Qt::CopyAction, &data, {}, {});
            QApplication::sendEvent(window, &enter);
            QApplication::sendEvent(window, &drop);
            EXPECT_TRUE(QTest::qWaitFor([&] { return shown; }, 30000));
        },
        [&](TEData &card) { shown = card.close(); });
    const TShellHR &list = TPlaces::Shell<TShellHR>(siHR);
    EXPECT_EQ(list["NazwiskoImie"]->AsString() + u' ' + list["mail1"]->AsString(), "Gżegżółka Żaneta zg@x.example");
}

TEST_F(TPersons, PeselAndDateOfBirthFollowAndCheckEachOther)
{
    TShellEHR person;
    OpenNew(person, "Peselski");
    person["DataUrodzenia"]->SetText("1.1.70");
    EXPECT_EQ(person["DataUrodzenia"]->AsDate(), QDate(1970, 1, 1));
    EXPECT_THROW(person["DataUrodzenia"]->SetText("1.1.2070"), EError);
    person["DataUrodzenia"]->SetValue(QDate(2005, 3, 12));
    EXPECT_EQ(person["NrPesel"]->AsString(), "052312");
    person["DataUrodzenia"]->Clear();
    EXPECT_THROW(person["NrPesel"]->SetText("84031213744"), EError);
    EXPECT_THROW(person["NrNIP"]->SetText("784"), EError);
    person["NrPesel"]->SetText("84031213743");
    EXPECT_EQ(person["DataUrodzenia"]->AsDate(), QDate(1984, 3, 12));
    ExpectMessage("Istnieje już osoba o takim numerze PESEL: Nowak Anna");
    EXPECT_FALSE(person.ApplyChanges());

    person.EditIfNeeded();
    person["plec"]->SetValue(0);
    person["NrPesel"]->SetText("44051401359");
    EXPECT_EQ(person["plec"]->AsInteger(), 1) << "Kuba is a man";
    EXPECT_THROW(person.ApplyChanges(), EError) << "another date of birth";
    person.EditIfNeeded();
    person["DataUrodzenia"]->SetValue(QDate(1944, 5, 14));
    EXPECT_TRUE(person.ApplyChanges());
}

TEST_F(TPersons, NobodyIsCalledByTheLoginOfAnother)
{
    TTestCard::With([] { TPlaces::Place(siHR)->ModifyItem(KeyOf("jklon"), omEdit); },
                    [this](TEData &card) {
                        TTestCard::Enter(card, "idnuser", "mistrz");
                        ExpectMessage("NIK „mistrz” to login innej osoby");
                        TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
                        WaitForErrors();
                        QTest::keyClicks(card.focusWidget(), "kontakt21"); // the nickname of somebody without a login
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM osoby WHERE idnuser = 'kontakt21'"), 2);
}

TEST_F(TPersons, TheLogTellsThatPersonalDataChangedButNotHow)
{
    TTestCard::With([] { TPlaces::Place(siHR)->ModifyItem(KeyOf("swrona"), omEdit); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "stawka_h", "47,11");
                        TTestCard::Enter(card, "AZAM_Miejscowosc", "Gdańsk");
                        TTestUser::Key(card, Qt::Key_Tab);
                        TTestCard::Enter(card, "AZAM_KodPocztowy", "80001");
                        TTestCard::Enter(card, "NrSeriaDowoduOsobistego", "abc123456");
                        TTestCard::Enter(card, "nazwa_dzialu", "Malarnia");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(
        Stored("AZAM_Adres, NrSeriaDowoduOsobistego, (SELECT nazwa FROM wojewodztwa WHERE idn = AZAM_Wojewodztwo)",
               KeyOf("swrona")),
        "ul. Ogrodowa 15, 80-001 Gdańsk|ABC123456|pomorskie");
    const QString log =
        SqlWork->GetStringValue({"SELECT GROUP_CONCAT(info) FROM log WHERE guidlink = ?", KeyOf("swrona")});
    EXPECT_TRUE(log.contains("Malarnia") && log.contains("stawka_h=")) << qPrintable(log);
    EXPECT_FALSE(log.contains("47,11") || log.contains("80-001") || log.contains("ABC123456")) << qPrintable(log);
}

TEST_F(TPersons, AVCardChangesOnlyWhatItGives)
{
    TShellEHR person;
    Open(person, "mistrz");
    person["uwagi_poufne"]->SetValue("Odbiory");
    VCardToPerson(*ReadVCard("BEGIN:VCARD\nN:Wójcik;Piotr\nNICKNAME:inny\nTITLE:Kierownik\nTEL;CELL:998 001 003\n"
                             "EMAIL:pw@x.example\nEND:VCARD"),
                  person);
    ASSERT_TRUE(person.ApplyChanges());
    const QVariant key = person.KeyValue();
    EXPECT_EQ(Stored("idnuser, stanowisko, uwagi_poufne, DataUrodzenia, AZAM_Ulica, plec", key),
              "mistrz|Kierownik|Odbiory|1975-11-02|ul. Ogrodowa|1");
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM kontakty WHERE osobaGUID = ?", key}), 3);

    TShellEHR copy;
    OpenNew(copy, "?");
    VCardToPerson(*ReadVCard(WriteVCard(PersonToVCard(person))), copy);
    copy["idnuser"]->SetValue("kopia");
    ASSERT_TRUE(copy.ApplyChanges());
    const char *const columns =
        "Nazwisko, Imiona, plec, DataUrodzenia, AZAM_Adres, AZAM_NrDomu, AZAM_Kraj, AZAM_Wojewodztwo";
    EXPECT_EQ(Stored(columns, copy.KeyValue()), Stored(columns, key));

    SqlWork->ExecSQL("UPDATE kontakty SET nieaktywny = 1 WHERE adres = 'pw@x.example'");
    TShellEHR later;
    Open(later, "mistrz");
    EXPECT_FALSE(WriteVCard(PersonToVCard(later)).contains("pw@x.example")) << "what is out of use is not handed on";
}

TEST_F(TPersons, AVCardTellsTheSexOrTheFirstNameDoes)
{
    for (const auto &[card, sex] :
         {std::pair("N:Lis;Piotr", 1), {"N:Lis;Anna", 0}, {"N:Lis;Kim\nGENDER:F", 0}, {"GENDER:M\nN:Lis;Kuba", 1}}) {
        TShellEHR person;
        OpenNew(person, "?");
        VCardToPerson(*ReadVCard(QByteArray("BEGIN:VCARD\nVERSION:4.0\n") + card + "\nEND:VCARD"), person);
        EXPECT_EQ(person["plec"]->AsInteger(), sex) << card;
    }
    // Of somebody who is there already, only together with another name.
    TShellEHR person;
    OpenNew(person, "Lis");
    ASSERT_TRUE(person.ApplyChanges());
    for (const char *const name : {"Piotr", "Kuba"}) {
        person.EditIfNeeded();
        VCardToPerson(*ReadVCard(QByteArray("BEGIN:VCARD\nN:Lis;") + name + "\nEND:VCARD"), person);
        EXPECT_EQ(person["plec"]->AsInteger(), int(QString(name) == "Piotr")) << name;
    }
    person["plec"]->SetValue(1);
    VCardToPerson(*ReadVCard("BEGIN:VCARD\nN:Lis;Kosma\nEND:VCARD"), person);
    EXPECT_EQ(person["plec"]->AsInteger(), 1) << "as somebody has said";
}

TEST_F(TPersons, ContactsGoOnlyWithADeletionThatIsApplied)
{
    TShellEHR person;
    OpenNew(person, "Ulotny");
    VCardToPerson({.Contacts = {{TVCardContact::Mail, "u@x.example"}}}, person);
    ASSERT_TRUE(person.ApplyChanges());
    const TSqlText contacts("SELECT COUNT(*) FROM kontakty WHERE osobaGUID = ?", person.KeyValue());
    person.GetDataSet()->Delete();
    person.CancelChanges();
    EXPECT_EQ(SqlWork->GetIntegerValue(contacts), 1);
    person.GetDataSet()->Delete();
    ASSERT_TRUE(person.ApplyChanges());
    EXPECT_EQ(SqlWork->GetIntegerValue(contacts), 0);
}

TEST_F(TPersons, BusinessContactsFollowHimToAnotherContractor)
{
    TShellEHR person;
    person.Context = Firm("HALMET");
    OpenNew(person, "Wędrowny");
    ASSERT_TRUE(person.ApplyChanges());
    const QString key = person.KeyValueAsString();
    SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, osobaGUID, kontrGUID, typ_medium, adres) "
                      "VALUES ('W1', ?, ?, 2, '+48601234567'), ('W2', ?, '', 3, 'dom@w.example')",
                      key, Firm("HALMET"), key});
    ASSERT_TRUE(person.OpenForKeyWithDetails(key, omEdit));
    person.Interactive = true;
    person.EditIfNeeded();
    person["kontrGUID"]->SetValue(Firm("WIELBUD"));
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    ASSERT_TRUE(person.ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT GROUP_CONCAT(kontrGUID ORDER BY GUID) FROM kontakty WHERE osobaGUID = ?", key}),
              Firm("WIELBUD") + ',');
    ASSERT_TRUE(person.Kontakty.LocateKey("W1"));
    EXPECT_EQ(person.Kontakty["kontrGUID"]->AsString(), Firm("WIELBUD")) << "the open card knows it too";
}

TEST_F(TPersonsOfAClerk, MailGoesToThoseWhoAreThereAndInSight)
{
    const QString firm = Firm("WIELBUD");
    SqlWork->ExecSQL({"INSERT INTO osoby (GUID, Nazwisko, kontrGUID, deleted, niewidoczna_w_HR) "
                      "VALUES ('M1', 'Obecna', ?, 0, 0), ('M2', 'Usunięta', ?, 1, 0), ('M3', 'Ukryta', ?, 0, 1)",
                      firm, firm, firm});
    SqlWork->ExecSQL("INSERT INTO kontakty (GUID, osobaGUID, kontrGUID, typ_medium, adres) "
                     "SELECT GUID, GUID, kontrGUID, 3, CONCAT(GUID, '@praca') FROM osoby WHERE GUID LIKE 'M_' "
                     "UNION ALL SELECT 'M4', 'M1', '', 3, 'M1@dom'");
    for (const char *const person : {"M1", "M2", "M3"})
        AddPersonToGroups(person, 1);
    const auto texts = [](const TEmailAddresses &choice) {
        QStringList lines;
        for (const TEmailAddress &address : choice)
            if (address.Email.startsWith('M'))
                lines += address.Name + ' ' + address.Email;
        return lines.join(", ");
    };
    EXPECT_EQ(texts(ReadEmailAddresses(firm)), "Obecna M1@praca");
}

TEST_F(TPersons, MeasuresAndLeavesAreSavedWithHim)
{
    TShellEHR person;
    Open(person, "lsliwa");
    for (const auto &[feature, value] : {std::pair(413, "183"), {414, "10'4"}, {415, ""}}) {
        ASSERT_TRUE(person.Measures->LocateKey(feature));
        person.Measures->EditIfNeeded();
        (*person.Measures)["Opis"]->SetValue(value);
    }
    const QDate day = SqlWork->GetValue("SELECT MAX(UrlopDo) FROM plan_urlopow").toDate();
    person.Leaves->Append();
    (*person.Leaves)["UrlopOd"]->SetValue(day);
    EXPECT_THROW((*person.Leaves)["UrlopDo"]->SetValue(day.addDays(-5)), EDatabaseError);
    ExpectMessage("Zachodzi kolizja między terminami urlopów pracownika");
    (*person.Leaves)["UrlopDo"]->SetValue(day);
    for (const int ahead : {0, 100, 200, 300}) {
        const QDate from = QDate::currentDate().addDays(ahead), to = from.addDays(14);
        person.Leaves->Append();
        (*person.Leaves)["UrlopOd"]->SetText(from.toString("d.M"));
        (*person.Leaves)["UrlopDo"]->SetText(to.toString("d.M"));
        EXPECT_EQ((*person.Leaves)["UrlopOd"]->AsDate(), from);
        EXPECT_EQ((*person.Leaves)["UrlopDo"]->AsDate(), to);
        EXPECT_THROW((*person.Leaves)["UrlopDo"]->SetText(from.addDays(-9).toString("d.M")), EDatabaseError);
        person.Leaves->CancelIfEditing();
    }
    person.Leaves->Append();
    (*person.Leaves)["UrlopOd"]->SetText("28.12");
    EXPECT_EQ((*person.Leaves)["UrlopOd"]->AsDate(), QDate(QDate::currentDate().year(), 12, 28)) << "also in January";
    person.Leaves->CancelIfEditing();
    ASSERT_TRUE(person.ApplyChanges());
    EXPECT_EQ(person.GetChangeCount(), 0);
    EXPECT_EQ(AnthropometricSummary(KeyOf("lsliwa")),
              "Wzrost              : 183       Obwód klatki piersio: 10'4      ");
    EXPECT_TRUE(LeaveOverlapsSubstitutes(KeyOf("piskra"), day, day));
    EXPECT_FALSE(LeaveOverlapsSubstitutes(KeyOf("piskra"), day.addDays(1), day.addDays(9)));
}

TEST_F(TPersons, AContractorGetsOneRepresentativeWhoBearsHisSymbol)
{
    const QString firm = Firm("GAZTECH"), key = CreateRepresentative(firm);
    EXPECT_EQ(Stored("idnuser, Nazwisko, reprezentant", key), "GAZTECH|Osoba reprezent.\"GAZTECH\"|1");
    EXPECT_EQ(CreateRepresentative(firm), "");
    EXPECT_EQ(CreateRepresentative("nie ma takiego"), "");
    EXPECT_EQ(GetPersonInfo(key)->ContractorSymbol, "GAZTECH");

    TClientDataSetBrowseShell &contractors = TPlaces::Shell(siKontrahent);
    contractors.Reopen();
    ASSERT_TRUE(contractors.LocateKey(firm));
    TShellKontrahHR his(&contractors);
    his.Reopen();
    EXPECT_EQ(his.KeyValue(), key);
    SqlWork->ExecSQL({"DELETE FROM kontakty WHERE kontrGUID = ?", firm});
    SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, osobaGUID, kontrGUID, typ_medium, adres) "
                      "VALUES ('K1', ?, ?, 3, 'jej@gaztech.example')",
                      key, firm});
    const TSqlText address("SELECT _Mail_Address_Of(?, TRUE)", firm);
    EXPECT_EQ(SqlWork->GetStringValue(address), "jej@gaztech.example");
    EXPECT_TRUE(his.UnlinkFromContractor(key));
    EXPECT_EQ(SqlWork->GetStringValue(address), "") << "the company's invoices are none of her business any more";
    SqlWork->ExecSQL({"UPDATE osoby SET kontrGUID = ? WHERE GUID = ?", firm, key});
    SqlWork->ExecSQL("UPDATE kontakty SET nieaktywny = 0 WHERE GUID = 'K1'");
    TShellEHR card;
    card.OpenForKey(key, omEdit);
    card.EditIfNeeded();
    card["kontrGUID"]->SetValue("");
    EXPECT_TRUE(card.ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue(address), "") << "her card says so, too";
    his.Reopen();
    EXPECT_FALSE(his.HasRecords());
    ExpectMessage("Ta osoba jest pracownikiem bądź aktywnym użytkownikiem systemu.");
    EXPECT_FALSE(his.SetDeletedFlag(KeyOf("rkowal"), true));
}

} // namespace
