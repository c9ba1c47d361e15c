#pragma once

#include "platform/data/TDecimal.h"
#include "reports/print/TPrintParams.h"

class TClientDataSet;

/// What documents of that kind are called on paper. An invoice may be one for an advance.
QString KindTitle(int kind, int subKind = 0, bool isAdvance = false);
/// The settings of a warehouse document's paper are named by it, such as "WydrukRWpostac"; empty for all others.
QString WarehouseSymbol(int kind);

/// A document or an order while it is being printed: its rows, and what the copy that is being made says of itself.
/// Templates ask for both by names: see C_DocumentVariables.h.
struct TPrintedDocument
{
    QString Scenario;
    int Kind = 0, SubKind = 0;
    bool IsOrder = false;
    TPrintParams Params; // what the caller said
    QString Filter;      // of the list that is printed

    // The document's rows; null while there are none. They belong to the presenter.
    TClientDataSet *Header = nullptr, *Positions = nullptr, *Corrections = nullptr, *Universal = nullptr;
    qint64 SingleGoods = 0; // the save point of its positions before groups became one

    /// A value of the header, as its field has it; empty without one.
    QVariant Value(const QString &field) const;
    QString Text(const QString &field) const;
    int Number(const QString &field) const;
    TDecimal Amount(const QString &field) const;

    bool IsCorrection() const;
    /// Whether the document is of the cash desk or the bank: it has no positions.
    bool IsOfMoney() const;
    /// An invoice for an advance; a receipt or a bill for one is no invoice.
    bool IsAdvance() const;
    /// The company is the buyer.
    bool IsPurchase() const;
    /// Whether the document only tells the tax on what was bought: nobody pays it.
    bool IsInternalInvoice() const;
    /// Nor is a proof of what happens within the company.
    bool IsOwedByNobody() const;
    /// Somebody else has issued it; the company prints what it knows of it. An invoice for a farmer is its own.
    bool IsOfSupplier() const;
    /// In the customer's language, if the company has translated it.
    QString Said(const QString &polish) const;
    /// Taxed on the seller's margin alone: the buyer's paper shows no tax.
    bool IsUnderMarginScheme() const;
    /// Sold abroad: such a document has remarks, accounts and tax numbers of its own.
    bool IsExport() const;
    bool IsForeign() const { return Language() != u"pl"; }
    /// "pl" for a document that says nothing.
    QString Language() const;
    /// The tax number of the company, with the country's letters where the buyer needs them.
    QString CompanyTaxNumber() const;
    /// What it is called: "Faktura VAT".
    QString Title() const;
    /// In the register where it stands; a sale has another one in the warehouse.
    QString NumberOf(bool ofWarehouse = false) const;

    /// What is to be paid or given back, and the tax in it: as stored, in the document's currency.
    TDecimal Due() const
    {
        return IsOfMoney() ? Amount("CKwotaWal").Abs() : Amount(CorrectsRate() ? "brutto" : "brutto_dok");
    }
    TDecimal Tax() const { return Amount(CorrectsRate() ? "vat" : "vat_dok"); }
    QString Currency() const { return CorrectsRate() ? QString("PLN") : Text("WalutaStr"); }
    /// A correction of the exchange rate changes nothing but złoty.
    bool CorrectsRate() const { return IsCorrection() && Amount("BruttoWal").IsZero() && !Amount("brutto").IsZero(); }
    QString InWords(const TDecimal &amount) const;

    /// What one template of the printout has of its own.
    struct TCopy
    {
        bool OfWarehouse = false;
        QString Original, Duplicate, Number, Title, LeftSignature, RightSignature;
        bool NoVatTable = false, ShowsPostings = false, ShowsArrears = false;
        TDecimal Arrears;
    } Copy;
    int Page = 0; // how many originals and copies there have been
    bool HasPostings = false;
    bool HasVoucher = false; // for its money, which the customer gets along with it

    /// Names that a special printout brings along.
    QHash<QString, QVariant> Values;

    // Asked of the server or the user when a template wants them, once for each printout
    mutable std::optional<QString> Accounts;
    mutable std::optional<QHash<QString, QString>> Contacts, Balance;
};
