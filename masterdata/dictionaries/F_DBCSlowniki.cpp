#include "F_DBCSlowniki.h"

#include "C_Slowniki.h"

static TShlSlownik *WithFilters(TShlSlownik &dictionary)
{
    dictionary.OfferFilters();
    return &dictionary;
}

TFDBCSlowniki::TFDBCSlowniki(TShlSlownik &dictionary)
    : TFDBChild(QStringLiteral("ShlShell%1").arg(dictionary.Dictionary().SysId), dictionary.Dictionary().SysId,
                WithFilters(dictionary))
{
}
