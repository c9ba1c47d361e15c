#pragma once

#include "framework/data/IDBExtRecord.h"
#include "masterdata/contacts/C_DetalPim.h"

/// Persons and groups of persons. Opened for a contractor, its Context, it has his alone; else the filter text says
/// whose: AllPersons, OurPersons or the key of a contractor.
class TShellHR : public TDBAppShellModify, public IDBExtRecord
{
    Q_OBJECT
public:
    static inline const QString AllPersons = "_", OurPersons = "__";

    TShellHR();

    /// The contractor whose persons are shown; empty when it is not one's.
    QString ContractorKey() const;
    /// What the filter text may be, with the columns GUID, Symbol and Nazwa.
    static TSqlText ContractorListSQL();

    QString GetCaption() const override { return FieldByName("Nazwisko")->AsString(); }
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetTableName() const override { return "osoby"; }

    TShellDetalPim Kontakty{this, "osobaGUID"};

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    void PrepareFilterHook() override;
    void ApplyRights() override;
    void FilterTextChanged() override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;
};

/// The persons of the contractor that its master stands on.
class TShellKontrahHR : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellKontrahHR(TClientDataSetBrowseShell *master);

    /// The person stays in the register, as nobody's. False when there is no such person.
    bool UnlinkFromContractor(const QVariant &personKey);

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;
};

/// The text of `idnuser`: an identifier that the program made up tells nobody anything.
void ShowNickname(TField *field, QString &text, bool display);
