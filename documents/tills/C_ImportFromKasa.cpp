#include "C_ImportFromKasa.h"

#include <QDir>

#include "C_KasaCombo.h"
#include "C_KasaLSH.h"
#include "documents/guards/C_DocumentLock.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "documents/values/C_PositionValues.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/props/TOvraReg.h"
#include "framework/props/Values.h"
#include "masterdata/devices/C_DeviceFiles.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

/// Asked by everything that waits for a register.
static bool GivesUpOnKasa()
{
    return ProgressWizard().Cancelled() && ProgressWizard().AskCancel();
}

/// However the work ends, its window does not outlast it.
static auto ClosesKasaLog()
{
    return qScopeGuard([] {
        if (ProgressWizard().IsRunning())
            ProgressWizard().Close();
    });
}

static QString KasaTime(const QDateTime &time)
{
    return FormatDateTime("dd.mm.yyyy hh:nn", time);
}

TShellImportFromKasa::TShellImportFromKasa()
{
    SetupShell(kmList, "S", "idn");
}

TSqlText TShellImportFromKasa::GetDefaultSQL()
{
    return {"SELECT S.* FROM kasyfiskalne_sprzedaz S WHERE S.odczyt = ? ORDER BY S.idn", FReading};
}

/// The price class for registers that have none of their own.
static int PriceClassOfWorkstation()
{
    return TOvraReg("DBCONNECT\\CONFIG", "Kelt2003").ReadInteger("KlasaCenowa", 1);
}

static TKasaFiskalna KasaOfRow(const TDataSet &row)
{
    const int priceClass = row["Klasa_Cenowa"]->AsInteger();
    return {.Key = row["idn"]->AsInteger(),
            .Family = row["typ_interfejsu"]->AsInteger(),
            .Port = row["nr_com"]->AsInteger(),
            .Number = row["nr_tem"]->AsInteger(),
            .PriceClass = priceClass ? priceClass : PriceClassOfWorkstation(),
            .NameLength = row["max_dl_nazwy_tow"]->AsInteger()};
}

int TShellImportFromKasa::ChooseKasa()
{
    const auto chosen = TPlaces::Place(siKasyFiskalne)->ChooseRecord({.Caption = "Wybierz kasę"});
    if (!chosen)
        return -1;
    FKasa = KasaOfRow(*chosen->GetDataSet());
    return FKasa.Family;
}

// Goods

/// What the register is sent, and the code by which it will know the goods.
struct TKasaRecord
{
    QString Code, Line;
};

/// Names the goods that the register cannot take, and those whose sales nobody could tell from others'.
static QStringList RecordsForKasa(const QList<TKasaGoods> &goods, TKasaRecord (*record)(const TKasaGoods &goods),
                                  const std::function<void(QList<TKasaSale> &codes)> &find)
{
    QStringList lines;
    QList<TKasaSale> codes;
    for (const TKasaGoods &item : goods) {
        TKasaRecord made;
        try {
            made = record(item);
        } catch (const EError &fault) {
            ProgressWizard().AddError(fault.Message());
        }
        codes += {.Code = made.Code};
        lines += made.Line;
    }
    find(codes);
    for (int i = 0; i < goods.size(); ++i)
        if (!codes[i].Code.isEmpty() && codes[i].Goods != goods[i].GUID) {
            ProgressWizard().AddError(QString("Kod %1 nie wskazuje jednego towaru - TOWAR : %2 (ma go też inny towar, "
                                              "albo ten jest wycofany)")
                                          .arg(codes[i].Code, goods[i].Symbol));
            lines[i].clear();
        }
    lines.removeAll({});
    return lines;
}

static void StartGoodsForKasa()
{
    ProgressWizard().Start("Trwa eksport danych", "Ustalenie rekordów do eksportu", 0, true);
}

static void FinishGoodsForKasa(qsizetype accepted)
{
    if (accepted > 0)
        ProgressWizard().FinishInfo(QString("Kasa przyjęła towary: %1").arg(accepted));
    else
        ProgressWizard().Finish();
}

