#include "F_DBCSlowniki.h"

#include "C_Slowniki.h"

TFDBCSlowniki::TFDBCSlowniki(TShlSlownik &dictionary)
    : TFDBChild(QStringLiteral("ShlShell%1").arg(dictionary.Dictionary().SysId), dictionary.Dictionary().SysId,
                &dictionary)
{
}
