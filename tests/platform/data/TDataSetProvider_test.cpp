#include "platform/data/TDataSetProvider.h"

#include "platform/data/TDecimal.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlResult.h"
#include "support/TTestServer.h"

namespace {

void Connect(TSQLConnection &connection)
{
    connection.SetParams(TTestServer::Instance().AdministratorParams());
    connection.Open();
    connection.Execute("CREATE DATABASE IF NOT EXISTS test_provider");
    connection.Execute("USE test_provider");
}

/// A clerk's list of goods with their groups, on a connection of his own.
struct TWorkstation
{
    explicit TWorkstation(const TSqlText &sql = "SELECT t.idn, t.GUID, t.nazwa, t.cena, t.data, t.opis, t.zmiana, "
                                                "UPPER(t.nazwa) duza, g.nazwa grupa, g.GUID gGUID "
                                                "FROM towary t LEFT JOIN grupy g ON g.GUID = t.grupa "
                                                "WHERE t.cena >= 0 OR t.cena < 0 ORDER BY t.idn LIMIT 100")
    {
        Connect(Connection);
        List.SetProvider(&Provider);
        List.SetCommandText(sql);
        List.SetTempKeys(true, "idn");
        List.Open();
    }

    void Set(const QString &field, const QVariant &value)
    {
        List.Edit();
        List[field]->SetValue(value);
        List.Post();
    }
    QString Refusal()
    {
        try {
            List.ApplyUpdates();
        } catch (const EDatabaseError &error) {
            return error.Message();
        }
        return {};
    }

    TSQLConnection Connection;
    TSQLDataSet Source{nullptr, &Connection};
    ::TDataSetProvider Provider{nullptr, &Source};
    TClientDataSet List;
};

class TDataSetProvider : public testing::Test
{
protected:
    void SetUp() override
    {
        Connect(Connection);
        Connection.Execute("CREATE OR REPLACE TABLE grupy (GUID CHAR(38) PRIMARY KEY, nazwa VARCHAR(20) NOT NULL)");
        Connection.Execute(
            "CREATE OR REPLACE TABLE towary (idn INT AUTO_INCREMENT PRIMARY KEY, GUID CHAR(38) NOT NULL DEFAULT '' "
            "UNIQUE, "
            "nazwa VARCHAR(20) NOT NULL DEFAULT '', cena DECIMAL(10,2) NOT NULL DEFAULT 1.5, data DATE, opis TEXT, "
            "grupa CHAR(38) NOT NULL DEFAULT '', zmiana TIMESTAMP(6) NOT NULL DEFAULT CURRENT_TIMESTAMP(6))");
        Connection.Execute("INSERT INTO grupy VALUES ('{g}', 'śruby')");
        Connection.Execute("INSERT INTO towary (GUID, nazwa, cena, opis, grupa) VALUES ('{1}', 'M8', 2, 'a', '{g}'), "
                           "('{2}', 'M10', 3, NULL, '{g}'), ('{3}', 'M12', 4, '', '')");
    }

    QString Stored(const char *columns)
    {
        const auto result = Connection.Select(TSqlText("SELECT GROUP_CONCAT(CONCAT_WS('|', ") + columns +
                                              ") ORDER BY idn SEPARATOR ' ') FROM towary");
        return result->Value(result->Rows()[0], 0).toString();
    }

