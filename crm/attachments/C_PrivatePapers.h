#pragma once

#include <QString>

/// Attachments of which not even the names are for everybody who sees the record.
inline bool ArePrivateDocumentsOf(const QString &table)
{
    return table == u"osoby" || table == u"place";
}
