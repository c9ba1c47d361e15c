#include <QTemporaryDir>
#include <QVariantList>

#include "TestShells.h"
#include "platform/data/TDataSetProvider.h"

namespace {

struct TDBAppShellModify : TShellTest
{
    void SetUp() override
    {
        TShellTest::SetUp();
        Colleague.Execute("REPLACE INTO kontrah (GUID, Symbol, nazwa, kredyt) VALUES ('{EDIT}', 'EDIT', 'Firma', 100)");
        Colleague.Execute("DELETE FROM kontakty WHERE kontrGUID = '{EDIT}'");
        Colleague.Execute("INSERT INTO kontakty (GUID, kontrGUID, adres) VALUES ('{EDIT1}', '{EDIT}', '+48111')");
    }
    /// What the colleague sees.
    QString Stored(const char *expression) const
    {
        return ::SqlWork->GetStringValue(TSqlText(QString("SELECT %1 FROM kontrah K LEFT JOIN kontakty T "
                                                          "ON T.kontrGUID = K.GUID WHERE K.GUID = '{EDIT}'")
                                                      .arg(expression)));
    }
    QString Refusal()
    {
        try {
            Contractor.ApplyChanges();
        } catch (const EDatabaseError &error) {
            return error.Message();
        }
        return {};
    }

