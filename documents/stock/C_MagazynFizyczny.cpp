#include "C_MagazynFizyczny.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "framework/data/Columns.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "reports/print/TRAutoPresentRep.h"

TShellMagazynFizyczny::TShellMagazynFizyczny(const QString &document)
{
    SetupShell(kmList, "O", "idn");
    CheckFieldName = "checked";
    DefaultSQL = {"SELECT 1 AS checked, O.idn, O.towrsymb, O.towrnazwa, O.ilosc, O.ilewopakowaniu AS waga, "
                  "CAST(IF(O.ilewopakowaniu > 0, CEIL(ABS(O.ilosc) / O.ilewopakowaniu), 1) AS SIGNED) AS IleOpakowan, "
                  "O.termin_waznosci, O.datawplywu, N.kontrsymbol FROM oppo O JOIN opng N ON N.GUID = O.idnoper "
                  "WHERE O.idnoper = ? AND O.usluga <= 0 AND O.ilosc <> 0 ORDER BY O.LP, O.idn",
                  document};
    FieldDefs() = {Col("towrsymb", "Symbol", 14).ReadOnly(),    Col("towrnazwa", "Nazwa", 34).ReadOnly(),
                   Quantity("ilosc", "Ilość").ReadOnly(),       Quantity("waga", "W opakowaniu").ReadOnly(),
                   Col("IleOpakowan", "Opakowań", 9),           Col("termin_waznosci", "Termin ważności").ReadOnly(),
                   Col("datawplywu", "Data wpływu").ReadOnly(), Col("idn", "Kod partii", 10).ReadOnly()};
}

bool TShellMagazynFizyczny::ChoosePackages()
{
    Reopen();
    return HasRecords() && EDBChoiceExecuteEditable("Nadanie identyfikatorów towarom w magazynie", *this, "IleOpakowan",
                                                    {.Size = QSize(960, 480)});
}

TSqlText TShellMagazynFizyczny::Labels() const
{
    QJsonArray packages;
    for (const int row : CheckedRows())
        packages += QJsonArray{GetDataSet()->ValueAt(row, (*this)["idn"]).toInt(),
                               GetDataSet()->ValueAt(row, (*this)["IleOpakowan"]).toInt()};
    return {
        "SELECT O.GUID, O.idn, O.towrsymb, O.towrnazwa, IF(O.ilewopakowaniu > 0, O.ilewopakowaniu, O.ilosc) AS waga, "
        "J.Nazwa AS jednostka, O.termin_waznosci, O.datawplywu, N.kontrsymbol, N.nrdokmag, S.seq AS nr, P.ile "
        "FROM JSON_TABLE(?, '$[*]' COLUMNS (idn int PATH '$[0]', ile int PATH '$[1]')) P JOIN oppo O ON O.idn = P.idn "
        "JOIN opng N ON N.GUID = O.idnoper LEFT JOIN Jednostki J ON J.idn = O.Jednostka "
        "JOIN seq_1_to_1000000 S ON S.seq <= P.ile ORDER BY O.LP, O.idn, S.seq",
        QString::fromUtf8(QJsonDocument(packages).toJson(QJsonDocument::Compact))};
}

void LabelPhysicalWarehouse(const QString &document)
{
    TShellMagazynFizyczny packages(document);
    if (!packages.ChoosePackages())
        return;
    TFlatCDSShell labels(packages.Labels());
    labels.Reopen();
    if (labels.HasRecords())
        RAutoPresentRep->PresentShell("MAGFIZ_NALEPKI", &labels);
}
