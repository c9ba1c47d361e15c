#include "E_SimilarKontrahWizard.h"

#include "framework/data/Columns.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "platform/data/EError.h"

namespace {

class TESimilarKontrahWizard : public TEWizardPersist
{
public:
    TESimilarKontrahWizard() : TEWizardPersist("ESimilarKontrahWizard", "Wyszukiwanie kontrahenta")
    {
        Found.FieldDefs() = {
            Col("symbol", "Symbol", 13),
            Col("nazwa", "Nazwa", 34),
            Col("nip", "Nip", 12),
            Col("NazwaMiasta", "Miasto", 14),
            Col("Ulica", "Ulica", 18),
            Col("status", "Status", 9).Align(taLeftJustify).OnGetText([](TField *field, QString &text, bool) {
                text = field->AsInteger() > 0 ? "nieaktywny" : "aktywny";
            }),
            Col("symbPlatnika", "Symb płatnika", 13),
            Col("IsPlatnik", "Czy płatnik", 9).OneOf({"NIE", "TAK"}),
            Col("Kontakty", "Kontakty", 40)};
        AddPage({"Wyszukiwanie kontrahenta", "Podaj ciągi znaków oddzielonych spacjami",
                 Form{Input(FWords, "&Szukaj:").Wide().MaxLength(255)}});
        AddPage({.Title = "Wynik wyszukiwania",
                 .Form = Form{Control(NewGrid())},
                 .Enter = [this] { Search(); },
                 .Next =
                     [this] {
                         if (!Found.HasRecords())
                             throw EError("Nie ma takiego kontrahenta. Wróć i podaj inne słowa.");
                         return true;
                     }});
    }

    TFlatCDSShell Found;

private:
    TGridList *NewGrid()
    {
        auto *const grid = new TGridList;
        grid->SetDataSource(Found.DS());
        grid->SetEmptyText("<Brak danych>");
        grid->SortWhenTitleClick = true;
        setMinimumSize(fontMetrics().height() * 68, fontMetrics().height() * 28);
        grid->Model()->OnGetCellParams = [this](TCellParams &cell) {
            cell.Bold = QStringList{"symbol", "nazwa", "nip"}.contains(cell.Field->FieldName());
            if (Found.GetDataSet()->ValueAt(cell.Row, Found["Blokujsprzedaz"]).toInt() != 0)
                cell.Color = Qt::red;
        };
        return grid;
    }

    void Search()
    {
        Found.Close();
        Found.FlatDataSet.SetCommandText({"CALL kontr_search('', ?, '', '')", FWords.simplified()});
        Found.FlatDataSet.Open();
    }

    QString FWords;
};

} // namespace

bool SimilarKontrahExecute(QString &guid)
{
    TESimilarKontrahWizard wizard;
    if (!wizard.Execute())
        return false;
    guid = wizard.Found.KeyValueAsString();
    return true;
}
