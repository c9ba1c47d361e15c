#include "C_EHR.h"

#include <QVariantList>

#include "C_HR.h"
#include "C_Osoby.h"
#include "framework/data/Columns.h"
#include "framework/data/Confidential.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/Identifiers.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"

static const TSetting<int> TwinPeselLevel("HR", "Poziom_kontroli_unikalnosci_PESEL", 1);
static const TSetting<bool> ChecksZipCodesOfPersons("", "Maska kodu pocztowego adresu osoby", true);
static const TSetting<int> CapitalSurnames("Wolmar2003\\Parametry_ogolne", "Nazwiska_wielkimi_literami", 0);

/// All others are personal data.
static const QStringList OpenPersonFields =
    QString("idn GUID idnuser rodzaj group_type user_type Nazwisko Imie1 Imie2 Imiona plec tytul stopien_naukowy "
            "stanowisko dzial nazwa_dzialu kontrGUID firma pracownik ToPracownik ToZleceniobiorca "
            "nieaktywny niewidoczna_w_HR korespondencja priorytet reprezentant info1 info2")
        .split(u' ');
static const QStringList AddressPrefixes{"AZAM_", "AKOR_", "AMEL_"};
constexpr int PolandNumber = 1, PeselLength = 11;

/// Where people leave out the century, it is the last one that can be.
static void SetBirthDate(TField *field, const QString &text)
{
    static const QRegularExpression withoutCentury("^\\s*\\d+\\D\\d+\\D\\d\\d\\s*$");
    const QDate typed = ParseDate(text).value_or(QDate());
    if (typed <= QDate::currentDate())
        return field->SetValue(text);
    if (!withoutCentury.match(text).hasMatch())
        throw EError("Data urodzenia jest z przyszłości.");
    field->SetValue(typed.addYears(-100));
}

TShellEHR::TShellEHR() : FPersonal(MaySeePersonalData())
{
    SetupShell(kmRecord, "O", "GUID");
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    const auto nameContractor = [this](TField *key) {
        const TSqlText name("SELECT nazwa FROM kontrah WHERE GUID = ?", key->Value());
        // The name that came with the former contractor goes with him.
        if (FieldByName("firma")->AsString() == FieldByName("KontrNazwa")->AsString())
            FieldByName("firma")->SetValue("");
        FieldByName("KontrNazwa")->SetValue(SqlWork->GetStringValue(name));
    };
    FieldDefs() = {
        Col("NazwiskoImie", "Nazwisko, imiona").Size(210).Calculated(ftString),
        Col("idnuser", "NIK").OnGetText(ShowNickname),
        Col("kontrGUID", "Kontrahent").OnChange(nameContractor),
    };
    if (FPersonal) {
        DefinePersonalFields();
        Measures = new TShellAntropometryczne(this);
        Leaves = new TShellEPlanUrlopow(this);
    }
    *FieldDefs().Add() = OtherColumns();
}

bool TShellEHR::SurnamesInCapitals()
{
    return CapitalSurnames() == 1;
}

static void SetDigits(TField *field, const QString &text)
{
    const QString digits = DeleteCharSet(text, u" -");
    if (digits != DigitsOnly(digits))
        throw EError("To pole dopuszcza jedynie liczby całkowite.");
    field->SetValue(digits);
}

static void CheckNIPField(TField *nip)
{
    if (!nip->AsString().isEmpty() && !CheckNIP(nip->AsString()))
        throw EError("Niepoprawny numer NIP");
}

static void CheckPeselDigits(const QString &pesel)
{
    if (!CheckPESEL(pesel) || !BirthDateFromPesel(pesel).isValid())
        throw EError("Niepoprawny numer Pesel");
}

void TShellEHR::DefinePersonalFields()
{
    const auto checkPesel = [this](TField *pesel) {
        if (!pesel->AsString().isEmpty() && !IsPeselBegunOnly())
            CheckPeselDigits(pesel->AsString());
    };
    TFieldDefsCollection &fields = FieldDefs();
    *fields.Add() = Col("NrNIP", "Nr NIP").OnSetText(SetDigits).OnValidate(CheckNIPField);
    *fields.Add() = Col("NrPesel", "Nr PESEL").OnSetText(SetDigits).OnValidate(checkPesel).OnChange([this](TField *) {
        PeselChanged();
    });
    *fields.Add() = Col("DataUrodzenia", "Data urodzenia").OnSetText(SetBirthDate).OnChange([this](TField *) {
        BirthDateChanged();
    });
    for (const QString &prefix : AddressPrefixes) {
        const auto moved = [this, prefix](TField *) { FindVoivodeship(prefix); };
        *fields.Add() = Col(prefix + "Miejscowosc", "Miejscowość").OnChange(moved);
        *fields.Add() = Col(prefix + "KodPocztowy", "Kod pocztowy")
                            .OnSetText([this, prefix](TField *, const QString &text) { SetZipCode(prefix, text); })
                            .OnChange(moved);
    }
}

