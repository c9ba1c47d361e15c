#pragma once

#include "C_Rozrachunki.h"
#include "documents/engine/C_NgPo.h"

/// What a document settles of another one, in the currency of both.
struct TSettlement
{
    QString Document;
    TDecimal Amount;
};

/// The wanted day, or today when documents of the group can have it no more.
QDate OpenDay(TDocGroup group, QDate wanted);

/// A document that is only an amount: of a cash desk, a bank account or the settlements.
class TINgPoCOMKwota : public TINgPoCOMDokumenty
{
    Q_OBJECT
public:
    /// The amount stands in "zaplacono" for payments, else in "brutto".
    QString AmountField() const;
    /// A new document pays these as soon as it is saved, in one change with it.
    QList<TSettlement> Settles;
    /// What it is settled against.
    TShlRozliczenia Settlements{this};

protected:
    /// The place is that of its list.
    explicit TINgPoCOMKwota(int place);

    void BeforePostHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;
};
