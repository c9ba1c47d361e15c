#include "E_NewHRWizard.h"

#include "C_EHR.h"
#include "C_Osoby.h"
#include "FR_Osoba.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "shell/places/SysIds.h"

namespace {

constexpr char SimilarPersonsFound[] = "System odnalazł w zasobach osoby o podobnym nazwisku. Wybierz właściwą opcję.";

class TENewHRWizard : public TEWizardPersist
{
public:
    explicit TENewHRWizard(TShellEHR &person);

    QString ResultGUID;

private:
    TWizardPage StatusPage();
    TWizardPage NamesPage();
    TWizardPage SimilarPage();
    TWizardPage LastPage();

    void SearchSimilar();
    bool TakesExisting() const { return FSimilar.HasRecords() && FTakesExisting; }
    QString Contractor() const { return FPerson["kontrGUID"]->AsString(); }
    bool ApplyResult() override;

    TShellEHR &FPerson;
    const QString TargetContractorGUID = Contractor();
    TClientDataSetBrowseShell FSimilar;
    int FTakesExisting = 0;
    QString FSoughtName;
};

TENewHRWizard::TENewHRWizard(TShellEHR &person) : TEWizardPersist("ENewHRWizard", "Kreator osoby"), FPerson(person)
{
    FSimilar.SetupShell(kmList, "O", "GUID");
    FSimilar.FieldDefs() = {Col("Nazwisko", "Nazwisko", 16), Col("Imiona", "Imiona", 14),
                            Col("stanowisko", "Stanowisko", 20), Col("nazwa", "Kontrahent", 26),
                            Col("stan", "Stan", 10)};
    for (const TWizardPage &page : {StatusPage(), NamesPage(), SimilarPage(), LastPage()})
        AddPage(page);
    setMinimumSize(fontMetrics().averageCharWidth() * 150, fontMetrics().height() * 27); // for the list of the similar
}

/// Not asked about somebody who is made for a contractor.
TWizardPage TENewHRWizard::StatusPage()
{
    const auto status = [](const char *field, const char *caption, const char *right) {
        return Field(field, caption).As(ekCheck).Visible([right] {
            return QList{int(rlView), int(rlDelete)}.contains(User->GetLevel(right));
        });
    };
    return {.Title = "Kryteria wstępne",
            .SubTitle = "Podaj kryteria dotyczące kreowanej karty osoby ...",
            .Form = Group("  Status osoby...", Field("pracownik", "Z naszej firmy").As(ekCheck),
                          status("ToPracownik", "Pracownik", "PL_KD_PRACOW_fVisbPracownikow"),
                          status("ToZleceniobiorca", "Zleceniobiorca", "PL_KD_PRACOW_fVisbZlecBiorca")),
            .Source = ValuesOf(FPerson.DS()),
            .Enabled = [this] { return TargetContractorGUID.isEmpty(); },
            .Next =
                [this] {
                    const QString ownCompany = GetPersonContractor(User->GetUserGUID());
                    const bool ours = FPerson["pracownik"]->AsBoolean() || FPerson["ToPracownik"]->AsBoolean();
                    FPerson.EditIfNeeded();
                    if (ours || Contractor() == ownCompany)
                        FPerson["kontrGUID"]->SetValue(ours ? ownCompany : QString());
                    return true;
                }};
}

TWizardPage TENewHRWizard::NamesPage()
{
    return {.Title = "Podstawowe dane dotyczące osoby ...",
            .SubTitle = "Podaj podstawowe dane dotyczące osoby (dane personalne)...",
            .Form = Form{TFRDaneHR(FPerson.DS(), true), TFRKontrGUID(FPerson.DS())},
            .Source = ValuesOf(FPerson.DS()),
            .Next = [this] { return SearchSimilar(), true; }};
}

/// Whatever their contractor or state: who was deleted is not to be entered anew.
void TENewHRWizard::SearchSimilar()
{
    const QString name = FPerson["Nazwisko"]->AsString().trimmed();
    if (std::exchange(FSoughtName, name) == name)
        return; // what was said about them stays
    FSimilar.DefaultSQL =
        "SELECT O.GUID, O.Nazwisko, O.Imiona, O.stanowisko, O.kontrGUID, CONCAT(K.Symbol, ' - ', K.nazwa) AS nazwa, "
        "IF(O.deleted, 'usunięta', IF(O.nieaktywny, 'nieaktywna', '')) AS stan FROM osoby O "
        "LEFT JOIN kontrah K ON K.GUID = O.kontrGUID AND " +
        VisibleContractors("K") + TSqlText(" WHERE O.rodzaj = 1 AND O.Nazwisko LIKE ? AND ", StartsWith(name)) +
        VisiblePersons("O") + " ORDER BY O.Nazwisko, O.Imiona";
    FSimilar.Reopen();
    FTakesExisting = 0;
    if (FSimilar.HasRecords())
        DBScreenApp->ShowWarning(SimilarPersonsFound);
}

TWizardPage TENewHRWizard::SimilarPage()
{
    const auto found = [this] {
        return QString("Odnalezione osoby o podanym w kreatorze nazwisku. Znaleziono pozycji: %1")
            .arg(FSimilar.GetDataSet()->RecordCount());
    };
    const auto mayBeTaken = [this] {
        const QString his = TakesExisting() ? FSimilar["kontrGUID"]->AsString() : QString();
        if (his.isEmpty() || his == Contractor())
            return true;
        DBScreenApp->ShowError("Osoba jest już przypisana do innego kontrahenta i nie zostanie ponownie przypisana!");
        return false;
    };
    return {.Title = "Wykryto podobieństwa",
            .SubTitle = SimilarPersonsFound,
            .Form =
                Form{Group("  Wybierz opcję ...",
                           Input(FTakesExisting)
                               .Choices({{1, "Wybieram osobę z listy"}, {0, "Nie jest to żadna osoba z listy"}})
                               .As(ekRadio)),
                     Text(found), Grid(FSimilar.DS()).ReadOnly().Lines(6).Enabled([this] { return TakesExisting(); })},
            .Enabled = [this] { return FSimilar.HasRecords(); },
            .Next = mayBeTaken};
}

TWizardPage TENewHRWizard::LastPage()
{
    const auto name = [this] {
        return TakesExisting() ? FSimilar["Nazwisko"]->AsString() + u' ' + FSimilar["Imiona"]->AsString()
                               : FPerson["NazwiskoImie"]->AsString();
    };
    const auto contractor = [this] { return FPerson["KontrNazwa"]->AsString(); };
    // What tells him from his namesakes.
    const auto particulars = [this] {
        if (!TakesExisting() || !MaySeePersonalData())
            return QString();
        return SqlWork->GetStringValue(
            {"SELECT CONCAT_WS('\\n', CONCAT('Nazwisko panieńskie: ', NULLIF(NazwiskoPanienskie, '')), "
             "CONCAT('Imię ojca: ', NULLIF(ImieOjca, '')), CONCAT('Imię matki: ', NULLIF(ImieMatki, '')), "
             "CONCAT('Adres zam.: ', NULLIF(AZAM_Adres, '')), CONCAT('Nr PESEL: ', NULLIF(NrPesel, ''))) "
             "FROM osoby WHERE GUID = ?",
             FSimilar.KeyValue()});
    };
    return {.Title = "Zakończenie",
            .SubTitle = "Zakończenie procesu tworzenia karty osoby",
            .Form = Form{Text("Proces zakładania nowej karty został zakończony."), Text(name).Heading(),
                         Text(contractor), Text(particulars)}};
}

bool TENewHRWizard::ApplyResult()
{
    if (!TakesExisting()) {
        ResultGUID = FPerson.KeyValueAsString();
        return FPerson.ApplyChanges();
    }
    ResultGUID = FSimilar.KeyValueAsString();
    // Whoever was deleted or put aside is back.
    if (SqlWork->ExecSQL({"UPDATE osoby SET deleted = 0, nieaktywny = 0, firma = IF(kontrGUID = '' AND ? <> '', "
                          "LEFT(?, 150), firma), kontrGUID = IF(kontrGUID = '', ?, kontrGUID) WHERE GUID = ?",
                          Contractor(), FPerson["KontrNazwa"]->Value(), Contractor(), ResultGUID}) > 0)
        TPlaces::Broadcast(RECORDSCHANGED, int(siHR), QVariantList{ResultGUID});
    return true;
}

} // namespace

bool RunNewPersonWizard(TShellEHR &person, QString &key)
{
    TENewHRWizard wizard(person);
    if (!wizard.Execute())
        return false;
    key = wizard.ResultGUID;
    return true;
}
