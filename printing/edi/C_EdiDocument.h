#pragma once

#include <QList>
#include <QString>

#include "platform/data/TDecimal.h"

// What an EDI invoice says, and how. Nothing here reads the database.

/// Amounts of a position or a rate. Those of a correction are what was, and what is now.
struct TEdiAmounts
{
    TDecimal Net, Vat;
    TEdiAmounts &operator+=(const TEdiAmounts &other);
};

struct TEdiParty
{
    QString Gln, TaxNumber, Name, Street, City, PostalCode, Country;
};

struct TEdiPosition
{
    QString BuyerOrder, SupplierOrder, OrderDate, DeliveryDate, DespatchNumber;
    TEdiParty Delivery;
    QString Barcode, BuyerItem, Symbol, Name, Unit, Pkwiu;
    int IdnVat = 15;
    TDecimal Quantity;
    TEdiAmounts Value;
    TDecimal Fee;            // for the product, by unit
    TDecimal UnitFactor = 1; // how many of the buyer's units make one of ours

    // What a correction has besides
    int IdnVatBefore = 15;
    TDecimal VatPercentBefore;
    TDecimal QuantityBefore;
    TEdiAmounts ValueBefore;
};

struct TEdiInvoice
{
    bool IsCorrection = false;
    QString Number, Date, SalesDate, Currency, PaymentDate, PaymentDays;
    QString Reason, CorrectedNumber, CorrectedDate;
    QString DespatchNumber, SellerCode, SellerAccount, SellerWasteNumber;
    TEdiParty Buyer, Seller, Delivery;
    QList<TEdiPosition> Positions;
    QMap<int, TEdiAmounts> Rates; // as stored: of a correction, the differences
};

/// The contents of the file.
QByteArray EdiInvoiceXml(const TEdiInvoice &invoice);
/// "AB1_FV122024.xml"
QString EdiFileName(const QString &contractor, const QString &number);
