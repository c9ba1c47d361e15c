#include "C_SettlementAmounts.h"

#include "documents/engine/C_KindRules.h"
#include "documents/values/C_Rounding.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/Interest.h"
#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/C_Odsetki.h"

namespace {

const TSetting<bool> ImportsOweNet("", "Zakupy_import_Netto_do_rozrach", true);
const TSetting<bool> SalesOweGross("", "Sprzedaz_export_Brutto_do_rozrach", true);
const TSetting<bool> SalesOweGrossInCurrency("", "Sprzedaz_export_BruttoWal_do_rozrach", true);
const TSetting<bool> PurchasesOweGrossInCurrency("", "Zakup_krajowy_walucie_Brutto_do_rozrach", true);

using TKinds = std::initializer_list<int>;
constexpr TKinds CashBalances{22, 38, 63};
constexpr TKinds CashIn{20, 22, 36, 38}, CashOut{21, 37, 63};
constexpr TKinds InternalDocuments{33, 34};
constexpr TKinds SalesInvoices{dkFaktura,           dkRachunek,  dkKorektaFaktury,   dkKorektaRachunku,
                               dkFakturaEksportowa, dkDostawaUE, dkKorektaDostawyUE, dkKorektaEksportu};
constexpr TKinds DomesticPurchaseInvoices{dkFakturaZakupu, dkZakupPozostaly};
constexpr TKinds ImportsOfGoods{dkImport, dkNabycieUE, dkKorektaNabyciaUE};
constexpr TKinds Imports{dkImport, dkNabycieUE, dkKorektaNabyciaUE, 82}; // and of services
constexpr TKinds SettlingEntries{43, 44, 45, 48, 49, 55, 56, 88, 89};
constexpr TKinds PaymentsAndEntries{20, 21, 36, 37, 43, 44, 48, 49, 55, 56, 88, 89};
constexpr int BankBalanceOnWn = 63;
/// An entry, and the kind that it is when its amount is negative.
constexpr std::pair<int, int> EntriesBySign[]{{43, 48}, {44, 49}};

const TDocKindRec &KindOfHeader(const TDataSet &header)
{
    return DocKinds(header["rodzaj"]->AsInteger());
}

TDecimal Amount(const TDataSet &header, const char *field)
{
    return header[field]->AsDecimal();
}

bool IsAmong(int value, TKinds values)
{
    return std::ranges::count(values, value) > 0;
}

TDecimal Remainder(const TDataSet &header, const char *amount, const char *settled)
{
    return (header["CWN"]->AsInteger() != 0 ? 1 : -1) * Amount(header, amount) - Amount(header, settled);
}

/// A document in the home currency that is settled in another.
bool IsOnlySettledInCurrency(const TDataSet &header)
{
    return Amount(header, "kurs") == 1 && Amount(header, "kurs_rozliczen") != 1;
}

TDecimal NetInCurrency(const TDataSet &header)
{
    if (!IsOnlySettledInCurrency(header))
        return Amount(header, "nettoWal");
    return Amount(header, KindOfHeader(header).Kind == dkRachunekPozostaly ? "brutto" : "netto");
}

TDecimal GrossInCurrency(const TDataSet &header)
{
    // What the paper says is what will be paid; worked back from the home currency it can be a cent beside that.
    if (const TDecimal printed = AmountOrZero(header, "BruttoWal"); !printed.IsZero() && Amount(header, "kurs") != 1)
        return printed;
    for (const int percent : {22, 7, 23, 8, 5})
        if (const TDecimal rate = TDecimal::FromUnits(percent, 2);
            Amount(header, "vat") == RoundTo2(Amount(header, "netto") * rate))
            return RoundTo2(NetInCurrency(header) * (1 + rate));
    return RoundTo2(Quotient(Amount(header, "brutto"), Amount(header, "kurs")));
}

bool OwesVatInCurrency(const TDataSet &header)
{
    const TDocKindRec &kind = KindOfHeader(header);
    if (AmountOrZero(header, "vat").IsZero())
        return false;
    if (IsPurchase(kind))
        return !kind.IsOneOf(Imports) && PurchasesOweGrossInCurrency();
    return (kind.Group == dgSales || kind.Group == dgOtherSales) && SalesOweGrossInCurrency();
}

/// Duty and carriage raise the net value of an import, but are not owed to its supplier.
TDecimal NetOwedForImport(const TDataSet &header)
{
    const bool raised = AmountOrZero(header, "wartclo") != 0 || AmountOrZero(header, "koszt_nabycia") != 0;
    return raised && KindOfHeader(header).IsOneOf(ImportsOfGoods)
               ? RoundTo2(Amount(header, "nettoWal") * Amount(header, "kurs"))
               : Amount(header, "netto");
}

TDecimal SettlementAmountAtHome(const TDataSet &header)
{
    const TDocKindRec &kind = KindOfHeader(header);
    const TDecimal rate = Amount(header, "kurs_rozliczen");
    if (kind.IsOneOf(SalesInvoices) && SalesOweGross())
        return Amount(header, "brutto");
    if (kind.IsOneOf(DomesticPurchaseInvoices) && rate != 1)
        return Amount(header, PurchasesOweGrossInCurrency() ? "brutto" : "netto");
    if (kind.IsOneOf(ImportsOfGoods) && ImportsOweNet())
        return NetOwedForImport(header);
    return rate.IsZero() ? Amount(header, "CKwota") : RoundTo2(Amount(header, "CKwotaWal") * rate);
}

void ChooseEntryBySign(TDataSet &header)
{
    const int sign = Amount(header, "CKwotaWal").Sign();
    for (const auto &[positive, negative] : EntriesBySign)
        if (sign != 0 && KindOfHeader(header).IsOneOf({positive, negative}))
            PutValue(header, "rodzaj", sign > 0 ? positive : negative);
}

void MarkWhatIsOpen(TDataSet &header)
{
    // A difference of exchange has no amount in any currency, and is settled by being written.
    if (Amount(header, "kurs_rozliczen").IsZero() && Amount(header, "CKwotaWal").IsZero())
        PutAmount(header, "CRozliczone", (header["CWN"]->AsInteger() == 1 ? 1 : -1) * Amount(header, "CKwota"));
    const bool settled = RoundTo2(SettlementRemainder(header)).IsZero();
    PutValue(header, "nierozliczony", settled ? 0 : Amount(header, "CRozliczone").IsZero() ? 2 : 1);
}

} // namespace

