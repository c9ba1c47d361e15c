#include "C_EHR.h"

#include <QVariantList>

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/Identifiers.h"
#include "platform/data/EError.h"

static const TSetting<int> TwinPeselLevel("HR", "Poziom_kontroli_unikalnosci_PESEL", 1);

TShellEHR::TShellEHR()
{
    SetupShell(kmRecord, "O", "GUID");
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    FieldDefs() = {
        Col("NazwiskoImie", "Nazwisko, imiona").Size(200).Calculated(ftString),
        OtherColumns(),
    };
}

TSqlText TShellEHR::GetDefaultSQL()
{
    return "SELECT O.*, K.Nazwa AS KontrNazwa FROM osoby O LEFT JOIN kontrah K ON K.GUID = O.kontrGUID";
}

void TShellEHR::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues("rodzaj;korespondencja;Obywatelstwo;Narodowosc",
                                 QVariantList{1, 1, "polskie", "polska"});
}

void TShellEHR::CalcFieldsHook()
{
    TDBAppShellModify::CalcFieldsHook();
    FieldByName("NazwiskoImie")
        ->SetValue(ConcatWithSeparator(FieldByName("Nazwisko")->AsString(), FieldByName("Imiona")->AsString(), " "));
}

/// "Długa 75/3, 50-001 Wrocław"
void TShellEHR::ComposeAddresses()
{
    for (const QString prefix : {"AZAM_", "AKOR_", "AMEL_"}) {
        const auto part = [&](const char *name) { return FieldByName(prefix + name)->AsString(); };
        QString address = ConcatWithSeparator(part("Ulica"), part("NrDomu"), " ");
        address = ConcatWithSeparator(address, part("nrMieszkania"), "/");
        address = ConcatWithSeparator(address, part("KodPocztowy"), ", ");
        FieldByName(prefix + "Adres")->SetValue(ConcatWithSeparator(address, part("Miejscowosc"), " "));
    }
}

void TShellEHR::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    FieldByName("Imiona")->SetValue(
        ConcatWithSeparator(FieldByName("Imie1")->AsString(), FieldByName("Imie2")->AsString(), " "));
    ComposeAddresses();
    if (const QString company = FieldByName("KontrNazwa")->AsString(); !company.isEmpty())
        FieldByName("firma")->SetValue(company);
    // Everybody has an identifier of his own, also who never logs in.
    if (FieldByName("idnuser")->AsString().isEmpty())
        FieldByName("idnuser")->SetValue(NewKeyValue());
}

/// Level 0 warns, 1 refuses.
bool TShellEHR::IsPESELFree() const
{
    const int level = TwinPeselLevel();
    const QString pesel = FieldByName("NrPesel")->AsString();
    if (pesel.isEmpty() || level > 1)
        return true;
    const QString other = SqlWork->GetStringValue(
        TSqlText("SELECT CONCAT(Nazwisko, ' ', Imiona) FROM osoby WHERE NrPesel = ? AND GUID <> ? "
                 "AND deleted = 0 LIMIT 1",
                 pesel, KeyValue()));
    if (other.isEmpty())
        return true;
    const QString text = "Istnieje już osoba o takim numerze PESEL: " + other;
    level == 0 ? DBScreenApp->ShowWarning(text) : DBScreenApp->ShowError(text);
    return level == 0;
}

bool TShellEHR::CanApply()
{
    if (!TDBAppShellModify::CanApply())
        return false;
    if (!HasRecords())
        return true;
    const QString nip = FieldByName("NrNIP")->AsString(), pesel = FieldByName("NrPesel")->AsString();
    if (!nip.isEmpty() && !CheckNIP(nip))
        throw EError("Niepoprawny numer NIP");
    if (!pesel.isEmpty() && !CheckPESEL(pesel))
        throw EError("Niepoprawny numer Pesel");
    return IsPESELFree();
}

void TShellEHR::ApplyRecord()
{
    const bool isNew = HasRecords() && GetDataSet()->UpdateStatus() == usInserted;
    const bool isPerson = isNew && FieldByName("rodzaj")->AsInteger() != 0;
    TDBAppShellModify::ApplyRecord();
    if (!isNew)
        return;
    // Without these nobody sees him, and he sees nothing.
    for (const QVariant &group : isPerson ? QVariantList{"ALL", KeyValue()} : QVariantList{KeyValue()})
        SqlWork->ExecSQL(TSqlText("INSERT IGNORE INTO grupy_osob SET osobaGUID = ?, grupaGUID = ?", KeyValue(), group));
}
