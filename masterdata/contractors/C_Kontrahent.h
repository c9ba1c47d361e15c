#pragma once

#include "framework/data/IDBExtRecord.h"
#include "framework/data/TDBAppShellModify.h"
#include "masterdata/contacts/C_DetalPim.h"
#include "masterdata/registers/C_Register.h"

/// What a contractor buys, and how much he may owe, is for those who have this right.
inline const QStringList TurnoverRights{"Obroty_Kontrahenta"};

/// The contractors that the user may see. The open parameter is the place of the view in Views(); a context leaves only
/// those of one role, named by its column: "dostawca".
class TShlKontrah : public TRegisterShell, public IDBExtRecord
{
    Q_OBJECT
public:
    TShlKontrah();

    static QStringList Views();

    TShellDetalPim Kontakty{this, "kontrGUID"};

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("nazwa")->AsString(); }
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetKeyField() const override { return "GUID,platnikGUID"; }
    QString GetTableName() const override { return "kontrah"; }
    QString GetBrowserCode() const override { return "K_BROWSER"; }

protected:
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;
    void ApplyRights() override;
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
    TSqlText GetFirstKeysSQL(const QString &order) override;
    void PrepareFilterHook() override;
    void PrepareViewHook() override;

private:
    void DefineColumns();
    void DefineConditions();
};

/// A short list to choose from: all contractors that the user may see, or those of one role ("Spedytor").
class TShlKontrahDisct : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    /// The condition knows the table as K.
    explicit TShlKontrahDisct(const TSqlText &condition = {});
};

/// The e-mail addresses of the contractors that pass the filters of a list, to tick those that get a serial mail. Those
/// of contractors marked there are ticked already, and stand first.
class TShlKontrahMailing : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShlKontrahMailing(const TShlKontrah &list);
};

/// "K.dostawca <> 0"
TSqlText ContractorsInRole(const QString &role);
/// The user chooses one of a contractor's telephones, which is dialled. False when there was no call.
bool ChooseAndDialContact(const QString &contractorGUID);
