#include "C_EdiInvoice.h"

#include <QSaveFile>

#include "C_EdiDocument.h"
#include "documents/kinds/C_DocKinds.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "platform/data/TField.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/start/TOwnerApp.h"

static const TSetting<QString> OwnAccountNumber("DaneFirmy", "Numer_konta", "");
static const TSetting<QString> CompanyGln("", "GLN_Firmy", "");
static const TSetting<QString> CompanyWasteNumber("", "Numer_rejestrowy_utylizacyjny", "");
static const TSetting<QString> FolderOfEdi("Wydruki", "EDI_Katalog_plikow", "");

namespace {

QString DateText(const TField *field)
{
    return field->Value().toDate().toString(Qt::ISODate);
}

/// Orders, deliveries and goods of a position, whichever table its amounts come from.
const char *const PositionJoins =
    "JOIN opng w ON w.GUID = P.idnoper LEFT JOIN TowrNg T ON T.GUID = P.idntowr "
    "LEFT JOIN Jednostki J ON J.idn = P.Jednostka LEFT JOIN zmpo l ON P.GUIDzm <> '' AND l.GUID = P.GUIDzm "
    "LEFT JOIN zmng z ON z.GUID = l.idnNG ";
const char *const PositionFields =
    "IFNULL(NULLIF(P.nrzamwkontr, ''), IFNULL(z.nrzamwkontr, '')) AS order_number, IFNULL(z.nrzamw, '') AS own_order, "
    "z.datawystaw AS order_date, w.datawystaw AS delivery_date, w.nrdokmag, IFNULL(T.kod_kreskowy, '') AS barcode, "
    "IFNULL((SELECT o.symbol_edi FROM oferty o WHERE o.idntowr = P.idntowr AND o.kontrGUID = ? AND o.symbol_edi <> '' "
    "ORDER BY o.dataoferty DESC LIMIT 1), '') AS buyer_item, P.towrsymb, P.towrnazwa, IFNULL(J.EDI_index, '') AS unit, "
    "P.pkwiu, P.oplata_produktowa, IFNULL(NULLIF(P.przelicznik_jedn_pom, 0), 1) AS factor, ";

QList<TEdiPosition> ReadPositions(const QString &document, const QString &contractor, bool isCorrection, bool hasNotes)
{
    TSqlText sql = "SELECT " + TSqlText(PositionFields, contractor);
    if (isCorrection)
        sql += TSqlText("k.ilosc_jest AS ilosc, k.wartnet_jest AS net, k.wartvat_jest AS vat, k.idnvat_jest AS idnvat, "
                        "k.ilosc_bylo, k.wartnet_bylo AS net_before, k.wartvat_bylo AS vat_before, "
                        "k.idnvat_bylo AS idnvat_before, v.`Value` * 100 AS percent_before "
                        "FROM v_print_korekta k JOIN oppo P ON P.GUID = k.GUID LEFT JOIN v_erp_vat v ON v.ID = "
                        "k.idnvat_bylo ") +
               PositionJoins + TSqlText("WHERE k.idnoper = ?", document);
    else
        sql += TSqlText("P.ilosc, IF(P.kurs <> 1, P.wartnetWal, P.wartnet) AS net, "
                        "IF(P.kurs <> 1, P.wartbrtWal - P.wartnetWal, P.wartvat) AS vat, P.IdnVat AS idnvat, "
                        "0 AS ilosc_bylo, 0 AS net_before, 0 AS vat_before, P.IdnVat AS idnvat_before, "
                        "0 AS percent_before FROM oppo P ") +
               PositionJoins +
               (hasNotes ? "WHERE (P.ilosc <> 0 OR P.wartnet <> 0) AND P.idnoperfin" : "WHERE P.idnoper") +
               TSqlText(" = ?", document);
    const auto rows =
        SqlWork->OpenQuery(sql + " AND (P.usluga <> 2 OR P.wartnet <> 0) AND P.opakowanie_zwrotne = 0 ORDER BY " +
                           (hasNotes ? "w.datawystaw, w.idn, " : "") + "P.LP, P.GUID");
    QList<TEdiPosition> positions;
    for (; !rows->Eof(); rows->Next()) {
        const TDataSet &row = *rows;
        const auto text = [&](const char *field) { return row[field]->AsString(); };
        const auto amount = [&](const char *field) { return row[field]->AsDecimal(); };
        positions += {.BuyerOrder = text("order_number"),
                      .SupplierOrder = text("own_order"),
                      .OrderDate = DateText(row["order_date"]),
                      .DeliveryDate = DateText(row["delivery_date"]),
                      .DespatchNumber = text("nrdokmag"),
                      .Barcode = text("barcode"),
                      .BuyerItem = text("buyer_item"),
                      .Symbol = text("towrsymb"),
                      .Name = text("towrnazwa"),
                      .Unit = text("unit"),
                      .Pkwiu = text("pkwiu"),
                      .IdnVat = row["idnvat"]->AsInteger(),
                      .Quantity = amount("ilosc"),
                      .Value = {amount("net"), amount("vat")},
                      .Fee = amount("oplata_produktowa"),
                      .UnitFactor = amount("factor"),
                      .IdnVatBefore = row["idnvat_before"]->AsInteger(),
                      .VatPercentBefore = amount("percent_before"),
                      .QuantityBefore = amount("ilosc_bylo"),
                      .ValueBefore = {amount("net_before"), amount("vat_before")}};
    }
    return positions;
}

/// In the currency of the invoice, as everything in the file.
QMap<int, TEdiAmounts> ReadVatSums(const QString &document)
{
    const auto rows = SqlWork->OpenQuery(
        {"SELECT t.idVat, IF(n.kurs <> 1, t.NettoWal, t.netto) AS netto, IF(n.kurs <> 1, t.VatWal, t.vat) AS vat "
         "FROM opng_vat t JOIN opng n ON n.GUID = t.idnoper WHERE t.idnoper = ?",
         document});
    QMap<int, TEdiAmounts> rates;
    for (; !rows->Eof(); rows->Next())
        rates[(*rows)["idVat"]->AsInteger()] = {(*rows)["netto"]->AsDecimal(), (*rows)["vat"]->AsDecimal()};
    return rates;
}

TEdiParty ReadBuyer(const QString &payer)
{
    const QVariantList row = SqlWork->GetRowValues(
        {"SELECT GLN, nip, nazwa, ulica, NazwaMiasta, zipcode, IsoCountryCode FROM kontrah WHERE GUID = ?", payer});
    const auto text = [&](int column) { return row.value(column).toString(); };
    return {text(0), text(1), text(2), text(3), text(4), text(5), text(6)};
}

QString CompanyAccount(int currency)
{
    const QString usual = OwnAccountNumber(),
                  account = SqlWork->GetStringValue({"SELECT Konto FROM banki WHERE drukowac = 1 AND nieaktywna = 0 "
                                                     "AND Konto <> '' AND (Waluta = ? AND Waluta <> 0 OR ?) "
                                                     "ORDER BY Waluta <> ?, Waluta, Idn LIMIT 1",
                                                     currency, usual.isEmpty(), currency});
    return account.isEmpty() ? usual : account;
}

bool WriteEdiFile(const QString &name, const QByteArray &text)
{
    QSaveFile file(name);
    if (file.open(QFile::WriteOnly) && file.write(text) == text.size() && file.commit())
        return true;
    DBScreenApp->ShowError("Problem z zapisem pliku: " + name);
    return false;
}

} // namespace

