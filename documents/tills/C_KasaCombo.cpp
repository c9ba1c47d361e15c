#include "C_KasaCombo.h"

#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QThread>

#include "framework/data/SqlWork.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/props/TSetting.h"
#include "framework/props/TrustedPrograms.h"
#include "framework/props/Values.h"
#include "masterdata/devices/C_DeviceFiles.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<QString> ComboFolder("Kasa", "KatalogKasyFiskalnejPosNetCombo", "");

// The program

bool IsProcessRunning(const QString &program)
{
    constexpr int longestName = 15; // as the system keeps it
    const QString name = QFileInfo(program).fileName();
    const auto contents = [](const QString &fileName) {
        QFile file(fileName);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    };
    for (const QString &process : QDir("/proc").entryList({"[0-9]*"}, QDir::Dirs)) {
        const QString folder = "/proc/" + process;
        if (QString::fromUtf8(contents(folder + "/comm")).trimmed() != name.left(longestName))
            continue;
        const QByteArray command = contents(folder + "/cmdline");
        if (command.isEmpty())
            continue; // It has ended, and nobody has asked how.
        const QList<QByteArray> words = command.split('\0');
        const bool isOfOtherFolder = std::ranges::any_of(words, [&](const QByteArray &word) {
            const QString path = QString::fromUtf8(word);
            return path.startsWith(u'/') && path.endsWith(u'/' + name) && path != program;
        });
        if (!isOfOtherFolder)
            return true;
    }
    return false;
}

TComboFolders::TComboFolders(const TKasaFiskalna &kasa) : FRoot(ComboFolder()), FNumber(QString::number(kasa.Key))
{
    if (FRoot.isEmpty())
        throw EError("Nie podano folderu programu kas (ustawienie \"KatalogKasyFiskalnejPosNetCombo\").");
    FRoot = QDir::cleanPath(FRoot) + u'/';
    for (const QString &folder : {FRoot + "dane/wejscie/TMP/", FRoot + "dane/wejscie/" + FNumber})
        if (!QDir().mkpath(folder))
            throw EError(QString("Nie moge utworzyć katalogu \"%1\"").arg(folder));
}

bool TComboFolders::StartProgram(const std::function<bool()> &stopped) const
{
    constexpr int untilItWatches = 5000;
    const QString program = FRoot + "bin/sk_d.exe";
    if (IsProcessRunning(program))
        return true;
    RequireTrust(program);
    ProgressWizard().AddLine("Uruchomienie oprogramowania kasy fiskalnej");
    QProcess process;
    process.setProgram(program);
    process.setWorkingDirectory(FRoot + "bin/");
    process.setStandardOutputFile(QProcess::nullDevice());
    process.setStandardErrorFile(QProcess::nullDevice());
    if (!process.startDetached())
        throw EError(QString("Uruchomienie programu %1 nie powiodło się !!!").arg(program));
    QElapsedTimer since;
    for (since.start(); since.elapsed() < untilItWatches; QThread::msleep(50))
        if (stopped())
            return false;
    return true;
}

QString TComboFolders::Input(TComboRequest request) const
{
    return FRoot + "dane/wejscie/" + FNumber + (request == crGoods ? "/dplu_in.txt" : "/Oplu_in.txt");
}

QString TComboFolders::Answer(TComboRequest request) const
{
    return FRoot + "dane/wyjscie/" + FNumber + (request == crGoods ? "/dplu_out.txt" : "/Oplu_out.txt");
}