void TShellImportFromKasa::ExportGoodsLSH(const QVariantList &goods)
{
    const QString fileName = "TOWARY.TXT", file = FileOfLSH457(fileName);
    const auto end = ClosesKasaLog();
    StartGoodsForKasa();
    TFProgressWizard &log = ProgressWizard();
    log.AddLine("Przygotowanie danych do eksportu");
    const QStringList lines = RecordsForKasa(
        GoodsForKasa(goods, FKasa, 16),
        [](const TKasaGoods &item) {
            const QString code = ValidateKasaCodes(item);
            return TKasaRecord{code, GoodsLineLSH(code, item)};
        },
        [](QList<TKasaSale> &codes) { FindGoodsForKasa(codes, true); });
    if (lines.isEmpty())
        return log.FinishError("Nie znaleziono pozycji do eksportu !");
    log.AddLine("Przygotowanie formatu danych");
    WriteDeviceFile(file, lines);
    log.AddLine("Eksport danych do urządzenia");
    const auto result = RunLSH457(FKasa, fileName, lmSendGoods, GivesUpOnKasa);
    if (result.value_or(0) != 0)
        return log.FinishError("Wystąpił błąd: " + KasaErrorText(*result));
    FinishGoodsForKasa(result ? lines.size() : 0);
}

/// An answer of more than three lines tells what went wrong.
static bool CheckComboErrors(const QString &answer)
{
    const QStringList lines = ReadDeviceFile(answer);
    QFile::remove(answer);
    if (lines.size() <= 3)
        return false;
    for (const QString &line : lines)
        ProgressWizard().AddError(line);
    ProgressWizard().FinishError("Błędy podczas exportu towarów do kasy");
    return true;
}

void TShellImportFromKasa::ExportGoodsCombo(const QVariantList &goods)
{
    const TComboFolders folders(FKasa);
    const auto end = ClosesKasaLog();
    StartGoodsForKasa();
    TFProgressWizard &log = ProgressWizard();
    const QStringList lines = RecordsForKasa(
        GoodsForKasa(goods, FKasa, 24),
        [](const TKasaGoods &item) {
            if (!IsDigitsOnly(item.Symbol))
                throw EError(QString("Towar %1 (%2) nie zsotanie przeniesiony do kasy fiskalnej. Symbol zawiera liery.")
                                 .arg(item.Name, item.Symbol));
            return TKasaRecord{ComboCode(item.Symbol), GoodsLineCombo(item)};
        },
        FindGoodsForCombo);
    if (lines.isEmpty())
        return log.FinishError("Nie znaleziono pozycji do eksportu !");
    log.AddLine("Eksport danych do urządzenia");
    if (!folders.StartProgram(GivesUpOnKasa))
        return log.Finish();
    folders.Send(crGoods, lines);
    log.AddLine("Wprowadzanie danych do kasy");
    if (!folders.WaitForAnswer(crGoods, GivesUpOnKasa))
        FinishGoodsForKasa(0);
    else if (!CheckComboErrors(folders.Answer(crGoods)))
        FinishGoodsForKasa(lines.size());
}

void ExportGoodsToKasa(const QVariantList &goods)
{
    TShellImportFromKasa kasa;
    if (const int family = kasa.ChooseKasa(); family == 0)
        kasa.ExportGoodsLSH(goods);
    else if (family > 0)
        kasa.ExportGoodsCombo(goods);
}

// Readings

void TShellImportFromKasa::Store(const TSales &sales, TState state)
{
    TSaveScope save(*SqlWork->GetConnection());
    const QDateTime time = SqlWork->GetDateTimeValue(
        {"SELECT MIN(czas) FROM kasyfiskalne_sprzedaz WHERE odczyt = ?", FReading}, QDateTime::currentDateTime());
    // What was read before and never zeroed is still in the counters.
    SqlWork->ExecSQL({"DELETE FROM kasyfiskalne_sprzedaz WHERE odczyt = ? OR (kasa = ? AND stan < ?)", FReading,
                      FKasa.Key, int(ksZeroed)});
    QList<QVariantList> rows;
    for (const TKasaSale &sale : sales)
        rows += QVariantList{FReading,
                             FKasa.Key,
                             time,
                             int(state),
                             sale.Code,
                             sale.Goods,
                             QVariant::fromValue(sale.Quantity),
                             QVariant::fromValue(sale.Value)};
    SqlWork->ExecSQL(BuildInsertSQL("kasyfiskalne_sprzedaz",
                                    {"odczyt", "kasa", "czas", "stan", "kod", "idntowr", "ilosc", "wartosc"}, rows));
    save.Commit();
}

