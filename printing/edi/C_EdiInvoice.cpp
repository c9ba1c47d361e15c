#include "C_EdiInvoice.h"

#include <QSaveFile>

#include "C_EdiDocument.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "platform/data/TSQLDataSet.h"
#include "printing/documents/C_DocumentAccounts.h"
#include "printing/documents/C_PrintedDocument.h"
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
    "z.datawystaw AS order_date, w.datawystaw AS delivery_date, w.nrdokmag, w.GUID AS note, "
    "IFNULL(T.kod_kreskowy, '') AS barcode, IFNULL((SELECT o.symbol_edi FROM oferty o WHERE o.idntowr = P.idntowr "
    "AND o.kontrGUID = ? AND o.symbol_edi <> '' ORDER BY o.dataoferty DESC LIMIT 1), '') AS buyer_item, "
    "P.towrsymb, P.towrnazwa, IFNULL(J.EDI_index, '') AS unit, P.pkwiu, "
    "P.oplata_produktowa, IFNULL(1.000000 / NULLIF(P.przelicznik_jedn_pom, 0), 1) AS factor, ";

/// Where the goods of a delivery note on an invoice, or of the invoice itself, went: as on paper, the place chosen
/// there, else that of the customer's card.
TEdiParty ReadDelivery(const TDataSet &invoice, const QString &note)
{
    const auto text = [&](const char *field) { return invoice[field]->AsString(); };
    const QVariantList chosen = SqlWork->GetRowValues(
        {"SELECT _Street_Line(IFNULL(m.Nazwa, ''), a.geo_int_adresy_ID, a.ulica_not_GUS, a.NrPos, a.NrLoc), "
         "IFNULL(m.Nazwa, a.AdrDescr), a.ZipCode, IFNULL(c.NAZWA, ''), (SELECT MAX(n.GLN) FROM erp_area_nodes n "
         "JOIN geo_int_adr_link s ON s.objGUID = n.GUID WHERE n.KontrGUID = ? AND s.Adres = a.Adres) "
         "FROM geo_int_adr_link a LEFT JOIN geo_int_miejsca m ON m.ID = a.geo_int_miejsca_ID "
         "LEFT JOIN Kraje c ON c.idn_kraju = a.IDCountry WHERE a.GUID = ?",
         text("KontrGUID"),
         SqlWork->GetStringValue(
             {"SELECT IFNULL(_Address_Chosen_For(?, 'Dost'), _Address_Chosen_For(?, 'Dost'))", note, text("GUID")})});
    const auto place = [&](int column, const char *ofCard) {
        return chosen.isEmpty() ? text(ofCard) : chosen[column].toString();
    };
    const QString ownGln = chosen.value(4).toString();
    return {.Gln = ownGln.isEmpty() ? text("GLN") : ownGln,
            .Name = text("odbierajacy"),
            .Street = place(0, "W_kontrUlica"),
            .City = place(1, "W_kontrMiasto"),
            .PostalCode = place(2, "W_kontrKod"),
            .Country = place(3, "kontrPanstwo")};
}