void TComboFolders::Send(TComboRequest request, const QStringList &records) const
{
    static const QMap<TComboRequest, QStringList> heads{
        {crGoods, {"@0", "@0,1", "@"}}, {crReadSales, {"@2", "@", "@"}}, {crReadAndZeroSales, {"@2", "@0,0,1", "@"}}};
    const QString prepared = FRoot + "dane/wejscie/TMP/" + QFileInfo(Input(request)).fileName();
    WriteDeviceFile(prepared, QStringList{"@" + FNumber} + heads[request] + records);
    if (QFile::exists(Answer(request)) && !QFile::remove(Answer(request)))
        throw EError(QString("Nie można usunąć pliku \"%1\".").arg(Answer(request)));
    // At once as a whole: the program may look at any moment.
    QFile::remove(Input(request));
    if (!QFile::rename(prepared, Input(request)))
        throw EError(QString("Nie można zapisać pliku \"%1\".").arg(Input(request)));
}

bool TComboFolders::WaitForAnswer(TComboRequest request, const std::function<bool()> &stopped) const
{
    if (WaitForDeviceFile(Answer(request), stopped))
        return true;
    QFile::remove(Input(request));
    return false;
}

void TComboFolders::KeepAnswer(TComboRequest request) const
{
    if (QDir().mkpath(FRoot + "Tmp"))
        QFile::copy(Answer(request), FRoot + "Tmp/S_" + NewGUIDString() + ".txt");
}

// Goods

QString ComboCode(const QString &symbol)
{
    return symbol.rightJustified(5, u'0').right(5);
}

QString FormatComboPrice(const TDecimal &amount)
{
    return amount.IsZero() ? "00" : amount.Rounded(2).ToString().remove(u'.');
}

QString ComboUnitCode(int unit)
{
    static const QMap<int, QString> codes{{2, "2"}, {14, "4"}, {20, "8"}};
    return codes.value(unit, "1");
}

QString GoodsLineCombo(const TKasaGoods &goods)
{
    QString name = goods.Name.leftJustified(24, u' ', true);
    for (QChar &letter : name)
        letter = letter >= u'a' && letter <= u'z' ? letter.toUpper() : letter == u'\t' ? u' ' : letter;
    return QStringList{"#" + ComboCode(goods.Symbol),
                       "0",
                       name,
                       goods.VatLetter,
                       FormatComboPrice(goods.GrossPrice),
                       "0",
                       "3",
                       "1",
                       "0",
                       "1",
                       goods.Group,
                       ComboUnitCode(goods.Unit),
                       "0",
                       "0",
                       "1",
                       goods.Barcode.isEmpty() ? QString(13, u'0') : goods.Barcode}
        .join(u'\t');
}

// Sales

QList<TKasaSale> LoadSalesFileCombo(const QString &fileName)
{
    QList<TKasaSale> sales;
    ReadDeviceLines(ReadDeviceFile(fileName), [&sales](const QString &line, int) {
        if (line.startsWith(u'@'))
            return;
        const QStringList fields = line.split(u'\t');
        if (fields.size() < 5)
            throw EError("to nie kod, ilość i wartość.");
        AddKasaSale(sales, {.Code = fields[0].mid(1, 20).trimmed(),
                            .Quantity = KasaCounter(fields[3], 3),
                            .Value = KasaCounter(fields[4], 2)});
    });
    return sales;
}

void FindGoodsForCombo(QList<TKasaSale> &sales)
{
    QVariantList codes;
    for (const TKasaSale &sale : std::as_const(sales))
        codes += ComboCode(sale.Code);
    QHash<QString, QString> goods;
    const auto rows = SqlWork->OpenQuery(
        {"SELECT RIGHT(CONCAT('00000', symbol), 5) AS code, MIN(GUID) AS GUID FROM TowrNg WHERE deleted = 0 "
         "AND symbol REGEXP '^[0-9]*$' AND RIGHT(CONCAT('00000', symbol), 5) IN (?) GROUP BY 1 HAVING COUNT(*) = 1",
         codes});
    for (; !rows->Eof(); rows->Next())
        goods[rows->FieldByName("code")->AsString()] = rows->FieldByName("GUID")->AsString();
    for (TKasaSale &sale : sales)
        sale.Goods = goods.value(ComboCode(sale.Code));
}
