#pragma once

#include <QStringList>

#include "TBxParams.h"
#include "framework/props/TCollection.h"

class TParams;
class TSQLConnection;

/// A table that a saved query fills on the server before it runs.
class TTempTableItem
{
    Q_GADGET
    Q_PROPERTY(QString TableName MEMBER TableName)
    Q_PROPERTY(QStringList TableCreateSQL MEMBER TableCreateSQL)
    Q_PROPERTY(TTempTypeItem TypeItem MEMBER TypeItem)
    Q_PROPERTY(bool Active MEMBER Active)
public:
    enum TTempTypeItem { ttiTempTable, ttiBeforeSQL, ttiAfterSQL };
    Q_ENUM(TTempTypeItem)

    QString TableName;
    QStringList TableCreateSQL; // a script
    TTempTypeItem TypeItem = ttiTempTable;
    bool Active = true;
};

class TTempTables : public TCollectionOf<TTempTableItem>
{
public:
    /// Tables of these names are made anew. Placeholders (#name#) and parameters (:name) of the scripts get their
    /// values.
    void CreateTempTables(TSQLConnection &connection, const TBxParams &placeholders, const TParams &params) const;
    void DropTempTables(TSQLConnection &connection) const;
};
