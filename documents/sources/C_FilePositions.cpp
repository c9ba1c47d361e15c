#include "C_FilePositions.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QUuid>

#include "documents/engine/C_ShlOperacje.h"
#include "documents/values/C_PositionValues.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/JClasses.h"
#include "masterdata/devices/C_DeviceFiles.h"
#include "masterdata/devices/C_Terminal.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"

// Reading

static QStringList LinesOf(const QString &text)
{
    static const QRegularExpression ends("\r?\n");
    return text.split(ends);
}

static QList<TFilePosition> ParseLines(const QString &text,
                                       const std::function<TFilePosition(const QString &line)> &parse)
{
    QList<TFilePosition> positions;
    ReadDeviceLines(LinesOf(text), [&](const QString &line, int number) {
        positions += parse(line);
        positions.last().Line = number;
    });
    return positions;
}

static TDecimal Amount(const QString &text, const TDecimal &otherwise)
{
    if (text.trimmed().isEmpty())
        return otherwise;
    const auto amount = ParseNumber(text.trimmed());
    if (!amount)
        throw EError(QString("\"%1\" to nie liczba.").arg(text.trimmed()));
    return amount->Rounded(4);
}

static QString Code(const QString &text)
{
    if (text.trimmed().isEmpty())
        throw EError("brak symbolu towaru.");
    return text.trimmed();
}

QList<TFilePosition> ParsePositions(const QString &text)
{
    return ParseLines(text, [](const QString &line) {
        const QStringList parts = line.split(u';');
        return TFilePosition{.Code = Code(parts[0]),
                             .Quantity = Amount(parts.value(1), 1),
                             .Price = Amount(parts.value(2), 0),
                             .Net = Amount(parts.value(3), 0),
                             .Gross = Amount(parts.value(4), 0)};
    });
}

QList<TFilePosition> ParseReadings(const QString &text, const QString &separator)
{
    return ParseLines(text, [&separator](const QString &line) {
        const auto quantity = [](QString amount) {
            if (amount.remove(u' ').isEmpty())
                throw EError("brak ilości.");
            return Amount(amount.replace(u'.', u','), 0);
        };
        if (!separator.isEmpty())
            return TFilePosition{.Code = Code(line.section(separator, 0, 0).left(13)),
                                 .Quantity = quantity(line.section(separator, 1))};
        static const QRegularExpression zeros("^0+");
        const QString reading = QString(line).remove(zeros);
        return TFilePosition{.Code = Code(reading.left(13)), .Quantity = quantity(reading.mid(13))};
    });
}

// Goods

enum TCodeMatch { cmOwn, cmSupplier, cmProducer, cmOffer, cmBarcode, cmPartOfBarcode };

/// The key and the number of the goods that each code stands for.
static TSqlText GoodsByCode(TCodeMatch match, const QVariantList &codes, const QString &contractor)
{
    static const char *const columns[] = {"symbol", "symboludost", "SymbolProducenta"};
    const TSqlText answer = " AS code, MIN(T.GUID) AS GUID, COUNT(DISTINCT T.GUID) AS found FROM ";
    if (match == cmOffer)
        return "SELECT O.symbol" + answer +
               TSqlText("oferty O JOIN TowrNg T ON T.GUID = O.idntowr WHERE O.symbol IN (?) AND O.kontrGUID = ?", codes,
                        contractor);
    if (match == cmBarcode)
        return "SELECT C.code" + answer +
               TSqlText("v_goods_codes C JOIN TowrNg T ON T.GUID = C.idntowr WHERE C.code IN (?)", codes);
    if (match == cmPartOfBarcode)
        return "SELECT C.code" + answer +
               TSqlText("JSON_TABLE(?, '$[*]' COLUMNS (code varchar(50) COLLATE utf8mb4_polish_ci PATH '$')) C "
                        "JOIN TowrNg T WHERE INSTR(T.Kod_kreskowy, C.code) > 0",
                        QString(QJsonDocument(QJsonArray::fromVariantList(codes)).toJson(QJsonDocument::Compact)));
    const TSqlText column = "T." + TSqlText::Name(columns[match]);
    return "SELECT " + column + answer + "TowrNg T WHERE " + column + TSqlText(" IN (?)", codes);
}

