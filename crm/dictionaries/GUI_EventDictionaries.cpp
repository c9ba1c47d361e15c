#include "crm/events/C_CommisionKinds.h"
#include "framework/data/Columns.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

/// The dictionaries by which events are classified.
static QList<TDictionary> EventDictionaries()
{
    const auto dictionary = [](int sysId, const QString &caption, const char *table, const QString &key,
                               const TFieldDefsCollection &columns) {
        return TDictionary{.SysId = sysId,
                           .Caption = caption,
                           .Group = "CRM",
                           .Right = "SL_OGOLNE",
                           .InMenu = sysId != siStatus, // the program knows statuses by their numbers
                           .Select = "SELECT * FROM " + TSqlText::Name(table),
                           .Key = key,
                           .Columns = columns};
    };
    QStringList kinds;
    for (const int kind : AllCommisionKinds())
        kinds += KindDefinition(kind).Nazwa;
    return {dictionary(siStatus, "Statusy CRM", "status", "statusID",
                       {Col("statusID", "Idn").ReadOnly(), Col("statusName", "Nazwa", 30).Required(),
                        Col("statusDesc", "Opis", 40)}),
            dictionary(siType, "Typ", "type", "typeID",
                       {Col("typeName", "Nazwa", 30).Required(),
                        Col("rodzaj", "Rodzaj zdarzenia", 26).OneOf(kinds).Default("0"),
                        Col("podrodzaj", "Podrodzaj").Default("0"), Col("typeDesc", "Opis", 40)}),
            dictionary(siSev, "Priorytet", "severity", "sevID",
                       {Col("sevID", "Idn").ReadOnly(), Col("sevName", "Nazwa", 20).Required(),
                        Col("sevDesc", "Opis", 40), Unseen("sevColour").Default("'clblack'")}),
            dictionary(
                siApp, "Grupa zadań", "apps", "appID",
                {Col("appID", "Idn").ReadOnly(), Col("appName", "Nazwa", 30).Required(), Col("appDesc", "Opis", 40)}),
            dictionary(siVer, "Wersja", "versions", "versionID",
                       {Col("versionID", "Idn ver.").ReadOnly(), Col("version", "Wersja", 10).Required(),
                        Col("appID", "Idn aplikacji")}),
            dictionary(siMod, "Moduł", "mods", "modID",
                       {Col("modID", "Idn modułu").ReadOnly(), Col("modName", "Nazwa", 30).Required(),
                        Col("modDesc", "Opis", 40), Col("appID", "Idn aplikacji")}),
            dictionary(siFoundIn, "Sposób zgłoszenia", "foundIn", "foundInID",
                       {Col("foundInName", "Nazwa", 20).Required(), Col("foundInDesc", "Opis", 40)})};
}

static TAreaPlaces EventDictionaryPlaces([](TAreaPlaces &places) {
    for (const TDictionary &dictionary : EventDictionaries())
        places.Add(DictionaryPlace(dictionary));
});
