#include "crm/attachments/D_Dokumenty.h"

#include <QMimeData>

#include "crm/attachments/FR_Dokumenty.h"
#include "framework/editors/TEData.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "framework/props/TDRegOvra.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/forms/SafeLinks.h"
#include "printing/contractors/R_Kontrahent.h"
#include "shell/places/SysIds.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestDesktop.h"
#include "support/TTestMailServer.h"
#include "support/TTestRegister.h"
#include "support/Waits.h"

namespace {

const TDocumentLink Customer{"kontrah", "{20000000-0000-4000-8000-000000000002}"};

class TAttachments : public TTestRegister
{
protected:
    TAttachments(const QString &login = "biuro") : TTestRegister(login) {}
    ~TAttachments() override
    {
        ExpectBooksInOrder();
        SqlWork->ExecSQL("DELETE d, l FROM dokumenty d LEFT JOIN crm_usr_links l ON l.commisionGUID = d.GUID "
                         "WHERE d.GUID NOT LIKE '{E0000000%'");
    }

    static void Write(const QString &path, const QByteArray &content)
    {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.flush());
        static int later = 0;
        file.setFileTime(QDateTime::currentDateTime().addSecs(++later), QFile::FileModificationTime);
    }
    QString File(const QString &name, const QByteArray &content) const
    {
        Write(Folder.filePath(name), content);
        return Folder.filePath(name);
    }
    static QString Stored(const TSqlText &what)
    {
        return Ask("SELECT GROUP_CONCAT(" + what +
                   TSqlText(" ORDER BY idn SEPARATOR ' ') FROM dokumenty WHERE Klucz = ?", Customer.Key));
    }
    /// The shell of a card, as the place opens it.
    static void Open(TShlEDokumenty &card, const QString &key = {})
    {
        card.Context = Customer.AsContext();
        ASSERT_TRUE(card.OpenForKeyWithDetails(key.isEmpty() ? QVariant() : key, key.isEmpty() ? omNew : omEdit));
    }

    QTemporaryDir Folder;
    TTestDesktop Desktop;
};

