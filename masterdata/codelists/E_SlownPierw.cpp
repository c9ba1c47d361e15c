#include "E_SlownPierw.h"

#include <QColorDialog>

#include "C_SlownPierw.h"
#include "D_SlownPierw.h"
#include "framework/data/Columns.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/categories/Kategorie.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TDataSetModel.h"

constexpr int ColourValues = -13; // IntVarType

namespace {

class TESlownPierwDef : public TEOkCancelDlg
{
public:
    explicit TESlownPierwDef(TDBAppShellModify &definitions)
        : TEOkCancelDlg("Edycja definicji słownika"), FDefinitions(definitions)
    {
        setObjectName("ESlownPierwDef");
        const bool areCategories = definitions["IsCatCol"]->AsInteger() == 1;
        Form fields{};
        if (definitions.GetDataSet()->RecordCount() > 1)
            fields.Children.push_back(
                Grid(&FSource, {Field("ColNr", "Kolumna"), Field("Nazwa", "Nazwa kategorii").Width(40)})
                    .ReadOnly()
                    .Lines(5));
        fields.Children.push_back(Field("Nazwa", "&Nazwa:").Wide().MaxLength(150));
        if (areCategories)
            fields.Children.push_back(Field("uniqueValue", "Unikalne wartości słownika").As(ekCheck));
        else
            fields.Children.back().Required();
        fields.Children.push_back(Field("Opis", "O&pis:").Wide());
        SetForm(fields, ValuesOf(&FSource));
    }

protected:
    bool CanAccept() override { return FDefinitions.ApplyChanges(); }

private:
    TDBAppShellModify &FDefinitions;
    TDataSource FSource{nullptr, FDefinitions.GetDataSet()};
};

} // namespace

bool EditSlownikDef(int sysId, const TSqlText &which)
{
    TDBAppShellModify definitions;
    definitions.SetupShell(kmList, {}, "GUID");
    definitions.PlaceId = sysId;
    definitions.FieldDefs() = {ColumnNumber(), OtherColumns()};
    definitions.DefaultSQL = "SELECT * FROM slowniki_pierwotne_def WHERE " + which + " ORDER BY ColNr";
    definitions.Reopen();
    if (!definitions.HasRecords() || !TESlownPierwDef(definitions).Execute())
        return false;
    DSlownPierw->NotifyChanged();
    return true;
}

TESlownPierw::TESlownPierw(TShellESlownPierwDef &definition)
    : TEData(definition.Kind == TShellESlownPierwDef::Dictionary ? "ESlownPierw" : "ECatCol"), // other columns
      FDefinition(definition), FValues(*definition.Values().DS())
{
    SetDisplayField("Nazwa");
    resize(fontMetrics().averageCharWidth() * 120, fontMetrics().height() * 38);
    AddAction({.Caption = "Wybierz kolor...",
               .Execute = [this] { ChooseColour(); },
               .Icon = "color-picker",
               .Visible = [this] { return IsColour(); },
               .Enabled = [this] { return CanModify() && FValues.DataSet() && !FValues.DataSet()->IsEmpty(); }});
}

void TESlownPierw::Describe(TEditorPages &pages)
{
    const auto mayDefine = [this] { return User->GetLevel(FDefinition.DefinitionRight) >= rlEdit; };
    const auto isCategory = [this] { return (*this)["IsCatCol"]->AsInteger() == 1; };
    TLookupList categories =
        TLookupSql("SELECT GUID, Path FROM kategorie_def WHERE Rodzaj_Kat = 'SLOWPRW' ORDER BY Path", "GUID", "Path");
    categories.TextOf = [](const QVariant &several) { return GetCategoryPath(several.toString()); };
    pages.Page("  &1 Dane ogólne  ", Field("Nazwa", "&Nazwa:").Wide().Required().MaxLength(150).Enabled(mayDefine),
               Field("uniqueValue", "Unikalne wartości słownika").As(ekCheck).Enabled(mayDefine).Visible(isCategory),
               Field("Opis", "O&pis:").Wide().Enabled(mayDefine),
               Lookup("Kategorie", "Kategorie:", categories)
                   .Wide()
                   .Choose(
                       [this] {
                           QString chosen = (*this)["Kategorie"]->AsString();
                           if (ChooseCheckedCategories("SLOWPRW", chosen)) {
                               chosen.chop(1); // a single one stands there as it is
                               SetValue("Kategorie", chosen);
                           }
                       },
                       "Zmień kategorie tego słownika")
                   .Enabled(mayDefine)
                   .Visible([isCategory] { return !isCategory(); }),
               Group("Pozycje słownika", Grid(&FValues).Lines(16)));
}

void TESlownPierw::AfterFormShow()
{
    TEData::AfterFormShow();
    FValues.DataSet()->setProperty(Signs::TextsDown, true); // all values are there, and get a name or an account each
    Tables().first()->OnGetCellParams = [this](TCellParams &cell) {
        const TDataSet &values = *FValues.DataSet();
        const TField *const inactive = values.FindField("nieaktywna"), *const system = values.FindField("System");
        if ((inactive && inactive->AsInteger() == 1) || (system && system->AsInteger() == 1))
            cell.Color = QColor(115, 115, 115);
        if (IsColour() && cell.Field->FieldName() == QLatin1String("Value")) {
            QPixmap sample(QSize(1, 1) * fontMetrics().height());
            sample.fill(QColor(QRgb(cell.Field->AsInteger())));
            cell.Icon = sample;
        }
    };
}

bool TESlownPierw::IsColour() const
{
    return DataSet() && !DataSet()->IsEmpty() && (*this)["IntVarType"]->AsInteger() == ColourValues;
}

void TESlownPierw::ChooseColour()
{
    TDataSet &values = *FValues.DataSet();
    const QColor colour = QColorDialog::getColor(QRgb(values["Value"]->AsInteger()), this);
    if (!colour.isValid())
        return;
    if (!values.IsEditing())
        values.Edit();
    values["Value"]->SetValue(QString::number(colour.rgb() & RGB_MASK));
}
