#include <QVariantList>

#include "framework/props/TDRegOvra.h"

#include "framework/props/IEventLog.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

#include "support/TTestServer.h"

namespace {

/// Two workstations of one company.
class TDRegOvra : public testing::Test
{
protected:
    void SetUp() override
    {
        for (TSQLConnection *const connection : {&First, &Second}) {
            connection->SetParams(TTestServer::Instance().Params());
            connection->Open();
        }
        First.Execute("DELETE FROM IReg WHERE idkey LIKE 'Test%'");
    }

    /// The rows of a setting as year:value, ...
    QString Rows(const char *column, const char *key)
    {
        const auto rows = First.Select(TSqlText("SELECT GROUP_CONCAT(Rok, ':', ") + column +
                                       TSqlText(" ORDER BY Rok) FROM IReg WHERE idkey = ?", key));
        return rows->Value(rows->Rows()[0], 0).toString();
    }

    TSQLConnection First, Second;
    ::TDRegOvra Settings{First}, Others{Second};
};

TEST_F(TDRegOvra, TheFirstReadersValueIsStored)
{
    EXPECT_FALSE(Settings.KeyExists("TestVat22", "OPNGINFOPATH"));
    EXPECT_TRUE(Settings.ReadBool("TestVat22", true, "OPNGINFOPATH"));
    EXPECT_TRUE(Settings.ReadBool("testvat22", false, "opnginfopath"));
    EXPECT_TRUE(Others.ReadBool("TestVat22", false, "OPNGINFOPATH"));
    EXPECT_TRUE(Settings.KeyExists("TestVat22", "OPNGINFOPATH"));
    EXPECT_FALSE(Settings.KeyExists("TestVat22"));
    const auto row =
        First.Select("SELECT idpath, IdVal, ValueB, Rok, LENGTH(GUID) FROM IReg WHERE idkey = 'TestVat22'");
    ASSERT_EQ(row->RowCount(), 1);
    const QVariantList expected{"Ovra\\SYSTEM\\VEROLAN\\OPNGINFOPATH", 5, 1, 0, 38};
    for (int i = 0; i < expected.size(); ++i)
        EXPECT_EQ(row->Value(row->Rows()[0], i).toString(), expected[i].toString());
}

TEST_F(TDRegOvra, EveryTypeComesBackAsItWas)
{
    const QString text = "it's \"100%\" C:\\new\\table 🙂 ąęół\r\n";
    Settings.WriteString("TestA", text);
    Settings.WriteMemo("TestX", text.repeated(100));
    Settings.WriteInteger("TestI", -7);
    Settings.WriteBool("TestB", true);
    Settings.WriteFloat("TestN", TDecimal::FromUnits(1235, 2));
    Settings.WriteDate("TestD", QDate(2026, 12, 26));
    Settings.WriteTime("TestT", QTime(14, 30, 5));
    Settings.WriteBlob("TestBlob", QByteArray("\0\xff'\\", 4));
    for (const ::TDRegOvra *const reader : {&Settings, &Others}) {
        EXPECT_EQ(reader->ReadString("TestA"), text);
        EXPECT_EQ(reader->ReadMemo("TestX"), text.repeated(100));
        EXPECT_EQ(reader->ReadInteger("TestI"), -7);
        EXPECT_TRUE(reader->ReadBool("TestB"));
        EXPECT_EQ(reader->ReadFloat("TestN"), TDecimal::FromUnits(1235, 2));
        EXPECT_EQ(reader->ReadDate("TestD"), QDate(2026, 12, 26));
        EXPECT_EQ(reader->ReadTime("TestT"), QTime(14, 30, 5));
        EXPECT_EQ(reader->ReadBlob("TestBlob"), QByteArray("\0\xff'\\", 4));
    }
    // A cleared text is a value; an empty date is none.
    Settings.WriteString("TestA", "");
    Settings.WriteDate("TestD", QDate());
    EXPECT_EQ(Settings.ReadString("TestA", "inny"), "");
    EXPECT_EQ(Settings.ReadDate("TestD"), QDate());
    EXPECT_EQ(Settings.ReadDate("TestD", QDate(2027, 1, 1)), QDate(2027, 1, 1));
}

TEST_F(TDRegOvra, AYearHasItsOwnValuesAndStartsWithTheCommonOnes)
{
    Settings.WriteInteger("TestRok", 7);
    EXPECT_EQ(Settings.OfYear(2012).ReadInteger("TestRok", 1), 7);
    EXPECT_EQ(Rows("ValueI", "TestRok"), "0:7,2012:7");
    Settings.SetYear(2012);
    Settings.WriteInteger("TestRok", 8);
    EXPECT_EQ(Settings.ReadInteger("TestRok"), 8);
    EXPECT_EQ(Settings.OfYear(0).ReadInteger("TestRok"), 7);
    EXPECT_EQ(Rows("ValueI", "TestRok"), "0:7,2012:8");
}

TEST_F(TDRegOvra, TwoWorkstationsMeetAtTheSameMissingSetting)
{
    EXPECT_EQ(Settings.ReadInteger("TestInny"), 0);
    EXPECT_EQ(Others.ReadInteger("TestInny"), 0); // both have read the table now
    EXPECT_EQ(Settings.ReadInteger("TestWspolny", 5), 5);
    EXPECT_EQ(Others.ReadInteger("TestWspolny", 6), 5) << "the one stored first counts for both";
    EXPECT_EQ(Rows("ValueI", "TestWspolny"), "0:5");

    Others.WriteInteger("TestWspolny", 9);
    EXPECT_EQ(Settings.ReadInteger("TestWspolny"), 5);
    Settings.Refresh();
    EXPECT_EQ(Settings.ReadInteger("TestWspolny"), 9);
}

TEST_F(TDRegOvra, WhatWasUndoneIsNotRemembered)
{
    Settings.WriteInteger("TestCofniety", 1);
    {
        TSaveScope save(First);
        Settings.WriteInteger("TestCofniety", 2);
        EXPECT_EQ(Settings.ReadInteger("TestCofniety"), 2);
    }
    EXPECT_EQ(Settings.ReadInteger("TestCofniety"), 1);
}

TEST_F(TDRegOvra, TheLogTellsWhoChangedASetting)
{
    struct TLog : IEventLog
    {
        TLog() { EventLog = this; }
        ~TLog() override { EventLog = nullptr; }
        void WriteText(int, int, const QString &, const QString &, const QString &) override {}
        void WriteDelta(int place, int, TClientDataSet &changed, const QString &table, const QString &guid) override
        {
            const TField *const value = changed["Value"];
            Entries +=
                QString("%1 %2 %3 %4>%5")
                    .arg(place)
                    .arg(table)
                    .arg(guid.size())
                    .arg(changed.UpdateStatus() == usInserted ? "-" : value->OldValue().toString(), value->AsString());
        }
        QString DescribeChanges(TClientDataSet &) override { return {}; }
        void ShowLog(int, const QString &) override {}
        QStringList Entries;
    } log;
    Settings.ReadInteger("TestLog", 5); // nobody's doing
    for (const int value : {6, 6, 7})
        Settings.WriteInteger("TestLog", value);
    Settings.WriteBool("TestLogB", true);
    EXPECT_EQ(log.Entries, (QStringList{"301 IReg 38 5>6", "301 IReg 38 6>7", "301 IReg 38 ->1"}));
}

TEST_F(TDRegOvra, AReadAnswersAndAWriteFailsWhenTheTableCannotBeWritten)
{
    EXPECT_EQ(Settings.ReadInteger("TestInny", 3), 3);
    First.Execute("SET SESSION TRANSACTION READ ONLY");
    EXPECT_EQ(Settings.ReadInteger("TestNowy", 4), 4);
    try {
        Settings.WriteInteger("TestInny", 5);
        ADD_FAILURE();
    } catch (const EDatabaseError &error) {
        EXPECT_TRUE(error.Message().startsWith("Błąd w zapisie do bazy !")) << error.what();
    }
    EXPECT_EQ(Settings.ReadInteger("TestInny"), 3);
}

TEST_F(TDRegOvra, TheCompanysDataIsReadyForPrintouts)
{
    TSaveScope everythingIsUndone(First);
    First.Execute("DELETE FROM IReg WHERE idpath LIKE '%DaneFirmy' OR idpath LIKE '%Owner'");
    First.Execute("REPLACE INTO Miasta SET idn = 777, NazwaMiasta = 'Mielec'");
    First.Execute("REPLACE INTO powiaty SET idn = 778, powiat = 'mielecki'");
    Settings.Refresh();
    Settings.WriteString("NIP", "817-000-00-00", "DaneFirmy");
    Settings.WriteInteger("Miasto", 777, "DaneFirmy");
    Settings.WriteInteger("Wojewodztwo", 9, "DaneFirmy");
    Settings.WriteDate("Data_rejestracji", QDate(1999, 5, 1), "DaneFirmy");
    Settings.WriteString("NIP", "stary", "Owner");
    Settings.WriteString("Address", "Przemysłowa 1", "Owner");
    Settings.WriteString("Ulica", "Inna", "Kontrah"); // the same key of another path
    Settings.WriteInteger("Powiat", 778, "Owner");
    Settings.WriteString("Bank", "Bank Spółdzielczy", "Owner");

    Settings.LoadOwnerCompanyData();
    const struct
    {
        const char *Key, *Value;
    } expected[] = {{"O_NIP", "817-000-00-00"},
                    {"O_Ulica", "Przemysłowa 1"},
                    {"O_Miasto", "Mielec"},
                    {"O_Powiat", "mielecki"},
                    {"O_Wojewodztwo", "podkarpackie"},
                    {"O_Bank", "Bank Spółdzielczy"},
                    {"O_Poczta", ""}};
    for (const auto &[key, value] : expected)
        EXPECT_EQ(Settings.ReadString(key, "-", "Owner"), value) << key;
    EXPECT_EQ(Settings.ReadDate("O_Data_rejestracji", {}, "Owner"), QDate(1999, 5, 1));
}

} // namespace
