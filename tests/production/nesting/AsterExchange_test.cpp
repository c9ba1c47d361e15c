#include <QTemporaryFile>

#include "../tools/TTestTools.h"
#include "framework/props/TSetting.h"
#include "production/nesting/C_AsterWizard.h"
#include "production/nesting/D_Aster.h"
#include "support/TTestOutsideFile.h"

namespace {

TEST(AsterContour, IsExactToTheByte)
{
    const QByteArray contour = RectangleContour(560, 420);
    ASSERT_EQ(contour.size(), 85);
    double point[2];
    memcpy(point, contour.constData() + 2 * 17 + 1, sizeof point);
    EXPECT_EQ(point[0], 760);
    EXPECT_EQ(point[1], 620);
    EXPECT_EQ(contour[3 * 17], 1);
    EXPECT_EQ(contour[4 * 17], 0);
    EXPECT_EQ(contour.sliced(4 * 17 + 1), contour.sliced(1, 16));
}

/// A technologist, and a nesting system that nobody has exchanged anything with.
class TAsterExchange : public TTestTools
{
protected:
    static void Configure(const QString &key, const QString &value)
    {
        const TSettingBase &setting = **std::ranges::find(TSettingBase::All(), key, &TSettingBase::Key);
        static_cast<const TSetting<QString> &>(setting).Set(value);
    }

    void BeginOnServer(const QString &name)
    {
        const TTestServer &server = TTestServer::Instance();
        server.Administer("CREATE DATABASE " + TSqlText::Name(name));
        server.Administer("CREATE OR REPLACE USER aster IDENTIFIED BY 'aster'");
        server.Administer("GRANT ALL ON *.* TO aster");
        Begin(DataSource("DRIVER=MariaDB Unicode;SOCKET=" + server.Socket()) + ";DATABASE=" + name +
                  ";UID=aster;PWD=aster",
              "INT AUTO_INCREMENT PRIMARY KEY");
    }

    /// `numbered`: a column that the database numbers by itself.
    void Begin(const QString &source, const QString &numbered)
    {
        Configure("Zrodlo_danych_aster", source);
        Outside.emplace(source);
        for (const char *const table :
             {"article (ArticleIndex %1, ArticleName VARCHAR(50), ArticleDescription VARCHAR(50), MatNorm VARCHAR(15))",
              "detal (PartIdx %1, PartGeoIdx INT, Identyfikator VARCHAR(50), PartArticleIdx INT, PozRys INT, "
              "PartRysIdx INT, "
              "PartComplexIdx INT, PartAsrtMatIdx INT, CountAnalog INT, CountMirror INT, PartDescription VARCHAR(50))",
              "geodet (IdxGeoDet %1, MinRectX DOUBLE, MinRectY DOUBLE, WykReprL SMALLINT, DetType INT, ShapeType INT, "
              "DetUpdateDate DATETIME, AreaNet DOUBLE, AreaBrt DOUBLE)",
              "contour (ContourIdx %1, ContourGeoDetIdx INT, IdxContDet INT, ContType INT, ShapeType INT, GeoSegNo "
              "INT, "
              "Direction INT, Area DOUBLE, Length DOUBLE, ContGeom BLOB)",
              "ASTMATBL (IdxAsrtBl %1, Thickness DOUBLE, Material VARCHAR(15), Norm VARCHAR(15), SpecWeightIdx INT, "
              "MatWeight DOUBLE)",
              "Nesting (NestingIdx %1, NestingArticleIdx INT, NestingName VARCHAR(50), NestingAsrtMatIdx INT, Length "
              "DOUBLE, "
              "Width DOUBLE, RestPlate SMALLINT, AnalogPlatesNo INT, MirrorPlatesNo INT, PartsNo INT, DefRestPlateNo "
              "INT, "
              "PlatesPreservation VARCHAR(10), PartsArea DOUBLE, DefRestPlateArea DOUBLE, CuttingLength DOUBLE, "
              "BevelCuttingLength DOUBLE, LineMarkingLength DOUBLE, MatFactor DOUBLE, UpdateDate DATETIME, "
              "NestDescription VARCHAR(50))",
              "NESTPART (NestpartNestingIdx INT, NestpartPartIdx INT, NestNoPart INT, AnalogPartsCounter INT, "
              "MirrorPartsCounter INT)"})
            Outside->Execute("CREATE TABLE " + QString(table).replace("%1", numbered));
    }

