#include "C_HR.h"

#include "C_Osoby.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> ShowsInactivePersons("HR", "Pokaz_nieaktywne_osoby_w_HR", false);

/// What both lists have, with further columns.
static TSqlText SelectPersons(const TSqlText &more)
{
    const TSqlText home = ", O.AZAM_Adres, O.AZAM_KodPocztowy, O.AZAM_Miejscowosc, O.AZAM_Ulica";
    return "SELECT O.idn, O.GUID, 0 AS Checked, O.rodzaj, O.group_type, O.isRes, O.reprezentant, O.idnuser, "
           "TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS NazwiskoImie, O.Nazwisko, O.Imiona, O.stanowisko, O.plec, "
           "O.nazwa_dzialu, D.opis AS dzial, K.symbol, O.pracownik, O.nieaktywny, O.niewidoczna_w_HR, O.info1, "
           "O.info2, "
           "O.korespondencja, O.priorytet, O.kontrGUID, O.aLocaltime, " +
           more + (MaySeePersonalData() ? home : TSqlText()) +
           " FROM osoby O LEFT JOIN kontrah K ON K.GUID = O.kontrGUID AND " + VisibleContractors("K") +
           " LEFT JOIN dzialy D ON D.idn = O.dzial";
}

void ShowNickname(TField *field, QString &text, bool)
{
    text = QUuid(field->AsString()).isNull() ? field->AsString() : QString();
}

static TFieldDefsCollection PersonColumns(std::initializer_list<TColumnDef> own)
{
    TFieldDefsCollection columns{Col("NazwiskoImie", "Nazwisko, imiona...", 28),
                                 Col("idnuser", "NIK", 14).OnGetText(ShowNickname), Col("stanowisko", "Stanowisko", 26),
                                 Col("nazwa_dzialu", "Nazwa ofic. działu", 18)};
    const QStringList noYes{"NIE", "TAK"};
    const std::initializer_list<TColumnDef> rest{Col("AZAM_Adres", "Adres", 32).Optional(),
                                                 Col("AZAM_KodPocztowy", "Kod poczt.", 8).Optional().Hidden(),
                                                 Col("AZAM_Miejscowosc", "Miasto", 16).Optional().Hidden(),
                                                 Col("AZAM_Ulica", "Ulica", 20).Optional().Hidden(),
                                                 Col("Nazwisko", "Nazwisko", 20).Hidden(),
                                                 Col("Imiona", "Imiona", 20).Hidden(),
                                                 Col("dzial", "Nazwa rob. działu", 18).Hidden(),
                                                 Col("rodzaj", "Rodzaj").OneOf({"grupa", "osoba"}).Hidden(),
                                                 Col("plec", "Płeć").OneOf({"K", "M"}).Hidden(),
                                                 Col("pracownik", "Pracownik").OneOf(noYes).Hidden(),
                                                 Col("nieaktywny", "Nieaktywny").OneOf(noYes).Hidden(),
                                                 Col("korespondencja", "Słać mail'e").OneOf(noYes).Hidden(),
                                                 Col("priorytet", "Priorytet").Hidden(),
                                                 YesNo("reprezentant", "Reprezentant").Hidden(),
                                                 YesNo("isRes", "To zasób").Hidden(),
                                                 Col("info1", "Nr ewid.", 10).Hidden(),
                                                 Col("info2", "Nr szafy", 10).Hidden()};
    for (const auto &list : {own, rest})
        for (const TColumnDef &column : list)
            *columns.Add() = column;
    return columns;
}

static TSqlText OnlyShownPersons(const TSqlText &sql)
{
    const TSqlText visible = AddSQLWhere(sql, VisiblePersons("O"));
    return ShowsInactivePersons() ? visible : AddSQLWhere(visible, "O.nieaktywny = 0");
}

static bool MayDeletePerson(const QVariant &key)
{
    const bool needed = SqlWork->GetIntegerValue({"SELECT o.user_type = 1 "
                                                  "OR EXISTS (SELECT 1 FROM Pracownicy p WHERE p.GUID = o.GUID) "
                                                  "FROM osoby o "
                                                  "WHERE o.GUID = ?",
                                                  key});
    if (needed)
        DBScreenApp->ShowWarning(
            "Ta osoba jest pracownikiem bądź aktywnym użytkownikiem systemu. Usunięcie jest więc niemożliwe!");
    return !needed;
}

// The register

TShellHR::TShellHR()
{
    SetupShell(kmList, "O", "GUID");
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "aLocaltime";
    FieldDefs() = PersonColumns({Col("symbol", "Kontrahent", 14), Col("mail1", "e-mail 1", 30),
                                 Col("Group_Cardinality", "Osób w grupie"), Col("group_type", "Typ").Hidden()});
    GetDataSet()->SetIndexFieldNames("NazwiskoImie");
    const QList<TFilterFlag> byName{ffEqu, ffLess, ffGreater, ffLike, ffLikeBegin};
    TFilterItem hidden = Filter("O.niewidoczna_w_HR", "Niewidoczna w kartotece osób").Flags({ffLogic}).On();
    hidden.Neg = true;
    DefineFilters("cdsHR", {Filter("O.Nazwisko", "Nazwisko osoby").Flags(byName, ffLike),
                            Filter("O.Imiona", "Imiona osoby").Flags(byName, ffLike),
                            Filter("O.AZAM_Miejscowosc", "Miejsce zamieszkania")
                                .LookUp("NazwaMiasta", "NazwaMiasta", "SELECT NazwaMiasta FROM Miasta ORDER BY 1")
                                .Flags({ffEqu, ffIN, ffLikeBegin}),
                            hidden});
}