void TShellImportFromKasa::SetState(TState state)
{
    SqlWork->ExecSQL({"UPDATE kasyfiskalne_sprzedaz SET stan = ? WHERE odczyt = ?", int(state), FReading});
}

QList<TKasaSale> TShellImportFromKasa::Stored()
{
    TSales sales;
    Reopen();
    ReadEachRow(*GetDataSet(), [&] {
        sales += {.Code = FieldByName("kod")->AsString(),
                  .Quantity = FieldByName("ilosc")->AsDecimal(),
                  .Value = FieldByName("wartosc")->AsDecimal(),
                  .Goods = FieldByName("idntowr")->AsString()};
    });
    return sales;
}

/// Names the sales of goods that nobody knows.
static bool AreKasaGoodsKnown(const QList<TKasaSale> &sales, const QString &what)
{
    QStringList unknown;
    for (const TKasaSale &sale : sales)
        if (sale.Goods.isEmpty())
            unknown += QString("Kod %1: ilość %2, wartość %3 zł")
                           .arg(sale.Code, FormatNumber("0.###", sale.Quantity), FormatNumber("#,##0.00", sale.Value));
    if (unknown.isEmpty())
        return true;
    if (ProgressWizard().IsRunning())
        ProgressWizard().Close();
    DBScreenApp->ShowStrings("Sprzedaż nieznanych towarów",
                             what.split(u'\n') + QStringList{"Uzupełnij kartoteki towarów i powtórz import.", ""} +
                                 unknown);
    return false;
}

/// A register that was told to zero its counters may not have answered. They only grow, so one that is smaller now has
/// been at zero.
TShellImportFromKasa::TFormer TShellImportFromKasa::FinishFormer(const TSales &now)
{
    FReading = SqlWork->GetStringValue(
        {"SELECT odczyt FROM kasyfiskalne_sprzedaz WHERE kasa = ? AND stan = ? LIMIT 1", FKasa.Key, int(ksZeroing)});
    if (FReading.isEmpty())
        return foNone;
    const TSales before = Stored();
    const bool mayHaveGrown = std::ranges::all_of(before, [&now](const TKasaSale &sale) {
        const auto same = std::ranges::find(now, sale.Code, &TKasaSale::Code);
        return same != now.end() && same->Quantity >= sale.Quantity && same->Value >= sale.Value;
    });
    if (mayHaveGrown) {
        const TModalResult printed = DBScreenApp->MessageBoxKind(
            QString("Kasa nie potwierdziła wyzerowania liczników po odczycie z %1.\nCzy wydrukowała wtedy raport "
                    "sprzedaży?")
                .arg(KasaTime((*this)["czas"]->AsDateTime())),
            {}, mkYesNoCancel);
        if (printed != mrYes)
            return printed == mrNo ? foNone : foGaveUp;
    }
    SetState(ksZeroed);
    return foZeroed;
}

bool TShellImportFromKasa::ImportSales(const std::function<bool(TSales &sales)> &read, void (*find)(TSales &sales),
                                       const std::function<bool(TSales &sales)> &zero)
{
    TDocumentLock lock;
    if (!lock.Take("kasyfiskalne", QString::number(FKasa.Key))) {
        DBScreenApp->ShowWarning("Inne stanowisko odczytuje właśnie tę kasę.");
        return false;
    }
    const auto end = ClosesKasaLog();
    TSales sales;
    if (!read(sales))
        return false;
    if (const TFormer former = FinishFormer(sales); former != foNone)
        return former == foZeroed;
    if (sales.isEmpty()) {
        ProgressWizard().FinishWarning("Plik importu sprzedaży z kasy fiskalnej nie zawiera pozycji!");
        return false;
    }
    find(sales);
    if (!AreKasaGoodsKnown(sales, "Kasa sprzedała towary, których nie ma u nas.\nJej liczniki nie zostały wyzerowane."))
        return false;
    FReading = NewGUIDString();
    ProgressWizard().AddLine("Zapis wyników do bazy");
    Store(sales, ksRead);
    ProgressWizard().AddLine("Zerowanie liczników w kasie fiskalnej");
    if (!zero(sales)) {
        if (ProgressWizard().IsRunning()) // she gave up
            ProgressWizard().FinishWarning(
                "Odczyt jest zapamiętany. Następny import sprawdzi, czy kasa wyzerowała liczniki.");
        return false;
    }
    find(sales);
    Store(sales, ksZeroed);
    return true;
}

