#include "C_SettlementAmounts.h"

#include "documents/engine/C_KindRules.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/Interest.h"
#include "masterdata/dictionaries/C_Odsetki.h"
#include "masterdata/prices/C_Rounding.h"

namespace {

using TKinds = std::initializer_list<int>;
constexpr TKinds CashBalances{22, 38, 63};
constexpr TKinds CashIn{20, 22, 36, 38}, CashOut{21, 37, 63};
constexpr TKinds InternalDocuments{33, 34};
constexpr TKinds SettlingEntries{43, 44, 45, 48, 49, 55, 56, 88, 89};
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
    if (const TDecimal rate = Amount(header, "kurs_rozliczen"); !rate.IsZero())
        PutAmount(header, "CKwota", RoundTo2(Amount(header, "CKwotaWal") * rate));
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
    if (IsAmong(kind.SettlementKind, {sePaymentInCorrection, sePaymentOutCorrection})) // what was repaid is owed again
        return RoundTo2(Amount(header, "zaplacono"));
    const TDecimal rate = Amount(header, "kurs"), settlementRate = Amount(header, "kurs_rozliczen");
    if (rate == 1)
        return settlementRate == 1 || settlementRate.IsZero()
                   ? Amount(header, "brutto")
                   : RoundTo2(Quotient(Amount(header, "brutto"), settlementRate));
    const TDecimal amount = Amount(header, "nettoWal");
    return settlementRate == rate || settlementRate.IsZero() ? amount
                                                             : RoundTo2(Quotient(amount * rate, settlementRate));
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
