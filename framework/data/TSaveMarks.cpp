#include "TSaveMarks.h"

#include "framework/props/Values.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

std::function<bool()> TSaveMarks::Mark(TSQLConnection &connection)
{
    if (++FSaves == 1) {
        FLink = NewGUIDString();
        TSaveScope::AfterCommit(connection, [&connection] { connection.Execute("CALL _Save_Marks('FORGET', '', 0)"); });
    }
    connection.Execute({"CALL _Save_Marks('MARK', ?, ?)", FLink, FSaves});
    return [&connection, find = TSqlText("CALL _Save_Marks('FIND', ?, ?)", FLink, FSaves)] {
        return connection.Select(find)->RowCount() > 0;
    };
}