    TContractorEditor Contractor;
    TContactsEditor Contacts{Contractor};
};

TEST_F(TDBAppShellModify, ARecordIsSavedWithItsDetails)
{
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    EXPECT_EQ(Contacts.GetDataSet()->RecordCount(), 1);
    Contractor.EditIfNeeded();
    Contractor["kredyt"]->SetValue(5000);
    Contacts.Append();
    Contacts["adres"]->SetValue("+48222");
    EXPECT_TRUE(Contractor.ApplyChanges());
    EXPECT_TRUE(Contacts.LastApplyOK());
    EXPECT_EQ(Stored("CONCAT_WS(' ', ROUND(kredyt), GROUP_CONCAT(T.adres ORDER BY T.adres))"), "5000 +48111,+48222");

    EXPECT_TRUE(Contractor.DuplicateRecord());
    EXPECT_EQ(Contractor["nazwa"]->AsString(), "Firma");
    EXPECT_NE(Contractor.KeyValue(), "{EDIT}");
    Contractor.CancelChanges();
    EXPECT_EQ(Contractor.GetChangeCount(), 0);
}

TEST_F(TDBAppShellModify, ATypedKeyBringsTheFieldsOfItsRecord)
{
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    const TSetFieldsFromServer fromTable{
        .TableName = "kontrah", .KeyField = "GUID", .SourceFields = "nazwa;idn", .TargetFields = "opis;priorytet"};
    TSetFieldsFromServer fromQuery = fromTable;
    fromQuery.SQL = "SELECT GUID, nazwa, 3 AS idn FROM kontrah ORDER BY GUID";
    for (const auto &lookup : {fromTable, fromQuery}) {
        Contacts.SetLookupDefinition("kontrGUID", lookup);
        Contacts.Append();
        Contacts.ApplyServerLookup(*Contacts["kontrGUID"]);
        EXPECT_EQ(Contacts["opis"]->AsString(), "Firma");
        Contacts["kontrGUID"]->SetValue("{nie ma}");
        Contacts.ApplyServerLookup(*Contacts["kontrGUID"]);
        EXPECT_EQ(Contacts["opis"]->AsString(), "Firma") << "nothing is found, nothing changes";
        Contacts.CancelIfEditing();
    }
}

TEST_F(TDBAppShellModify, AnErrorInADetailUndoesTheWholeSaveAndKeepsWhatWasTyped)
{
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    Contractor.EditIfNeeded();
    Contractor["kredyt"]->SetValue(7000);
    Contacts.Append();
    Contacts["GUID"]->SetValue("{EDIT1}"); // taken
    Contacts["adres"]->SetValue("+48333");
    EXPECT_NE(Refusal(), "");
    EXPECT_FALSE(Contractor.LastApplyOK());
    EXPECT_EQ(Stored("ROUND(kredyt)"), "100");
    EXPECT_EQ(Contractor["kredyt"]->AsInteger(), 7000);
    EXPECT_EQ(Contractor.GetChangeCount(), 2);

    Contacts.EditIfNeeded();
    Contacts["GUID"]->SetValue("{EDIT3}");
    EXPECT_TRUE(Contractor.ApplyChanges());
    EXPECT_EQ(Stored("ROUND(kredyt)"), "7000");
}

TEST_F(TDBAppShellModify, WhoSavesSecondIsToldWhatTheFirstHasChanged)
{
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    Contractor.EditIfNeeded();
    Contractor["kredyt"]->SetValue(200);
    Contractor["nazwa"]->SetValue("Firma & Synowie");
    Colleague.Execute("UPDATE kontrah SET kredyt = 300 WHERE GUID = '{EDIT}'");
    const QString refusal = Refusal();
    EXPECT_TRUE(refusal.contains("Ktoś inny zmienił")) << refusal.toStdString();
    EXPECT_TRUE(refusal.contains("300")) << refusal.toStdString();
    EXPECT_EQ(Contractor["nazwa"]->AsString(), "Firma & Synowie");
    EXPECT_EQ(Stored("nazwa"), "Firma");

    // He looks at the record as it is now, and saves his changes over it.
    Contractor.RefreshCurrent();
    EXPECT_EQ(Contractor["kredyt"]->OldValue(), QVariant::fromValue(TDecimal(300)));
    EXPECT_EQ(Refusal(), "");
    EXPECT_EQ(Stored("CONCAT_WS(' ', nazwa, ROUND(kredyt))"), "Firma & Synowie 200");
}

TEST_F(TDBAppShellModify, AConnectionThatBreaksDuringASaveLeavesNothingHalfSaved)
{
    struct TBreaking : TContactsEditor
    {
        using TContactsEditor::TContactsEditor;
        void ApplyRecord() override
        {
            if (std::exchange(Breaks, false))
                ::SqlWork->ExecSQL("KILL CONNECTION_ID()");
            TContactsEditor::ApplyRecord();
        }
        bool Breaks = true;
    } breaking(Contractor);
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    Contractor.EditIfNeeded();
    Contractor["kredyt"]->SetValue(400);
    EXPECT_NE(Refusal(), "");
    EXPECT_EQ(Stored("ROUND(kredyt)"), "100");
    EXPECT_EQ(Contractor["kredyt"]->AsInteger(), 400);
    EXPECT_EQ(Refusal(), "");
    EXPECT_EQ(Stored("ROUND(kredyt)"), "400");
}

TEST_F(TDBAppShellModify, ARecordGoesThroughAFile)
{
    const QTemporaryDir folder;
    const QString name = "Żółw & <syn> \"s.c.\"\n\\";
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    Contractor.EditIfNeeded();
    Contractor["nazwa"]->SetValue(name);
    Contractor["kredyt"]->SetValue("1234.5");
    Contractor.PostIfEditing();
    Contractor.SaveToXMLFile(folder.filePath("firma"));
    Contractor.CancelChanges();
    EXPECT_EQ(Contractor["nazwa"]->AsString(), "Firma");

    Contractor.LoadFromXMLFile(folder.filePath("firma.xml"));
    EXPECT_EQ(Contractor["nazwa"]->AsString(), name);
    EXPECT_EQ(Contractor["kredyt"]->AsFloat(), 1234.5);
    EXPECT_TRUE(Contractor.ApplyChanges());
    EXPECT_EQ(Stored("K.nazwa"), name) << "the change came along";
    EXPECT_THROW(Contractor.SaveToXMLFile("/nie/ma/firma"), EError);
}

TEST_F(TDBAppShellModify, DetailsFollowTheNumberThatTheServerGives)
{
    struct TNumbered : ::TDBAppShellModify
    {
        TNumbered(const char *table, const char *link)
        {
            DefaultSQL = TSqlText(QString("SELECT * FROM %1").arg(table));
            DataSet.SetTempKeys(true, "idn");
            SetupShell(&DataSet, kmList, {}, "idn");
            MasterLinkField = link;
            ApplyDetailsWithMaster = OpenDetailsWithMaster = true;
        }
        TBroxSQLClientDataSet DataSet;
    };
    ::SqlWork->ExecSQL("CREATE TEMPORARY TABLE naglowki (idn INT AUTO_INCREMENT PRIMARY KEY, opis VARCHAR(20) "
                       "NOT NULL DEFAULT '') AUTO_INCREMENT 50");
    ::SqlWork->ExecSQL("CREATE TEMPORARY TABLE pozycje (idn INT AUTO_INCREMENT PRIMARY KEY, naglowek INT NOT NULL)");
    ::SqlWork->ExecSQL("CREATE TEMPORARY TABLE czesci (idn INT AUTO_INCREMENT PRIMARY KEY, pozycja INT NOT NULL)");
    TNumbered header("naglowki", ""), item("pozycje", "naglowek"), part("czesci", "pozycja");
    item.SetMasterShell(&header);
    part.SetMasterShell(&item);
    ASSERT_TRUE(header.OpenForKeyWithDetails({}, omNew));
    item.Append();
    part.Append();
    EXPECT_EQ(header["idn"]->DisplayText(), "Nowy");
    ASSERT_TRUE(header.ApplyChanges());
    EXPECT_EQ(header["idn"]->AsInteger(), 50);
    EXPECT_EQ(item["naglowek"]->AsInteger(), 50);
    EXPECT_EQ(header.ChangedKeys().Inserted, QVariantList{50});
    EXPECT_EQ(::SqlWork->GetIntegerValue("SELECT COUNT(*) FROM naglowki N JOIN pozycje P ON P.naglowek = N.idn "
                                         "JOIN czesci C ON C.pozycja = P.idn"),
              1);
}

TEST_F(TDBAppShellModify, DetailsThatAColleagueHasChangedAreReadAgainUnderWhatWasTyped)
{
    Colleague.Execute("INSERT INTO kontakty (GUID, kontrGUID, adres) VALUES ('{EDIT2}', '{EDIT}', '+48222')");
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    Contacts.LocateKey("{EDIT1}");
    Contacts.EditIfNeeded();
    Contacts.GetDataSet()->SetFieldValues("GUID;adres", QVariantList{"{EDIT9}", "moj"});
    Contacts.Append();
    Contacts["adres"]->SetValue("nowy");
    Colleague.Execute("UPDATE kontakty SET adres = 'jego', opis = 'biuro' WHERE GUID = '{EDIT1}'");
    Colleague.Execute("DELETE FROM kontakty WHERE GUID = '{EDIT2}'");
    Colleague.Execute("INSERT INTO kontakty (GUID, kontrGUID, adres) VALUES ('{EDIT3}', '{EDIT}', 'dodany')");
    EXPECT_TRUE(Refusal().contains("jego"));
    EXPECT_EQ(Contacts["adres"]->AsString(), "moj") << "the row that it is about";

    Contractor.RefreshRecord();
    QStringList shown;
    for (Contacts.First(); !Contacts.Eof(); Contacts.Next())
        shown += Contacts["adres"]->AsString() + Contacts["opis"]->AsString();
    EXPECT_EQ(shown.join(' '), "mojbiuro nowy dodany");
    EXPECT_EQ(Refusal(), "");
    EXPECT_EQ(Stored("GROUP_CONCAT(T.adres, T.opis ORDER BY T.adres)"), "dodany,mojbiuro,nowy");
}

TEST_F(TDBAppShellModify, ADetailThatAColleagueHasDeletedDoesNotHoldUpTheRest)
{
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    Contacts.EditIfNeeded();
    Contacts["adres"]->SetValue("za późno");
    Contacts.Append();
    Contacts["adres"]->SetValue("nowy");
    Colleague.Execute("DELETE FROM kontakty WHERE GUID = '{EDIT1}'");
    EXPECT_THROW(Contractor.ApplyChanges(), EUpdateConflict) << "the card tells how to go on";
    Contractor.RefreshRecord();
    EXPECT_EQ(Refusal(), "");
    EXPECT_EQ(Stored("GROUP_CONCAT(T.adres)"), "nowy");
}

TEST_F(TDBAppShellModify, NobodyDeletesUnseenWhatAColleagueHasChanged)
{
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
    Contacts.GetDataSet()->Delete();
    Colleague.Execute("UPDATE kontakty SET opis = 'ważny' WHERE GUID = '{EDIT1}'");
    EXPECT_TRUE(Refusal().endsWith("opis: było \"\", jest \"ważny\""));
    EXPECT_EQ(Stored("COUNT(T.GUID)"), "1");
    Contractor.RefreshRecord();
    EXPECT_EQ(Refusal(), "");
    EXPECT_EQ(Stored("COUNT(T.GUID)"), "0");
}

TEST_F(TDBAppShellModify, NothingIsSavedUnseenIntoARecordThatWasTakenAway)
{
    for (::TDBAppShellModify *const changed : QList<::TDBAppShellModify *>{&Contractor, &Contacts}) {
        Colleague.Execute("UPDATE kontrah SET deleted = 0 WHERE GUID = '{EDIT}'");
        ASSERT_TRUE(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit));
        changed->EditIfNeeded();
        changed->FieldByName(changed == &Contacts ? "adres" : "nazwa")->SetValue("inaczej");
        Colleague.Execute("UPDATE kontrah SET deleted = 1 WHERE GUID = '{EDIT}'");
        EXPECT_TRUE(Refusal().contains("do kosza"));
        Contractor.RefreshRecord();
        EXPECT_EQ(Refusal(), "") << "now he knows";
    }
    Contacts.Append();
    Contacts["adres"]->SetValue("sierota");
    Colleague.Execute("DELETE FROM kontrah WHERE GUID = '{EDIT}'");
    EXPECT_TRUE(Refusal().contains("Ktoś inny usunął"));
}

