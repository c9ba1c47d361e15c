#include "C_KasaLSH.h"

#include <QDir>

#include "framework/data/SqlWork.h"
#include "framework/props/TSetting.h"
#include "masterdata/devices/C_DeviceFiles.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<QString> ProgramLSH457("Kasa", "Systemowy Katalog Kasy Fiskalnej", "");
// Which code of the goods is the register's
static const TSetting<bool> KasaKnowsSymbols("Kasa", "KasaFiskalnaSymbToKodKres", true); // else barcodes
static const TSetting<bool> KasaCodeIsBarcode("Kasa", "WydzielonyKodFI", false);
static const TSetting<bool> KasaSellsByFiscalCode("Kasa", "KasaElzabKodFiskalnyAktywny", false);
static const TSetting<bool> TellsOfKasaCodes("Kasa", "KasaFiskalnaKomDlaKodow", true);

// The program

QString FileOfLSH457(const QString &name)
{
    if (ProgramLSH457().isEmpty())
        throw EError("Nie podano programu kas fiskalnych (ustawienie \"Systemowy Katalog Kasy Fiskalnej\").");
    return QFileInfo(ProgramLSH457()).dir().filePath(name);
}

/// What it leaves in the first four characters of a file: a decimal number, or a hexadecimal one from E000.
static int ResultOfLSH457(const QString &fileName, int exitCode)
{
    constexpr int noInformation = 9998;
    QFile file(fileName);
    if (!file.exists())
        return exitCode == 0 ? 0 : noInformation;
    if (!file.open(QIODevice::ReadOnly))
        return noInformation;
    const QString code = QString::fromLatin1(file.readLine()).left(4);
    const bool isHexadecimal = code.startsWith(u'E') || code.startsWith(u'F');
    bool isNumber = false;
    const int result = code.trimmed().toUShort(&isNumber, isHexadecimal ? 16 : 10);
    return isNumber ? result : noInformation;
}

std::optional<int> RunLSH457(const TKasaFiskalna &kasa, const QString &fileName, TLSHMode mode,
                             const std::function<bool()> &stopped)
{
    static const QMap<int, QStringList> switches{{lmSendGoods, {"/XD", "/B9600", "/T11", "/AABDE"}},
                                                 {lmReadSales, {"/XU", "/B9600", "/T11", "/AAI", "/M2", "/ZI"}},
                                                 {lmReportAndZero, {"/XJ", "/B9600", "/J120", "/M01"}}};
    const QString result = FileOfLSH457("LSH457.ERR");
    QFile::remove(result); // that of last time
    const auto exitCode =
        RunDeviceProgram(ProgramLSH457(),
                         QStringList{QString("/P%1").arg(kasa.Port), QString("/E%1").arg(kasa.Number)} +
                             switches[mode] + QStringList{"/F" + fileName},
                         stopped);
    if (!exitCode)
        return {};
    return ResultOfLSH457(result, *exitCode);
}

