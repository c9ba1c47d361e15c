#include "C_FilePositions.h"

#include "C_Terminal.h"
#include "documents/engine/C_ShlOperacje.h"
#include "documents/values/C_PositionValues.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"

// Reading

/// Each line that is not empty; what a line raises is told for all of them together.
static QList<TFilePosition> ParseLines(const QString &text,
                                       const std::function<TFilePosition(const QString &line)> &parse)
{
    QList<TFilePosition> positions;
    QStringList faults;
    int number = 0;
    for (const QString &line : text.split(QRegularExpression("\r?\n"))) {
        ++number;
        if (line.trimmed().isEmpty())
            continue;
        try {
            positions += parse(line);
            positions.last().Line = number;
        } catch (const EError &fault) {
            faults += QString("Wiersz %1: %2").arg(number).arg(fault.Message());
        }
    }
    if (!faults.isEmpty())
        throw EError("Błąd przetwarzania! Nie wczytano niczego.\n" + faults.join(u'\n'));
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

static QHash<QString, QString> GoodsBy(const QString &column, const QVariantList &codes, const QString &contractor)
{
    TSqlText sql;
    if (column == "oferty")
        sql = {"SELECT O.symbol AS code, MIN(T.GUID) AS GUID FROM oferty O JOIN TowrNg T ON T.GUID = O.idntowr WHERE "
               "T.deleted = 0 "
               "AND O.symbol IN (?) AND O.kontrGUID = ? GROUP BY O.symbol",
               codes, contractor};
    else
        sql = "SELECT T." + TSqlText::Name(column) +
              " AS code, MIN(T.GUID) AS GUID FROM TowrNg T WHERE T.deleted = 0 AND T." + TSqlText::Name(column) +
              TSqlText(" IN (?) GROUP BY 1", codes);
    QHash<QString, QString> goods;
    for (const auto rows = SqlWork->OpenQuery(sql); !rows->Eof(); rows->Next())
        goods[rows->FieldByName("code")->AsString().toUpper()] = rows->FieldByName("GUID")->AsString();
    return goods;
}

void FindGoodsOf(QList<TFilePosition> &positions, TFileSymbol symbol, const QString &contractor)
{
    static const QStringList columns{"symbol", "symboludost", "SymbolProducenta", "oferty", "Kod_kreskowy"};
    for (const QString &column : {columns[symbol], columns[fsBarcode]}) {
        QVariantList codes;
        for (const TFilePosition &position : std::as_const(positions))
            if (position.Goods.isEmpty() && !codes.contains(position.Code))
                codes += position.Code;
        if (codes.isEmpty())
            return;
        const QHash<QString, QString> goods = GoodsBy(column, codes, contractor);
        for (TFilePosition &position : positions)
            if (position.Goods.isEmpty())
                position.Goods = goods.value(position.Code.toUpper());
    }
    if (symbol != fsBarcode)
        return;
    for (TFilePosition &position : positions)
        if (position.Goods.isEmpty())
            position.Goods =
                SqlWork->GetStringValue({"SELECT IF(COUNT(*) = 1, MIN(GUID), '') FROM TowrNg WHERE deleted = 0 AND "
                                         "INSTR(Kod_kreskowy, ?) > 0",
                                         position.Code});
}

// Positions

bool AddFilePositions(const QList<TFilePosition> &found, TShlOperacje &positions)
{
    QStringList unknown;
    for (const TFilePosition &position : found)
        if (position.Goods.isEmpty())
            unknown += QString("Wiersz %1: brak towaru o symbolu \"%2\"").arg(position.Line).arg(position.Code);
    if (found.isEmpty() || unknown.size() == found.size()) {
        DBScreenApp->ShowWarning(found.isEmpty() ? QString("W pliku nie ma żadnej pozycji.") : unknown.join(u'\n'));
        return false;
    }
    if (!unknown.isEmpty() && !DBScreenApp->AskYesNo(unknown.join(u'\n') + "\n\nCzy dodać pozostałe pozycje?", false))
        return false;
    for (const TFilePosition &position : found) {
        if (position.Goods.isEmpty())
            continue;
        positions.Append();
        positions.Set("idntowr", position.Goods);
        positions.Set("ilosc", position.Quantity);
        if (!position.Price.IsZero())
            positions.Set("cenanet", position.Price);
        if (const bool isGross = !position.Gross.IsZero(); isGross || !position.Net.IsZero()) {
            positions.Set("Rodzaj_Przeliczenia", int(isGross ? rmGrossValue : rmNetValue));
            positions.Set(isGross ? "wartbrt" : "wartnetWal", isGross ? position.Gross : position.Net);
        }
        positions.Post();
    }
    return true;
}

void ImportPositionsFile(TShlOperacje &positions, const QString &contractor)
{
    const int symbol = DBScreenApp->ChooseRadio(
        "Wybór symbolu ", {"Symbol nasz", "Symbol u dostawcy", "Symbol producenta", "Symbol z oferty"});
    QString fileName;
    if (symbol < 0 || !DBScreenApp->OpenFileDialog(
                          fileName, "txt", "Pliki tekstowe (*.txt)|*.txt|Csv (*.csv)|*.csv|Wszystkie (*.*)|*.*"))
        return;
    QList<TFilePosition> found = ParsePositions(ReadTextFile(fileName));
    FindGoodsOf(found, TFileSymbol(symbol), contractor);
    AddFilePositions(found, positions);
}

void ImportFromTerminal(TShlOperacje &positions)
{
    const TTerminalStation station = ReadTerminalStation();
    QFile::remove(station.Readings); // those of last time
    if (!RunTerminalProgram(station, false))
        return;
    if (!QFile::exists(station.Readings))
        return DBScreenApp->ShowWarning("Brak pliku wyjściowego.");
    QList<TFilePosition> found = ParseReadings(ReadTextFile(station.Readings), station.Separator);
    FindGoodsOf(found, fsBarcode);
    AddFilePositions(found, positions);
}
