#include "D_Aster.h"

#include <QDataStream>
#include <QJsonArray>
#include <QJsonDocument>
#include <QSqlField>
#include <QSqlRecord>

#include "C_AsterWizard.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<QString> AsterSource("Tesmar", "Zrodlo_danych_aster", "");
static const TSetting<QString> AsterDrawing("Tesmar", "Nazwa_rysunku_aster", "Aster_blob_orig.rys");

bool HasAsterDatabase()
{
    return !AsterSource().isEmpty();
}

/// The file that was chosen on this workstation. The company has told how such a database is reached.
static constexpr char AsterFile[] = "Aster/Baza";

/// What a connection string says under one of these names.
static QRegularExpressionMatch ValueIn(const QString &source, const char *names)
{
    return QRegularExpression(QString("(?:^|;)\\s*(?:%1)\\s*=\\s*([^;]*)").arg(names),
                              QRegularExpression::CaseInsensitiveOption)
        .match(source);
}

static const char *const DatabaseNames = "DATABASE|DBQ";

static QString SourceOnThisWorkstation()
{
    const QString source = AsterSource(), file = QSettings().value(AsterFile).toString();
    if (file.isEmpty() || source.isEmpty())
        return source;
    if (const auto named = ValueIn(source, DatabaseNames); named.hasMatch())
        return QString(source).replace(named.capturedStart(1), named.capturedLength(1), file);
    return (source.contains(u'=') ? source : "DSN=" + source) + ";DBQ=" + file;
}

QString AsterDatabaseName()
{
    const QString source = SourceOnThisWorkstation();
    if (const auto named = ValueIn(source, DatabaseNames); named.hasMatch())
        return named.captured(1);
    return source.contains(u'=') ? ValueIn(source, "DSN").captured(1) : source;
}

bool ChooseAsterDatabase()
{
    QString file = QSettings().value(AsterFile).toString();
    if (!DBScreenApp->OpenFileDialog(file, ".mdb", "plik MS Acess (*.mdb)|*.mdb"))
        return false;
    QSettings().setValue(AsterFile, file);
    return true;
}

struct TDAster::TPart
{
    QString GUID, Mark, Description;
    int Material, Pieces, Mirrored;
    double Width, Height, AreaNet;
    bool IsRectangle;
};

struct TDAster::TParts
{
    QList<TPart> Rows;
    QHash<QString, int> Places;

    bool Have(const QString &guid) const { return Places.contains(guid); }
    const TPart &Of(const QString &guid) const { return Rows[Places[guid]]; }
};

/// Between two rows of a long exchange; what has been written is taken back.
static void LetTheUserStop()
{
    DBScreenApp->ProcessMessages();
    if (DBScreenApp->ProgressCancelled())
        throw EAbort();
}

TDAster::TDAster() : FOutside(SourceOnThisWorkstation())
{
    FOutside.Cancelled = [] { return DBScreenApp->ProgressCancelled(); };
}

// Calls

TSqlText TDAster::AsterTool(const char *action) const
{
    return {"CALL pr_Aster_Tool(?, ?, ?, '', '', '')", QString(action), CaseGUID, FArticleIndex};
}

void TDAster::RunAsterTool(const char *action) const
{
    SqlWork->ExecSQL(AsterTool(action));
}

/// The statement's gaps all stand for the article.
TOutsideRows TDAster::OfArticle(const QString &sql)
{
    return FOutside.Query(sql, QVariantList(sql.count(u'?'), FArticleIndex));
}

void TDAster::CloseAsterConnections()
{
    FOutside.Close();
}

// Preparing

void TDAster::UpgradeAsterSchema()
{
    const auto columns = [this](const QString &table) {
        return FOutside.Query("SELECT * FROM " + table + " WHERE 1 = 0").record();
    };
    for (const auto &[table, column] :
         {std::pair("article", "ArticleGUID"), {"detal", "detGUID"}, {"geodet", "detGUID"}})
        if (!columns(table).contains(column))
            FOutside.Execute(QString("ALTER TABLE %1 ADD COLUMN %2 VARCHAR(38)").arg(table, column));
    if (const int room = columns("detal").field("Identyfikator").length(); room > 0 && room < 50)
        WidenMarks();
}

