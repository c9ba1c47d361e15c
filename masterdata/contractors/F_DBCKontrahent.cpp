#include "F_DBCKontrahent.h"

#include "C_Kontrahent.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

TFDBCKontrahent::TFDBCKontrahent(TShlKontrah &list) : TFDBChild("FDBCKontrahent", siKontrahent, &list)
{
    SetViews(TShlKontrah::Views());
    AddDetail(list.Kontakty, "Kontakty");
    // Nothing may be sold to them.
    FGL()->OnGetCellParams = [&list](TCellParams &cell) {
        if (list["Blokujsprzedaz"]->AsBoolean())
            cell.Color = Qt::red;
    };
}
