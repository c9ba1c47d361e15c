#include "C_KontrahBranze.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/E_EditRecord.h"
#include "masterdata/trees/C_TreeDict.h"
#include "platform/data/EError.h"
#include "shell/places/SysIds.h"

static TFormElement IndustryFields(TEEditRecord &card)
{
    Form fields{Lookup("treenode", "Branża", TShlTreeDict::Paths(TShlTreeDict::Industries))
                    .Width(50)
                    .Required()
                    .Choose(card.FromPlace(siDrzewoBranz, "treenode", "Lista branż"), "Branże"),
                Field("procent", "Procent").Width(8).Format("0.00")};
    if (!static_cast<TShlSlownik *>(card.Shell())->Context.isValid())
        fields.Children.insert(fields.Children.begin(),
                               Lookup("kontrGUID", "Kontrahent", Lookups::Contractors()).Wide().Required());
    return fields;
}

TShlKontrahBranze::TShlKontrahBranze()
    : TShlSlownik({.SysId = siBranze,
                   .Caption = "Branże kontrahenta",
                   .Icon = "view-list-tree",
                   .Right = "kontrah|poziom",
                   .InMenu = false,
                   .Select = "SELECT B.idn, B.treenode, B.kontrGUID, B.procent, T.Opis FROM kontrah_branze B "
                             "LEFT JOIN TreeDict T ON T.Id = 600 AND T.Symbol = B.treenode "
                             "LEFT JOIN kontrah K ON K.GUID = B.kontrGUID",
                   .Alias = "B",
                   .Order = "treenode",
                   .Columns = {Col("treenode", "Nazwa branży", 44).Required(), Col("Opis", "Pełny opis", 36).ReadOnly(),
                               Percent("procent", "Procent", 10)
                                   .Sum()
                                   .Default("0")
                                   .Rule("procent >= 0", "Udział branży nie może być ujemny.")},
                   .Fields = IndustryFields})
{
}

TSqlText TShlKontrahBranze::PrepareBaseSQL()
{
    return AddSQLWhere(TShlSlownik::PrepareBaseSQL(),
                       Context.isValid() ? TSqlText("B.kontrGUID = ?", Context) : VisibleContractors("K"));
}

void TShlKontrahBranze::NewRecordHook()
{
    TShlSlownik::NewRecordHook();
    FieldByName("kontrGUID")->SetValue(Context);
}

void TShlKontrahBranze::BeforePostHook()
{
    TShlSlownik::BeforePostHook();
    const TDecimal others = SqlWork->GetFloatValue(
        {"SELECT IFNULL(SUM(procent), 0) FROM kontrah_branze WHERE kontrGUID = ? AND NOT idn <=> ?",
         FieldByName("kontrGUID")->Value(), KeyValue()});
    if (const TDecimal excess = others + FieldByName("procent")->AsDecimal() - TDecimal(100); excess > TDecimal(0))
        throw EError("Suma wartość procentów nie może przekorczyć 100%\nWartość została przekroczona o " +
                         excess.Trimmed().ToString().replace(u'.', u',') + "%",
                     *FieldByName("procent"));
}

void TShlKontrahBranze::BeforeDeleteHook()
{
    if (Dictionary().Right.Level() < rlEdit)
        TShlSlownik::BeforeDeleteHook();
}

/// The tree of industries follows their paths. One whose path has no bar stands below nothing.
void TShlKontrahBranze::ApplyRecord()
{
    TShlSlownik::ApplyRecord();
    SqlWork->ExecSQL("UPDATE TreeDict T LEFT JOIN TreeDict P ON P.Id = 600 AND LOCATE('|', T.Symbol) > 0 "
                     "AND P.Symbol = LEFT(T.Symbol, CHAR_LENGTH(T.Symbol) - LOCATE('|', REVERSE(T.Symbol))) "
                     "SET T.parentGUID = IFNULL(P.GUID, '') "
                     "WHERE T.Id = 600 AND T.Symbol <> '*' AND T.parentGUID <> IFNULL(P.GUID, '')");
}
