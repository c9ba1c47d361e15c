#include "C_FiscalReceipt.h"

#include "C_FiscalDriver.h"
#include "documents/register/C_OperacjeCommands.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"

static const TSetting<int> LettersOfName("", "DrukarkaFiskalnaIleZankowNazwaTowaru", 40);
static const TSetting<int> PrinterTimeout("Wydruki", "DrukarkaFiskalna_PrintTimeOut", 500);

namespace {

enum TReceiptState { rsNotPrinted, rsPrinted, rsPrinting };

struct TReceiptLine
{
    QString Name;
    TDecimal Quantity;
    int IdnVat;
    TDecimal Price, Value;
};

struct TReceipt
{
    QString Document, Number;
    QList<TReceiptLine> Lines;
};

/// The printer said no, or was never asked: there is no receipt.
class EReceiptRefused : public EError
{
public:
    using EError::EError;
};

/// The printer broke off while it was closing the receipt.
class EReceiptUnknown : public EError
{
public:
    using EError::EError;
};

// Who prints it

/// Changes the state also in the copy that somebody may be editing. False when the document was in another state.
bool ChangeState(const QString &document, TReceiptState from, TReceiptState to)
{
    TSaveScope save(*SqlWork->GetConnection());
    if (SqlWork->ExecSQL(
            {"UPDATE opng SET paragon_printed = ? WHERE GUID = ? AND paragon_printed = ?", to, document, from}) != 1)
        return false;
    SqlWork->ExecSQL({"UPDATE opng_e SET paragon_printed = ? WHERE GUID = ?", to, document});
    save.Commit();
    return true;
}

/// Whether a receipt has come out that the program can't tell of.
QString WhoSaysSo()
{
    return MayChangeFiscalStatus() ? "Zaznacz to w rejestrze dokumentów, w menu \"Status\"."
                                   : "Zaznaczy to w rejestrze dokumentów ktoś, kto ma prawo \"Znacznik paragonu\".";
}

/// False when the document was printed or is being printed, and the user knows it.
bool IsFree(const QString &document)
{
    const int state = SqlWork->GetIntegerValue({"SELECT paragon_printed FROM opng WHERE GUID = ?", document}, -1);
    if (state == rsPrinted)
        DBScreenApp->ShowError("UWAGA\nDokument ten został już zafiskalizowany i nie podlega ponownemu wydrukowi!");
    else if (state == rsPrinting)
        DBScreenApp->ShowError("Dokument ten jest używany!\nParagon jest właśnie drukowany albo nie wiadomo, czy "
                               "wyszedł z drukarki. Sprawdź to. " +
                               WhoSaysSo());
    return state == rsNotPrinted;
}

/// To register a sale is to issue its receipt: whoever only looks at sales prints the document alone.
bool MayRegister(const QString &document)
{
    return MayCreateDocument(SqlWork->GetIntegerValue({"SELECT rodzaj FROM opng WHERE GUID = ?", document}));
}

/// What was registered today was sold today.
void RecordReceipt(const QString &document)
{
    TSaveScope save(*SqlWork->GetConnection());
    const QDate today = QDate::currentDate();
    for (const char *const table : {"opng", "opng_e"})
        SqlWork->ExecSQL(
            "UPDATE " + TSqlText::Name(table) +
            TSqlText(" SET paragon_printed = ?, datasprzed = ? WHERE GUID = ?", rsPrinted, today, document));
    SqlWork->ExecSQL({"UPDATE oppo SET datasprzed = ? WHERE idnoper = ?", today, document});
    save.Commit();
}

// What stands on it

/// A till knows no returns, so such a document is registered by its sums: each rate that it has.
QList<TReceiptLine> LinesOfRates(const QString &document, const QString &number)
{
    const auto rates =
        SqlWork->OpenQuery({"SELECT t.idVat, ROUND(t.netto + t.vat, 2) AS total FROM opng_vat t LEFT JOIN v_erp_vat v "
                            "ON v.ID = t.idVat WHERE t.idnoper = ? HAVING total <> 0 ORDER BY v.IdOrder, t.idVat",
                            document});
    QList<TReceiptLine> lines;
    for (; !rates->Eof(); rates->Next()) {
        const TDecimal total = (*rates)["total"]->AsDecimal();
        lines += {QString("Do FV końcowej nr %1 ").arg(number), 1, (*rates)["idVat"]->AsInteger(), total, total};
    }
    return lines;
}

QList<TReceiptLine> LinesOfPositions(TDataSet &positions)
{
    QList<TReceiptLine> lines;
    const int letters = LettersOfName();
    ReadEachRow(positions, [&] {
        const TDecimal quantity = positions["ilosc"]->AsDecimal().Rounded(3),
                       value = positions["wartbrt"]->AsDecimal().Rounded(2);
        const QString name = positions["towrnazwa"]->AsString();
        if (positions["ilosc"]->AsDecimal().IsZero())
            return;
        if (quantity.IsZero())
            throw EReceiptRefused(QString("Ilość towaru \"%1\" jest za mała dla drukarki fiskalnej.").arg(name));
        lines += {DeleteCharSet(name, u"\"'/\\").left(letters), quantity, positions["IdnVat"]->AsInteger(),
                  value.DividedBy(quantity, 4).Rounded(2), value};
    });
    return lines;
}

TReceipt ReadReceipt(const QString &document)
{
    constexpr int mostLines = 80;
    const QVariantList header = SqlWork->GetRowValues(
        {"SELECT nrdokfin, IF(FVRUdoWZ, 'idnoperfin', 'idnoper') FROM opng WHERE GUID = ?", document});
    // Notes that were priced as for an invoice have net prices; their gross ones would not add up on a till.
    if (SqlWork->GetIntegerValue(
            {"SELECT COUNT(*) FROM oppo WHERE idnWZ = ? AND rodzaj_przeliczenia NOT IN (3, 4, 5)", document}))
        throw EReceiptRefused(
            "Wśród dokumentów WZ podpiętych do tego paragonu\n znajdują się dokumenty przeliczone jak "
            "dla FV. \nW celu wydrukowania tego pargonu jest konieczne przeliczenie tych dokumentów "
            "WZ !!!");
    TReceipt receipt{document, header.value(0).toString(), {}};
    const auto positions =
        SqlWork->OpenClientDataSet("SELECT towrnazwa, ilosc, wartbrt, IdnVat "
                                   "FROM oppo "
                                   "WHERE usluga <> 2 AND (opakowanie_zwrotne = 0 OR wartbrt <> 0) AND " +
                                   TSqlText(header.value(1).toString()) + TSqlText(" = ? ORDER BY LP, GUID", document));
    bool hasReturns = false;
    for (; !positions->Eof(); positions->Next())
        hasReturns |= (*positions)["ilosc"]->AsDecimal() < 0;
    receipt.Lines = hasReturns ? LinesOfRates(document, receipt.Number) : LinesOfPositions(*positions);
    if (receipt.Lines.size() > mostLines)
        throw EReceiptRefused(QString("Błędna (zbyt duża) liczba pozycji wydruku fiskalnego.\nLiczba pozycji: %1")
                                  .arg(receipt.Lines.size()));
    if (receipt.Lines.isEmpty())
        throw EReceiptRefused("Ten dokument nie ma pozycji, które można wydrukować na drukarce fiskalnej.");
    return receipt;
}

// The talk with the printer

const char16_t *Wide(const QString &text)
{
    return reinterpret_cast<const char16_t *>(text.utf16());
}

/// Drivers are the work of others, who may throw anything.
template <class TWork>
auto Ask(const TWork &work)
{
    const QString what = "Errorek: Problem w czasie wydruku fiskalnego.";
    try {
        return work();
    } catch (const EError &) {
        throw;
    } catch (const std::exception &error) {
        throw EError(what + '\n' + QString::fromUtf8(error.what()));
    } catch (...) {
        throw EError(what);
    }
}

void Configure(IDrukFiskalny &driver, const TFiscalStation &station)
{
    driver.Configure(0);
    driver.SetPort(Wide(station.Port));
    driver.SetBaudRate("9600");
    driver.SetDataBits("8");
    driver.SetStopBits("1");
    driver.SetParity("N");
    driver.SetTimeout(PrinterTimeout());
}

/// Returns the total.
TDecimal SendLines(IDrukFiskalny &driver, const TReceipt &receipt)
{
    const auto check = [](bool accepted, const QString &what) {
        if (!accepted)
            throw EReceiptRefused("Drukarka fiskalna odrzuciła " + what + ".\nParagon nie został wydrukowany.");
    };
    DBScreenApp->ProgressSetPosition(0, "Otwieranie paragonu w drukarce fiskalnej.");
    driver.BeforeReceipt();
    driver.EnableReceipt(true);
    check(driver.OpenReceipt(int(receipt.Lines.size()), Wide(receipt.Number), 0, 0), "otwarcie paragonu");
    TDecimal total;
    int number = 0;
    for (const TReceiptLine &line : receipt.Lines) {
        DBScreenApp->ProgressSetPosition(++number, "Wprowadzanie pozycji do drukarki fiskalnej.");
        check(driver.PrintReceiptLine(number, Wide(line.Name), line.Quantity.ToDouble(), line.IdnVat,
                                      line.Price.ToDouble(), line.Value.ToDouble()),
              QString("pozycję %1: %2").arg(number).arg(line.Name.trimmed()));
        total += line.Value;
    }
    return total;
}

/// Raises EReceiptRefused when there is no receipt; after any other error nobody knows.
void SendReceiptLines(IDrukFiskalny &driver, const TFiscalStation &station, const TReceipt &receipt)
{
    const auto close = qScopeGuard([&] { TApplication::Safely([&] { Ask([&] { driver.ClosePort(); }); }); });
    const auto cancel = [&] { TApplication::Safely([&] { Ask([&] { driver.CancelReceipt(); }); }); };
    const int lines = int(receipt.Lines.size());
    TDecimal total;
    try {
        const bool isOpen = Ask([&] {
            Configure(driver, station);
            return driver.OpenPort();
        });
        if (!isOpen)
            throw EReceiptRefused("Port nie otwarty");
        DBScreenApp->ProgressSetRange(0, lines);
        DBScreenApp->ProgressShowBar(true);
        total = Ask([&] { return SendLines(driver, receipt); });
    } catch (const EError &error) { // a receipt that nobody has closed is none
        cancel();
        throw EReceiptRefused(error.Message());
    }
    DBScreenApp->ProgressSetPosition(lines, "Zamykanie paragonu w drukarce fiskalnej.");
    const QString cashier = '0' + User->GetLogin().left(2);
    if (Ask([&] { return driver.CloseReceipt(Wide(cashier), 0, total.ToDouble(), total.ToDouble()); }))
        return;
    cancel();
    throw EReceiptRefused("Drukarka fiskalna odrzuciła zamknięcie paragonu.\nParagon nie został wydrukowany.");
}

/// The document is taken: it is given back when there is certainly no receipt.
void PrintTakenDocument(IDrukFiskalny &driver, const TFiscalStation &station, const QString &document)
{
    DBScreenApp->ProgressWait("Wydruk fiskalny");
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    DBScreenApp->ProgressText("Otwieram paragon...");
    TReceipt receipt;
    try {
        DBScreenApp->ProgressText("Otwieram pozycje paragonu...");
        receipt = ReadReceipt(document);
        DBScreenApp->ProgressText("Drukuję paragon...");
    } catch (const EError &) {
        ChangeState(document, rsPrinting, rsNotPrinted);
        throw;
    }
    try {
        SendReceiptLines(driver, station, receipt);
    } catch (const EReceiptRefused &) {
        ChangeState(document, rsPrinting, rsNotPrinted);
        throw;
    } catch (const EError &error) {
        throw EReceiptUnknown(error.Message());
    }
    try {
        RecordReceipt(document);
    } catch (const EError &error) {
        throw EError("Paragon wyszedł z drukarki, ale nie zapisano tego w dokumencie. " + WhoSaysSo() + '\n' +
                     error.Message());
    }
}

/// Whoever stands at the printer can see it. Until somebody says so the document stays taken.
bool AskWhetherPrinted(const QString &document, const QString &reason)
{
    const QString unknown = "Nie wiadomo, czy paragon został wydrukowany: drukarka fiskalna przerwała pracę, gdy go "
                            "zamykała.\n" +
                            reason;
    const TModalResult printed =
        DBScreenApp->MessageBoxKind(unknown + "\n\nSprawdź to w niej. Czy paragon wyszedł?", {}, mkYesNoCancel);
    if (printed == mrYes)
        RecordReceipt(document);
    else if (printed == mrNo)
        ChangeState(document, rsPrinting, rsNotPrinted);
    else
        DBScreenApp->ShowWarning("Dokument czeka, aż będzie wiadomo, czy paragon wyszedł. " + WhoSaysSo());
    return printed == mrYes;
}

} // namespace

bool HasFiscalReceipt(int kind)
{
    return kind == dkParagon || kind == dkRachunek;
}

bool PrintFiscalReceipt(const QString &document)
{
    TFiscalStation station;
    if (!IsFree(document) || !MayRegister(document) || !ReadFiscalPrinterRegistry(station))
        return false;
    const TFiscalDriver driver = Ask(GetDrukFiskalny);
    if (!ChangeState(document, rsNotPrinted, rsPrinting)) { // somebody was faster
        IsFree(document);
        return false;
    }
    const auto refresh = qScopeGuard([&] {
        if (IDBPlacesPersistant *const place = TPlaces::Find(siSprzedaz))
            TApplication::Safely([&] { place->RefreshRows({document}); });
    });
    try {
        PrintTakenDocument(*driver, station, document);
    } catch (const EReceiptUnknown &error) {
        return AskWhetherPrinted(document, error.Message());
    }
    return true;
}