void TDAster::WidenMarks()
{
    try {
        FOutside.Execute("ALTER TABLE detal ALTER COLUMN Identyfikator VARCHAR(200)");
    } catch (const EDatabaseError &refusal) {
        try {
            FOutside.Execute("ALTER TABLE detal MODIFY COLUMN Identyfikator VARCHAR(200)"); // as other servers say it
        } catch (const EDatabaseError &) {
            throw refusal;
        }
    }
}

void TDAster::InitExchange()
{
    FArticleIndex = 0;
    RunAsterTool("INIT");
}

/// An article that was exchanged before our keys stood there is known by its name.
void TDAster::SyncArticle()
{
    InitExchange();
    const QVariantList article = SqlWork->GetRowValues(AsterTool("PREPARE_ARTICLE"));
    const QVariant name = article.value(0);
    const auto find = [this, &name] {
        TOutsideRows rows = FOutside.Query("SELECT ArticleIndex, ArticleGUID "
                                           "FROM article "
                                           "WHERE ArticleGUID = ? OR ArticleName = ? "
                                           "AND (ArticleGUID IS NULL OR ArticleGUID = '') "
                                           "ORDER BY ArticleGUID DESC, ArticleIndex",
                                           {CaseGUID, name});
        return rows.next() ? std::pair(rows.value(0).toInt(), rows.value(1).toString()) : std::pair(0, QString());
    };
    auto [index, guid] = find();
    if (index == 0) {
        FOutside.Execute("INSERT INTO article (ArticleName, ArticleDescription, ArticleGUID) VALUES (?, ?, ?)",
                         {name, article.value(1), CaseGUID});
        index = find().first;
    } else if (guid.isEmpty()) {
        FOutside.Execute("UPDATE article SET ArticleGUID = ? WHERE ArticleIndex = ?", {CaseGUID, index});
    }
    FArticleIndex = index;
}

void TDAster::PrepareExport()
{
    RunAsterTool("EXPORT_PREPARE_DETALE");
    SyncMaterials();
}

/// What tells a material apart in both databases. The thickness is in metres, to a hundredth of a millimetre.
static QString MaterialKey(const QString &material, double thickness, const QString &norm)
{
    return QStringList{material.trimmed(), QString::number(qRound(thickness * 100000)), norm.trimmed()}
        .join(u'/')
        .toUpper();
}

void TDAster::SyncMaterials()
{
    const auto numbers = [this] {
        QHash<QString, int> found;
        TOutsideRows rows =
            FOutside.Query("SELECT IdxAsrtBl, Material, Thickness, Norm FROM ASTMATBL ORDER BY IdxAsrtBl DESC");
        while (rows.next())
            found[MaterialKey(rows.value(1).toString(), rows.value(2).toDouble(), rows.value(3).toString())] =
                rows.value(0).toInt();
        return found;
    };
    const auto ours = SqlWork->OpenClientDataSet("SELECT * FROM aster_astmatbl");
    const auto value = [&ours](const char *column) { return ours->FieldByName(column)->Value(); };
    const auto key = [&ours] {
        return MaterialKey(ours->FieldByName("Material")->AsString(), ours->FieldByName("Thickness")->AsFloat(),
                           ours->FieldByName("Norm")->AsString());
    };

    QHash<QString, int> known = numbers();
    FOutside.Together([&] {
        ReadEachRow(*ours, [&] {
            if (!known.contains(key()))
                FOutside.Execute(
                    "INSERT INTO ASTMATBL (Thickness, Material, Norm, SpecWeightIdx, MatWeight) VALUES (?, ?, ?, ?, ?)",
                    {value("Thickness"), value("Material"), value("Norm"), value("SpecWeightIdx"), value("MatWeight")});
        });
    });
    known = numbers();
    ReadEachRow(*ours, [&] {
        if (const int number = known.value(key()); number != ours->FieldByName("IdxAsrtBl")->AsInteger())
            SqlWork->ExecSQL({"UPDATE aster_astmatbl SET IdxAsrtBl = ? WHERE UID = ?", number, value("UID")});
    });
}

// Export

