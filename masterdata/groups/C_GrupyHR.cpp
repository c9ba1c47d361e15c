#include "C_GrupyHR.h"

#include <QVariantList>

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/persons/C_Osoby.h"
#include "shell/places/SysIds.h"

constexpr int PersonGroupType = 2;

void FillGroupKeyList(const QString &list, const QVariantList &keys)
{
    SqlWork->ExecSQL("CALL " + TSqlText::Name(list + "_Init"));
    for (const QVariant &key : keys)
        SqlWork->ExecSQL("CALL " + TSqlText::Name(list + "_InsertToTemp") + TSqlText("(?)", key));
}

TShellGrupyHR::TShellGrupyHR()
{
    SetupShell(kmList, "G", "GUID");
    DeletedFieldName = "deleted";
    DefaultSQL = "SELECT G.GUID, G.idnuser, G.Nazwisko, " + MembersOf("G") +
                 TSqlText(" AS IleOsob FROM osoby G WHERE G.group_type = ?", PersonGroupType);
    FieldDefs() = {Col("Nazwisko", "Nazwa grupy", 40), Col("idnuser", "Symbol", 20), Col("IleOsob", "Osób w grupie")};
    GetDataSet()->SetIndexFieldNames("Nazwisko");
}

// One group

TShellEGrupyHR::TShellEGrupyHR()
{
    SetupShell(kmRecord, "G", "GUID");
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    DefaultSQL = {"SELECT G.GUID, G.Nazwisko, G.idnuser, G.kontrGUID, G.dzial, G.rodzaj, G.group_type FROM osoby G "
                  "WHERE G.rodzaj = 0 AND G.group_type = ?",
                  PersonGroupType};
    FieldDefs() = {Col("Nazwisko", "Nazwa grupy", 30).Required(), Col("idnuser", "Symbol", 38)};
}

void TShellEGrupyHR::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues("rodzaj;group_type", QVariantList{0, PersonGroupType});
}

void TShellEGrupyHR::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    if (TField *const symbol = FieldByName("idnuser"); symbol->AsString().isEmpty())
        symbol->SetValue(FieldByName("Nazwisko")->AsString().left(symbol->Size()));
}

void TShellEGrupyHR::ApplyRecord()
{
    const bool isNew = HasRecords() && GetDataSet()->UpdateStatus() == usInserted;
    TDBAppShellModify::ApplyRecord();
    if (isNew)
        AddPersonToGroups(KeyValueAsString(), 0);
}

/// Groups stand in the lists of persons too, and both count the members.
void TShellEGrupyHR::AfterApplyChanges()
{
    TDBAppShellModify::AfterApplyChanges();
    if (LastApplyOK() && HasRecords())
        for (const int place : {siGrupyHR, siHR})
            TPlaces::Broadcast(RECORDSCHANGED, place, QVariantList{KeyValue()});
}

// Its members

TShellEGrupyOsobHR::TShellEGrupyOsobHR(TDBAppShellModify *group)
{
    SetupShell(kmList, "G", "grupaGUID;osobaGUID");
    MasterLinkField = "grupaGUID";
    LinkToMasterInSQL = true;
    SetMasterShell(group);
    Permissions |= spDelete;
    FieldDefs() = {Col("NazwiskoImiona", "Nazwisko imiona", 28), Col("idnuser", "NIK", 12),
                   Col("Kontrahent_Symbol", "Symb.Kontr.", 12),  Col("Kontrahent_Nazwa", "Nazwa kontrahenta", 30),
                   Col("NrNIP", "Nr NIP", 11).Optional(),        Col("NrPesel", "Nr Pesel", 12).Optional(),
                   Col("dzial", "Dział", 18).Hidden(),           Col("nazwa_dzialu", "Nazwa działu", 18).Hidden()};
    GetDataSet()->SetIndexFieldNames("NazwiskoImiona");
}

TSqlText TShellEGrupyOsobHR::GetDefaultSQL()
{
    return "SELECT G.grupaGUID, G.osobaGUID, 0 AS RecState, O.idnuser, "
           "TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS NazwiskoImiona, O.nazwa_dzialu, K.Symbol AS Kontrahent_Symbol, "
           "K.nazwa AS Kontrahent_Nazwa, D.opis AS dzial" +
           TSqlText(MaySeePersonalData() ? ", O.NrNIP, O.NrPesel" : "") +
           " FROM grupy_osob G JOIN osoby O ON O.GUID = G.osobaGUID LEFT JOIN dzialy D ON D.idn = O.dzial "
           "LEFT JOIN kontrah K ON K.GUID = O.kontrGUID AND " +
           VisibleContractors("K") + " WHERE G.grupaGUID <> G.osobaGUID AND O.deleted = 0 AND " + VisiblePersons("O");
}

void TShellEGrupyOsobHR::SetRecState(TRecState state)
{
    EditIfNeeded();
    FieldByName("RecState")->SetValue(int(state));
    Post();
}

void TShellEGrupyOsobHR::AddGroupMembers(const QVariantList &personKeys)
{
    FillGroupKeyList("crm_hr_GrupyHr", personKeys);
    const auto persons = SqlWork->OpenClientDataSet("CALL hr_GetOsobaInfo_For_Lookup('')");
    for (; !persons->Eof(); persons->Next()) {
        const QVariant key = persons->FieldValues("GUID");
        if (key == GetMasterShell()->KeyValue())
            continue;
        if (Locate("osobaGUID", key)) {
            if (RecState() == rsRemoved)
                SetRecState(rsAdded);
            continue;
        }
        Append();
        FieldByName("osobaGUID")->SetValue(key);
        for (const TField *const source : persons->Fields())
            if (TField *const field = FindField(source->FieldName()))
                field->SetValue(source->Value());
        SetRecState(rsAdded);
    }
}

void TShellEGrupyOsobHR::MarkGroupMemberRemoved(const QString &personKey)
{
    if (personKey.isEmpty() ? HasRecords() : Locate("osobaGUID", personKey))
        SetRecState(rsRemoved);
}

void TShellEGrupyOsobHR::ApplyRecord()
{
    while (Locate("RecState", int(rsRemoved)))
        GetDataSet()->Delete();
    while (Locate("RecState", int(rsAdded)))
        SetRecState(rsLoaded);
    TDBAppShellModify::ApplyRecord();
}
