#pragma once

#include <QString>

#include <functional>

class TSQLConnection;
class TSqlText;

/// Tells whether a save went through whose last answer never came. The saves of a connection are counted, and each
/// writes its number into _db_saves within its own transaction.
class TSaveMarks
{
public:
    /// For TSQLConnection::MarkSave. What the save has yet to ask of the server goes along.
    std::function<bool()> Mark(TSQLConnection &connection, const TSqlText &checks);
    /// Another connection to the server has begun.
    void Reset() { *this = {}; }

private:
    QString FLink; // what this connection goes by: the server's numbers return after its restart
    qint64 FSaves = 0;
};
