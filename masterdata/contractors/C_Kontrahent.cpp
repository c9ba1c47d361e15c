#include "C_Kontrahent.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/IUser.h"

static const std::pair<const char *, const char *> ContractorViews[] = {
    {"Wszyscy", ""},
    {"Odbiorcy", "K.status = 0 AND K.odbiorca > 0"},
    {"Dostawcy", "K.status = 0 AND K.dostawca > 0"},
    {"Grupy kontrahentów", "K.status = 0 AND K.grupakontrahentow > 0"},
    {"Akwizytorzy", "K.status = 0 AND K.akwizytor > 0"},
    {"Nieaktywni", "K.status > 0"},
};

TShlKontrah::TShlKontrah()
{
    SetupShell(kmList, "K", "GUID");
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "localtime";
    FieldDefs() = {
        Col("Symbol", "Symbol kontr.", 16).Frozen(),
        Col("nazwa", "Nazwa kontr.", 40),
        Col("nip", "NIP", 14),
        Col("NazwaMiasta", "Adres|Miasto", 18),
        Col("ulica", "Adres|Ulica", 24),
        Money("kredyt", "Kredyt").Sum(),
        Money("obrot_365", "Obrót|365 dni").Sum(),
        Money("obrot_90", "Obrót|90 dni").Sum(),
        Money("zysk_365", "Zysk|365 dni").Sum(),
        Money("zysk_90", "Zysk|90 dni").Sum(),
        Col("AkwizytorSymb", "Symbol akwizytora", 16),
        Col("odpowiada", "Odpowiada", 12),
        Col("ostkontakt", "Ost.kontakt"),
    };
    GetDataSet()->SetIndexFieldNames("Symbol");
    DefineFilters(
        "cdsKontrah",
        {
            Filter("K.nazwa", "Nazwa kontrahenta").Flags({ffEqu, ffBetween, ffLike, ffLikeBegin}, ffLike),
            Filter("K.Symbol", "Symbol kontrahenta").Flags({ffEqu, ffBetween, ffLike, ffLikeBegin}, ffLikeBegin),
            Filter("K.NazwaMiasta", "Nazwa miasta").Flags({ffEqu, ffLike, ffLikeBegin}),
            Filter("K.zipcode", "Kod pocztowy").Flags({ffEqu, ffLike, ffLikeBegin}),
            Filter("K.odbiorca", "Odbiorca").Flags({ffLogic}),
            Filter("K.dostawca", "Dostawca").Flags({ffLogic}),
        });
}

QStringList TShlKontrah::Views()
{
    QStringList names;
    for (const auto &[name, condition] : ContractorViews)
        names += QString::fromUtf8(name);
    return names;
}

TSqlText TShlKontrah::GetDefaultSQL()
{
    return "SELECT K.idn, K.GUID, 0 AS Checked, K.Symbol, K.nazwa, K.nip, K.NazwaMiasta, K.ulica, K.zipcode, K.kredyt, "
           "K.obrot_365, K.obrot_90, K.zysk_365, K.zysk_90, A.Symbol AS AkwizytorSymb, K.odpowiada, K.ostkontakt, "
           "K.Blokujsprzedaz, K.status, K.`localtime` FROM kontrah K LEFT JOIN kontrah A ON A.GUID = K.akwizytorGUID";
}

TSqlText TShlKontrah::PrepareFilteredSQL(const TSqlText &sql)
{
    TSqlText filtered = TClientDataSetBrowseShell::PrepareFilteredSQL(sql);
    // A contractor is seen by the members of its access group.
    if (User && !User->IsAdminModeActive())
        filtered =
            AddSQLWhere(filtered, TSqlText("K.ugrpGUID IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = ?)",
                                           User->GetUserGUID()));
    return AddSQLWhere(filtered, ContractorViews[GetOpenParam()].second);
}
