#include "E_GeoSearch.h"

#include <QVariantList>

#include "framework/data/Columns.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/Values.h"
#include "platform/data/TDataSource.h"

namespace {

/// The units of the register, each list within what was chosen above it.
class TEGeoSearchMiescowosci : public TEOkCancelDlg
{
public:
    explicit TEGeoSearchMiescowosci(const QString &placeID) : TEOkCancelDlg("Szukaj miejscowości")
    {
        setObjectName("EGeoSearchMiescowosci");
        FPlaces.FieldDefs = {Col("Info", "Miejsce", 70)};
        Search();
        if (!placeID.isEmpty())
            FPlaces.Locate("ID", placeID);
        SetForm(Form{Unit(FProvince, "Województwo:", FProvinces, "Nazwa"),
                     Unit(FDistrict, "Powiat:", FDistricts, "Nazwa;Info"),
                     Unit(FCommune, "Gmina:", FCommunes, "Nazwa;Info"),
                     Input(FText, "Miejsce:").Wide().OnChange([this] { Search(); }), Grid(&FSource).ReadOnly()});
    }

    QString PlaceID() const { return FPlaces.IsEmpty() ? QString() : FPlaces["ID"]->AsString(); }

protected:
    bool CanAccept() override { return !FPlaces.IsEmpty(); }

private:
    TFormElement Unit(QString &id, const QString &caption, TClientDataSet &units, const QString &shown)
    {
        TFormElement field = Lookup({}, caption, {&units, "ID", shown});
        field.P.Get = [&id] { return QVariant(id); };
        field.P.Set = [&id](const QVariant &value) { id = value.toString(); };
        return field.Wide().OnChange([this] { Narrow(); });
    }

    /// What is chosen below the unit that has changed may lie outside it now.
    void Narrow()
    {
        const auto reopen = [](TClientDataSet &units, const TSqlText &sql, QString &chosen) {
            units.Close();
            units.SetCommandText(sql);
            units.Open();
            if (!chosen.isEmpty() && !units.Locate("ID", chosen))
                chosen.clear();
        };
        reopen(FDistricts, {"CALL geo_GetLookups('POW', ?, '', '', '')", FProvince}, FDistrict);
        reopen(FCommunes, {"CALL geo_GetLookups('GMI', '', ?, '', '')", FDistrict}, FCommune);
        View()->Refresh();
        Search();
    }

    void Search()
    {
        FPlaces.Close();
        FPlaces.SetCommandText(
            {"CALL Search_Miejsca('ADM', ?, '', ?, ?, ?, '', '')", FText, FCommune, FDistrict, FProvince});
        FPlaces.Open();
    }

    TBroxSQLClientDataSet FProvinces, FDistricts, FCommunes, FPlaces;
    TDataSource FSource{nullptr, &FPlaces};
    QString FProvince, FDistrict, FCommune, FText;

    [[maybe_unused]] const bool FReady = [this] {
        FProvinces.SetCommandText("CALL geo_GetLookups('WOJ', '', '', '', '')");
        FDistricts.SetCommandText("CALL geo_GetLookups('POW', '', '', '', '')");
        FCommunes.SetCommandText("CALL geo_GetLookups('GMI', '', '', '', '')");
        return true;
    }();
};

/// Towns are saved before it closes: what is refused stays on screen.
class TEditMiasta : public TEOkCancelDlg
{
public:
    explicit TEditMiasta(TClientDataSet &towns) : TEOkCancelDlg("Edycja miejsca"), FTowns(towns)
    {
        setObjectName("EditMiasta_ExecuteDlg");
    }

protected:
    bool CanAccept() override
    {
        if (FTowns.IsEditing())
            FTowns.Post();
        return FTowns.ApplyUpdates() == 0;
    }

private:
    TClientDataSet &FTowns;
};

} // namespace

bool SearchPlace(QString &placeID)
{
    TEGeoSearchMiescowosci dialog(placeID);
    if (dialog.exec() != mrOk)
        return false;
    placeID = dialog.PlaceID();
    return true;
}

bool EditForeignPlace(QString &placeID, const QString &country)
{
    TBroxSQLClientDataSet towns;
    towns.FieldDefs = {Col("IDCountry", "Kraj").ReadOnly(), Col("Nazwa", "Nazwa miasta", 50).Required()};
    towns.SetIndexFieldNames("Nazwa");
    towns.SetCommandText({"SELECT * FROM geo_int_miejsca WHERE IDCountry = ?", country});
    QObject::connect(&towns, &TDataSet::NewRecord, &towns, [&] {
        towns.SetFieldValues("ID;IDCountry", QVariantList{NewGUIDString(), country});
        towns["ParentID"]->SetValue(towns["ID"]->Value());
        towns["ParentIDMiasto"]->SetValue(towns["ID"]->Value());
    });
    towns.Open();
    if (!placeID.isEmpty())
        towns.Locate("ID", placeID);
    if (towns.IsEmpty())
        towns.Append();
    TDataSource source(nullptr, &towns);
    TEditMiasta dialog(towns);
    dialog.SetForm(Form{Grid(&source)});
    dialog.AddSideButton(
        "Nowy", [&] { towns.Append(); }, "list-add");
    if (dialog.exec() != mrOk || towns.IsEmpty())
        return false;
    placeID = towns["ParentIDMiasto"]->AsString();
    return true;
}

bool ChooseCountry(QString &code)
{
    TFlatCDSShell countries("CALL geo_GetLookups('COUNTRY', '', '', '', '')");
    countries.KeyFieldName = "code";
    countries.FieldDefs() = {Col("FullName", "Kraj", 40), Col("code", "Kod", 6)};
    countries.Reopen();
    countries.LocateKey(code);
    if (!EDBChoiceExecute("Wybierz kraj", countries))
        return false;
    code = countries.KeyValueAsString();
    return true;
}
