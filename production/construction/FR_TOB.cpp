#include "FR_TOB.h"

#include "D_TOB.h"
#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"

void ShowAsTobObjects(TFGridList &list)
{
    list.GL()->SetOption(dgExpandGroups, true);
    list.OnGetCellParams = [](TCellParams &cell) {
        enum { subcontracted = 1, onHold };
        const TDataSet &row = *cell.Field->DataSet();
        const int marker = row["znacznik_tob"]->AsInteger();
        if (marker == subcontracted || marker == onHold)
            cell.Color = Qt::darkCyan;
        cell.StrikeOut = marker == onHold;
        if (cell.Field->FieldName() == "Symbol")
            cell.Icon = M_Tesmar().KindIcon(row["Def_Obj"]->AsInteger());
    };
}

TFRTOB::TFRTOB(const QString &storedId, TPersistentDataSetShell &objects, const QString &parentField)
    : TFRGridView(storedId)
{
    ShowAsTobObjects(*this);
    if (!parentField.isEmpty())
        SetTree("GUID", parentField);
    SetShell(&objects);
}

TFRTOBSearch::TFRTOBSearch(TClientDataSetBrowseShell &objects, std::function<void(const QString &guid)> found)
{
    FObjects.SetupShell(kmList, {}, "GUID");
    FObjects.FieldDefs() = {Col("Symbol", "Symbol", 14), Col("Nr_Poz", "Poz.", 6), Col("Nazwa", "Nazwa", 26),
                            Col("ElementyParent", "Element", 10)};
    FObjects.SetCloneSource(&objects);

    Row row{Input(FBy, "Szukaj wg:")
                .Choices(TChoices{{0, "Symbolu"}, {1, "Nr poz. na rysunku"}, {2, "Nazwa"}})
                .OnChange([this] { FView->Refresh(), Begin(); })};
    row.Children[0].P.Required = false;
    const char *const shown[] = {"Symbol;Nazwa;ElementyParent", "Nr_Poz;Nazwa;ElementyParent",
                                 "Nazwa;Symbol;ElementyParent"};
    for (int by = 0; by < 3; ++by) {
        TFormElement field = Input(FSought).Named(QString::number(by)).As(ekLookup).Width(22).Hint("Szukaj: F3");
        field.Visible([this, by] { return FBy == by; }).OnChange([this, found] {
            if (!FSought.isEmpty())
                found(std::exchange(FSought, {}));
        });
        field.P.List = {FObjects.GetDataSet(), "GUID", shown[by]};
        row.Children.push_back(field);
    }
    FView = new TFormView(Form{row});
    for (int by = 0; by < 3; ++by)
        FView->ControlOf(QString::number(by))->setProperty(Signs::Decides, true);
    auto *const layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(FView);
    setFixedWidth(fontMetrics().averageCharWidth() * 62);
}

TFRTOBSearch::~TFRTOBSearch()
{
    delete FView; // before the rows that it offers
}

void TFRTOBSearch::Begin()
{
    FView->GoTo(QString::number(FBy));
}