TEST_F(TDBAppShellModify, WhoOwnsTheAccessIsAskedAndMayRefuse)
{
    struct TOwner : QObject, IShellAccessCheck
    {
        bool CheckPermission(TAccessKind kind, const QVariant &, ::TDBAppShellModify &, TOpenMode) override
        {
            Asked += QString::number(kind);
            return kind != Refuses;
        }
        QString Asked;
        TAccessKind Refuses;
    } owner;
    for (const auto &[refused, mode, opens, asked] : {std::tuple(acBeforeOpen, omEdit, false, "10"),
                                                      {acAfterOpen, omEdit, false, "120"},
                                                      {acReady, omEdit, false, "1230"},
                                                      {acNewRow, omNew, true, "14230"}}) {
        owner.Refuses = refused;
        Contractor.AccessOwner = &owner;
        EXPECT_EQ(Contractor.OpenForKeyWithDetails("{EDIT}", mode), opens);
        Contractor.CloseAll();
        EXPECT_EQ(std::exchange(owner.Asked, {}), asked);
    }
    owner.Refuses = acBeforeOpen;
    EXPECT_TRUE(Contractor.OpenForKey("{EDIT}", omEdit)) << "closing has given the shell back to itself";
}

TEST_F(TDBAppShellModify, AMisspeltPropertyRaisesWhenTheRowsAreRead)
{
    for (QString *const name : {&Contacts.KeyFieldName, &Contacts.CheckFieldName, &Contacts.TimeFieldName}) {
        const QScopedValueRollback misspelt(*name, QString("GIUD"));
        EXPECT_THROW(Contractor.OpenForKeyWithDetails("{EDIT}", omEdit), EUnknownField);
    }
}

} // namespace