    QString There(const QString &sql)
    {
        TOutsideRows rows = Outside->Query(sql);
        return rows.next() ? rows.value(0).toString() : QString();
    }

    /// Rows, and how many of them hang together.
    QString Figures()
    {
        QStringList figures;
        for (const char *const sql :
             {"SELECT COUNT(*) FROM article", "SELECT COUNT(*) FROM ASTMATBL", "SELECT COUNT(*) FROM detal",
              "SELECT COUNT(*) FROM geodet", "SELECT COUNT(*) FROM contour",
              "SELECT COUNT(*) FROM detal d JOIN geodet g ON g.IdxGeoDet = d.PartGeoIdx AND g.detGUID = d.detGUID "
              "JOIN contour c ON c.ContourGeoDetIdx = g.IdxGeoDet JOIN ASTMATBL m ON m.IdxAsrtBl = d.PartAsrtMatIdx"})
            figures += There(sql);
        return figures.join(u' ');
    }

    void Export() const
    {
        TDAster aster;
        aster.CaseGUID = SubOrder("P-101/1/1");
        aster.UpgradeAsterSchema();
        aster.SyncArticle();
        aster.PrepareExport();
        aster.ExportParts();
    }

    /// Whatever a run had written when it was cut off, the next one adds only the rest.
    void IsRepeatedWithoutDoubleRows()
    {
        Export();
        const QString whole = Figures();
        EXPECT_EQ(whole, "1 6 50 50 50 50");
        for (const QStringList &cut :
             {QStringList{},
              {"DELETE FROM contour WHERE ContourIdx > 9"},
              {"UPDATE detal SET PartGeoIdx = -1", "DELETE FROM contour"},
              {"UPDATE detal SET PartGeoIdx = -1", "DELETE FROM contour", "DELETE FROM geodet WHERE IdxGeoDet > 9"},
              {"DELETE FROM contour", "DELETE FROM geodet", "DELETE FROM detal WHERE PartIdx > 9",
               "UPDATE detal SET PartGeoIdx = -1"},
              {"UPDATE article SET ArticleGUID = NULL", "UPDATE detal SET detGUID = NULL",
               "UPDATE geodet SET detGUID = NULL"}}) {
            for (const QString &statement : cut)
                Outside->Execute(statement);
            SqlWork->ExecSQL("UPDATE aster_astmatbl SET IdxAsrtBl = 0");
            Export();
            EXPECT_EQ(Figures(), whole) << qPrintable(cut.join("; "));
        }
    }