/// False when the register did not do it.
static bool CheckKasaResult(std::optional<int> result)
{
    if (result.value_or(0) != 0)
        ProgressWizard().FinishError("Wystąpił błąd: " + KasaErrorText(*result));
    return result == 0;
}

/// The counters as they were last seen before they were zeroed: somebody may have sold since they were first read.
static void AddSoldMeanwhile(QList<TKasaSale> &sales, const QList<TKasaSale> &atLast)
{
    for (const TKasaSale &sale : atLast) {
        const auto same = std::ranges::find(sales, sale.Code, &TKasaSale::Code);
        if (same == sales.end()) {
            sales += sale;
        } else {
            same->Quantity = std::max(same->Quantity, sale.Quantity);
            same->Value = std::max(same->Value, sale.Value);
        }
    }
}

bool TShellImportFromKasa::ImportSalesLSH()
{
    const QString fileName = "SPRZEDAZ.TXT", file = FileOfLSH457(fileName);
    const auto counters = [&](TSales &sales) {
        if (QFile::exists(file) && !QFile::remove(file))
            throw EError(QString("Nie można usunąć pliku \"%1\".").arg(file));
        if (!CheckKasaResult(RunLSH457(FKasa, fileName, lmReadSales, GivesUpOnKasa)))
            return false;
        sales = LoadSalesFileLSH(file);
        return true;
    };
    const auto read = [&](TSales &sales) {
        ProgressWizard().Start("Trwa import danych", "Pobieranie informacji z kasy", 0, true);
        return counters(sales);
    };
    const auto zero = [&](TSales &sales) {
        DBScreenApp->ShowMessage("Proszę poczekać na zakończenie wydruku raportu sprzedaży i nacisnąć OK");
        TSales atLast;
        if (!counters(atLast))
            return false;
        AddSoldMeanwhile(sales, atLast);
        Store(sales, ksZeroing);
        return CheckKasaResult(RunLSH457(FKasa, fileName, lmReportAndZero, GivesUpOnKasa));
    };
    return ImportSales(
        read, [](TSales &sales) { FindGoodsForKasa(sales); }, zero);
}

bool TShellImportFromKasa::ImportSalesCombo()
{
    const TComboFolders folders(FKasa);
    const auto answered = [&folders](TComboRequest request) {
        folders.Send(request);
        if (!folders.WaitForAnswer(request, GivesUpOnKasa))
            return false;
        folders.KeepAnswer(request);
        return true;
    };
    const auto read = [&](TSales &sales) {
        TFProgressWizard &log = ProgressWizard();
        log.Start("Import z kasy fiskalnej PostNet Combo", "Ustawienie parametrów", 0, true);
        log.AddLine(QString("Wybranie kasy nr \"%1\" ").arg(FKasa.Key));
        log.AddLine("Pobranie danych z kasy. Prosze czekać.");
        if (!folders.StartProgram(GivesUpOnKasa) || !answered(crReadSales))
            return false;
        log.AddLine("Pobieranie danych zakończyło się.");
        sales = LoadSalesFileCombo(folders.Answer(crReadSales));
        return true;
    };
    const auto zero = [&](TSales &sales) {
        SetState(ksZeroing);
        if (!answered(crReadAndZeroSales))
            return false;
        SetState(ksZeroed); // whatever it answers
        AddSoldMeanwhile(sales, LoadSalesFileCombo(folders.Answer(crReadAndZeroSales)));
        return true;
    };
    return ImportSales(read, FindGoodsForCombo, zero);
}

