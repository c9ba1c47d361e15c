#include "C_DocumentLock.h"

#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"

/// Names of locks are shared by all companies of a server, and short.
static TSqlText DocumentLockName(const QString &table, const QString &guid)
{
    return {"MD5(UPPER(CONCAT_WS('.', DATABASE(), ?, ?)))", table, guid};
}

bool TDocumentLock::Take(const QString &table, const QString &guid)
{
    Release();
    const TSqlText name = DocumentLockName(table, guid);
    if (SqlWork->GetIntegerValue("SELECT GET_LOCK(" + name + ", 0)") != 1)
        return false;
    FName = name;
    return true;
}

bool TDocumentLock::Renew()
{
    return FName.IsEmpty() || SqlWork->GetIntegerValue("SELECT IF(IS_USED_LOCK(" + FName +
                                                       ") <=> CONNECTION_ID(), 1, GET_LOCK(" + FName + ", 0))") == 1;
}

void TDocumentLock::Release() noexcept
{
    const TSqlText name = std::exchange(FName, {});
    if (name.IsEmpty() || !SqlWork->GetConnection())
        return;
    try {
        SqlWork->ExecSQL("DO RELEASE_LOCK(" + name + ")");
    } catch (const std::exception &) {
        // Only a lost connection fails here, and that has no locks.
    }
}

QString TDocumentLock::Holder(const QString &table, const QString &guid)
{
    return SqlWork->GetStringValue("SELECT Lock_Holder(" + DocumentLockName(table, guid) + ")");
}
