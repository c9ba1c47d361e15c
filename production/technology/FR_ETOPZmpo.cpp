#include "FR_ETOPZmpo.h"

#include <QLabel>
#include <QLineEdit>

#include "C_DefTOPOper.h"
#include "C_TOP.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/FormOver.h"

TFRETOPZmpo::TFRETOPZmpo(TShellETOPZmPo &operations, bool seriesEditable) : TFormElement(feColumn)
{
    const auto isThere = [&operations] { return operations.HasRecords(); };
    const auto isFree = [&operations] { return operations.HasRecords() && !operations.IsLocked(); };
    const auto isFreeAndOf = [&operations](const char *definition) {
        return [&operations, definition] { return operations.IsOfDefinition(definition) && !operations.IsLocked(); };
    };
    // One field, whatever the operation asks for: who clicks into it may be ending the choice of another operation.
    auto *const asked = new QLabel;
    asked->setMinimumHeight(QLineEdit().sizeHint().height()); // in line with the other captions
    const auto nameInput = [&operations, asked] {
        static const QHash<int, QString> captions{
            {oiTime, "Czas jedn.:"}, {oiArea, "Powierzchnia:"}, {oiMass, "Masa:"}, {oiPieces, "Ilość wej.:"}};
        asked->setText(captions.value(operations.Input(), "Ilość wej:"));
    };
    QObject::connect(operations.DS(), &TDataSource::DataChange, asked, nameInput);
    nameInput();
    const TFormElement series = seriesEditable ? Field("pr_ilosc_seria", "Seria:").Width(7).Enabled(isFree)
                                               : Field("pr_ilosc_seria", "Seria:").Width(7).ReadOnly();
    const Row what{Field("lp_int", "Lp:").Width(5).Enabled(isThere),
                   Field("lp_vc", "Lp tekst:").Width(6).Enabled(isThere),
                   Lookup("rcpoGUID", "Operacja:", Lookups::OperationDefinitions).Width(30).Enabled(isFree),
                   Lookup("areaGUID", "Miejsce/gniazdo:", Lookups::WorkCentres)
                       .Width(12)
                       .Enabled(isFreeAndOf(FreeCentreDefinition)),
                   Field("pr_podtyp_oper", "Zbiorcza").As(ekCheck).Enabled(isThere)};
    const Row hours{Control(asked).Enabled(isFree),
                    Field("pr_ilosc_in").Width(13).Enabled(isFree),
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