// The document

int TShellImportFromKasa::ChooseUnfinished()
{
    const auto rows =
        SqlWork->OpenQuery({"SELECT S.odczyt, S.kasa, K.nazwa, MIN(S.czas) AS czas, SUM(S.wartosc) AS wartosc "
                            "FROM kasyfiskalne_sprzedaz S JOIN kasyfiskalne K ON K.idn = S.kasa "
                            "WHERE S.stan = ? AND NOT EXISTS (SELECT 1 FROM opng N WHERE N.GUID = S.odczyt) "
                            "GROUP BY S.odczyt ORDER BY MIN(S.idn)",
                            int(ksZeroed)});
    QStringList readings, choices;
    for (; !rows->Eof(); rows->Next()) {
        readings += rows->FieldByName("odczyt")->AsString();
        choices += QString("Wystaw dokument: %1, sprzedaż do %2, %3 zł")
                       .arg(rows->FieldByName("nazwa")->AsString(), KasaTime(rows->FieldByName("czas")->AsDateTime()),
                            FormatNumber("#,##0.00", rows->FieldByName("wartosc")->AsDecimal()));
    }
    if (readings.isEmpty())
        return 0;
    const int chosen = DBScreenApp->ChooseRadio("Sprzedaż z kas bez dokumentu", choices << "Odczytaj kasę");
    FReading = readings.value(chosen);
    return chosen < 0 ? -1 : !FReading.isEmpty();
}

bool TShellImportFromKasa::ChooseWarehouseAndCreateDocument()
{
    if (SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM opng WHERE GUID = ?", FReading}) > 0) {
        DBScreenApp->ShowWarning("Ktoś wystawił już dokument tej sprzedaży.");
        return false;
    }
    TSales sales = Stored();
    const QDate day = (*this)["czas"]->AsDateTime().date();
    if (std::ranges::any_of(sales, [](const TKasaSale &sale) { return sale.Goods.isEmpty(); })) {
        const auto kasa = SqlWork->OpenQuery({"SELECT * FROM kasyfiskalne WHERE idn = ?", (*this)["kasa"]->Value()});
        FKasa = KasaOfRow(*kasa);
        FKasa.Family == 0 ? FindGoodsForKasa(sales) : FindGoodsForCombo(sales);
        Store(sales, ksZeroed);
        if (!AreKasaGoodsKnown(sales, "Kasa sprzedała towary, których nie ma u nas.\nSprzedaż czeka na dokument."))
            return false;
    }
    QVariant warehouse = FWarehouse;
    if (!TPlaces::Place(siMagazyny)->Choose(warehouse, "Wybierz magazyn sklepowy"))
        return false;
    FWarehouse = warehouse.toInt();
    return IssueDocument({.Kind = dkWZ, .SourceWarehouse = FWarehouse, .Date = day, .GUID = FReading}, *this);
}

/// The money is what the customers have paid, to the last grosz; prices follow from it.
bool TShellImportFromKasa::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    if (mode != omNew)
        return true;
    document.Set("rodzaj2", 0);
    document.Set("przeliczenie_B_N", 1);
    TShlPo &position = *document.GetPoShell();
    Reopen();
    ReadEachRow(*GetDataSet(), [&] {
        position.Append();
        position.Set("idntowr", FieldByName("idntowr")->Value());
        position.Set("ilosc", FieldByName("ilosc")->Value());
        position.Set("rabat", 0);
        position.Set("Rodzaj_Przeliczenia", int(rmGrossValue));
        position.Set("wartbrt", FieldByName("wartosc")->Value());
        position.Set("info", FieldByName("kod")->Value());
        position.Post();
    });
    return true;
}

bool TRIOKasa::ImportFromKasa()
{
    TShellImportFromKasa sales;
    if (const int unfinished = sales.ChooseUnfinished(); unfinished != 0)
        return unfinished > 0 && sales.ChooseWarehouseAndCreateDocument();
    const int family = sales.ChooseKasa();
    return family >= 0 && (family == 0 ? sales.ImportSalesLSH() : sales.ImportSalesCombo()) &&
           sales.ChooseWarehouseAndCreateDocument();
}
