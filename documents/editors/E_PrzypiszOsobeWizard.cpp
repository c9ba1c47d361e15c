#include "E_PrzypiszOsobeWizard.h"

#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TDataSource.h"

TEWyborOsoby::TEWyborOsoby(const QString &contractor)
    : TEWizardPersist("EWyborOsoby", "Wybór osoby z listy"),
      FPeople({"SELECT O.Imiona, O.Nazwisko, O.rodzaj, O.GUID, "
               "(SELECT COUNT(*) FROM grupy_osob G JOIN osoby M ON M.GUID = G.osobaGUID "
               "AND M.rodzaj = 1 AND M.deleted = 0 WHERE G.grupaGUID = O.GUID) AS members "
               "FROM osoby O "
               "WHERE O.rodzaj IN (0, 1) AND O.deleted = 0 AND O.kontrGUID = ? AND O.kontrGUID <> '' "
               "ORDER BY O.Nazwisko, O.Imiona",
               contractor})
{
    QWidget *const people = ListOf(FPeople, "Ten kontrahent nie ma osób");
    FPeople.Reopen();
    const auto hasMembers = [this] { return IsOnGroupWithMembers(); };
    AddPage({"Wybierz osobę lub grupę osób z listy",
             "Wybierz osobę z listy poniżej, po wybraniu grupy osób przejdź na kolejną zakładkę aby z danej grupy "
             "wybrać osobę lub zakończ aby przypisać grupę osób",
             Form{Control(people), Button("Zakończ i przypisz &grupę", [this] { accept(); }).Visible(hasMembers)}});
    AddPage({.Title = "Wybierz osobę w wybranej grupie",
             .SubTitle = "Wybierz osobę z wybranej wcześniej grupy osób...",
             .Form = Form{Control(ListOf(FMembers, "Grupa nie ma członków"))},
             .Enabled = hasMembers,
             .Enter = [this] { ReadMembers(); }});
    // The row chosen is this step's answer, and decides whether another follows.
    auto *const firstStep = findChild<TFormView *>();
    connect(FPeople.DS(), &TDataSource::DataChange, firstStep, [firstStep] {
        firstStep->Refresh();
        Q_EMIT firstStep->Changed();
    });
}

TEWyborOsoby::~TEWyborOsoby()
{
    for (TFormView *const step : findChildren<TFormView *>())
        delete step; // before the rows that it shows
}

QWidget *TEWyborOsoby::ListOf(TFlatCDSShell &people, const QString &whenEmpty)
{
    people.FieldDefs() = {Col("Nazwisko", "Nazwisko lub nazwa grupy", 32), Col("Imiona", "Imiona", 24)};
    auto *const list = new TGridList;
    list->SetDataSource(people.DS());
    list->SetEmptyText(whenEmpty);
    list->Model()->OnGetCellParams = [&people](TCellParams &cell) { cell.Bold = people["rodzaj"]->AsInteger() == 0; };
    return list;
}

bool TEWyborOsoby::IsOnGroupWithMembers() const
{
    return FPeople.HasRecords() && FPeople["members"]->AsInteger() > 0;
}

void TEWyborOsoby::ReadMembers()
{
    if (std::exchange(FMembers.Context, FPeople.KeyValue()) == FPeople.KeyValue())
        return; // the one chosen there stays so
    FMembers.DefaultSQL = {"SELECT O.Imiona, O.Nazwisko, O.rodzaj, O.GUID "
                           "FROM grupy_osob G JOIN osoby O ON O.GUID = G.osobaGUID AND O.rodzaj = 1 AND O.deleted = 0 "
                           "WHERE G.grupaGUID = ? ORDER BY O.Nazwisko, O.Imiona",
                           FPeople.KeyValue()};
    FMembers.Reopen();
}

bool TEWyborOsoby::Run(const QString &contractor, QString &chosen)
{
    chosen.clear();
    TEWyborOsoby wizard(contractor);
    if (!wizard.Execute())
        return false;
    chosen = (wizard.CurrentPage() == 0 ? wizard.FPeople : wizard.FMembers).KeyValueAsString();
    return true;
}
