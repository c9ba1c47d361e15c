#include "C_Lookups.h"

#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"

TSqlText PaymentName(const char *table)
{
    const TSqlText name = TSqlText::Name(QLatin1String(table) + ".nazwa");
    const TSqlText days = TSqlText::Name(QLatin1String(table) + ".dni");
    return "IF(LOCATE('%d', " + name + ") > 0, REPLACE(" + name + ", '%d', " + days + "), IF(" + days +
           " > 0, CONCAT(" + name + ", ' ', " + days + ", ' dni'), " + name + "))";
}

TSqlText VisibleContractors(const QString &alias)
{
    return InUsersGroups(alias);
}

TSqlText InUsersGroups(const QString &alias)
{
    if (!User || User->IsAdminModeActive())
        return "TRUE";
    return TSqlText::Name(alias + ".ugrpGUID") +
           TSqlText(" IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = ?)", User->GetUserGUID());
}

int VoivodeshipOf(const QString &town, const QString &zipCode)
{
    return SqlWork->GetIntegerValue({"SELECT _Voivodeship_Of(?, ?)", town, zipCode});
}

namespace Lookups {

const TLookupSql AccessGroups("SELECT GUID, Nazwisko FROM osoby WHERE rodzaj = 0 ORDER BY Nazwisko", "GUID", "Nazwisko",
                              "deleted = 0");
const TLookupSql Banks("SELECT Idn, NazwaKonta FROM banki ORDER BY NazwaKonta", "Idn", "NazwaKonta", "nieaktywna = 0");
const TLookupSql BankDefinitions("SELECT GUID, nazwa, oddzial, idnbanku FROM bankidef ORDER BY nazwa, oddzial", "GUID",
                                 "nazwa;oddzial;idnbanku");
const TLookupSql Brigades("SELECT GUID, Nazwa, Symbol FROM erp_workgroups ORDER BY Nazwa", "GUID", "Nazwa;Symbol");
const TLookupSql CashDesks("SELECT idn, nazwakasy FROM kasy ORDER BY nazwakasy", "idn", "nazwakasy", "nieaktywna = 0");
const TLookupSql CorrectionReasons("SELECT nazwa FROM powody_korekty ORDER BY nazwa", "nazwa", "nazwa");
const TLookupSql Countries("SELECT idn_kraju, NAZWA FROM Kraje ORDER BY idn_kraju <> 'PL', NAZWA", "idn_kraju",
                           "NAZWA;idn_kraju");
const TLookupSql Currencies("SELECT IDN, Symbol, Opis FROM waluty ORDER BY IDN <> 0, Symbol", "IDN", "Symbol;Opis");
const TLookupSql Departments("SELECT idn, opis FROM dzialy ORDER BY opis", "idn", "opis");
const TLookupSql Deposits("SELECT GUID, symbol, Nazwa FROM TowrNg WHERE usluga = 2 ORDER BY symbol", "GUID",
                          "symbol;Nazwa", "deleted = 0 AND _Sees_Group(ugrpGUID)");
const TLookupSql DiscountClasses("SELECT idn, nazwa FROM klasyrabatowe WHERE typ <> 'K' ORDER BY SortOrder, nazwa",
                                 "idn", "nazwa");
const TLookupSql EvidenceKinds("SELECT symbol, nazwa FROM rodzaje_dowodow ORDER BY symbol", "symbol", "symbol;nazwa");
const TLookupSql GoodsStatuses("SELECT idn, nazwa FROM status_zapisu WHERE rodzaj = 0 ORDER BY idn", "idn", "nazwa");
const TLookupSql Languages("SELECT lang_id, name FROM languages ORDER BY name", "lang_id", "name", "active = 1");
const TLookupSql PaymentMethods("SELECT idn, " + PaymentName("platnosc") +
                                    " AS nazwa FROM platnosc ORDER BY nazwa, dni",
                                "idn", "nazwa");
const TLookupSql PriceClasses("SELECT idn, nazwa FROM klasycen ORDER BY idn", "idn", "nazwa",
                              "ugrpGUID IN (SELECT grupaGUID FROM grupy_osob "
                              "WHERE osobaGUID = @`session.CurrOsobaGUID`)");
const TLookupSql ShortVatRates("SELECT ID, shortname FROM v_erp_vat ORDER BY IdOrder", "ID", "shortname",
                               "visible = 1 AND not_used = 0");
const TLookupSql TaxOfficeCodes("SELECT Kod_urzedu, Akronim, Kod_pocztowy FROM urzedy_skarbowe ORDER BY Kod_urzedu",
                                "Kod_urzedu", "Kod_urzedu;Akronim;Kod_pocztowy");
const TLookupSql TownNumbers("SELECT idn, NazwaMiasta FROM Miasta ORDER BY NazwaMiasta", "idn", "NazwaMiasta");
const TLookupSql Towns("SELECT NazwaMiasta FROM Miasta ORDER BY NazwaMiasta", "NazwaMiasta", "NazwaMiasta");
const TLookupSql Units("SELECT idn, Nazwa, Opis FROM Jednostki ORDER BY Nazwa", "idn", "Nazwa;Opis");
const TLookupSql Users("SELECT loginname, user_name FROM userlist WHERE loginname <> '' ORDER BY user_name",
                       "loginname", "user_name;loginname");
const TLookupSql VatRates("SELECT ID, name FROM erp_vat ORDER BY IdOrder", "ID", "name",
                          "visible = 1 AND not_used = 0");
const TLookupSql VoivodeshipNames("SELECT nazwa FROM wojewodztwa ORDER BY nazwa", "nazwa", "nazwa");
const TLookupSql Voivodeships("SELECT idn, nazwa FROM wojewodztwa ORDER BY nazwa", "idn", "nazwa");
const TLookupSql Warehouses("SELECT IdnMagazynu, Opis FROM Magazyny ORDER BY Opis", "IdnMagazynu", "Opis",
                            "`Status` = 0");

TLookupSql Dictionary(const QString &name)
{
    return {{"SELECT Value, DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = ? ORDER BY lp, Value", name},
            "Value",
            "DisplayValue"};
}

TLookupSql ValuesUsed(const QString &table, const QString &column)
{
    const TSqlText name = TSqlText::Name(column);
    return {"SELECT DISTINCT " + name + " FROM " + TSqlText::Name(table) + " WHERE " + name + " <> '' ORDER BY 1",
            column, column};
}

TLookupList Contractors(const QString &role)
{
    const TSqlText inRole = role.isEmpty() ? TSqlText() : " AND " + TSqlText::Name(role) + " > 0";
    return TLookupSql("SELECT GUID, Symbol, nazwa, NazwaMiasta FROM kontrah", "GUID", "Symbol;nazwa;NazwaMiasta")
        .Searched("deleted = 0 AND " + VisibleContractors("kontrah") + inRole);
}

} // namespace Lookups
