#include "C_Kontrahent.h"

#include "framework/data/JSql.h"
#include "framework/props/IUser.h"

static const std::pair<const char *, const char *> ContractorViews[] = {
    {"Wszyscy", ""},
    {"Odbiorcy", "K.status = 0 AND K.odbiorca > 0"},
    {"Dostawcy", "K.status = 0 AND K.dostawca > 0"},
    {"Grupy kontrahentów", "K.status = 0 AND K.grupakontrahentow > 0"},
    {"Akwizytorzy", "K.status = 0 AND K.akwizytor > 0"},
    {"Nieaktywni", "K.status > 0"},
};

TShlKontrah::TShlKontrah(TClientDataSet *dataSet)
{
    SetupShell(dataSet, kmList, "K", "GUID");
    RightName = "kontrah|poziom";
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "localtime";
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
