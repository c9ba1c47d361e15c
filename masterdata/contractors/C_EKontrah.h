#pragma once

#include "masterdata/contacts/C_PimAdr.h"

/// A contractor as his card edits him, with his contacts.
class TShlEKontrah : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShlEKontrah();

    TShellEPimExt Kontakty{this, "kontrGUID"};
    /// Whether the company's wish that every contractor has contacts holds for this card.
    bool ChecksContacts = true;

    /// The server does not know him yet.
    bool IsNew() const;
    /// The contractor was of one of the user's groups when he was read.
    bool IsSeen() const { return IsNew() || FieldByName("IsSeen")->AsBoolean(); }
    /// Begins a new contractor like this one, who has been saved; false when the user may not.
    bool BeginCopy(bool withDiscounts);
    /// Takes the voivodeship of his postal code, where that is known.
    void FindVoivodeship();

    /// A line for each of those whom the user sees and who have his tax number, symbol, name or address.
    QStringList FindSimilar() const;
    /// The key of one in the recycle bin who has his tax number; empty for none.
    QString FindDeletedTwin() const;

    // The service that knows companies by their tax numbers
    /// Name and address, for the user to save.
    void FillFromRegister();
    /// All that it knows is stored at once.
    void FetchFullRegisterData();
    void VerifyVatPayer();

protected:
    TSqlText GetDefaultSQL() override;
    void BeforeOpenForKey(const QVariant &key) override;
    void NewRecordHook() override;
    void CalcFieldsHook() override;
    void BeforePostHook() override;
    /// What those may change who may change only their own records: theirs, or nobody's.
    bool IsOwnRecord() override;
    bool CanApply() override;
    void ApplyRecord() override;

private:
    struct TTwin;

    QList<TTwin> FindTwins() const;
    bool CheckDuplicates();
    bool CheckContacts();
    QString AskedNip() const;

    QString FDiscountsOf; // whose discounts a new one gets when he is saved
};

/// As it is kept: without hyphens and blanks.
QString BareNip(const QString &nip);

/// While somebody names a supplier, who may have to be made first.
inline bool NewContractorSupplies = false;
/// Profit in percent of turnover, with two places; none without turnover.
std::optional<TDecimal> MarginOf(const TDecimal &profit, const TDecimal &turnover);