TDAster::TParts TDAster::Parts() const
{
    TParts parts;
    const auto rows = SqlWork->OpenQuery(PartRows());
    const auto field = [&rows](const char *column) { return rows->FieldByName(column); };
    for (; !rows->Eof(); rows->Next()) {
        parts.Places[field("GUID")->AsString()] = parts.Rows.size();
        parts.Rows += {.GUID = field("GUID")->AsString(),
                       .Mark = field("D_Identyfikator")->AsString(),
                       .Description = field("D_PartDescription")->AsString(),
                       .Material = field("D_PartAsrtMatIdx")->AsInteger(),
                       .Pieces = field("D_CountAnalog")->AsInteger(),
                       .Mirrored = field("D_CountMirror")->AsInteger(),
                       .Width = field("G_MinRectX")->AsFloat(),
                       .Height = field("G_MinRectY")->AsFloat(),
                       .AreaNet = field("G_AreaNet")->AsFloat(),
                       .IsRectangle = field("Shape")->AsString() == "P"};
    }
    return parts;
}

void TDAster::ExportParts()
{
    const TParts parts = Parts();
    FOutside.Together([&] {
        ExportDetails(parts);
        ExportGeometry(parts);
        ExportContours();
    });
}

/// What somebody has changed there since stays. A row whose detail we no longer have belongs to the one that has its
/// mark now.
void TDAster::ExportDetails(const TParts &parts)
{
    QSet<QString> there;
    QHash<QString, int> free;
    TOutsideRows rows = OfArticle("SELECT PartIdx, Identyfikator, detGUID FROM detal WHERE PartArticleIdx = ?");
    while (rows.next()) {
        if (const QString guid = rows.value(2).toString(); parts.Have(guid))
            there += guid;
        else
            free.insert(rows.value(1).toString(), rows.value(0).toInt());
    }
    for (const TPart &part : parts.Rows) {
        LetTheUserStop();
        if (there.contains(part.GUID))
            continue;
        if (free.contains(part.Mark))
            FOutside.Execute("UPDATE detal SET detGUID = ? WHERE PartIdx = ?", {part.GUID, free.take(part.Mark)});
        else
            FOutside.Execute(
                "INSERT INTO detal (PartGeoIdx, Identyfikator, PartArticleIdx, PartAsrtMatIdx, CountAnalog, "
                "CountMirror, PartDescription, PozRys, PartRysIdx, PartComplexIdx, detGUID) "
                "VALUES (-1, ?, ?, ?, ?, ?, ?, 0, 1, 1, ?)",
                {part.Mark, FArticleIndex, part.Material, part.Pieces, part.Mirrored, part.Description, part.GUID});
    }
}

void TDAster::ExportGeometry(const TParts &parts)
{
    struct TDetail
    {
        int Index, Geometry;
        QString GUID;
    };
    QList<TDetail> details;
    TOutsideRows rows =
        OfArticle("SELECT PartIdx, PartGeoIdx, detGUID FROM detal WHERE PartArticleIdx = ? ORDER BY PartIdx");
    while (rows.next())
        if (parts.Have(rows.value(2).toString()))
            details += {rows.value(0).toInt(), rows.value(1).toInt(), rows.value(2).toString()};

    QHash<int, QString> geometries; // and whose detail each is
    const auto read = [&] {
        geometries.clear();
        TOutsideRows found =
            OfArticle("SELECT g.IdxGeoDet, g.detGUID FROM geodet g INNER JOIN detal d "
                      "ON d.PartGeoIdx = g.IdxGeoDet OR d.detGUID = g.detGUID WHERE d.PartArticleIdx = ?");
        while (found.next())
            geometries[found.value(0).toInt()] = found.value(1).toString();
    };
    read();
    const QStringList ready = geometries.values();
    for (const TDetail &detail : std::as_const(details)) {
        LetTheUserStop();
        const TPart &part = parts.Of(detail.GUID);
        const QDateTime now = QDateTime::currentDateTime();
        if (geometries.contains(detail.Geometry)) {
            if (QString &guid = geometries[detail.Geometry]; !parts.Have(guid)) {
                FOutside.Execute("UPDATE geodet SET detGUID = ?, DetUpdateDate = ? WHERE IdxGeoDet = ?",
                                 {detail.GUID, now, detail.Geometry});
                guid = detail.GUID;
            }
        } else if (!ready.contains(detail.GUID)) {
            FOutside.Execute(
                "INSERT INTO geodet (MinRectX, MinRectY, AreaNet, WykReprL, DetType, ShapeType, DetUpdateDate, "
                "detGUID) VALUES (?, ?, ?, ?, 1, ?, ?, ?)",
                {part.Width, part.Height, part.AreaNet, true, part.IsRectangle ? 2 : 1, now, detail.GUID});
        }
    }
    // Only now are the numbers known that the new ones were given.
    read();
    for (const TDetail &detail : std::as_const(details))
        if (!geometries.contains(detail.Geometry))
            FOutside.Execute("UPDATE detal SET PartGeoIdx = ? WHERE PartIdx = ?",
                             {geometries.key(detail.GUID), detail.Index});
}

