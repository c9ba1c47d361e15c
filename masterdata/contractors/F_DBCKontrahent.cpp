#include "F_DBCKontrahent.h"

#include "D_Kontrahent.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

TFDBCKontrahent::TFDBCKontrahent() : TFDBChild("FDBCKontrahent", siKontrahent, &DKontrahent->ShlKontrah)
{
    SetViews(TShlKontrah::Views());
    AddDetail(DKontrahent->ShellKontakty, "Kontakty");
    // Nothing may be sold to them.
    FGL()->OnGetCellParams = [](TCellParams &cell) {
        if (DKontrahent->cdsKontrah["Blokujsprzedaz"]->AsBoolean())
            cell.Color = Qt::red;
    };
}
