#pragma once

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TFormView.h"

/// A record of the sample company with the lists its card chooses from.
class TSampleCard
{
public:
    explicit TSampleCard(const TSqlText &record);

    /// The header of a trade document.
    TFormElement Document();

    TDataSource Source;

private:
    TLookupList List(const TSqlText &sql, const QString &key, const QString &shown);
    TFormElement Rows(const TSqlText &sql);
    TLookupList Dictionary(const QString &name);
    QVariant Value(const QString &field) const { return Source.DataSet()->FieldValues(field); }
    bool Flag(const QString &field) const { return Value(field).toInt() != 0; }
    /// Where a place or a dialog of the business opens.
    std::function<void()> Elsewhere()
    {
        return [] {};
    }

    TSQLConnection FConnection;
    QObject FOwner;
};
