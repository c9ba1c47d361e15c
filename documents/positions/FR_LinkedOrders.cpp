#include "FR_LinkedOrders.h"

#include "framework/data/Columns.h"

TFGLZmPoSynch *TFGLZmPoSynch::Of(const TDataSet &positions)
{
    const TField *const link = positions.FindField("GUIDzm");
    QVariantList linked;
    for (int row = 0; link && row < positions.RecordCount(); ++row)
        if (const QVariant key = positions.ValueAt(row, link); !key.toString().isEmpty())
            linked += key;
    return linked.isEmpty() ? nullptr : new TFGLZmPoSynch(linked);
}

TFGLZmPoSynch::TFGLZmPoSynch(const QVariantList &orderPositions)
    : FRows({"SELECT P.GUID, N.nrzamw, N.nrzamwkontr, N.datawystaw, DATE(P.terminrealizacji) AS terminrealizacji, "
             "P.towrsymb, P.ilosc, P.iloscdo, P.zrealizowano, P.ilosc - P.zrealizowano AS pozostalo "
             "FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG "
             "WHERE P.GUID IN (?) ORDER BY N.nrzamw, P.lp",
             orderPositions})
{
    FRows.FieldDefs() = {Col("nrzamw", "Nr zamów.", 16),    Col("nrzamwkontr", "Nr zamów. kontrahenta", 16),
                         Col("datawystaw", "Data wystaw."), Col("terminrealizacji", "Termin realiz."),
                         Col("towrsymb", "Symbol", 15),     Quantity("ilosc", "Ilość"),
                         Quantity("iloscdo", "Ilość do"),   Quantity("zrealizowano", "Zrealizowano"),
                         Quantity("pozostalo", "Pozostało")};
    FRows.Reopen();
    SetShell(&FRows);
}