    const TTestOutsideFile File;
    std::optional<TOutsideDatabase> Outside;
};

TEST_F(TAsterExchange, IsRepeatedWithoutDoubleRowsInAFile)
{
    Begin(File.Source(), "INTEGER PRIMARY KEY AUTOINCREMENT");
    IsRepeatedWithoutDoubleRows();
}

TEST_F(TAsterExchange, IsRepeatedWithoutDoubleRowsOnAServer)
{
    BeginOnServer("aster");
    IsRepeatedWithoutDoubleRows();
    EXPECT_EQ(AsterDatabaseName(), "aster");
}

TEST_F(TAsterExchange, AWorkstationMayHaveAFileOfItsOwn)
{
    QSettings().setValue("Aster/Baza", "/dane/Aster 2.mdb");
    const auto forget = qScopeGuard([] { QSettings().remove("Aster/Baza"); });
    for (const char *const source : {"ASTER", "DSN=ASTER;UID=admin", "ASTER;DBQ=/dane/aster.mdb;UID=admin"}) {
        Configure("Zrodlo_danych_aster", source);
        EXPECT_EQ(AsterDatabaseName(), "/dane/Aster 2.mdb") << source;
    }
}

TEST_F(TAsterExchange, ADatabaseThatWasNeverExchangedGetsRoomForOurKeysAndMarks)
{
    BeginOnServer("untouched");
    Outside->Execute("ALTER TABLE detal MODIFY Identyfikator VARCHAR(20)");
    for (int time = 0; time < 2; ++time)
        TDAster().UpgradeAsterSchema();
    const QString key(38, 'k'), mark(200, 'm');
    Outside->Execute("INSERT INTO detal (Identyfikator, detGUID) VALUES (?, ?)", {mark, key});
    Outside->Execute("INSERT INTO geodet (detGUID) VALUES (?)", {key});
    Outside->Execute("INSERT INTO article (ArticleGUID) VALUES (?)", {key});
    EXPECT_EQ(There("SELECT CONCAT(Identyfikator, detGUID) FROM detal"), mark + key);
}

TEST_F(TAsterExchange, OtherShapesBeginAsADrawing)
{
    Begin(File.Source(), "INTEGER PRIMARY KEY AUTOINCREMENT");
    SqlWork->ExecSQL({"UPDATE pr_tob SET shape = 'L' WHERE GUID = ?", Hall(3010102)});
    EXPECT_THROW(Export(), EError);
    EXPECT_EQ(There("SELECT COUNT(*) FROM detal"), "0") << "all of it, or nothing";

    QTemporaryFile drawing;
    ASSERT_TRUE(drawing.open() && drawing.write("rysunek") && drawing.flush());
    Configure("Nazwa_rysunku_aster", drawing.fileName());
    Export();
    EXPECT_EQ(There("SELECT CAST(c.ContGeom AS TEXT) FROM contour c JOIN geodet g ON g.IdxGeoDet = c.ContourGeoDetIdx "
                    "WHERE g.ShapeType = 1 AND c.GeoSegNo = 16"),
              "rysunek");
    SqlWork->ExecSQL({"UPDATE pr_tob SET shape = 'P' WHERE GUID = ?", Hall(3010102)});
}

TEST_F(TAsterExchange, DetailsGoOutAndComeBackWithTheirRealOutline)
{
    Begin(File.Source(), "INTEGER PRIMARY KEY AUTOINCREMENT");
    Open(siTOB, "P-101/1/1");
    Person.Expect([this](QDialog &wizard) {
        Next(wizard), Next(wizard);
        EXPECT_TRUE(TTestUser::Sees(wizard, "P-101/1/1"));
        Next(wizard);
        EXPECT_EQ(QString::number(ListOf(wizard).GetDataSet()->RecordCount()), There("SELECT COUNT(*) FROM detal"));
        Next(wizard);
    });
    Command("Technologia", "Aster export");
    EXPECT_NE(There("SELECT COUNT(*) FROM detal"), "0");

    // A base plate of 560 x 420 x 25 mm loses a corner on its drawing, and is laid out.
    const QString detail = Answer("SELECT GUID FROM v_aster_detale WHERE Oznaczenie = 'KS-01/S-1/11'");
    const QString mass = Saved(detail, "Ilosc_J");
    EXPECT_EQ(mass, "46.158");
    Outside->Execute(
        "UPDATE geodet SET AreaNet = 0.5 * MinRectX * MinRectY, AreaBrt = MinRectX * MinRectY WHERE detGUID = ?",
        {detail});
    Outside->Execute("INSERT INTO Nesting (NestingArticleIdx, NestingName, Length, Width, RestPlate) VALUES (1, "
                     "'Arkusz żółty', 6000, 2000, 1)");
    Outside->Execute("INSERT INTO NESTPART SELECT 1, PartIdx, 1, 7, 0 FROM detal WHERE detGUID = ?", {detail});
    for (int time = 0; time < 2; ++time) {
        Person.Expect([](QDialog &wizard) {
            for (int page = 0; page < 4; ++page)
                Next(wizard);
        });
        Command("Technologia", "Aster import ");
        EXPECT_EQ(Answer("SELECT CONCAT_WS(' ', COUNT(*), MIN(n.NestingName), SUM(p.AnalogPartsCounter), "
                         "MIN(p.DetGUID)) FROM pr_aster_nesting n "
                         "JOIN pr_aster_nestpart p ON p.NestpartNestingIdx = n.NestingIdx"),
                  "1 Arkusz żółty 7 " + detail);
        EXPECT_EQ(Saved(detail, "Ilosc_J, Ilosc_J_Brutto, Wymiar_X_Brutto"), "23.079 46.158 0.56");
    }
}

} // namespace