TEST_F(TAttachments, FiftyMegabytesComeBackUnchangedAndListsLeaveThemOnTheServer)
{
    QByteArray bytes(50'000'000, 0);
    for (qsizetype at = 0; at < bytes.size(); ++at)
        bytes[at] = char(at * 7 + at / 251);
    TShlEDokumenty card;
    Open(card);
    Answer("ma wielkość 50,00 MB (limit 4 MB)", "OK");
    card.AddFiles({File("hala; oś 'A'.DWG", bytes), File("pusty.txt", {})});
    card.AddFiles({Folder.filePath("pusty.txt")});
    ASSERT_TRUE(card.ApplyChanges());
    EXPECT_EQ(Stored("URL, '/', LENGTH(dokument), (SELECT Ext FROM typy_bloba WHERE Idn = TypBloba)"),
              "hala__oś__A_.DWG/50000000.dwg pusty.txt/0.txt");
    EXPECT_TRUE(ReadDocumentContent(card.KeyValueAsString()) == bytes);

    const TSqlText sent =
        "SELECT VARIABLE_VALUE FROM information_schema.SESSION_STATUS WHERE VARIABLE_NAME = 'BYTES_SENT'";
    const qint64 before = Ask(sent).toLongLong();
    TShlDokumenty list;
    list.Reopen();
    EXPECT_TRUE(list.Locate("Rozmiar", 48829));
    Open(card, card.KeyValueAsString());
    EXPECT_LT(Ask(sent).toLongLong() - before, 100'000);
}

TEST_F(TAttachments, ATypedVersionStaysWhateverFileIsChosen)
{
    StoreDocument(Customer, DocumentOfFile(File("hala.txt", "pierwsza")));
    TShlEDokumenty card;
    Open(card);
    card.AddFiles({Folder.filePath("hala.txt")});
    EXPECT_EQ(card["Wersja"]->AsInteger(), 2);
    card.LoadFile(File("brama.txt", "inna"));
    EXPECT_EQ(card["Wersja"]->AsInteger(), 1);
    card["Wersja"]->SetValue(7);
    card.LoadFile(Folder.filePath("hala.txt"));
    EXPECT_EQ(card["Wersja"]->AsInteger(), 7);
    card.CancelChanges();
}

TEST_F(TAttachments, TheCardNeverLosesOrKeepsBytesBehindTheUsersBack)
{
    TShlEDokumenty card;
    Open(card);
    card.AddFiles({File("a.txt", "pierwszy"), File("b.txt", "drugi")});
    QFile::remove(Folder.filePath("b.txt"));
    EXPECT_THROW(card.ApplyChanges(), EError);
    EXPECT_EQ(Stored("Nazwa"), "");
    card.RemoveFile(Folder.filePath("b.txt"));
    ASSERT_TRUE(card.ApplyChanges());

    card.LoadFile(File("a.txt", "poprawiony"));
    ASSERT_TRUE(card.ApplyChanges());
    EXPECT_EQ(Stored("URL, '=', dokument"), "a.txt=poprawiony");

    // A file names the document, until somebody has named it himself.
    card.LoadFile(File("nowy.txt", "nowy"));
    EXPECT_EQ(card["Nazwa"]->AsString(), "nowy.txt");
    card.EditIfNeeded();
    card["Nazwa"]->SetValue("Umowa");
    card.LoadFile(Folder.filePath("a.txt"));
    EXPECT_EQ(card["Nazwa"]->AsString(), "Umowa");
    card.CancelChanges();

    card.EditIfNeeded();
    card["Link"]->SetValue(int(skFileLink));
    Answer("zostanie tylko łącze", "Nie");
    EXPECT_FALSE(card.ApplyChanges());
    EXPECT_EQ(Stored("dokument"), "poprawiony");

    Open(card, StoreDocument(Customer, DocumentOfText("Od: Jan\nDzień dobry")));
    card.EditIfNeeded();
    card["Tresc"]->SetValue("Od: Jan\nŻegnam");
    ASSERT_TRUE(card.ApplyChanges());
    EXPECT_EQ(Stored("Link, Nazwa, '=', CONVERT(dokument USING utf8mb4)"),
              "1a.txt=poprawiony 3Od: Jan=Od: Jan\nŻegnam");
}

TEST_F(TAttachments, ANoteThatAColleagueHasChangedIsOverwrittenOnlyKnowingly)
{
    const QString key = StoreDocument(Customer, DocumentOfText("Termin: maj"));
    TShlEDokumenty hers, mine;
    Open(hers, key);
    Open(mine, key);
    const auto write = [](TShlEDokumenty &card, const char *text) {
        card.EditIfNeeded();
        card["Tresc"]->SetValue(text);
    };
    write(hers, "Termin: czerwiec");
    ASSERT_TRUE(hers.ApplyChanges());
    write(mine, "Termin: lipiec");
    EXPECT_THROW(mine.ApplyChanges(), EUpdateConflict);
    EXPECT_EQ(Stored("dokument"), "Termin: czerwiec");
    mine.RefreshRecord(); // as the message says
    ASSERT_TRUE(mine.ApplyChanges());
    EXPECT_EQ(Stored("dokument"), "Termin: lipiec");
}

TEST_F(TAttachments, AnEditedFileIsTakenBackOnTheUsersWord)
{
    const QString key = StoreDocument(Customer, {.Name = "../../.oferta.txt", .Content = "1"});
    DDokumenty->OpenDocument(key, true);
    const QString copy = QUrl(Desktop.Opened.last()).toLocalFile();
    EXPECT_EQ(QFileInfo(copy).fileName(), "__.._.oferta.txt");
    TTestUser::TurnTo(Main);
    const auto change = [&](const QByteArray &content, const QString &way) {
        bool asked = false;
        Person.Expect([&](QDialog &question) {
            TTestUser::Key(question, Qt::Key_Return); // of somebody who typed while it came
            ASSERT_TRUE(question.isVisible());
            for (int line = way == u"Zastąp" ? 2 : 1; line > 0; --line)
                TTestUser::Key(question, Qt::Key_Down);
            TTestUser::Press(question, way == u"Anuluj" ? way : "OK");
            asked = true;
        });
        Write(copy, content);
        TTestUser::TurnTo(Main);
        EXPECT_SOON(asked);
        return Stored("Wersja, '=', dokument");
    };
    EXPECT_EQ(change("2", "Anuluj"), "1=1");
    EXPECT_EQ(change("3", "Zastąp"), "1=3");
    TShlDokumenty list;
    list.Context = Customer.AsContext();
    list.Reopen();
    EXPECT_EQ(change("4", "nowa"), "1=3 2=4");
    EXPECT_EQ(list["Wersja"]->AsInteger(), 2) << "the one to go on with";
    SqlWork->ExecSQL({"UPDATE dokumenty SET dokument = 'kolegi' WHERE Klucz = ? AND Wersja = 2", Customer.Key});
    EXPECT_EQ(change("5", "Zastąp"), "1=3 2=kolegi 3=5");
}

TEST_F(TAttachments, WhatIsSavedBesideACopyOutlivesTheProgram)
{
    IPrintStore *const store = PrintStore;
    QFileInfo copy;
    {
        TDDokumenty documents;
        documents.OpenDocument(StoreDocument(Customer, {.Name = "oferta.txt", .Content = "1"}), false);
        copy.setFile(QUrl(Desktop.Opened.last()).toLocalFile());
        Write(copy.dir().filePath("moja oferta.txt"), "2");
    }
    PrintStore = store;
    EXPECT_EQ(copy.dir().entryList(QDir::Files), QStringList{"moja oferta.txt"});
    copy.dir().removeRecursively();
}

TEST_F(TAttachments, ProgramsAreNeverOpened)
{
    const auto link = [](const QString &url) { return TNewDocument{.Name = "x", .Storage = skFileLink, .Url = url}; };
    QFile::link("/bin/ls", Folder.filePath("rysunek.pdf"));
    for (const TNewDocument &document :
         {link("/bin/ls"), link(Folder.filePath("rysunek.pdf")), link("steam://run/1"), link("smb://serwer/a.EXE"),
          TNewDocument{"a.desktop", "[Desktop Entry]\nExec=ls"}, TNewDocument{"opis.txt", "#!/bin/sh\nls"}})
        EXPECT_THROW(DDokumenty->OpenDocument(StoreDocument(Customer, document), false), EError)
            << qPrintable(document.Name + document.Url);
    EXPECT_TRUE(Desktop.Opened.isEmpty());
    DDokumenty->OpenDocument(StoreDocument(Customer, link("www.halmet.example")), false);
    EXPECT_EQ(Desktop.Opened.value(0), "http://www.halmet.example");
}

TEST_F(TAttachments, ADrawingDroppedOnACustomersCardIsHis)
{
    QMimeData drawing;
    drawing.setUrls({QUrl::fromLocalFile(File("rzut.pdf", "%PDF-1.4"))});
    QTimer hand;
    int step = 0;
    hand.callOnTimeout([&] {
        auto *const card = qobject_cast<TEData *>(QApplication::activeModalWidget());
        if (!card)
            return;
        if (step == 0) {
            TTestUser::Drop(*card, drawing), ++step;
        } else if (step == 1 && card->GetSysId() == siDokumenty) {
            TTestUser::TakePicture(*card);
            TTestUser::TurnTo(*card);
            ++step, TTestUser::Key(*card, Qt::Key_F10, Qt::ControlModifier);
        } else if (step == 2 && card->GetSysId() == siKontrahent) {
            card->close();
        }
    });
    hand.start(10);
    TPlaces::Place(siKontrahent)->ModifyItem(Customer.Key, omEdit);

    TFRDokumenty frame;
    frame.Activate(Customer);
    frame.show();
    TTestUser::TurnTo(frame);
    TTestUser::Key(frame, Qt::Key_Return);
    ASSERT_EQ(Desktop.Opened.size(), 1);
    EXPECT_EQ(DocumentOfFile(QUrl(Desktop.Opened[0]).toLocalFile()).Content, "%PDF-1.4");
    QMimeData note;
    note.setText(" Od: nie list");
    TTestUser::Drop(frame, note);
    EXPECT_SOON(Stored("Link") == u"1 2");
}

TEST_F(TAttachments, PrintoutsGoThroughTheServersQueue)
{
    const TTestMailServer smtp;
    smtp.AddSender("firma@brzezina.example");
    SettingsRegistry->WriteBool("SerwerMailSender", true);
    const auto restore = qScopeGuard([] { SettingsRegistry->WriteBool("SerwerMailSender", false); });
    EXPECT_TRUE(RKontrahentPresentRep->SendByMail("KontrahPresent_KUWH", Customer.Key));
    QList<QJsonObject> letters;
    EXPECT_SOON(!(letters += smtp.Take()).isEmpty());
    EXPECT_EQ(letters.value(0)["files"].toObject().value(Stored("Nazwa")).toString(), Stored("MD5(dokument)"));
    EXPECT_EQ(Stored("doc_status"), "-1");

    TShlKontrah all;
    all.Reopen();
    all.CheckAll();
    all.LocateKey(Customer.Key);
    Person.Expect([](QDialog &message) { TTestUser::Press(message, "OK"); }); // some have no address
    Person.Expect([](QDialog &letter) { TTestUser::Press(letter, "Anuluj"); });
    EXPECT_FALSE(RKontrahentPresentRep->PresentShell("KONTR_NALEPKI", &all, {}, {}, {}, pmMail));
    EXPECT_EQ(Stored("doc_status"), "-1") << "he gets nothing about others";

    TPresentRep_ExternalShell other;
    other.TableName = "TowrNg";
    other.KeyValue = "x";
    EXPECT_THROW(DDokumenty->SendServerMail(other, {File("a.pdf", "a")}), EError);

    EXPECT_TRUE(PublishForEmployees({"place", "odcinek"}, "ktoś", "1", "a.pdf"));
    Answer("Czy nadpisać?", "Tak");
    EXPECT_TRUE(PublishForEmployees({"place", "odcinek"}, "ktoś", "2", "a.pdf"));
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(Content) FROM e_doc_po p JOIN e_doc_ng n ON n.idn = p.idnNg"), "2");
    EXPECT_EQ(Ask("CALL erp_descr_tools('DESCR_SELECT_DESCR', 'x', 0, 0, '1', '', '1', '')"), "");
}

TEST_F(TAttachments, WhoHasAddedOneMayDeleteIt)
{
    ASSERT_LT(User->GetLevel(AttachmentsRight), rlDelete);
    const QString own = StoreDocument(Customer, {"moja", "1"}), other = StoreDocument(Customer, {"cudza", "1"});
    SqlWork->ExecSQL({"UPDATE dokumenty SET OsobaGUID = 'ktoś' WHERE GUID = ?", other});
    TShlDokumenty list;
    list.Context = Customer.AsContext();
    list.Reopen();
    for (const QString &key : {own, other}) {
        ASSERT_TRUE(list.LocateKey(key));
        EXPECT_EQ(list.May(daDelete), key == own);
        TShlEDokumenty card;
        Open(card, key);
        if (key != own) {
            EXPECT_THROW(card.GetDataSet()->Delete(), EError);
            continue;
        }
        card.Close();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        EXPECT_TRUE(TPlaces::Place(siDokumenty)->ModifyItem(key, omDelete)); // as the command does
    }
    EXPECT_EQ(Stored("Nazwa"), "cudza");
}

class TForemansAttachments : public TAttachments
{
protected:
    TForemansAttachments() : TAttachments("mistrz") {}
};

TEST_F(TAttachments, TheListOfAllBeginsWithTheLastDays)
{
    const QString recent = StoreDocument(Customer, {"nowa", "1"}), old = StoreDocument(Customer, {"dawna", "1"});
    SqlWork->ExecSQL({"UPDATE dokumenty SET aLocalTime = NOW() - INTERVAL 2 YEAR WHERE GUID = ?", old});
    TShlDokumenty all, customers;
    all.Reopen();
    EXPECT_TRUE(all.LocateKey(recent) && !all.LocateKey(old));
    all.GetFilters()->Filters.FindByField("aLocalTime")->Active = false;
    all.Reopen();
    EXPECT_TRUE(all.LocateKey(old));
    customers.Context = Customer.AsContext();
    customers.Reopen();
    EXPECT_TRUE(customers.LocateKey(old));
}

TEST_F(TForemansAttachments, HeFindsOnlyWhatIsMeantForHim)
{
    const TDocumentLink goods{"TowrNg", Ask("SELECT MIN(GUID) FROM TowrNg")};
    const QString open = StoreDocument(goods, {"atest", "1"}), closed = StoreDocument(goods, {"kalkulacja", "1"});
    StoreDocument({"place", "odcinek"}, {"odcinek", "1"});
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(poziom) FROM crm_usr_links JOIN dokumenty ON GUID = commisionGUID WHERE Tabela "
                  "= 'place'"),
              "0,1");
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = 'BIURO' WHERE commisionGUID = ?", closed});
    SqlWork->ExecSQL({"DELETE FROM crm_usr_links WHERE commisionGUID = ? AND poziom < 3", open});

    TShlDokumenty list;
    list.Reopen();
    EXPECT_EQ(list.GetDataSet()->RecordCount(), 1) << "nor the papers of contractors";
    EXPECT_THROW(ReadDocumentContent(closed), EError);
    EXPECT_THROW(ShowAttachments(Customer.Table, Customer.Key), EError);
    EXPECT_THROW(AttachFiles(Customer.Table, Customer.Key, {File("a.txt", "a")}), EError);
    DDokumenty->OpenDocument(open, true);
    EXPECT_FALSE(QFileInfo(QUrl(Desktop.Opened.last()).toLocalFile()).permission(QFile::WriteOwner));
}

} // namespace
