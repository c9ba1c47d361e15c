#include "FR_ETOPZmpo.h"

#include "C_DefTOPOper.h"
#include "C_TOP.h"
#include "framework/grids/TGridList.h"
#include "platform/forms/FormOver.h"

TFRETOPZmpo::TFRETOPZmpo(TShellETOPZmPo &operations, bool seriesEditable) : TFormElement(feColumn)
{
    const auto isThere = [&operations] { return operations.HasRecords(); };
    const auto isFree = [&operations] { return operations.HasRecords() && !operations.IsLocked(); };
    const auto isFreeAndOf = [&operations](const char *definition) {
        return [&operations, definition] { return operations.IsOfDefinition(definition) && !operations.IsLocked(); };
    };
    const auto input = [&](TOperationInput kind, const char *caption) {
        return Field("pr_ilosc_in", caption).Width(13).Enabled(isFree).Visible([&operations, kind] {
            return operations.Input() == kind;
        });
    };
    const TFormElement series = seriesEditable ? Field("pr_ilosc_seria", "Seria:").Width(7).Enabled(isFree)
                                               : Field("pr_ilosc_seria", "Seria:").Width(7).ReadOnly();
    const Row what{Field("lp_int", "Lp:").Width(5).Enabled(isThere),
                   Field("lp_vc", "Lp tekst:").Width(6).Enabled(isThere),
                   Lookup("rcpoGUID", "Operacja:", Lookups::OperationDefinitions).Width(30).Enabled(isFree),
                   Lookup("areaGUID", "Miejsce/gniazdo:", Lookups::WorkCentres)
                       .Width(12)
                       .Enabled(isFreeAndOf(FreeCentreDefinition)),
                   Field("pr_podtyp_oper", "Zbiorcza").As(ekCheck).Enabled(isThere)};
    const Row hours{input(oiTime, "Czas jedn.:"),
                    input(oiArea, "Powierzchnia:"),
                    input(oiMass, "Masa:"),
                    input(oiPieces, "Ilość wej.:"),
                    input(oiOther, "Ilość wej:"),
                    series,
                    Field("pr_ilosc_mul", "x wsk.").Width(14).Enabled(isFreeAndOf(CoatingDefinition)),
                    Field("pr_ilosc_add", "+ TPZ:").Width(8).Enabled(isFree),
                    Field("ilosc", "Czas całk:").Width(14).ReadOnly(),
                    Text([&operations] { return operations.CardText(); }).Heading()};
    const Row texts{Field("towrnazwa", "Opis:").Width(30).Enabled(isThere),
                    Field("uwagi", "Uwagi/ komentarz:").As(ekText).Wide().Enabled(isThere)};
    Children = {Over(operations.DS(), Form{Column{what}, Column{hours}, Column{texts}})};
}

void FitOperationColumns(TShellETOPZmPo &operations, TGridList &table)
{
    const bool locked = operations.IsLocked();
    for (const char *name : {"rcpoGUID", "pr_ilosc_in", "pr_ilosc_seria", "pr_ilosc_add"})
        table.DisableColumnEdit(name, locked);
    table.DisableColumnEdit("pr_ilosc_mul", locked || !operations.IsOfDefinition(CoatingDefinition));
    const QString caption = operations.Input() == oiTime ? "Czas jedn." : "Ilość wej.";
    if (TField *const input = operations["pr_ilosc_in"]; !operations.IsEditing() && input->DisplayLabel() != caption)
        input->SetDisplayLabel(caption);
}