TSqlText TShellEHR::GetDefaultSQL()
{
    const QString columns = FPersonal ? "O.*" : "O." + OpenPersonFields.join(", O.");
    return "SELECT " + TSqlText(columns) +
           ", K.nazwa AS KontrNazwa FROM osoby O LEFT JOIN kontrah K ON K.GUID = O.kontrGUID WHERE " +
           VisiblePersons("O");
}

void TShellEHR::AfterOpenHook()
{
    TDBAppShellModify::AfterOpenHook();
    for (TField *const field : GetDataSet()->Fields())
        if (field->OriginTable() == u"osoby" && !OpenPersonFields.contains(field->FieldName()))
            MarkConfidential(*field);
}

void TShellEHR::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues("rodzaj;korespondencja;plec;priorytet", QVariantList{1, 1, 0, 0});
    if (FPersonal)
        GetDataSet()->SetFieldValues("Obywatelstwo;Narodowosc", QVariantList{"polskie", "polska"});
    if (const QString contractor = Context.toString(); !contractor.isEmpty())
        FieldByName("kontrGUID")->SetValue(contractor);
}

static QString FirstNamesOf(const TShellEHR &person)
{
    const QString names = ConcatWithSeparator(person["Imie1"]->AsString(), person["Imie2"]->AsString(), " ");
    // Records brought from elsewhere may have them only together.
    const bool neverApart = names.isEmpty() && person["Imie1"]->OldValue().toString().isEmpty();
    return neverApart ? person["Imiona"]->AsString() : names;
}

void TShellEHR::CalcFieldsHook()
{
    TDBAppShellModify::CalcFieldsHook();
    const char *const salutation = FieldByName("rodzaj")->AsInteger() == 0 ? "Grupa"
                                   : FieldByName("plec")->AsInteger() == 0 ? "Pani"
                                                                           : "Pan";
    FieldByName("NazwiskoImie")
        ->SetValue(
            QStringList{salutation, FieldByName("Nazwisko")->AsString(), FirstNamesOf(*this)}.join(u' ').trimmed());
}

bool TShellEHR::IsChanged(const char *name) const
{
    const TField *const field = FieldByName(name);
    return field->Value().toString() != field->OldValue().toString() || GetDataSet()->UpdateStatus() == usInserted;
}

// Addresses

void TShellEHR::SetZipCode(const QString &prefix, QString text)
{
    if (ChecksZipCodesOfPersons() && FieldByName(prefix + "Kraj")->AsInteger() == PolandNumber)
        text = PolishZipCode(text);
    FieldByName(prefix + "KodPocztowy")->SetValue(text);
}

void TShellEHR::FindVoivodeship(const QString &prefix)
{
    if (const int found = VoivodeshipOf(FieldByName(prefix + "Miejscowosc")->AsString(),
                                        FieldByName(prefix + "KodPocztowy")->AsString());
        found > 0)
        FieldByName(prefix + "Wojewodztwo")->SetValue(found);
}

void TShellEHR::RebuildAddresses()
{
    for (const QString &prefix : AddressPrefixes) {
        const auto part = [&](const char *name) { return FieldByName(prefix + name)->AsString(); };
        TField *const whole = FieldByName(prefix + "Adres");
        whole->SetValue(ComposeAddress({part("Ulica"), part("NrDomu"), part("nrMieszkania"), part("KodPocztowy"),
                                        part("Miejscowosc")})
                            .left(whole->Size()));
    }
}

void TShellEHR::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    FieldByName("Imiona")->SetValue(FirstNamesOf(*this));
    if (FPersonal)
        RebuildAddresses();
    if (const QString company = FieldByName("KontrNazwa")->AsString(); !company.isEmpty())
        FieldByName("firma")->SetValue(company.left(FieldByName("firma")->Size()));
    // Everybody has an identifier of his own, also who never logs in.
    if (FieldByName("idnuser")->AsString().isEmpty())
        FieldByName("idnuser")->SetValue(NewKeyValue());
}

/// A login tells who has written a document, and whose record this is.
void TShellEHR::CheckNickname() const
{
    if (!IsChanged("idnuser"))
        return;
    const QString nickname = FieldByName("idnuser")->AsString();
    const QString owner =
        SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', o.Nazwisko, o.Imiona) FROM user_logins l "
                                 "JOIN osoby o ON o.GUID = l.osobaGUID WHERE l.login = ? AND l.osobaGUID <> ?",
                                 nickname, KeyValue()});
    if (!owner.isEmpty())
        throw EError(QString("NIK „%1” to login innej osoby: %2. Wpisz inny.").arg(nickname, owner), "idnuser");
}

// The PESEL and the date of birth, each of which tells something of the other