void CalcSettlementFields(TDataSet &header)
{
    PutValue(header, "gruparozrach", int(SettlementGroup(header)));
    PutValue(header, "CWN", int(SettlementWnSide(header)));
    PutAmount(header, "CKwotaWal", SettlementAmountCur(header));
    ChooseEntryBySign(header);
    PutAmount(header, "CKwota", SettlementAmountAtHome(header));
    if (KindOfHeader(header).IsOneOf(SettlingEntries) && Amount(header, "CKwota").IsZero()) {
        PutAmount(header, "CRozliczone", 0);
        PutAmount(header, "CRozliczoneWal", 0);
    }
    if (header["rozrachunek"]->AsInteger() != 0)
        MarkWhatIsOpen(header);
}

void CalcCashBankAmounts(TDataSet &header)
{
    const TDocKindRec &kind = KindOfHeader(header);
    if (kind.IsOneOf(CashBalances)) {
        PutAmount(header, "CKwotaWal", SettlementAmountCur(header));
        PutAmount(header, "CKwota", RoundTo2(Amount(header, "CKwotaWal") * Amount(header, "kurs")));
        PutValue(header, "CWN", int(SettlementWnSide(header)));
    }
    if (header.FindField("TempWn") && (kind.IsOneOf(CashIn) || kind.IsOneOf(CashOut)))
        PutAmount(header, kind.IsOneOf(CashIn) ? "TempWn" : "TempMa", Amount(header, "zaplacono").Abs());
}

TSettlementKind SettlementGroup(const TDataSet &header)
{
    if (const int forced = header["gruparozrach_wymus"]->AsInteger())
        return TSettlementKind(forced % 128);
    const TDocKindRec &kind = KindOfHeader(header);
    const int sign = Amount(header, "brutto").Sign();
    for (const auto &[debt, correction] :
         {std::pair(seReceivable, seReceivableCorrection), std::pair(sePayable, sePayableCorrection)}) {
        if (kind.SubType == dtCorrection && sign > 0 && kind.SettlementKind == correction)
            return debt;
        if (kind.SubType == dtOrdinary && sign < 0 && kind.SettlementKind == debt)
            return correction;
    }
    return kind.SettlementKind;
}

bool SettlementWnSide(const TDataSet &header)
{
    const TDocKindRec &kind = KindOfHeader(header);
    if (kind.IsOneOf(CashBalances))
        return kind.Kind == BankBalanceOnWn;
    const int group = kind.IsOneOf(InternalDocuments) ? header["gruparozrach"]->AsInteger() : kind.SettlementKind;
    return IsAmong(group, {seReceivable, seReceivableCorrection, sePaymentOut, sePaymentOutCorrection});
}

TDecimal SettlementAmountCur(const TDataSet &header)
{
    const TDocKindRec &kind = KindOfHeader(header);
    if (kind.IsOneOf(CashBalances) || IsAmong(kind.SettlementKind, {sePaymentIn, sePaymentOut}))
        return RoundTo2(Amount(header, "zaplacono").Abs());
    const TDecimal rate = Amount(header, "kurs"), settlementRate = Amount(header, "kurs_rozliczen");
    if (rate == 1 && settlementRate == 1)
        return kind.IsOneOf(Imports) && ImportsOweNet() ? NetOwedForImport(header) : Amount(header, "brutto");
    const TDecimal amount = OwesVatInCurrency(header) ? GrossInCurrency(header) : NetInCurrency(header);
    if (settlementRate == rate || settlementRate.IsZero())
        return amount;
    return RoundTo2(Quotient(amount * rate, settlementRate));
}

TDecimal SettlementRemainder(const TDataSet &header)
{
    return Remainder(header, "CKwota", "CRozliczone");
}

TDecimal StatutoryInterest(const TDecimal &amount, QDate to, QDate from)
{
    if (amount.IsZero() || from > to)
        return 0;
    const auto rates = BuildRatePeriods(TShlOdsetkiNg::Rates("{ODSETKI}"), from.addDays(1), to.addDays(1));
    return InterestOverPeriods(rates, amount);
}