static void FindGoodsBy(TCodeMatch match, QList<TFilePosition> &positions, const QString &contractor)
{
    QMultiHash<QString, TFilePosition *> wanted;
    for (TFilePosition &position : positions)
        if (position.Goods.isEmpty() && !position.IsAmbiguous)
            wanted.insert(position.Code.toUpper(), &position);
    if (wanted.isEmpty())
        return;
    const QStringList codes = wanted.uniqueKeys();
    // A withdrawn card may share the code of its successor, which comes last and counts.
    const TSqlText sql = GoodsByCode(match, QVariantList(codes.begin(), codes.end()), contractor) +
                         " AND T.deleted = 0 GROUP BY 1, T.promocja_status = 2 ORDER BY T.promocja_status = 2 DESC";
    for (const auto rows = SqlWork->OpenQuery(sql); !rows->Eof(); rows->Next())
        for (TFilePosition *const position : wanted.values(rows->FieldByName("code")->AsString().toUpper())) {
            position->IsAmbiguous = rows->FieldByName("found")->AsInteger() > 1;
            position->Goods = position->IsAmbiguous ? QString() : rows->FieldByName("GUID")->AsString();
        }
}

void FindGoodsOf(QList<TFilePosition> &positions, TFileSymbol symbol, const QString &contractor)
{
    static constexpr TCodeMatch first[] = {cmOwn, cmSupplier, cmProducer, cmOffer, cmBarcode};
    FindGoodsBy(first[symbol], positions, contractor);
    FindGoodsBy(symbol == fsBarcode ? cmPartOfBarcode : cmBarcode, positions, contractor);
}

// Positions

/// What the file says counts, whatever the price list or a discount would make of it. Goods bring their own price when
/// the position is posted, so its figures come after that.
static void AddFilePosition(const TFilePosition &position, TShlOperacje &positions)
{
    positions.Append();
    positions.Set("idntowr", position.Goods);
    positions.Set("ilosc", position.Quantity);
    positions.Post();
    const bool isGross = !position.Gross.IsZero(), isValue = isGross || !position.Net.IsZero();
    if (position.Price.IsZero() && !isValue)
        return;
    try {
        positions.Set("rabat", 0);
        if (!position.Price.IsZero()) {
            positions.Set("Rodzaj_Przeliczenia", int(rmNetPrice));
            positions.Set("cenanet", position.Price);
        }
        if (isValue) {
            positions.Set("Rodzaj_Przeliczenia", int(isGross ? rmGrossValue : rmNetValue));
            positions.Set(isGross ? "wartbrt" : "wartnetWal", isGross ? position.Gross : position.Net);
        }
        positions.Post();
    } catch (const EError &) { // another price is not what was wanted
        positions.CancelIfEditing();
        positions.Delete();
        throw;
    }
}

