#pragma once

#include "framework/data/IDBExtRecord.h"
#include "masterdata/registers/C_Register.h"

/// A register of documents by their day. Each day's work begins with those of the last weeks.
class TPeriodRegisterShell : public TRegisterShell, public IDBExtRecord
{
    Q_OBJECT
public:
    /// Goes to a document, and reaches further into the past for it if need be. False when a view or another filter
    /// leaves it out.
    bool ShowDocument(const QVariant &key);

    // IDBExtRecord
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetKeyField() const override { return "GUID"; }
    QString GetMainTableName() override { return GetTableName(); }

protected:
    /// A register that begins "times" as far back as the company has set.
    TPeriodRegisterShell(int place, const QString &recordName, const QString &dayField, int times = 1)
        : TRegisterShell(place, recordName), FDayField(dayField), FTimes(times)
    {
    }

    void ApplyRights() override;
    void PrepareFilterHook() override;
    void ProposeFilterHook() override;
    void PrepareViewHook() override;

private:
    TFilterItem &Period() const;
    void ProposePeriod();

    const QString FDayField;
    const int FTimes;
};
