#include "GUI_QuerySets.h"

#include "F_DBCSQDBExecute.h"
#include "framework/props/JClasses.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

TModule<TDGUI_QuerySets> DGUI_QuerySets;

TDGUI_QuerySets::TDGUI_QuerySets()
{
    AppCenter->Add({.SysId = siUserQueries,
                    .Caption = "Zestawienia użytkownika",
                    .Icon = "office-chart-bar",
                    .Menu = amNarzedzia,
                    .Execute = Choose});
}

/// Those that lie among the templates of printouts, or any other file.
void TDGUI_QuerySets::Choose()
{
    QStringList files, titles;
    const QString reports = QCoreApplication::applicationDirPath() + "/Reports";
    for (const QString folder : {"/PL", "/Kelt", ""}) {
        for (const QFileInfo &file : QDir(reports + folder).entryInfoList({"*.SQD"}, QDir::Files, QDir::Name)) {
            if (titles.contains(file.completeBaseName()))
                continue;
            files += file.filePath();
            titles += file.completeBaseName();
        }
    }
    const int chosen = DBScreenApp->ChooseRadio("Zestawienia użytkownika", titles + QStringList{"Inny plik..."});
    QString file = files.value(chosen);
    if (chosen == files.size() && !DBScreenApp->OpenFileDialog(file, "SQD", "Pliki zestawów SQD|*.SQD"))
        return;
    if (!file.isEmpty())
        ExecuteQuerySetWindow(file);
}
