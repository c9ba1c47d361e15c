#include "C_NgKwota.h"

#include "D_Rozlicz.h"
#include "documents/header/C_HeaderRules.h"
#include "documents/settlement/C_SettlementAmounts.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/numbering/D_NumDok.h"
#include "masterdata/prices/C_Rounding.h"

QDate OpenDay(TDocGroup group, QDate wanted)
{
    const QDate closed = SqlWork->GetValue({"SELECT _Closed_Until(?)", int(group)}).toDate();
    return wanted > closed ? wanted : QDate::currentDate();
}

TINgPoCOMKwota::TINgPoCOMKwota(int place)
{
    PlaceId = LogId = place;
    WriteChangeLog = true;
    OnChange("KontrGUID", [this](TField *contractor) {
        const bool named = !contractor->AsString().isEmpty();
        if (named)
            Kontrah.KontrGUIDChange(*GetDataSet(), false);
        else
            Set("platnikGUID", "");
        Set("rozrachunek", int(named && Kind().SettlementKind != seNone));
    });
    // It counts on the day on which it was made out.
    OnChange("datawystaw", [this](TField *day) {
        Set("datasprzed", day->Value());
        Set("datawplywu", day->Value());
    });
    LetRateFollow(*this);
}

QString TINgPoCOMKwota::AmountField() const
{
    static const QSet<TSettlementKind> debts{seReceivable, sePayable, seReceivableCorrection, sePayableCorrection};
    return debts.contains(Kind().SettlementKind) ? "brutto" : "zaplacono";
}

void TINgPoCOMKwota::BeforePostHook()
{
    TINgPoCOMDokumenty::BeforePostHook();
    const TDecimal amount = RoundTo2(FieldByName(AmountField())->AsDecimal());
    Set(AmountField(), amount);
    if (AmountField() == u"brutto" && FieldByName("Waluta")->AsInteger() != 0) // there are no positions to have it from
        for (const char *const inCurrency : {"nettoWal", "BruttoWal"})
            Set(inCurrency, amount);
    if (Kind().SettlementKind != seNone)
        CalcSettlementFields(*GetDataSet());
}

bool TINgPoCOMKwota::CanApply()
{
    if (FieldByName("rozrachunek")->AsInteger() != 0 && FieldByName("KontrGUID")->AsString().isEmpty())
        Set("rozrachunek", 0); // nobody owes it
    return TINgPoCOMDokumenty::CanApply();
}

void TINgPoCOMKwota::ApplyRecord()
{
    TINgPoCOMDokumenty::ApplyRecord();
    // The customer may have brought less than they come to.
    TDecimal left = FieldByName(AmountField())->AsDecimal();
    QList<TSettlement> paid;
    for (const TSettlement &one : std::as_const(Settles))
        if (const TDecimal amount = std::min(one.Amount, left); !amount.IsZero()) {
            paid += {one.Document, amount};
            left -= amount;
        }
    if (!paid.isEmpty())
        DRozlicz->Settle(GetHeaderGUID(), paid);
    NumDokSupport->AssignNumber(GetHeaderGUID());
}

void TINgPoCOMKwota::AfterApplyChanges()
{
    if (LastApplyOK()) {
        Settles.clear();
        ReadSaved();
    }
    TINgPoCOMDokumenty::AfterApplyChanges();
}
