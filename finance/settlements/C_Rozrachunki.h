#pragma once

#include "framework/data/IDBExtRecord.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/filters/TFilterItem.h"
#include "masterdata/kinds/C_SeenDocuments.h"

/// What the current document of a list is settled against.
class TShlRozliczenia : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlRozliczenia(TClientDataSetBrowseShell *documents);

protected:
    TSqlText GetMasterCondition() override;
};

/// The open parameter of the register.
enum TRozrachunkiView { rvOpen, rvOverdue, rvAll };

/// Receivables and payables: documents of every kind that make somebody owe or pay. Opened for a contractor (its
/// Context) it holds what he pays or is paid.
class TShellRozrachunki : public TClientDataSetBrowseShell, public IDBExtRecord
{
    Q_OBJECT
public:
    TShellRozrachunki();

    static QStringList Views();
    /// What is open at the end of that day, whatever is dated later. Without one all that is known counts.
    void ShowDay(QDate day);
    QDate Day() const { return FDay; }
    TDocGroup GroupOfCurrent() const;

    TShlRozliczenia Settlements{this};

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("Numer")->AsString(); }
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetKeyField() const override { return "GUID"; }
    QString GetTableName() const override { return "opng"; }
    QString GetBrowserCode() const override { return "RO_BROWSER"; }
    QString GetMainTableName() override { return GetTableName(); }

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    int DaysSince() const;

    QDate FDay;
};