QList<TEdiPosition> ReadPositions(const TDataSet &invoice, bool isCorrection)
{
    const QString document = invoice["GUID"]->AsString();
    const bool hasNotes = invoice["FVRUdoWZ"]->AsInteger() != 0;
    TSqlText sql = "SELECT " + TSqlText(PositionFields, invoice["KontrGUID"]->Value());
    if (isCorrection) {
        SqlWork->ExecSQL({"CALL fr_kelt_korekta(?)", document});
        sql += TSqlText("k.ilosc_jest AS ilosc, k.wartnet_jest AS net, "
                        "k.wartvat_jest AS vat, k.idnvat_jest AS idnvat, k.ilosc_bylo, "
                        "k.wartnet_bylo AS net_before, k.wartvat_bylo AS vat_before, "
                        "k.idnvat_bylo AS idnvat_before, v.`Value` * 100 AS percent_before "
                        "FROM t_print_korekta k JOIN oppo P ON P.GUID = k.GUID "
                        "LEFT JOIN v_erp_vat v ON v.ID = k.idnvat_bylo ") +
               PositionJoins + "WHERE TRUE";
    } else {
        sql += TSqlText("P.ilosc, IF(P.kurs <> 1, P.wartnetWal, P.wartnet) AS net, "
                        "IF(P.kurs <> 1, P.wartbrtWal - P.wartnetWal, P.wartvat) AS vat, P.IdnVat AS idnvat, "
                        "0 AS ilosc_bylo, 0 AS net_before, 0 AS vat_before, P.IdnVat AS idnvat_before, "
                        "0 AS percent_before FROM oppo P ") +
               PositionJoins +
               (hasNotes ? "WHERE (P.ilosc <> 0 OR P.wartnet <> 0) AND P.idnoperfin" : "WHERE P.idnoper") +
               TSqlText(" = ?", document);
    }
    const auto rows =
        SqlWork->OpenQuery(sql + " AND (P.usluga <> 2 OR P.wartnet <> 0) AND P.opakowanie_zwrotne = 0 ORDER BY " +
                           (hasNotes ? "w.datawystaw, w.idn, " : "") + "P.LP, P.GUID");
    QList<TEdiPosition> positions;
    QHash<QString, TEdiParty> places;
    for (; !rows->Eof(); rows->Next()) {
        const TDataSet &row = *rows;
        const auto text = [&](const char *field) { return row[field]->AsString(); };
        if (const QString note = text("note"); !places.contains(note))
            places[note] = ReadDelivery(invoice, note);
        const auto amount = [&](const char *field) { return row[field]->AsDecimal(); };
        positions += {.BuyerOrder = text("order_number"),
                      .SupplierOrder = text("own_order"),
                      .OrderDate = DateText(row["order_date"]),
                      .DeliveryDate = DateText(row["delivery_date"]),
                      .DespatchNumber = text("nrdokmag"),
                      .Delivery = places[text("note")],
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

/// The one that the paper tells.
QString CompanyAccount(TClientDataSet &header)
{
    TPrintedDocument document;
    document.Kind = header["rodzaj"]->AsInteger();
    document.Header = &header;
    document.Params.Set("Seryjna", "1"); // nobody is asked
    const QString account = FirstAccountNumber(BankAccountsOf(document));
    return account.isEmpty() ? OwnAccountNumber() : account;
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
    const auto rows = SqlWork->OpenClientDataSet(
        {"SELECT n.*, IF(n.platnikGUID = '', n.KontrGUID, n.platnikGUID) AS payer, k.symbol AS contractor, k.GLN, "
         "k.EDI_Seller_CodeByBuyer, DATEDIFF(n.dataplatnosci, n.datawystaw) AS days, "
         "IF(n.korektanrdokfin = '', IFNULL(n.NrdokfinDocKor, ''), n.korektanrdokfin) AS corrected, "
         "IFNULL(n.korektadata, n.DataWystawDocKor) AS corrected_date "
         "FROM v_print_opng n JOIN kontrah k ON k.GUID = n.KontrGUID WHERE n.GUID = ?",
         document});
    if (rows->IsEmpty() || (*rows)["rodzaj"]->AsInteger() == dkKorektaZbiorcza)
        return false;
    const TDataSet &row = *rows;
    const auto text = [&](const char *field) { return row[field]->AsString(); };
    TEdiInvoice invoice{.IsCorrection = IsCorrectionKind(row["rodzaj"]->AsInteger()),
                        .Number = text("nrdokfin"),
                        .Date = DateText(row["datawystaw"]),
                        .SalesDate = DateText(row["datasprzed"]),
                        .Currency = text("WalutaStr"),
                        .PaymentDate = DateText(row["dataplatnosci"]),
                        .PaymentDays = text("days"),
                        .Reason = text("korektatytulem"),
                        .CorrectedNumber = text("corrected"),
                        .CorrectedDate = DateText(row["corrected_date"]),
                        .DespatchNumber = text("nrdokmag"),
                        .SellerCode = text("EDI_Seller_CodeByBuyer"),
                        .SellerAccount = CompanyAccount(*rows),
                        .SellerWasteNumber = CompanyWasteNumber(),
                        .Buyer = ReadBuyer(text("payer")),
                        .Seller = {.Gln = CompanyGln(), .TaxNumber = OwnerApp.NIP},
                        .Delivery = ReadDelivery(row, document),
                        .Rates = ReadVatSums(document)};
    invoice.Positions = ReadPositions(row, invoice.IsCorrection);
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
