#include "TSaveMarks.h"

#include "framework/props/Values.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

/// The server may not have noticed that it is dead, and would keep its rows locked.
static void EndFormerConnection(TSQLConnection &connection, const QString &link)
{
    connection.Execute({"BEGIN NOT ATOMIC DECLARE former bigint DEFAULT IS_USED_LOCK(?); "
                        "DECLARE CONTINUE HANDLER FOR 1094 BEGIN END; " // it has gone this moment
                        "IF former <> CONNECTION_ID() THEN KILL former; END IF; END",
                        link});
}

std::function<bool()> TSaveMarks::Mark(TSQLConnection &connection, const TSqlText &checks)
{
    if (++FSaves == 1) {
        FLink = NewGUIDString();
        TSaveScope::AfterCommit(connection, [&connection] { connection.Execute("CALL _Save_Marks('FORGET', '', 0)"); });
    }
    const TSqlText mark("CALL _Save_Marks('MARK', ?, ?)", FLink, FSaves);
    connection.Execute(checks.IsEmpty() ? mark : "BEGIN NOT ATOMIC " + checks + mark + "; END");
    return [&connection, link = FLink, save = FSaves] {
        EndFormerConnection(connection, link);
        return connection.Select({"CALL _Save_Marks('FIND', ?, ?)", link, save})->RowCount() > 0;
    };
}
