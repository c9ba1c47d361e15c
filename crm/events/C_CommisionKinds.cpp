#include "C_CommisionKinds.h"

#include "framework/data/JSql.h"

TKindSet AllCommisionKinds()
{
    TKindSet all;
    for (int kind = 0; kind < CommisionKindCount; ++kind)
        all.insert(kind);
    return all;
}

const TKindDefinition &KindDefinition(int kind)
{
    static const QString responsible = "Odpowiedzialny", performers = "Wykonawcy", informed = "Do wiadomości",
                         client = "Klient, zgłosił/postulował", reporter = "Zgłosił/postulował";
    // clang-format off
    static const TKindDefinition kinds[CommisionKindCount] = {
        {"Plan, projekt", "Nazwa projek.:", true, {"Planuje", "Współtworzą", "Zainteresowani", informed, client},
         {1, 2, 3, 4, 5, 6, 7, 11, 12, 15}, {1, 4, 5, 6, 7, 11, 12, 13, 15}},
        {"Etap projektu", "Nazwa etapu:", true, {"Planuje", responsible, performers, informed, client},
         {2, 3, 4, 5, 6, 7, 8, 11, 15}, {2, 3, 4, 5, 6, 7, 8, 11, 15}},
        {"Zgłoszenie, zlecenie", "Temat:", false, {"Przyjmujący", responsible, performers, informed, client},
         {2, 3, 4, 5, 6, 7, 8, 11, 15}, {3, 4, 5, 6, 7, 8, 11, 15}},
        {"Wniosek, ustalenia", "Wniosek:", false,
         {"Właściciel", responsible, "Wykonawcy/zainteresowani", informed, client},
         {2, 4, 5, 6, 7, 8, 11, 15}, {4, 5, 6, 7, 8, 11, 15}},
        {"Spotkanie, narada", "Temat spotk.:", true,
         {"Zwołuje", "Prowadzący spotkanie", "Uczestnicy", "Poinformowani", client},
         {3, 4, 6, 7, 8, 11}, {3, 4, 6, 7, 8, 11}},
        {"Wizyta, szkolenie, wdrożenie u klienta, wyjazd", "Powód wiz.:", true,
         {"Zarządza", responsible, "Biorą udział", "Poinformowani", client},
         {3, 5, 6, 7, 8, 11}, {3, 5, 6, 7, 8, 11}},
        {"Notatka", "Notatka:", false, {"Właściciel", responsible, "Bezpośrednio związany", informed, client},
         {3, 5, 6, 7, 8, 11}, {3, 5, 6, 7, 8, 11}},
        {"Przesyłki i korespondencja", "Przesyłka:", false,
         {"Właściciel", responsible, "Bezpośrednio związany", informed, client},
         {3, 5, 6, 7, 8, 11, 15}, {3, 5, 6, 7, 8, 11, 15}},
        {"Zadanie", "Zadanie...:", true, {"Rejestruje", responsible, performers, informed, reporter},
         {6, 7, 8}, {6, 7, 8}},
        {"Czas pracy", "Temat:", false, {"Rejestruje", responsible, performers, informed, reporter}, {}, {}},
        {"Termin", "Termin:", true, {"Rejestruje", responsible, performers, informed, reporter}, {}, {}},
        {"Oferta,umowa ...", "Dotyczy:", true, {"Rejestruje", responsible, "Prowadzący", informed, "Inicjował"},
         {3, 5, 6, 7, 8}, {3, 5, 6, 7, 8}},
        {"Zlecenia ...", "Zlecenie:", true, {"Rejestruje", responsible, "Nadzorujący", informed, "Inicjował"},
         {3, 5, 6, 7, 8}, {3, 5, 6, 7, 8, 13}},
        {"Zdarzenie inne ...", "Zdarzenia inne:", true,
         {"Rejestruje", responsible, "Nadzorujący", informed, "Inicjował"},
         {1, 2, 3, 4, 5}, {1, 2, 3, 4, 5, 6, 7, 8}},
        {"Karty pracy", "Karty pracy", true, {"Rejestruje", "Nadzór", "Wykonawca", informed, "Inicjował"},
         {3, 5, 6, 7, 8}, {3, 5, 6, 7, 8, 13}},
        {"Korespondencja CRM", "Korespondencja CRM:", true,
         {"Rejestruje", "Nadzór", "Prowadzący", informed, "Inicjował"},
         {3, 5, 6, 7, 8}, {3, 5, 6, 7, 8, 13}},
    };
    // clang-format on
    return kinds[kind >= 0 && kind < CommisionKindCount ? kind : rzOther];
}

const QList<TStatusViewDefinition> &StatusViews()
{
    // clang-format off
    static const QList<TStatusViewDefinition> views = {
        {"Wszystkie", "Pokazuje wszystkie zarejestrowane w systemie zdarzenia", 7, {}},
        {"Zgłoszone", "Pokazuje tylko te zdarzenia, które zostały zgłoszone i czekają na realizację", 0,
         {csReported, csReportedAgain}},
        {"W fazie realizacji", "Pokazuje te zdarzenia, które zostały zgłoszone i są już realizowane", 1,
         {csInProgress, csSuspended, csAtCustomer}},
        {"Zgłoszone i w fazie realizacji",
         "Pokazuje te zdarzenia, które są już realizowane lub czekają na wznowienie", 1,
         {csReported, csInProgress, csSuspended, csReportedAgain, csAtCustomer}},
        {"Zakończone",
         "Pokazuje zdarzenia, które zostały zakończone (zrealizowane, odrzucone, odrzucone jako zdublowane)", 3,
         {csDone, csRejected, csFinished, csHandedOver, csSettled}},
        {"Do sprawdzenia", "Pokazuje zgłoszenia do sprawdzenia", 6, {csToCheck, csContractToCheck}},
    };
    // clang-format on
    return views;
}

TSqlText StatusViewCondition(int view)
{
    return IntSetToSQLIn(csReported, csContractToCheck, StatusViews().value(view).Statuses, "C.Status");
}
