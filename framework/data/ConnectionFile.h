#pragma once

#include <QList>

#include "platform/data/TSQLConnection.h"

/// A database that the user can choose, by the name it is offered under. The account comes from elsewhere.
struct TNamedConnection
{
    QString Name;
    TConnectionParams Params;
};

/// The sections of dbxconnections.ini in their order. EError when the file cannot be read.
QList<TNamedConnection> ReadConnectionFile(const QString &fileName);
