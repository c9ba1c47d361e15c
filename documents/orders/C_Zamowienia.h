#pragma once

#include "documents/register/C_PeriodRegister.h"
#include "framework/data/TDBAppShellModify.h"

/// The positions of the current order, with what their warehouse could issue of them now.
class TShlZamowieniaPozycje : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlZamowieniaPozycje(TClientDataSetBrowseShell *orders);

protected:
    TSqlText GetDefaultSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// The open parameter of the list.
enum TZamowieniaView { zvAll, zvOpen, zvRealised, zvProduction, zvOpenProduction, zvRealisedProduction };

/// What makes an order of that alias ("zmng") one that is waited for: nobody waits for an order that was called off,
/// nor for an offer that has become one.
TSqlText AwaitedOrders(const QString &alias);

/// The orders that the user may see.
class TShellZamowienia : public TPeriodRegisterShell
{
    Q_OBJECT
public:
    TShellZamowienia();

    static QStringList Views()
    {
        return {"Wszystkie",
                "Otwarte",
                "Zrealizowane",
                "Zlecenia produkcyjne",
                "      Zlecenia niezrealizowane",
                "      Zlecenia zrealizowane"};
    }
    /// Takes its goods off what is ordered and reserved, or puts them back.
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

    TShlZamowieniaPozycje Positions{this};

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("nrzamw")->AsString(); }
    QString GetTableName() const override { return "zmng"; }
    QString GetBrowserCode() const override { return "ZM_BROWSER"; }

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;

private:
    void DefineConditions();
};

/// How far an order or a position is realised, as a picture: nothing, a part, all.
QIcon OrderStatePicture(const TDecimal &realised, const TDecimal &ordered);