QString KasaErrorText(int code)
{
    static const QHash<int, const char *> texts{
        {0, " O.K. "},
        {101, "Błąd polecenia"},
        {104, "Nieprawidłowy rozmiar pakietu FDS"},
        {105, "Nieprawidłowy rozmiar pakietu danych"},
        {106, "Nieznany pakiet"},
        {107, "File type error"},
        {110, "Nieprawidłowy numer pliku (nieprawidłowy parametr /T)"},
        {111, "Chcesz przypisać kod lub grupę do nieaktywnej stawki podatkowej"},
        {112, "W kasie znajduje się już kod lub grupa o nazwie, którą chcesz wysłać"},
        {200, "Błąd transmisji"},
        {201, "Linia została rozłączona"},
        {202, "ER off error"},
        {203, "DR off error (kasa nie zrozumiała końca transmisji)"},
        {204, "CD off error at receiving sequence"},
        {205, "CD on error at transmission sequence"},
        {206, "CD off at transmission sequence"},
        {207, "Przekroczenie czasu oczekiwania lub ilości retransmisji"},
        {208, "Drukarka zajęta"},
        {300, "Błąd protokołu transmisji"},
        {401, "Błąd polecenia"},
        {402, "Podany plik w kasie nie jest otwarty (/T)"},
        {403, "Podany blok nie istnieje"},
        {404, "Podany rekord nie istnieje"},
        {405, "Plik pełny (za dużo danych)"},
        {406, "Błąd typu pliku"},
        {407, "Za dużo danych"},
        {408, "Nielegalne połączenie blokowych i nieblokowych tabelek"},
        {411, "Błąd tworzenia/kasowania pliku (srv)"},
        {600, "Błąd formatu parametru"},
        {601, "Nieprawidłowa zawartość parametru 1"},
        {602, "Nieprawidłowa zawartość parametru 2"},
        {603, "Nieprawidłowa zawartość parametru 3"},
        {604, "Nieprawidłowa zawartość parametru 4"},
        {605, "Nieprawidłowa zawartość parametru 5"},
        {611, "Zły numer joba (/J)"},
        {613, "Nieprawidłowy zakres (parametr /R)"},
        {622, "Nieprawidłowy numer pliku"},
        {623, "Nieprawidłowy zakres (parametr /R)"},
        {701, "Kasa posiada dane w licznikach (wymaga wykonania raportu fiskalnego)"},
        {702, "Kasa jest w trybie paragonu"},
        {900, "Kasa nadal wykonuje raport"},
        {901, "Kasa nie zakończyła jeszcze wykonywania poprzedniego raportu"},
        {1000, "Błąd otwarcia portu szeregowego"},
        {1001, "Brak łączności lub kasa wyłączona"},
        {1002, "Kasa nie odpowiada (zły numer lub kasa zajęta)"},
        {1100, "Błąd otwarcia pliku"},
        {1101, "Błąd odczytu pliku"},
        {1102, "Błąd zapisu"},
        {1105, "Plik pusty"},
        {1110, "Nieprawidłowe dane w pliku wejściowym"},
        {1150, "Nieprawidłowy numer linii"},
        {1151, "Za duży numer bloku"},
        {1160, "Nieprawidłowe dane w kasie"},
        {1200, "Brak obowiązkowego parametru /P"},
        {1201, "Brak obowiązkowego parametru /X"},
        {1202, "Brak obowiązkowego parametru /T"},
        {1203, "Brak obowiązkowego parametru /F"},
        {1204, "Brak parametru /A"},
        {1205, "Brak obowiązkowego parametru /J"},
        {1206, "Brak obowiązkowego parametru /M"},
        {1215, "Brak obowiązkowego parametru /N"},
        {1216, "Brak obowiązkowego parametru /G"},
        {1300, "Nieprawidłowy numer portu (parametr /P)"},
        {1301, "Nieprawidłowy parametr /X"},
        {1303, "Nieprawidłowy parametr /F"},
        {1304, "Nieprawidłowy parametr /A"},
        {1306, "Nieprawidłowy lub pusty parametr /M"},
        {1310, "Nieprawidłowy parametr /B"},
        {1311, "Nieprawidłowy parametr /Z"},
        {1312, "Nieprawidłowy parametr /E"},
        {1314, "Nieprawidłowy parametr /R"},
        {1315, "Nieprawidłowy parametr /N"},
        {1322, "Nieprawidłowy parametr /W"},
        {1323, "Nieprawidłowy parametr /r"},
        {1400, "Niewystarczający parametr /A"},
        {1500, "Parametr /A niezgodny z konfiguracją kasy"},
        {2000, "Błąd zgłoszony przez kasę"},
        {2100, "Niespodziewany koniec transmisji"},
        {2101, "Niespodziewany koniec transmisji"},
        {2300, "Błąd transmisji"},
        {2301, "Błąd transmisji - prawdopodobnie zabrakło papieru"},
        {5026, "Nieprawidłowy numer kasy (/E)"},
        {9000, "Brak pamięci"},
        {9998, "Błąd odczytu pliku LSH457.ERR - brak informacji o błędach"},
        {9999, "Błąd wewnętrzny programu"},
        {0xE001, "Niespodziewany koniec transmisji (nie wszystkie dane zostały odczytane)"},
        {0xE002, "Niespodziewane dane po ostatnim rekordzie (błąd protokołu)"},
        {0xE003, "Nieprawidłowy pakiet z zawartością pamięci fiskalnej"},
        {0xFFF1, "Transmisja przerwana przez użytkownika"}};
    return texts.value(code, "Nie znany kod błędu");
}