QString TShellHR::ContractorKey() const
{
    const QString whose = Context.toString().isEmpty() ? GetFilterText() : Context.toString();
    return whose == AllPersons || whose == OurPersons ? QString() : whose;
}

TSqlText TShellHR::ContractorListSQL()
{
    return TSqlText("SELECT ? AS GUID, '  wszyscy' AS Symbol, '' AS Nazwa UNION ALL SELECT ?, '  z naszej firmy', '' ",
                    AllPersons, OurPersons) +
           "UNION ALL SELECT K.GUID, IF(K.Symbol <> '', K.Symbol, LEFT(K.nazwa, 10)), K.nazwa FROM kontrah K "
           "WHERE K.nazwa <> '' AND K.GUID IN (SELECT kontrGUID FROM osoby WHERE nieaktywny = 0 AND deleted = 0) AND " +
           VisibleContractors("K") + " ORDER BY Symbol";
}

TSqlText TShellHR::GetDefaultSQL()
{
    return SelectPersons(
        "IF(O.rodzaj = 0, " + MembersOf("O") +
        ", NULL) AS Group_Cardinality, "
        "LEFT((SELECT GROUP_CONCAT(M.adres ORDER BY M.priorytet DESC, M.idn SEPARATOR ', ') FROM kontakty M "
        "WHERE M.osobaGUID = O.GUID AND M.typ_medium = 3 AND M.nieaktywny = 0), 250) AS mail1");
}

TSqlText TShellHR::PrepareBaseSQL()
{
    const TSqlText sql = OnlyShownPersons(TDBAppShellModify::PrepareBaseSQL());
    if (const QString contractor = ContractorKey(); !contractor.isEmpty())
        return AddSQLWhere(sql, TSqlText("O.kontrGUID = ?", contractor));
    return GetFilterText() == OurPersons ? AddSQLWhere(sql, "(O.pracownik = 1 OR O.rodzaj = 0)") : sql;
}

/// A filter would tell what its column may not.
void TShellHR::PrepareFilterHook()
{
    for (const auto &filter : GetFilters()->Filters) {
        if (filter->FieldName.endsWith(u"AZAM_Miejscowosc"))
            filter->Visible = MaySeePersonalData();
        else if (filter->FieldName.endsWith(u"niewidoczna_w_HR"))
            filter->Visible = MaySeeHiddenPersons();
        filter->Active = filter->Active && filter->Visible;
    }
}

void TShellHR::ApplyRights()
{
    if (IsActive())
        ReopenKeepPosition();
}

void TShellHR::FilterTextChanged()
{
    if (IsActive())
        ReopenKeepPosition();
}

bool TShellHR::CanMarkDeleted(const QVariant &key, bool deleted)
{
    return !deleted || MayDeletePerson(key);
}

// The persons of a contractor

TShellKontrahHR::TShellKontrahHR(TClientDataSetBrowseShell *master)
{
    SetupShell(kmList, "O", "GUID");
    MasterLinkField = "kontrGUID";
    LinkToMasterInSQL = true;
    SetMasterShell(master);
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    Permissions = {};
    PlaceId = siHR;
    FieldDefs() =
        PersonColumns({Col("mail1", "e-mail 1", 30), Col("mail2", "e-mail 2", 30).Hidden(),
                       Col("mail3", "e-mail 3", 30).Hidden(), Col("mail4", "e-mail 4", 30).Hidden(),
                       Col("wzrost", "Wzrost", 8).Hidden(), Col("obw_kl_piers", "Obwód klatki piersiowej", 8).Hidden(),
                       Col("obw_pasa", "Obwód pasa", 8).Hidden(), Col("obw_bioder", "Obwód bioder", 8).Hidden(),
                       Col("serwis", "Serwis", 24)
                           .OneOf({"osoba bez serwisu", "osoba jest serwisowana", "osoba już nie jest serwisowana"})
                           .Hidden()});
    GetDataSet()->SetIndexFieldNames("NazwiskoImie");
}

TSqlText TShellKontrahHR::GetDefaultSQL()
{
    TSqlText columns = "O.serwis";
    for (int mail = 0; mail < 4; ++mail)
        columns += TSqlText(", (SELECT adres FROM kontakty WHERE osobaGUID = O.GUID AND typ_medium = 3 "
                            "AND nieaktywny = 0 ORDER BY priorytet DESC, idn LIMIT ?, 1) AS ",
                            mail) +
                   TSqlText::Name(QString("mail%1").arg(mail + 1));
    const std::pair<int, const char *> measures[]{
        {413, "wzrost"}, {414, "obw_kl_piers"}, {415, "obw_pasa"}, {416, "obw_bioder"}};
    for (const auto &[feature, name] : measures)
        columns += TSqlText(", (SELECT LEFT(GROUP_CONCAT(Opis), 250) FROM umiejetnosci WHERE GUID_Pracownika = O.GUID "
                            "AND IdnDetalu = ?) AS ",
                            feature) +
                   TSqlText::Name(name);
    return SelectPersons(columns);
}

TSqlText TShellKontrahHR::PrepareBaseSQL()
{
    return OnlyShownPersons(TDBAppShellModify::PrepareBaseSQL());
}

bool TShellKontrahHR::CanMarkDeleted(const QVariant &key, bool deleted)
{
    return !deleted || MayDeletePerson(key);
}

bool TShellKontrahHR::UnlinkFromContractor(const QVariant &personKey)
{
    TSaveScope save(*SqlWork->GetConnection());
    EndBusinessContacts(personKey, GetPersonContractor(personKey.toString()));
    if (SqlWork->ExecSQL({"UPDATE osoby SET kontrGUID = '' WHERE GUID = ?", personKey}) == 0)
        return false;
    save.Commit();
    TPlaces::Broadcast(RECORDSCHANGED, int(siHR), QVariantList{personKey});
    return true;
}
