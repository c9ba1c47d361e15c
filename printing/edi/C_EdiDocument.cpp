#include "C_EdiDocument.h"

#include <list>

#include "documents/vat/C_VatTable.h"
#include "framework/props/Texts.h"

TEdiAmounts &TEdiAmounts::operator+=(const TEdiAmounts &other)
{
    Net += other.Net;
    Vat += other.Vat;
    return *this;
}

namespace {

// The file

struct TEdiElement
{
    QString Name, Value;
    std::list<TEdiElement> Children = {};

    TEdiElement &Add(const QString &name, const QString &value = {})
    {
        return Children.emplace_back(TEdiElement{name, value});
    }
    void AddUnlessEmpty(const QString &name, const QString &value)
    {
        if (!value.isEmpty())
            Add(name, value);
    }
};

/// The readers of these files know Polish letters as they are, and others by their numbers.
QString EdiText(const QString &text)
{
    static const QString polish = "ĄąĆćĘęŁłŃńÓóŚśŹźŻż";
    QString result;
    for (const char32_t letter : text.toHtmlEscaped().replace('\'', "&apos;").toUcs4())
        if (letter < 128 || (letter < 0x10000 && polish.contains(QChar(char16_t(letter)))))
            result += QChar(char16_t(letter));
        else
            result += QString("&#x%1;").arg(uint(letter), 0, 16);
    return result;
}

void WriteElement(const TEdiElement &element, int depth, QString &text)
{
    const QString indent(2 * depth, ' '), end = "\r\n";
    if (element.Children.empty()) {
        text += element.Value.isEmpty()
                    ? indent + '<' + element.Name + "/>" + end
                    : indent + '<' + element.Name + '>' + EdiText(element.Value) + "</" + element.Name + '>' + end;
        return;
    }
    text += indent + '<' + element.Name + '>' + end;
    for (const TEdiElement &child : element.Children)
        WriteElement(child, depth + 1, text);
    text += indent + "</" + element.Name + '>' + end;
}

// Its values

/// In the order in which the summary lists them. What is exempt stands only on its line.
constexpr struct
{
    int IdnVat;
    const char *Text;
} EdiRates[] = {{ivZero, "0.00"}, {iv3, "3.00"},   {iv5, "5.00"},  {iv8, "8.00"},
                {iv7, "7.00"},    {iv22, "22.00"}, {iv23, "23.00"}};

QString RateText(int idnVat)
{
    for (const auto &rate : EdiRates)
        if (rate.IdnVat == idnVat)
            return rate.Text;
    return idnVat == ivExempt ? "0.00" : "??";
}

QString Category(int idnVat)
{
    return idnVat == ivExempt ? "E" : "S";
}

QString Money(const TDecimal &amount)
{
    return amount.Rounded(2).ToString();
}

TDecimal UnitPrice(const TDecimal &value, const TDecimal &quantity)
{
    constexpr int exact = 8;
    return quantity.IsZero() ? TDecimal() : value.DividedBy(quantity, exact);
}

TEdiAmounts Difference(const TEdiAmounts &now, const TEdiAmounts &before)
{
    return {now.Net - before.Net, now.Vat - before.Vat};
}

/// Writes one invoice. What stood there before a correction follows from what stands there now and from the stored
/// table of VAT, so that the sums agree to the grosz.
class TEdiWriter
{
public:
    explicit TEdiWriter(const TEdiInvoice &invoice) : FInvoice(invoice) {}

    TEdiElement Document()
    {
        TEdiElement document{"Document-Invoice", {}};
        AddHeader(document.Add("Invoice-Header"));
        AddParties(document.Add("Invoice-Parties"));
        if (!FInvoice.Positions.isEmpty()) {
            TEdiElement &lines = document.Add("Invoice-Lines");
            for (const TEdiPosition &position : FInvoice.Positions)
                AddLine(position, lines.Add("Line"));
        }
        AddSummary(document.Add("Invoice-Summary"));
        return document;
    }

private:
    static bool HasOneOrder(const QList<TEdiPosition> &positions)
    {
        return std::ranges::all_of(positions, [&](const TEdiPosition &position) {
            return position.BuyerOrder == positions.first().BuyerOrder &&
                   position.OrderDate == positions.first().OrderDate;
        });
    }
    static bool HasOneDelivery(const QList<TEdiPosition> &positions)
    {
        return std::ranges::all_of(positions, [&](const TEdiPosition &position) {
            return position.DeliveryDate == positions.first().DeliveryDate &&
                   position.DespatchNumber == positions.first().DespatchNumber;
        });
    }