bool ExportEdiInvoice(const QString &document, const QString &folder)
{
    const auto rows = SqlWork->OpenQuery(
        {"SELECT n.*, IF(n.platnikGUID = '', n.KontrGUID, n.platnikGUID) AS payer, k.symbol AS contractor, k.GLN, "
         "k.W_ulica, k.W_NazwaMiasta, k.W_ZipCode, k.EDI_Seller_CodeByBuyer, IFNULL(c.NAZWA, '') AS country, "
         "IFNULL(W.Symbol, 'PLN') AS currency, DATEDIFF(n.dataplatnosci, n.datawystaw) AS days, "
         "IF(n.korektanrdokfin = '', IFNULL(d.nrdokfin, ''), n.korektanrdokfin) AS corrected, "
         "IFNULL(n.korektadata, d.datawystaw) AS corrected_date FROM opng n JOIN kontrah k ON k.GUID = n.KontrGUID "
         "LEFT JOIN Kraje c ON c.idn_kraju = k.IsoCountryCode "
         "LEFT JOIN waluty W ON W.IDN = n.Waluta LEFT JOIN opng d ON d.GUID = NULLIF(n.KorektaGUID, '') "
         "WHERE n.GUID = ?",
         document});
    if (rows->IsEmpty() || (*rows)["rodzaj"]->AsInteger() == dkKorektaZbiorcza)
        return false;
    const TDataSet &row = *rows;
    const auto text = [&](const char *field) { return row[field]->AsString(); };
    TEdiInvoice invoice{.IsCorrection = IsCorrectionKind(row["rodzaj"]->AsInteger()),
                        .Number = text("nrdokfin"),
                        .Date = DateText(row["datawystaw"]),
                        .SalesDate = DateText(row["datasprzed"]),
                        .Currency = text("currency"),
                        .PaymentDate = DateText(row["dataplatnosci"]),
                        .PaymentDays = text("days"),
                        .Reason = text("korektatytulem"),
                        .CorrectedNumber = text("corrected"),
                        .CorrectedDate = DateText(row["corrected_date"]),
                        .DespatchNumber = text("nrdokmag"),
                        .SellerCode = text("EDI_Seller_CodeByBuyer"),
                        .SellerAccount = CompanyAccount(row["Waluta"]->AsInteger()),
                        .SellerWasteNumber = CompanyWasteNumber(),
                        .Buyer = ReadBuyer(text("payer")),
                        .Seller = {.Gln = CompanyGln(), .TaxNumber = OwnerApp.NIP},
                        .Delivery = {.Gln = text("GLN"),
                                     .Name = text("odbierajacy"),
                                     .Street = text("W_ulica"),
                                     .City = text("W_NazwaMiasta"),
                                     .PostalCode = text("W_ZipCode"),
                                     .Country = text("country")},
                        .Rates = ReadVatSums(document)};
    invoice.Positions =
        ReadPositions(document, text("KontrGUID"), invoice.IsCorrection, row["FVRUdoWZ"]->AsInteger() != 0);
    const auto isFirst = [&](const TEdiPosition &one) {
        return one.DespatchNumber == invoice.Positions.first().DespatchNumber;
    };
    if (invoice.DespatchNumber.isEmpty() && !invoice.Positions.isEmpty() &&
        std::ranges::all_of(invoice.Positions, isFirst))
        invoice.DespatchNumber = invoice.Positions.first().DespatchNumber; // that of the only note
    QString name = EdiFileName(text("contractor"), invoice.Number);
    if (!folder.isEmpty())
        return WriteEdiFile(folder + name, EdiInvoiceXml(invoice));
    if (const QString usual = FolderOfEdi(); !usual.isEmpty())
        name = QDir(QString(usual).replace('\\', '/')).filePath(name);
    return DBScreenApp->SaveFileDialog(name, "xml", "Faktury EDI|*.xml") && WriteEdiFile(name, EdiInvoiceXml(invoice));
}
