#pragma once

#include <QString>

/// The record that a list or an editor stands on, as documents, mail and printouts are bound to it.
class IDBExtRecord
{
public:
    virtual ~IDBExtRecord() = default;

    virtual QString GetCaption() const { return {}; }
    virtual QString GetKeyValue() const = 0;
    virtual QString GetKeyField() const { return QStringLiteral("GUID"); }
    virtual QString GetTableName() const = 0;
    /// Tells the places of one table apart, such as "K_BROWSER".
    virtual QString GetBrowserCode() const { return {}; }
    virtual QString GetExtraText() const { return {}; }
};
