#pragma once

#include "framework/data/IDBExtRecord.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// A VAT register: the documents whose VAT belongs into a period, by the day of their VAT. Nothing is changed here.
class TShellRejestrVat : public TClientDataSetBrowseShell, public IDBExtRecord
{
    Q_OBJECT
public:
    TShellRejestrVat();

    /// What the company calls them; the open parameter is the place among these.
    static QStringList Registers();
    /// By its number; false when there is no such register, which the user is told.
    bool OpenRegister(int number);
    QString RegisterName() const { return Registers().value(GetOpenParam()); }
    /// The amounts of the documents shown as they were read, a row for each rate: whatever a colleague has entered
    /// since is in neither.
    TSqlText RatesSQL() const;
    bool HasVatNotDeducted() const;
    /// Instead of the current month.
    void SetPeriod(QDate from, QDate to);

    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("Numer")->AsString(); }
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetTableName() const override { return "opng"; }
    QString GetBrowserCode() const override { return "RV_BROWSER"; }
    QString GetMainTableName() override { return GetTableName(); }

protected:
    TSqlText PrepareBaseSQL() override;
    void PrepareFilterHook() override;
    void PrepareViewHook() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    bool NumberAgain(const QVariantList &keys);

    bool FPeriodProposed = false;
};
