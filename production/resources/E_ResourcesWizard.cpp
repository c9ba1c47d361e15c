#include "E_ResourcesWizard.h"

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/organisation/C_Resources.h"
#include "masterdata/persons/C_Osoby.h"
#include "production/technology/FR_WizardRows.h"
#include "shell/places/SysIds.h"

namespace {

TSqlText RecordsOf(const TResourceSource &source)
{
    if (source.Place == siHR)
        return "SELECT O.GUID, IFNULL(P.NrEwidencyjny, '') AS symbol, "
               "TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS nazwa, O.stanowisko AS opis, O.isRes "
               "FROM osoby O LEFT JOIN Pracownicy P ON P.GUID = O.GUID "
               "WHERE O.rodzaj = 1 AND O.deleted = 0 AND O.nieaktywny = 0 AND " +
               VisiblePersons("O") + " ORDER BY O.pracownik DESC, nazwa";
    if (source.Place == siErp_Area_Nodes)
        return "SELECT N.GUID, N.Symbol AS symbol, N.Nazwa AS nazwa, IFNULL(D.Nazwa, '') AS opis, N.isRes "
               "FROM erp_area_nodes N LEFT JOIN erp_division_schema D ON D.GUID = N.Dzial "
               "WHERE N.deleted = 0 AND N.KontrGUID = '' ORDER BY N.Symbol";
    return TSqlText("SELECT T.GUID, T.symbol, T.Nazwa AS nazwa, IFNULL(J.Nazwa, '') AS opis, T.isRes FROM TowrNg T "
                    "LEFT JOIN Jednostki J ON J.idn = T.jednostka WHERE T.deleted = 0 AND T.usluga ") +
           (source.Place == siTowary ? "NOT IN" : "IN") + " (6, 7) AND " + InUsersGroups("T") + " ORDER BY nazwa";
}

class TEResourcesWizard : public TEWizardPersist
{
public:
    TEResourcesWizard();

    QString Resource() const { return FRecords->Key(); }

private:
    bool BeforeExecute() override;
    bool ApplyResult() override;
    void ReadRecords() { FRecords->Read(RecordsOf(Source())); }
    void AddRecord();
    const TResourceSource &Source() const;

    TFRWizardRows *const FKinds =
        new TFRWizardRows("EResources_Typy", "Value", {Col("DisplayValue", "Typ zasobu", 50), Unseen("Value")});
    TFRWizardRows *const FRecords = new TFRWizardRows(
        "EResources_Zasoby", "GUID",
        {Col("symbol", "Symbol", 16), Col("nazwa", "Nazwa", 44), Col("opis", "Opis", 24), YesNo("isRes", "To zasób")});
};

TEResourcesWizard::TEResourcesWizard() : TEWizardPersist("EResourcesWizard", "Zasoby produkcyjne wizard")
{
    FRecords->OnRefresh = [this] { ReadRecords(); };
    AddPage({.Title = "Typ zasobów", .Form = Form{Control(FKinds)}, .Next = [this] {
                 if (!FKinds->HasChoice("Wybierz typ zasobu."))
                     return false;
                 ReadRecords();
                 return true;
             }});
    AddPage({.Title = "Zasoby",
             .Form = Form{Control(FRecords), Button("&Dodaj zasób", [this] { AddRecord(); })},
             .Next = [this] { return FRecords->HasChoice("Wybierz zasób."); }});
    AddPage({.Title = "Informacje dodatkwe",
             .SubTitle = "Zakończ, aby wprowadzić nowy zasób.",
             .Form = Form{Text([this] {
                              return FRecords->Rows.HasRecords() ? FRecords->Rows["nazwa"]->AsString() : QString();
                          }).Heading(),
                          Text("Potem można podać jego stawkę i koszty.")}});
}

const TResourceSource &TEResourcesWizard::Source() const
{
    return *std::ranges::find(ResourceSources, FKinds->Key(), &TResourceSource::Kind);
}

/// Only those whose records the user may see.
bool TEResourcesWizard::BeforeExecute()
{
    QVariantList kinds;
    for (const TResourceSource &source : ResourceSources)
        if (TPlaces::CanOpen(source.Place))
            kinds += source.Kind;
    FKinds->Read({"SELECT `Value`, DisplayValue FROM v_resource_type WHERE `Value` IN (?) ORDER BY lp", kinds});
    return true;
}

void TEResourcesWizard::AddRecord()
{
    const QVariantList before = FRecords->Keys();
    TPlaces::Place(Source().Place)->ModifyItem({}, omNew);
    ReadRecords();
    const QStringList known = QVariant(before).toStringList();
    const QSet<QString> old(known.begin(), known.end());
    for (const QVariant &key : FRecords->Keys())
        if (!old.contains(key.toString()))
            FRecords->Rows.LocateKey(key);
}

bool TEResourcesWizard::ApplyResult()
{
    SetReserved(Source().Table, {Resource()}, true, Source().Kind);
    return true;
}

} // namespace

QString ExecuteResourcesWizard()
{
    TEResourcesWizard wizard;
    return wizard.Execute() ? wizard.Resource() : QString();
}
