#include "F_DBCSQDBExecute.h"

#include "TFRPivot10.h"
#include "framework/forms/TActionCore.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/JClasses.h"
#include "shell/places/SysIds.h"

TFDBCSQDBExecute::TFDBCSQDBExecute(TSqdbExecutorPresenter &query)
    : TFDBChild("SQD_" + QString(query.GetTitle()).replace(' ', '_'), siUserQueries, &query.Shell), FQuery(query)
{
    setWindowTitle(query.GetTitle());
    LoadSysMenuReports("SQD:" + QFileInfo(query.Definition.Properties.ExternalFileName).fileName());
    if (!query.Definition.Properties.SQBReadOnly)
        AddAction(
            {.Caption = "Zachowaj \"zestawienie\"...", .Execute = [this] { Save(); }, .Icon = "document-save-as"});
    if (!query.HasPivot())
        return;
    auto *const pages = new QTabWidget;
    pages->addTab(FGL(), "Tabelaryczne");
    // Its choices are known once there are rows.
    connect(&query.Shell, &TPersistentDataSetBrowseShell::Reopened, this, [this, pages] {
        if (!FPivot) {
            FPivot = new TFRPivot10(FQuery.Definition, FQuery.Rows);
            pages->addTab(FPivot, "Analiza przekrojowa");
        }
        FPivot->Refresh();
    });
    SetClient(pages);
}

/// With the answers given last.
void TFDBCSQDBExecute::Save()
{
    QString name = FQuery.Definition.Properties.ExternalFileName;
    if (DBScreenApp->SaveFileDialog(name, "SQD", "Pliki zestawów SQD|*.SQD"))
        FQuery.Definition.SaveToFile(name);
}

void ExecuteQuerySetWindow(const QString &fileName)
{
    TSqdbExecutorPresenter query(fileName);
    TFDBCSQDBExecute window(query);
    ShowDBChildModal(window, TFDBChild::dmClose);
}