    void AddReference(TEdiElement &reference) const
    {
        reference.Add("InvoiceReferenceNumber", FInvoice.CorrectedNumber);
        reference.Add("InvoiceReferenceDate", FInvoice.CorrectedDate);
    }

    static void AddDelivery(const QString &date, const QString &despatch, const TEdiParty &place, TEdiElement &delivery)
    {
        constexpr int longest = 35;
        delivery.Add("DeliveryLocationNumber", place.Gln);
        delivery.Add("DeliveryDate", date);
        delivery.Add("DespatchNumber", despatch);
        delivery.AddUnlessEmpty("Name", place.Name);
        delivery.AddUnlessEmpty("StreetAndNumber", place.Street.left(longest));
        delivery.AddUnlessEmpty("CityName", place.City.left(longest));
        delivery.AddUnlessEmpty("PostalCode", place.PostalCode);
        delivery.AddUnlessEmpty("Country", place.Country);
    }

    void AddHeader(TEdiElement &header) const
    {
        const TEdiPosition first = FInvoice.Positions.value(0);
        header.Add("InvoiceNumber", FInvoice.Number);
        header.Add("InvoiceDate", FInvoice.Date);
        header.Add("SalesDate", FInvoice.SalesDate);
        header.Add("InvoiceCurrency", FInvoice.Currency);
        header.Add("InvoicePaymentDueDate", FInvoice.PaymentDate);
        header.Add("InvoicePaymentTerms", FInvoice.PaymentDays);
        header.Add("DocumentFunctionCode", FInvoice.IsCorrection ? "C" : "O");
        if (FInvoice.IsCorrection)
            header.Add("CorrectionReason", FInvoice.Reason);
        if (FOneOrder) {
            TEdiElement &order = header.Add("Order");
            order.Add("BuyerOrderNumber", first.BuyerOrder);
            if (FInvoice.Buyer.Gln == QLatin1String(WantsSupplierOrder))
                order.AddUnlessEmpty("SupplierOrderNumber", first.SupplierOrder);
            order.Add("BuyerOrderDate", first.OrderDate);
        }
        if (FInvoice.IsCorrection)
            AddReference(header.Add("Reference"));
        if (FOneDelivery)
            AddDelivery(FInvoice.Date, FInvoice.DespatchNumber, FInvoice.Delivery, header.Add("Delivery"));
    }

    void AddParties(TEdiElement &parties) const
    {
        constexpr int longest = 35;
        TEdiElement &buyer = parties.Add("Buyer");
        buyer.Add("ILN", FInvoice.Buyer.Gln);
        buyer.Add("TaxID", FInvoice.Buyer.TaxNumber);
        buyer.Add("Name", FInvoice.Buyer.Name);
        buyer.Add("StreetAndNumber", FInvoice.Buyer.Street.left(longest));
        buyer.Add("CityName", FInvoice.Buyer.City.left(longest));
        buyer.Add("PostalCode", FInvoice.Buyer.PostalCode);
        buyer.Add("Country", FInvoice.Buyer.Country);
        TEdiElement &seller = parties.Add("Seller");
        seller.Add("ILN", FInvoice.Seller.Gln);
        seller.Add("TaxID", FInvoice.Seller.TaxNumber);
        seller.Add("AccountNumber", FInvoice.SellerAccount);
        seller.Add("CodeByBuyer", FInvoice.SellerCode);
        seller.Add("UtilizationRegisterNumber", FInvoice.SellerWasteNumber);
    }

    /// Two buyers count what was corrected in their own units.
    bool Converts(const TEdiPosition &position) const
    {
        return (FInvoice.Buyer.Gln == QLatin1String(WantsSupplierOrder) ||
                FInvoice.Buyer.Gln == QLatin1String(WantsOwnUnits)) &&
               position.Unit != "PCE" && !position.UnitFactor.IsZero();
    }
    TDecimal Converted(const TEdiPosition &position, const TDecimal &quantity) const
    {
        return Converts(position) ? (quantity * position.UnitFactor).Rounded(2) : quantity;
    }

