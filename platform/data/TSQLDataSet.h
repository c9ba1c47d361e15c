#pragma once

#include "TDataSet.h"
#include "TParams.h"
#include "TSqlText.h"

class TSQLConnection;

/// The rows of one statement on a connection, read only; also runs statements that give none.
class TSQLDataSet : public TDataSet
{
    Q_OBJECT
public:
    explicit TSQLDataSet(QObject *owner = nullptr, TSQLConnection *connection = nullptr);

    TSQLConnection *SQLConnection() const { return FConnection; }
    /// May be called only while the dataset is closed.
    void SetSQLConnection(TSQLConnection *connection);
    const TSqlText &CommandText() const { return FCommandText; }
    void SetCommandText(const TSqlText &sql) { FCommandText = sql; }
    TParams &Params() { return FParams; }

protected:
    void OpenCursor() override;

private:
    TSQLConnection &CheckedConnection() const;

    TSQLConnection *FConnection;
    TSqlText FCommandText;
    TParams FParams;
};