    TSQLConnection Connection;
};

TEST_F(TDataSetProvider, WritesOnlyWhatChangedInItsOwnTable)
{
    TWorkstation clerk;
    clerk.Set("nazwa", "O'Hara \\ 🐢");
    clerk.Set("grupa", "nie ta tabela");
    clerk.List.Next();
    clerk.Set("cena", QVariant()); // an emptied number is saved as the column's default
    clerk.Set("opis", "nowy");
    clerk.List.Next();
    clerk.List.Delete();
    Connection.Execute("UPDATE towary SET data = '2026-12-26' WHERE idn = 1"); // what he did not touch stays
    EXPECT_EQ(clerk.Refusal(), "");
    EXPECT_EQ(Stored("nazwa, cena, opis, data"), "O'Hara \\ 🐢|2.00|a|2026-12-26 M10|1.50|nowy");
    EXPECT_EQ(clerk.List.ChangeCount(), 0);

    clerk.List.First();
    clerk.List.Next();
    clerk.Set("cena", 7); // knows that the empty price was saved as 1.50
    EXPECT_EQ(clerk.Refusal(), "");
    EXPECT_EQ(Stored("cena"), "2.00 7.00");
}

TEST_F(TDataSetProvider, NewRowsGetWhatTheServerFillsIn)
{
    TWorkstation clerk;
    QString keys;
    QObject::connect(&clerk.Provider, &::TDataSetProvider::KeyGiven,
                     [&](auto *, TField *key, const QVariant &temporary) {
                         keys += QStringLiteral("%1>%2 ").arg(temporary.toInt()).arg(key->AsInteger());
                     });
    for (const char *guid : {"{4}", "{5}"}) {
        clerk.List.Append();
        clerk.List["GUID"]->SetValue(guid);
        clerk.List.Post();
    }
    EXPECT_EQ(clerk.List["idn"]->AsInteger(), -2);
    EXPECT_EQ(clerk.Refusal(), "");
    EXPECT_EQ(keys, "-1>4 -2>5 ");
    EXPECT_EQ(clerk.List["idn"]->AsInteger(), 5);
    EXPECT_EQ(clerk.List["cena"]->AsDecimal(), TDecimal::FromUnits(15, 1));
    EXPECT_TRUE(clerk.List["zmiana"]->AsDateTime().isValid());
    clerk.Set("cena", 9);
    EXPECT_EQ(clerk.Refusal(), "");
    EXPECT_EQ(Stored("cena"), "2.00 3.00 4.00 1.50 9.00");
}

TEST_F(TDataSetProvider, NobodyOverwritesAColleagueUnseen)
{
    TWorkstation ania, basia;
    ania.Set("nazwa", "m8");
    ania.Set("zmiana", QDateTime(QDate(2026, 1, 1), QTime(1, 2)));
    EXPECT_EQ(ania.Refusal(), "");
    basia.Set("nazwa", "M8 ocynk");
    basia.List.Next();
    basia.Set("nazwa", "M10 ocynk");
    EXPECT_EQ(basia.Refusal(), "Ktoś inny zmienił ten wiersz po jego odczytaniu. Zmian nie zapisano.\n"
                               "nazwa: było \"M8\", jest \"m8\"");
    EXPECT_EQ(Stored("nazwa"), "m8 M10 M12");
    EXPECT_EQ(basia.List.ChangeCount(), 2);

    basia.List.First();
    basia.List.RefreshRecord();
    EXPECT_EQ(basia.List["nazwa"]->AsString(), "M8 ocynk") << "what she typed stays";
    EXPECT_EQ(basia.Refusal(), "");
    EXPECT_EQ(Stored("nazwa"), "M8 ocynk M10 ocynk M12");

    basia.List.Delete();
    EXPECT_EQ(basia.Refusal(), "");
    ania.Set("nazwa", "x");
    EXPECT_EQ(ania.Refusal(), "Ktoś inny usunął ten wiersz po jego odczytaniu. Zmian nie zapisano.");
    ania.List.Delete();
    EXPECT_EQ(ania.Refusal(), "");
}

TEST_F(TDataSetProvider, ARowThatIsGoneHidesNoOtherThatAColleagueHasChanged)
{
    TWorkstation ania, basia;
    ania.List.Delete();
    ania.Set("nazwa", "M10 nierdz.");
    EXPECT_EQ(ania.Refusal(), "");
    basia.Set("nazwa", "M8 ocynk");
    basia.List.Next();
    basia.Set("nazwa", "M10 ocynk");
    const QString refusal = basia.Refusal();
    EXPECT_TRUE(refusal.contains("Wiersz 1: Ktoś inny usunął")) << refusal.toStdString();
    EXPECT_TRUE(refusal.contains("było \"M10\", jest \"M10 nierdz.\"")) << refusal.toStdString();
}

TEST_F(TDataSetProvider, WhatTheServerMakesOfASaveIsNoColleaguesWork)
{
    Connection.Execute("CREATE TRIGGER opisuje BEFORE UPDATE ON towary FOR EACH ROW "
                       "SET NEW.nazwa = UPPER(NEW.nazwa), NEW.opis = CONCAT('było ', OLD.nazwa)");
    TWorkstation clerk;
    for (const char *const name : {"wkręt", "nit"}) {
        clerk.Set("nazwa", name);
        clerk.Set("GUID", name);
        EXPECT_EQ(clerk.Refusal(), "");
    }
    EXPECT_EQ(clerk.List["opis"]->AsString(), "było WKRĘT");
    clerk.List.Delete();
    EXPECT_EQ(clerk.Refusal(), "");
    EXPECT_EQ(Stored("nazwa"), "M10 M12");
}

/// As those behind one that is put between them, whether the table goes by the key or only keeps it single.
TEST_F(TDataSetProvider, RowsTakeOverOneAnothersKeys)
{
    Connection.Execute(
        "CREATE OR REPLACE TABLE kody (kod INT PRIMARY KEY, nazwa VARCHAR(20) NOT NULL UNIQUE, opis CHAR(1) NOT NULL)");
    Connection.Execute("INSERT INTO kody VALUES (1, 'jeden', 'a'), (2, 'dwa', 'b'), (3, 'trzy', 'c')");
    TWorkstation clerk("SELECT * FROM kody");
    for (const auto &[row, code, name] : {std::tuple("a", 2, "dwa"), {"b", 3, "trzy"}, {"c", 1, "jeden"}}) {
        clerk.List.Locate("opis", row);
        clerk.Set("kod", code);
        clerk.Set("nazwa", name);
    }
    EXPECT_EQ(clerk.Refusal(), "");
    const auto result = Connection.Select("SELECT GROUP_CONCAT(kod, nazwa, opis ORDER BY kod) FROM kody");
    EXPECT_EQ(result->Value(result->Rows()[0], 0).toString(), "1jedenc,2dwaa,3trzyb");
}

TEST_F(TDataSetProvider, ReadsOneRowAgainWhateverTheStatement)
{
    for (const char *sql :
         {"SELECT t.GUID, t.nazwa, g.nazwa grupa FROM towary t, grupy g WHERE t.idn = 1 OR t.idn = 2 LIMIT 1",
          "SELECT GUID, nazwa, '' grupa FROM towary UNION SELECT GUID, nazwa, 'x' FROM grupy",
          "SELECT t.GUID, MAX(t.nazwa) nazwa, COUNT(*) grupa FROM towary t GROUP BY t.GUID HAVING grupa > 0"}) {
        TWorkstation clerk(sql);
        ASSERT_TRUE(clerk.List.Locate("GUID", "{1}")) << sql;
        Connection.Execute("UPDATE towary SET nazwa = CONCAT(nazwa, '+') WHERE GUID = '{1}'");
        const QString before = clerk.List["nazwa"]->AsString();
        clerk.List.RefreshRecord();
        EXPECT_EQ(clerk.List["nazwa"]->AsString(), before + '+') << sql;
    }
}

TEST_F(TDataSetProvider, AFailedSaveLeavesEverythingAsItWas)
{
    TWorkstation clerk;
    TClientDataSet details;
    details.SetProvider(&clerk.Provider);
    details.SetCommandText("SELECT idn, GUID, nazwa, cena FROM towary WHERE idn < 0");
    details.Open();
    details.Append();
    details["GUID"]->SetValue("{d}");
    details["cena"]->SetValue(-1); // stands for the number of its master
    details.Post();
    QObject::connect(&clerk.Provider, &::TDataSetProvider::KeyGiven,
                     [&](auto *delta, TField *key, const QVariant &temporary) {
                         if (delta == &clerk.List)
                             details.ReplaceValue("cena", QVariant::fromValue(TDecimal(temporary.toInt())),
                                                  QVariant::fromValue(TDecimal(key->AsInteger())));
                     });
    clerk.List.Append();
    clerk.List["GUID"]->SetValue("{m}");
    clerk.List.Post();
    const auto save = [&](bool good) {
        TSaveScope scope(clerk.Connection);
        clerk.List.ApplyUpdates();
        details.ApplyUpdates();
        if (good)
            scope.Commit();
    };
    save(false);
    EXPECT_EQ(Stored("GUID"), "{1} {2} {3}");
    EXPECT_EQ(clerk.List["idn"]->AsInteger(), -1);
    EXPECT_EQ(details["cena"]->AsInteger(), -1);
    EXPECT_EQ(clerk.List.ChangeCount() + details.ChangeCount(), 2);
    save(true);
    EXPECT_EQ(details["cena"]->AsInteger(), clerk.List["idn"]->AsInteger());
    EXPECT_GT(details["cena"]->AsInteger(), 3);
    EXPECT_EQ(Stored("GUID"), "{1} {2} {3} {m} {d}");
}

TEST_F(TDataSetProvider, ARefusedValueIsNamedByItsCaption)
{
    for (const auto &[field, value, refusal] :
         {std::tuple("cena", "123456789012", "Pole \"Cena netto\": wpisana liczba jest za duża albo za mała."),
          {"nazwa", "for column 'cena' at row 1", "Pole \"Towar\": wpisany tekst jest za długi."},
          {"GUID", "{2}", "Taki wpis już istnieje. Identyfikator: \"{2}\"."}}) {
        TWorkstation clerk("SELECT idn, GUID, nazwa, cena FROM towary");
        for (const auto &[name, caption] :
             {std::pair("cena", "Cena netto"), {"nazwa", "Towar"}, {"GUID", "Identyfikator"}})
            clerk.List[name]->SetDisplayLabel(caption);
        clerk.List["nazwa"]->SetSize(0);
        clerk.Set(field, value);
        EXPECT_EQ(clerk.Refusal(), refusal);
    }
}

TEST_F(TDataSetProvider, ASavePointTakesBackWhatCameLaterAndIsNotSaved)
{
    TWorkstation clerk;
    clerk.Set("nazwa", "przed");
    const qint64 point = clerk.List.SavePoint();
    clerk.Set("nazwa", "po");
    clerk.List.Last();
    clerk.List.Delete();
    clerk.List.Append();
    clerk.Set("nazwa", "nowy");
    clerk.List.SetSavePoint(point);
    EXPECT_EQ(clerk.Refusal(), "");
    EXPECT_EQ(Stored("nazwa"), "przed M10 M12");

    clerk.Set("nazwa", "po zapisie");
    clerk.List.SetSavePoint(point);
    EXPECT_EQ(clerk.List.ChangeCount(), 0);
}

} // namespace
