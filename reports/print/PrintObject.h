#pragma once

#include <QStringList>

#include "framework/data/IDBExtRecord.h"

/// The record that a printout is about, told by whoever prints it: a presenter of documents sets key and table.
struct TPresentRep_ExternalShell : IDBExtRecord
{
    TPresentRep_ExternalShell() = default;
    /// Another record as it is now.
    explicit TPresentRep_ExternalShell(const IDBExtRecord &record)
        : Caption(record.GetCaption()), KeyValue(record.GetKeyValue()), KeyField(record.GetKeyField()),
          TableName(record.GetTableName()), BrowserCode(record.GetBrowserCode()), ExtraText(record.GetExtraText())
    {
    }

    QString GetCaption() const override { return Caption; }
    QString GetKeyValue() const override { return KeyValue; }
    QString GetKeyField() const override { return KeyField; }
    QString GetTableName() const override { return TableName; }
    QString GetBrowserCode() const override { return BrowserCode; }
    QString GetExtraText() const override { return ExtraText; }

    QString Caption, KeyValue, KeyField = "GUID", TableName, BrowserCode;
    QString ExtraText; // such as the addresses that it is mailed to
};

/// What the printout being made is about, when it is to be kept with its record or mailed by the server; else null.
inline const IDBExtRecord *CurrentPrintObject = nullptr;

/// Keeps printouts with their records. What fails raises.
class IPrintStore
{
public:
    virtual ~IPrintStore() = default;
    virtual void AttachFiles(const IDBExtRecord &record, const QStringList &files) = 0;
    virtual void StorePrintedPdf(const IDBExtRecord &record, const QByteArray &pdf, const QString &fileName,
                                 const QString &description) = 0;
    /// The server sends these files to whom the record names. False when the user gave up.
    virtual bool SendServerMail(const IDBExtRecord &record, const QStringList &files) = 0;
};

/// While it is null nothing is kept, and the workstation sends mail itself.
inline IPrintStore *PrintStore = nullptr;
