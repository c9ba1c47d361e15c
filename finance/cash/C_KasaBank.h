#pragma once

#include "D_KasaBank.h"
#include "framework/data/IDBExtRecord.h"

/// The open parameter of both registers.
enum TKasaView { kvOpenReports, kvAll };

/// Documents of the cash desks that the user may use, or of the own bank accounts, report by report with the balance
/// after each.
class TShellKasaBank : public TClientDataSetBrowseShell, public IDBExtRecord
{
    Q_OBJECT
public:
    explicit TShellKasaBank(TDocGroup group);

    static QStringList Views();
    TDocGroup Group() const { return FGroup; }
    /// The desk of the current document.
    TDesk Desk() const;

    /// Only a document of an open report that pays nothing any more, or an opening balance without any document behind
    /// it: then the report before it is open again.
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("Numer")->AsString(); }
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetKeyField() const override { return "GUID"; }
    QString GetTableName() const override { return "opng"; }
    QString GetBrowserCode() const override { return "KS_BROWSER"; }
    QString GetMainTableName() override { return GetTableName(); }

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    TSqlText GetSQLOfKeys(const QVariantList &keys) override;

private:
    void FindOpenReports();
    TSqlText InOpenReports(const QString &alias) const;

    const TDocGroup FGroup;
    std::optional<QList<std::pair<int, QString>>> FOpenReports; // by desk; nothing when all are wanted
};
