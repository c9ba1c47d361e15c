#include "TSQLDataSet.h"

#include "EError.h"
#include "TSQLConnection.h"

TSQLDataSet::TSQLDataSet(QObject *owner, TSQLConnection *connection) : TDataSet(owner), FConnection(connection) {}

void TSQLDataSet::SetSQLConnection(TSQLConnection *connection)
{
    if (Active())
        throw EDatabaseError(QStringLiteral("Nie można zmienić połączenia otwartego zbioru danych."));
    FConnection = connection;
}

void TSQLDataSet::OpenCursor()
{
    SetRows(CheckedConnection().Select(FCommandText.Bound(FParams)));
}

TSQLConnection &TSQLDataSet::CheckedConnection() const
{
    if (!FConnection)
        throw EDatabaseError(QStringLiteral("Zbiór danych nie ma połączenia z bazą."));
    return *FConnection;
}
