#include "D_QorvLog.h"

#include "framework/data/Columns.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

#include "F_DBCQorvLog.h"

TModule<TDQorvLog> DQorvLog;

TDQorvLog::TDQorvLog() : FFilters(QStringLiteral("cdsLog"))
{
    FLog.FieldDefs = {
        Col("czas", "Kiedy", 24).Format("ddd  dd-mm-yyyy, hh:nn "),
        Col("uzytkownik", "Użytkownik", 20),
        Col("nazwaczynnosci", "Czynność", 20),
        Col("nazwamiejsca", "Miejsce systemu", 28),
        Col("pozycja", "Pozycja", 28),
        Col("info", "Info", 60),
        Col("ip", "IP komputera", 25),
    };
    FFilters.Title = QStringLiteral("LOG systemowy");
    FFilters.SaveProfileAfterDlg = true;
    const QList<TFilterFlag> texts = {ffEqu, ffIN, ffLike, ffLikeBegin}, keys = {ffEqu, ffIN};
    TFilterItem time = Filter("L.czas", "Czas rejestracji")
                           .Named("czas")
                           .Type(ftDate)
                           .Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffGreater)
                           .On();
    time.ValueDown = -7;
    FFilters.Filters.Define({
        time,
        Filter("L.useridn", "Użytkownik")
            .Named("User")
            .Flags(keys)
            .LookUp("login", "nazwa",
                    "SELECT CONCAT(o.Nazwisko, ' ', o.Imie1) AS nazwa, a.login FROM user_logins a "
                    "JOIN osoby o ON o.GUID = a.osobaGUID ORDER BY nazwa"),
        Filter("L.ip", "Nr IP komputera").Named("IP").Flags(texts),
        Filter("L.miejsce", "Miejsce systemowe")
            .Named("Miejsce")
            .Type(ftInteger)
            .Flags(keys)
            .LookUp("idn", "nazwa", "SELECT nazwa, idn FROM log_miejsca ORDER BY nazwa"),
        Filter("L.czynnosc", "Czynność")
            .Named("Czynnosc")
            .Type(ftInteger)
            .Flags(keys)
            .LookUp("idn", "nazwa", "SELECT nazwa, idn FROM log_czynnosci ORDER BY nazwa"),
        Filter("L.GUIDlink", "Klucz ID rekordu (np.GUID)").Named("GUIDlink").Flags(texts),
    });
    FShell.SetupShell(&FLog, kmList, "L", "idn");
    FShell.SetFilters(&FFilters);
    FShell.Permissions = {};
    AppCenter->Add({.SysId = siLogSys,
                    .Caption = "LOG systemowy",
                    .Icon = "view-history",
                    .Right = Administrators, // it shows what everybody does
                    .Menu = amNarzedzia,
                    .InPane = true,
                    .NewWindow = NewWindow<TFDBCQorvLog>});
}
