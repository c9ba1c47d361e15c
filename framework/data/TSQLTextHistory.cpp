#include "TSQLTextHistory.h"

void TSQLTextHistory::SetSQLText(const QString &sql)
{
    TSQLTextItem *const item = Current() < 0 ? SQLTextCollection.Add() : &SQLTextCollection[Current()];
    item->Sql = sql.split(u'\n');
    item->SQLType = TSQLTextItem::TypeOf(sql);
}
