#pragma once

#include "C_PeriodRegister.h"
#include "framework/data/TDBAppShellModify.h"
#include "masterdata/kinds/C_SeenDocuments.h"

/// Holds for a document "O" whose goods an invoice is to take over; what has come back whole, or
/// was cancelled, is no business of one.
inline constexpr char WaitsForInvoice[] =
    "O.status <> 4 AND EXISTS (SELECT 1 FROM oppo P WHERE P.idnoper = O.GUID AND P.idnWZ = '' AND P.ilosc + "
    "(SELECT IFNULL(SUM(K.ilosc), 0) FROM oppo K WHERE K.guidkorpo = P.GUID) <> 0)";
/// The user may know what was earned, and so what the goods cost.
bool SeesProfit();
/// Chooses among the kinds of these groups.
TFilterItem DocumentKindFilter(const QString &field, const TDocGroups &groups = TradeDocGroups);

/// Positions of the current document; of an invoice also those that it took over from warehouse documents.
class TShlOperacjePozycje : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlOperacjePozycje(TClientDataSetBrowseShell *documents);

protected:
    void PrepareViewHook() override;
    TSqlText GetDefaultSQL() override;
    TSqlText GetMasterCondition() override;
};

/// The open parameter of the register.
enum TOperacjeView { ovAll, ovActive, ovFinished, ovNotInvoiced };

/// The documents that the user may see.
class TShellOperacje : public TPeriodRegisterShell
{
    Q_OBJECT
public:
    TShellOperacje();

    static QStringList Views();
    /// Only an empty document can be deleted: one that holds no money and moves no goods.
    static bool CanDeleteDocument(int kind, const QVariant &key);
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

    TShlOperacjePozycje Positions{this};

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("Numer")->AsString(); }
    QString GetTableName() const override { return "opng"; }
    QString GetBrowserCode() const override { return "OP_BROWSER"; }

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;

private:
    void DefineColumns();
    void DefineConditions();

    QStringList FRareAmounts;
};
