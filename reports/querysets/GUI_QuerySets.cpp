#include "GUI_QuerySets.h"

#include "F_DBCSQDBExecute.h"
#include "TSQBStrings.h"
#include "framework/props/JClasses.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

TModule<TDGUI_QuerySets> DGUI_QuerySets;

TDGUI_QuerySets::TDGUI_QuerySets()
{
    AppCenter->Add({.SysId = siUserQueries,
                    .Caption = "Zestawienia użytkownika",
                    .Icon = "office-chart-bar",
                    .Right = "zs_uzytkownika",
                    .Menu = amNarzedzia,
                    .Execute = Choose});
}

/// The sets that the program offers, or any other file.
void TDGUI_QuerySets::Choose()
{
    const TSQBStrings queries;
    QStringList titles;
    for (int i = 0; i < queries.Count(); ++i)
        titles += queries.Name(i);
    const int chosen = DBScreenApp->ChooseRadio("Zestawienia użytkownika", titles + QStringList{"Inny plik..."});
    QString file;
    if (chosen >= 0 && chosen < queries.Count())
        file = queries.FileName(chosen);
    else if (chosen < 0 || !ChooseQuerySetFile(file))
        return;
    ExecuteQuerySetWindow(file, true);
}