    void AddLine(const TEdiPosition &position, TEdiElement &line)
    {
        AddItem(position, line.Add("Line-Item"));
        if (!FOneOrder) {
            TEdiElement &order = line.Add("Line-Order");
            order.AddUnlessEmpty("BuyerOrderNumber", position.BuyerOrder);
            order.Add("BuyerOrderDate", position.OrderDate);
        }
        if (FInvoice.IsCorrection)
            AddReference(line.Add("Line-Reference"));
        if (!FOneDelivery)
            AddDelivery(position.DeliveryDate, position.DespatchNumber, position.Delivery, line.Add("Line-Delivery"));
        FNow[position.IdnVat] += position.Value;
        FTotalNow += position.Value;
    }

    void AddItem(const TEdiPosition &position, TEdiElement &item)
    {
        constexpr int longestCode = 13, longestName = 70;
        // What was taken back wholly has the price at which it was sold.
        const bool isGone = FInvoice.IsCorrection && position.Quantity.IsZero();
        const TDecimal price = (isGone ? UnitPrice(position.ValueBefore.Net,
                                                   position.QuantityBefore.IsZero() ? 1 : position.QuantityBefore)
                                       : UnitPrice(position.Value.Net, position.Quantity))
                                   .Rounded(2);
        item.Add("LineNumber", QString::number(++FLines));
        item.Add("EAN", position.Barcode.left(longestCode));
        item.AddUnlessEmpty("BuyerItemCode", position.BuyerItem);
        item.Add("SupplierItemCode", position.Symbol);
        item.Add("ItemDescription", position.Name.left(longestName));
        item.Add("ItemType", "CU");
        item.Add("InvoiceQuantity", position.Quantity.Rounded(3).ToString());
        item.Add("UnitOfMeasure", position.Unit);
        item.Add("InvoiceUnitNetPrice", Money(price));
        item.Add("TaxRate", RateText(position.IdnVat));
        item.Add("TaxCategoryCode", Category(position.IdnVat));
        if (position.IdnVat != iv22) {
            TEdiElement &reference = item.Add("TaxReference");
            reference.Add("ReferenceType", "PKWIU");
            reference.Add("ReferenceNumber", position.Pkwiu);
        }
        item.Add("TaxAmount", Money(position.Value.Vat));
        item.Add("NetAmount", Money(position.Value.Net));
        if (FInvoice.IsCorrection)
            AddCorrection(position, item);
        if (position.Fee > 0)
            AddFee(position, price, item.Add("ProductFeeDetails"));
    }

    void AddCorrection(const TEdiPosition &position, TEdiElement &item) const
    {
        const TDecimal before = Converted(position, position.QuantityBefore);
        const TEdiAmounts change = Difference(position.Value, position.ValueBefore);
        TDecimal priceChange;
        if (!position.Quantity.IsZero() && !position.QuantityBefore.IsZero())
            priceChange = UnitPrice(UnitPrice(position.Value.Net, position.Quantity) -
                                        UnitPrice(position.ValueBefore.Net, position.QuantityBefore),
                                    Converts(position) ? position.UnitFactor : 1);
        item.Add("PreviousInvoiceQuantity", Money(before));
        item.Add("PreviousInvoiceUnitNetPrice", Money(UnitPrice(position.ValueBefore.Net, before)));
        item.Add("PreviousTaxRate", Money(position.VatPercentBefore));
        item.Add("PreviousTaxCategoryCode", Category(position.IdnVatBefore));
        item.Add("PreviousTaxAmount", Money(position.ValueBefore.Vat));
        item.Add("PreviousNetAmount", Money(position.ValueBefore.Net));
        item.Add("CorrectionInvoiceQuantity", Money(Converted(position, position.Quantity - position.QuantityBefore)));
        item.Add("CorrectionInvoiceUnitNetPrice", Money(priceChange));
        item.Add("CorrectionTaxAmount", Money(change.Vat));
        item.Add("CorrectionNetAmount", Money(change.Net));
    }