QByteArray RectangleContour(double width, double height)
{
    constexpr double margin = 200;
    QByteArray contour;
    QDataStream stream(&contour, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    const auto point = [&stream](bool leadsOn, double x, double y) {
        stream << quint8(leadsOn) << x + margin << y + margin;
    };
    point(true, 0, 0);
    point(true, width, 0);
    point(true, width, height);
    point(true, 0, height);
    point(false, 0, 0);
    return contour;
}

/// Any other shape begins as a drawing that the nesting system's people have made for it.
static QByteArray DrawingToBeginWith()
{
    QFile file(QDir(QCoreApplication::applicationDirPath()).filePath(AsterDrawing()));
    if (!file.open(QIODevice::ReadOnly))
        throw EError(
            QString("Detale o kształcie innym niż \"P\" zaczynają się od rysunku wzorcowego, a pliku \"%1\" nie można "
                    "odczytać: %2. Wskaż go w ustawieniu \"Nazwa_rysunku_aster\". Nie wysłano niczego.")
                .arg(file.fileName(), file.errorString()));
    return file.readAll();
}

void TDAster::ExportContours()
{
    struct TOutline
    {
        int Geometry;
        double Width, Height;
        bool IsRectangle;
    };
    QList<TOutline> outlines;
    TOutsideRows rows =
        OfArticle("SELECT DISTINCT g.IdxGeoDet, g.MinRectX, g.MinRectY, g.ShapeType FROM geodet g "
                  "INNER JOIN detal d ON d.detGUID = g.detGUID WHERE d.PartArticleIdx = ? AND g.detGUID <> '' "
                  "AND NOT EXISTS (SELECT 1 FROM contour c WHERE c.ContourGeoDetIdx = g.IdxGeoDet)");
    while (rows.next())
        outlines +=
            {rows.value(0).toInt(), rows.value(1).toDouble(), rows.value(2).toDouble(), rows.value(3).toInt() == 2};
    QByteArray drawing;
    for (const auto &[geometry, width, height, isRectangle] : std::as_const(outlines)) {
        LetTheUserStop();
        if (!isRectangle && drawing.isEmpty())
            drawing = DrawingToBeginWith();
        FOutside.Execute(
            "INSERT INTO contour (ContourGeoDetIdx, IdxContDet, ContType, ShapeType, GeoSegNo, Direction, Area, "
            "Length, ContGeom) VALUES (?, 1, 0, 1, ?, 1, ?, ?, ?)",
            {geometry, isRectangle ? 4 : 16, width * height, 2 * width + 2 * height,
             isRectangle ? RectangleContour(width, height) : drawing});
    }
}

// Import

static QVariant NumberThere(const QVariant &value)
{
    if (value.isNull() || value.typeId() == QMetaType::Bool)
        return int(value.toBool());
    return value.toString(); // whole or not, as it was written
}

/// Rows on their way to a table of ours, whose columns are called as theirs.
class TAsterRows
{
public:
    /// Texts that are missing there are empty here, and numbers 0.
    TAsterRows(TOutsideRows rows, const QStringList &texts, const QStringList &numbers, const QStringList &moments = {})
        : FColumns(texts + numbers + moments)
    {
        while (rows.next()) {
            QVariantList values;
            for (const QString &column : texts)
                values += rows.value(column).toString();
            for (const QString &column : numbers)
                values += NumberThere(rows.value(column));
            for (const QString &column : moments)
                values += rows.value(column);
            FRows += values;
        }
    }

    bool IsEmpty() const { return FRows.isEmpty(); }

    void InsertInto(const char *table, const std::function<QVariantList()> &more = {},
                    const QStringList &moreColumns = {}) const
    {
        if (IsEmpty())
            return;
        QList<QVariantList> rows = FRows;
        for (QVariantList &row : rows)
            row += more ? more() : QVariantList();
        SqlWork->ExecSQL(BuildInsertSQL(table, FColumns + moreColumns, rows));
    }

private:
    const QStringList FColumns;
    QList<QVariantList> FRows;
};

void TDAster::ImportNesting()
{
    const TAsterRows nestings(OfArticle("SELECT * FROM Nesting WHERE NestingArticleIdx = ?"),
                              {"NestingName", "PlatesPreservation", "NestDescription"},
                              {"NestingIdx", "NestingArticleIdx", "NestingAsrtMatIdx", "Length", "Width", "RestPlate",
                               "AnalogPlatesNo", "MirrorPlatesNo", "PartsNo", "DefRestPlateNo", "PartsArea",
                               "DefRestPlateArea", "CuttingLength", "BevelCuttingLength", "LineMarkingLength",
                               "MatFactor"},
                              {"UpdateDate"});
    const TAsterRows parts(
        OfArticle("SELECT np.*, d.detGUID AS DetGUID FROM Nesting ns, NESTPART np, detal d "
                  "WHERE ns.NestingIdx = np.NestpartNestingIdx AND d.PartIdx = np.NestpartPartIdx "
                  "AND d.PartArticleIdx = ? AND ns.NestingArticleIdx = ?"),
        {"DetGUID"},
        {"NestpartNestingIdx", "NestpartPartIdx", "NestNoPart", "AnalogPartsCounter", "MirrorPartsCounter"});
    const TAsterRows geometry(
        OfArticle("SELECT DISTINCT g.IdxGeoDet, g.detGUID, g.MinRectX, g.MinRectY, g.AreaNet, g.AreaBrt "
                  "FROM geodet g INNER JOIN detal d ON d.detGUID = g.detGUID "
                  "WHERE g.detGUID <> '' AND d.PartArticleIdx = ?"),
        {"detGUID"}, {"IdxGeoDet", "MinRectX", "MinRectY", "AreaNet", "AreaBrt"});

    TSaveScope save(*SqlWork->GetConnection());
    RunAsterTool("IMPORT_INIT_GEODET");
    if (!nestings.IsEmpty()) {
        RunAsterTool("IMPORT_BEFORE_UPDATE_NESTING");
        nestings.InsertInto("pr_aster_nesting",
                            [this] {
                                return QVariantList{QUuid::createUuid().toString(), CaseGUID};
                            },
                            {"GUID", "Case_GUID"});
        parts.InsertInto("pr_aster_nestpart");
    }
    if (!geometry.IsEmpty()) {
        geometry.InsertInto("t_aster_geodet");
        RunAsterTool("IMPORT_UPDATE_DETALE");
    }
    save.Commit();
}

// What the wizard shows

TSqlText TDAster::ArticleRows() const
{
    return AsterTool("PREPARE_ARTICLE");
}

TSqlText TDAster::PartRows() const
{
    return AsterTool("EXPORT_SELECT_DETALE");
}

TSqlText TDAster::AsterPartRows()
{
    QJsonArray details;
    TOutsideRows rows =
        OfArticle("SELECT PartIdx, Identyfikator, PartDescription, CountAnalog, CountMirror, PartGeoIdx "
                  "FROM detal WHERE PartArticleIdx = ? ORDER BY PartIdx");
    while (rows.next()) {
        QJsonArray row;
        for (int column = 0; column < 6; ++column)
            row += rows.value(column).toString();
        details += row;
    }
    return {"SELECT * FROM JSON_TABLE(?, '$[*]' COLUMNS (PartIdx int PATH '$[0]', "
            "Identyfikator varchar(255) COLLATE utf8mb4_polish_ci PATH '$[1]', "
            "PartDescription varchar(255) COLLATE utf8mb4_polish_ci PATH '$[2]', "
            "CountAnalog int PATH '$[3]', CountMirror int PATH '$[4]', "
            "PartGeoIdx int PATH '$[5]')) rows_there",
            QString(QJsonDocument(details).toJson(QJsonDocument::Compact))};
}

TSqlText TDAster::GeometryRows() const
{
    return {"SELECT g.*, d.Oznaczenie, d.Nazwa FROM t_aster_geodet g JOIN v_aster_detale d ON d.GUID = g.detGUID "
            "WHERE d.Case_GUID = ? ORDER BY NATURAL_SORT_KEY(d.Oznaczenie)",
            CaseGUID};
}
