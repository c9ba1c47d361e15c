#include "F_DBCHR.h"

#include "C_HR.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

TFDBCHR::TFDBCHR(TShellHR &list) : TFDBChild("FDBCHR", siHR, &list)
{
    AddDetail(list.Kontakty, "Kontakty");
    FGL()->OnGetCellParams = [&list](TCellParams &cell) {
        const bool isGroup = list["rodzaj"]->AsInteger() == 0;
        cell.Bold = isGroup;
        if (list["niewidoczna_w_HR"]->AsBoolean())
            cell.Color = Qt::gray;
        if (cell.Field->FieldName() == QLatin1String("NazwiskoImie"))
            cell.Icon = QIcon::fromTheme(isGroup ? "system-users" : "user-identity");
    };
}