    void AddFee(const TEdiPosition &position, const TDecimal &price, TEdiElement &details)
    {
        const TDecimal fee = (position.Fee * position.Quantity).Rounded(2);
        details.Add("UnitNetPriceWithoutFee", Money(price - position.Fee));
        details.Add("NetAmountWithoutFee", Money(position.Value.Net - fee));
        details.Add("FeeValue", Money(position.Fee));
        details.Add("FeeNetAmount", Money(fee));
        FFees += fee;
    }

    static void AddTotals(const QString &prefix, const TEdiAmounts &total, TEdiElement &summary)
    {
        summary.Add(prefix + "TotalNetAmount", Money(total.Net));
        summary.Add(prefix + "TotalTaxableBasis", Money(total.Net));
        summary.Add(prefix + "TotalTaxAmount", Money(total.Vat));
        summary.Add(prefix + "TotalGrossAmount", Money(total.Net + total.Vat));
    }

    void AddSummary(TEdiElement &summary) const
    {
        TEdiAmounts stored;
        for (const TEdiAmounts &rate : FInvoice.Rates)
            stored += rate;
        summary.Add("TotalLines", QString::number(FLines));
        AddTotals({}, FInvoice.IsCorrection ? FTotalNow : stored, summary);
        if (FInvoice.IsCorrection) {
            AddTotals("Previous", Difference(FTotalNow, stored), summary);
            AddTotals("Correction", stored, summary);
        }
        TEdiElement &taxes = summary.Add("Tax-Summary");
        for (const auto &rate : EdiRates)
            AddTaxSummaryLine(rate.IdnVat, rate.Text, taxes);
        if (FFees > 0) {
            TEdiElement &fees = summary.Add("ProductFee-Summary");
            fees.Add("TotalNetAmountWithoutFee", Money(FTotalNow.Net - FFees));
            fees.Add("TotalFeeNetAmount", Money(FFees));
        }
    }

    void AddTaxSummaryLine(int idnVat, const QString &text, TEdiElement &taxes) const
    {
        const TEdiAmounts now = FNow.value(idnVat), stored = FInvoice.Rates.value(idnVat),
                          before = Difference(now, stored);
        if (now.Net.IsZero() && (!FInvoice.IsCorrection || (stored.Net.IsZero() && stored.Vat.IsZero())))
            return;
        TEdiElement &line = taxes.Add("Tax-Summary-Line");
        line.Add("TaxRate", text);
        line.Add("TaxCategoryCode", "S");
        if (!FInvoice.IsCorrection) {
            line.Add("TaxAmount", Money(stored.Vat));
            line.Add("TaxableBasis", Money(stored.Net));
            line.Add("TaxableAmount", Money(stored.Net));
            line.Add("GrossAmount", Money(stored.Net + stored.Vat));
            return;
        }
        line.Add("TaxAmount", Money(now.Vat));
        line.Add("TaxableAmount", Money(now.Net));
        line.Add("PreviousTaxRate", text);
        line.Add("PreviousTaxCategoryCode", "S");
        line.Add("PreviousTaxAmount", Money(before.Vat));
        line.Add("PreviousTaxableAmount", Money(before.Net));
        line.Add("CorrectionTaxAmount", Money(stored.Vat));
        line.Add("CorrectionTaxableAmount", Money(stored.Net));
    }

    static constexpr const char *WantsSupplierOrder = "5909000728806", *WantsOwnUnits = "5909002675605";

    const TEdiInvoice &FInvoice;
    const bool FOneOrder = HasOneOrder(FInvoice.Positions), FOneDelivery = HasOneDelivery(FInvoice.Positions);
    int FLines = 0;
    QMap<int, TEdiAmounts> FNow;
    TEdiAmounts FTotalNow;
    TDecimal FFees;
};

} // namespace

/// Readers skip the first two lines and the last one, where others have the declaration and a wrapper.
QByteArray EdiInvoiceXml(const TEdiInvoice &invoice)
{
    QString text = "\r\n\r\n";
    WriteElement(TEdiWriter(invoice).Document(), 1, text);
    return (text + "\r\n").toUtf8();
}

QString EdiFileName(const QString &contractor, const QString &number)
{
    static const QRegularExpression signs(R"([\\:*?<>|\x00-\x1f])"); // no file has them in its name everywhere
    const QString name = contractor.isEmpty() ? number : contractor + '_' + number;
    return DeleteCharSet(name, u"\"'-./{}").remove(signs) + ".xml";
}
