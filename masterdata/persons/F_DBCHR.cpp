#include "F_DBCHR.h"

#include "D_HR.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

TFDBCHR::TFDBCHR() : TFDBChild("FDBCHR", siHR, &DHR->ShellHR)
{
    AddDetail(DHR->ShellKontakty, "Kontakty");
    FGL()->OnGetCellParams = [](TCellParams &cell) {
        const bool isGroup = DHR->cdsHR["rodzaj"]->AsInteger() == 0;
        cell.Bold = isGroup;
        if (DHR->cdsHR["niewidoczna_w_HR"]->AsBoolean())
            cell.Color = Qt::gray;
        if (cell.Field->FieldName() == QLatin1String("NazwiskoImie"))
            cell.Icon = QIcon::fromTheme(isGroup ? "system-users" : "user-identity");
    };
}