QList<int> AddFilePositions(const QList<TFilePosition> &found, TShlOperacje &positions)
{
    QStringList unknown, refused;
    QList<int> added;
    for (const TFilePosition &position : found)
        if (position.Goods.isEmpty())
            unknown += QString(position.IsAmbiguous ? "Wiersz %1: Kilka towarów ma symbol \"%2\""
                                                    : "Wiersz %1: Brak towaru o symbolu \"%2\"")
                           .arg(position.Line)
                           .arg(position.Code);
    if (found.isEmpty() || unknown.size() == found.size()) {
        DBScreenApp->ShowWarning(found.isEmpty() ? QString("W pliku nie ma żadnej pozycji.") : unknown.join(u'\n'));
        return added;
    }
    if (!unknown.isEmpty() && !DBScreenApp->AskYesNo(unknown.join(u'\n') + "\n\nCzy dodać pozostałe pozycje?", false))
        return added;
    {
        DBScreenApp->ProgressStart(akCopyFiles, "Trwa import danych");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        DBScreenApp->ProgressSetRange(0, int(found.size()));
        DBScreenApp->ProgressSetCancelVisible(true);
        for (const TFilePosition &position : found) {
            DBScreenApp->ProgressStepBy(1,
                                        QString("Analiza rekordu %1 z %2").arg(position.Line).arg(found.last().Line));
            if (DBScreenApp->ProgressCancelled()) {
                refused += QString("Przerwano przed wierszem %1.").arg(position.Line);
                break;
            }
            if (position.Goods.isEmpty())
                continue;
            try {
                AddFilePosition(position, positions);
                added += position.Line;
            } catch (const EError &refusal) { // the others need not be read again
                positions.CancelIfEditing();
                refused += QString("Wiersz %1, \"%2\": %3")
                               .arg(position.Line)
                               .arg(position.Code, refusal.Message().isEmpty() ? "nie wstawiono." : refusal.Message());
            }
        }
    }
    if (!refused.isEmpty())
        DBScreenApp->ShowStrings("Nie wszystko wstawiono", refused);
    return added;
}

static bool AskPositionsFile(QString &fileName)
{
    return DBScreenApp->OpenFileDialog(fileName, "txt",
                                       "Pliki tekstowe (*.txt)|*.txt|Csv (*.csv)|*.csv|Wszystkie (*.*)|*.*");
}

void ImportPositionsFile(TShlOperacje &positions, const QString &contractor)
{
    const int symbol = DBScreenApp->ChooseRadio(
        "Wybór symbolu ", {"Symbol nasz", "Symbol u dostawcy", "Symbol producenta", "Symbol z oferty"});
    QString fileName;
    if (symbol < 0 || !AskPositionsFile(fileName))
        return;
    QList<TFilePosition> found = ParsePositions(ReadTextFile(fileName));
    FindGoodsOf(found, TFileSymbol(symbol), contractor);
    AddFilePositions(found, positions);
}

/// "ODCZYT.TXT.{KEY}" are readings that have become positions, with the key of the last. Those of all stand below the
/// readings: whoever stores the document may have deleted some.
static const QString KeysFollow = "\n[pozycje]\n";

static QStringList KeysOf(const TDataSet &positions)
{
    QStringList keys;
    for (int row = 0; row < positions.RecordCount(); ++row)
        keys += positions.ValueAt(row, positions["GUID"]).toString();
    return keys;
}

/// The first that are in no stored document, nor in this one: whoever took them has closed his without saving. Those of
/// stored ones go.
static QString FindUnstoredReadings(const QFileInfo &file, const TDataSet &positions)
{
    const QStringList here = KeysOf(positions);
    for (const QFileInfo &kept : file.dir().entryInfoList({file.fileName() + ".*"}, QDir::Files, QDir::Time)) {
        const QString last = kept.fileName().mid(file.fileName().size() + 1);
        if (QUuid::fromString(last).isNull())
            continue;
        const QStringList keys = ReadTextFile(kept.filePath()).section(KeysFollow, 1).split(u'\n') << last;
        const QVariantList added(keys.begin(), keys.end());
        if (SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM oppo WHERE GUID IN (?)) "
                                      "OR EXISTS (SELECT 1 FROM zmpo WHERE GUID IN (?))",
                                      added, added}))
            QFile::remove(kept.filePath());
        else if (std::ranges::none_of(keys, [&](const QString &key) { return here.contains(key); }))
            return kept.filePath();
    }
    return {};
}

