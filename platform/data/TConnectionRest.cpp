#include "TConnectionRest.h"

#include "TSQLConnection.h"

TConnectionRest::TConnectionRest(TSQLConnection &connection) : QObject(&connection)
{
    FEnd.setSingleShot(true);
    FEnd.callOnTimeout(this, [this] {
        FLostAtWork = false;
        Q_EMIT Begins(std::exchange(FOnlyRead, true));
        // What was done just now belongs to the rest.
        FOnlyRead = true;
        FEnd.stop();
    });
}

TConnectionRest &TConnectionRest::Of(const TSQLConnection &connection)
{
    return *connection.findChild<TConnectionRest *>(QString(), Qt::FindDirectChildrenOnly);
}

void TConnectionRest::Work(bool reads)
{
    FOnlyRead = FOnlyRead && reads;
    if (IsResting())
        FEnd.start();
}