/// Its last digit but one is odd for men.
void TShellEHR::PeselChanged()
{
    const QString pesel = FieldByName("NrPesel")->AsString();
    if (pesel.size() != PeselLength)
        return;
    if (FieldByName("DataUrodzenia")->IsNull())
        FieldByName("DataUrodzenia")->SetValue(BirthDateFromPesel(pesel));
    FieldByName("plec")->SetValue(pesel[PeselLength - 2].digitValue() % 2);
}

void TShellEHR::BirthDateChanged()
{
    if (FieldByName("NrPesel")->AsString().size() < PeselLength)
        FieldByName("NrPesel")->SetValue(PeselFromBirthDate(FieldByName("DataUrodzenia")->AsDate()));
}

bool TShellEHR::IsPeselBegunOnly() const
{
    return FieldByName("NrPesel")->AsString() == PeselFromBirthDate(FieldByName("DataUrodzenia")->AsDate());
}

bool TShellEHR::CheckPESELField() const
{
    const QString pesel = FieldByName("NrPesel")->AsString();
    if (pesel.isEmpty() || IsPeselBegunOnly() || !(IsChanged("NrPesel") || IsChanged("DataUrodzenia")))
        return true;
    CheckPeselDigits(pesel);
    if (const QDate born = FieldByName("DataUrodzenia")->AsDate(); born.isValid() && born != BirthDateFromPesel(pesel))
        throw EError("Niezgodność pomiędzy numerem PESEL a datą urodzenia", "NrPesel");
    return IsPESELFree();
}

/// Level 0 warns, 1 refuses.
bool TShellEHR::IsPESELFree() const
{
    const int level = TwinPeselLevel();
    if (level != 0 && level != 1)
        return true;
    const QVariantList other = SqlWork->GetRowValues(
        {"SELECT CONCAT(O.Nazwisko, ' ', O.Imiona), CONCAT_WS('; ', NULLIF(I.info, ''), NULLIF(I.kontrah_info, '')) "
         "FROM osoby O JOIN osoby_info I ON I.guid = O.GUID WHERE O.NrPesel = ? AND O.GUID <> ? AND O.deleted = 0 "
         "LIMIT 1",
         FieldByName("NrPesel")->Value(), KeyValue()});
    if (other.isEmpty())
        return true;
    const QString detail = other[1].toString();
    DBScreenApp->MessageBoxKind("Istnieje już osoba o takim numerze PESEL: " + other[0].toString(),
                                detail.isEmpty() ? detail : u'(' + detail + u')', level == 0 ? mkWarning : mkError);
    return level == 0 || RefuseFor("NrPesel");
}

// Saving

/// Asked of somebody who has gone over to another contractor, and has business numbers or addresses.
bool TShellEHR::WantsContactsMoved() const
{
    const QString contractor = FieldByName("kontrGUID")->AsString();
    return Interactive && !contractor.isEmpty() && IsChanged("kontrGUID") &&
           SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM kontakty WHERE osobaGUID = ? AND kontrGUID NOT IN ('', ?)",
                                     KeyValue(), contractor}) > 0 &&
           DBScreenApp->AskYesNo("Czy ustawić kontakty na aktualnego kontrahenta?");
}

bool TShellEHR::CanApply()
{
    FMovesContacts = false;
    if (!TDBAppShellModify::CanApply())
        return false;
    if (!HasRecords())
        return true;
    if (FieldByName("Nazwisko")->AsString().trimmed().isEmpty())
        throw EError("Błąd edycji\nPole \"Nazwisko\" nie może być puste!", "Nazwisko");
    CheckNickname();
    if (FPersonal && !CheckPESELField())
        return false;
    FMovesContacts = WantsContactsMoved();
    return true;
}

void TShellEHR::ApplyRecord()
{
    const bool isNew = HasRecords() && GetDataSet()->UpdateStatus() == usInserted;
    const QVariant former = HasRecords() && IsChanged("kontrGUID") ? FieldByName("kontrGUID")->OldValue() : QVariant();
    TDBAppShellModify::ApplyRecord();
    if (isNew)
        AddPersonToGroups(KeyValueAsString(), FieldByName("rodzaj")->AsInteger());
    if (FMovesContacts)
        SqlWork->ExecSQL({"CALL PIM_Tools('PRZEPNIJ_SLUZBOWE_DO_INNEGO_KONTRAHENTA', '', ?, ?, '', '', '', '')",
                          FieldByName("kontrGUID")->Value(), KeyValue()});
    else if (!former.toString().isEmpty())
        EndBusinessContacts(KeyValue(), former);
    for (const QVariant &gone : ChangedKeys().Deleted) {
        SqlWork->ExecSQL({"DELETE FROM kontakty WHERE osobaGUID = ?", gone});
        SqlWork->ExecSQL({"DELETE FROM grupy_osob WHERE ? IN (osobaGUID, grupaGUID)", gone});
        for (const TSqlText table : {"umiejetnosci", "plan_urlopow"})
            SqlWork->ExecSQL("DELETE FROM " + table + TSqlText(" WHERE GUID_Pracownika = ?", gone));
    }
}