/// The terminal may have its readings no more. So they are kept until they are stored, and offered again. True when the
/// user wants former ones now.
static bool TakesFormerReadings(QString &fileName, const TDataSet &positions)
{
    const bool isPart = QFileInfo(fileName).size() > 0; // these were not added
    const QString former = isPart ? fileName : FindUnstoredReadings(QFileInfo(fileName), positions);
    if (fileName.isEmpty() || former.isEmpty())
        return false;
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        QString(isPart ? "Te odczyty terminala z %1 nie trafiły do dokumentu. Czy wczytać je jeszcze raz?"
                       : "Dokumentu z odczytami terminala z %1 nie zapisano. Czy wczytać je jeszcze raz?")
            .arg(FormatDateTime("dd.mm.yyyy hh:nn", QFileInfo(former).lastModified())),
        "Nie: zostaną usunięte, a program odczyta terminal.", mkYesNoCancel);
    if (answer == mrCancel)
        throw EAbort();
    if (answer == mrNo && !QFile::remove(former))
        throw EError(QString("Nie można usunąć odczytów z poprzedniego razu: \"%1\".").arg(former));
    if (answer == mrYes)
        fileName = former;
    return answer == mrYes;
}

/// When the maker's program breaks off, the terminal keeps its readings: they would come in twice.
static bool ReadTerminal(const TTerminalStation &station)
{
    const QString part = station.Readings + ".przerwane";
    const auto setAside = [&] {
        return QFileInfo(station.Readings).isFile() && (!QFile::exists(part) || QFile::remove(part)) &&
               QFile::rename(station.Readings, part);
    };
    try {
        return RunTerminalProgram(station, false) || (setAside(), false);
    } catch (const EAbort &) {
        throw; // he doesn't trust it
    } catch (const EError &error) {
        throw EError(error.Message() + (setAside() ? "\nCo zdążył odczytać, jest w pliku " + part : QString()));
    }
}

/// Some makers' programs end the last line, and some don't: then it may be the part of a number, unless it is as long
/// as the one before.
static bool AgreesToLastLine(const QString &text, const QString &fileName)
{
    const QStringList lines = LinesOf(text);
    const qsizetype last = lines.size() - 1;
    return lines[last].isEmpty() || (last > 0 && lines[last].size() == lines[last - 1].size()) ||
           DBScreenApp->AskYesNo(
               QString("Plik z odczytami urywa się w wierszu %1: \"%2\".\nJeżeli czegoś w nim brakuje, "
                       "odpowiedz \"Nie\" i dopisz to w pliku %3.\nCzy ten wiersz jest cały?")
                   .arg(lines.size())
                   .arg(lines[last], fileName),
               false);
}

void ImportFromTerminal(TShlOperacje &positions)
{
    const TTerminalStation station = ReadTerminalStation();
    QString readings = station.Readings;
    const bool isFormer = TakesFormerReadings(readings, *positions.GetDataSet());
    if (!isFormer && !ReadTerminal(station))
        return;
    if (readings.isEmpty() && !AskPositionsFile(readings))
        return;
    if (!QFile::exists(readings))
        return DBScreenApp->ShowWarning("Brak pliku wyjściowego.");
    const QString text = ReadTextFile(readings).section(KeysFollow, 0, 0);
    if (!isFormer && !AgreesToLastLine(text, readings))
        return;
    QList<TFilePosition> found = ParseReadings(text, station.Separator);
    FindGoodsOf(found, fsBarcode);
    const QStringList before = KeysOf(*positions.GetDataSet());
    const QList<int> added = AddFilePositions(found, positions);
    if (added.isEmpty() || station.Readings.isEmpty())
        return;
    QStringList keys = KeysOf(*positions.GetDataSet()), taken, left = LinesOf(text);
    keys.removeIf([&](const QString &key) { return before.contains(key); });
    for (auto line = added.crbegin(); line != added.crend(); ++line)
        taken.prepend(left.takeAt(*line - 1));
    WriteTextFile(station.Readings + u'.' + keys.last(), taken.join(u'\n') + KeysFollow + keys.join(u'\n'));
    QFile::remove(readings);
    if (left.removeAll(QString()); !left.isEmpty())
        WriteTextFile(station.Readings, left.join(u'\n'));
}