// Goods

QString ValidateKasaCodes(const TKasaGoods &goods)
{
    constexpr int longest = 6;
    const QString known = KasaKnowsSymbols() ? goods.Symbol : goods.Barcode;
    const QString code = KasaCodeIsBarcode() ? goods.Barcode : known;
    const QString onlyDigits = " (Kasa akceptuje wyłącznie cyfry...)";
    if (code.isEmpty()) // they are not for a shop
        throw EError(QString());
    if (!IsDigitsOnly(code) && KasaKnowsSymbols())
        throw EError("Błędny symbol TOWAR : " + goods.Symbol + onlyDigits);
    if (!IsDigitsOnly(code + known))
        throw EError(TellsOfKasaCodes() ? "Błędne pole \"KOD FI\" - TOWAR : " + goods.Symbol + onlyDigits : "");
    if (code.size() > longest)
        throw EError(QString("Za długi kod %1 - TOWAR : %2 (Kasa akceptuje najwyżej %3 cyfr)")
                         .arg(code, goods.Symbol)
                         .arg(longest));
    return code;
}

/// The register knows Polish letters only as capitals, and a comma would end the field.
static QString NameForLSH(QString name)
{
    for (QChar &letter : name)
        letter = letter == u',' ? u'.' : QStringView(u"ąćęłńóśźż").contains(letter) ? letter.toUpper() : letter;
    return name.leftJustified(16, u' ', true);
}

QString GoodsLineLSH(const QString &code, const TKasaGoods &goods)
{
    static const QRegularExpression group("^(?!0+$)[0-9]{1,2}$");
    const QString price = goods.GrossPrice.ToString().rightJustified(9);
    if (price.size() > 9)
        throw EError(QString("Za wysoka cena - TOWAR : %1").arg(goods.Symbol));
    return QStringList{code.rightJustified(6),
                       (group.match(goods.Group).hasMatch() ? goods.Group : "01").rightJustified(2, u'0'),
                       " 0",
                       "00",
                       "01",
                       "02",
                       "00",
                       "10",
                       price,
                       NameForLSH(goods.Name),
                       ""}
        .join(u',');
}

// Sales

QList<TKasaSale> LoadSalesFileLSH(const QString &fileName)
{
    QList<TKasaSale> sales;
    ReadDeviceLines(ReadDeviceFile(fileName), [&sales](const QString &line, int) {
        const QStringList fields = line.split(u',');
        if (fields.size() != 3)
            throw EError("to nie kod, wartość i ilość.");
        AddKasaSale(sales, {.Code = QString(fields[0]).remove(u' '),
                            .Quantity = KasaCounter(fields[2], 3),
                            .Value = KasaCounter(fields[1], 2)});
    });
    return sales;
}

void FindGoodsForKasa(QList<TKasaSale> &sales, bool asSent)
{
    const TSqlText column = TSqlText::Name(KasaSellsByFiscalCode() && !asSent           ? "kod_fiskalny"
                                           : KasaKnowsSymbols() && !KasaCodeIsBarcode() ? "symbol"
                                                                                        : "Kod_kreskowy");
    QVariantList codes;
    for (const TKasaSale &sale : std::as_const(sales))
        codes += sale.Code;
    QHash<QString, QString> goods;
    const auto rows = SqlWork->OpenQuery("SELECT " + column +
                                         " AS code, MIN(GUID) AS GUID FROM TowrNg WHERE deleted = 0 "
                                         "AND promocja_status <> 2 AND " +
                                         column + TSqlText(" IN (?) GROUP BY 1 HAVING COUNT(*) = 1", codes));
    for (; !rows->Eof(); rows->Next())
        goods[rows->FieldByName("code")->AsString()] = rows->FieldByName("GUID")->AsString();
    for (TKasaSale &sale : sales)
        sale.Goods = goods.value(sale.Code);
}
