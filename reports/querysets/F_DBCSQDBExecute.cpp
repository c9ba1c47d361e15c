#include "F_DBCSQDBExecute.h"

#include "TFRPivot10.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

/// Until the user switches them otherwise. The sums that a query has always stand below its list.
static void ApplyViewSettings(TFGridList &list, const TSQBInfo &view)
{
    TGridList &grid = *list.GL();
    list.SetGroupByBox(view.View_Grouping);
    grid.SetOption(dgTitles, view.View_Header);
    grid.SetOption(dgFilterRow, view.View_Filtered);
    grid.SetOption(dgGroupFooters, view.View_Footer);
    grid.SetOption(dgNavigator, view.View_Navigator);
    grid.SetIndicators(grid.GetIndicators().setFlag(inRowMarker, view.View_Indicator));
}

TFDBCSQDBExecute::TFDBCSQDBExecute(TSqdbExecutorPresenter &query, bool mayOpenOthers)
    : TFDBChild("SQD_" + QString(query.GetTitle()).replace(' ', '_'), siUserQueries, &query.Shell), FQuery(query)
{
    UpdateCaption();
    LoadSysMenuReports("SQD:" + QFileInfo(query.Definition.Properties.ExternalFileName).fileName());
    Rename(vptLoad, "Otwórz plik \"zestawienia\"", "Otwieranie pliku \"zestawienia\"", "Ctrl+O");
    Rename(vptSave, "Zachowaj \"zestawienie\"", "Zachowuje \"zestawienie\"", "Ctrl+S");
    if (mayOpenOthers)
        EnablePresent(vptLoad);
    if (mayOpenOthers && !query.IsReadOnly())
        EnablePresent(vptSave);
    ApplyViewSettings(*FGL(), query.Definition.Properties);
    FGL()->OnRefresh = [this] { FQuery.Shell.RunAgain(); };
    if (!query.HasPivot())
        return;
    FPages = new QTabWidget;
    FPages->addTab(FGL(), "Tabelaryczne");
    SetClient(FPages);
    connect(&query.Shell, &TPersistentDataSetBrowseShell::Reopened, this, &TFDBCSQDBExecute::ShowPivot);
}

void TFDBCSQDBExecute::Rename(TGUIPresentType type, const QString &caption, const QString &hint, const QString &key)
{
    auto *const action = static_cast<TActionCore *>(Standard(type));
    action->setText(caption);
    action->SetKey(key);
    action->setStatusTip(hint);
}

/// What it can be looked at by is known once there are rows.
void TFDBCSQDBExecute::ShowPivot()
{
    if (!FPivot) {
        FPivot = new TFRPivot10(FQuery.Definition, FQuery.Rows);
        FPages->addTab(FPivot, "Analiza przekrojowa");
        FPages->setCurrentWidget(FPivot);
    }
    FPivot->Refresh();
}

void TFDBCSQDBExecute::UpdateCaption()
{
    TFDBChild::UpdateCaption();
    setWindowTitle(FQuery.GetTitle());
}

/// The list opens with questions; whoever leaves them unanswered does not want to see it. After an error he may, to try
/// again or to open another one.
void TFDBCSQDBExecute::InitView()
{
    TFChild::InitView();
    FQuery.Filters.CoreID = -1; // they are this query's, not those of its place in the menu
    FGL()->GL()->SetInactiveText("Zestawienie nie zostało odczytane. Klawisz F5 uruchamia je ponownie.");
    TApplication::Safely([this] { FQuery.Shell.OpenIfClosed(FQuery.Definition.Properties.ShowFilters); });
    if (FQuery.Shell.Cancelled)
        throw EAbort();
    FQuery.Shell.First();
}

// ---- Files

void TFDBCSQDBExecute::ExecutePresent(TGUIPresentType type)
{
    if (!GetPresentVisible(type) || !GetPresentEnabled(type))
        return;
    if (type == vptLoad)
        OpenFile();
    else if (type == vptSave)
        SaveFile();
    else
        TFDBChild::ExecutePresent(type);
}

void TFDBCSQDBExecute::OpenFile()
{
    QString name = FQuery.Definition.Properties.ExternalFileName;
    if (!ChooseQuerySetFile(name))
        return;
    TSqdbExecutorPresenter::CheckMayRun(name);
    TSQD().LoadFromFile(name); // what cannot be read leaves this one in sight
    FNextFile = name;
    CloseWith(mrOk);
}

void TFDBCSQDBExecute::SaveFile()
{
    const QFileInfo file(FQuery.Definition.Properties.ExternalFileName);
    QString name = file.path() + '/' + file.completeBaseName() + ".SQD";
    if (DBScreenApp->SaveFileDialog(name, "SQD", "Pliki zestawów SQD|*.SQD"))
        FQuery.SaveToFile(name);
}

bool ChooseQuerySetFile(QString &fileName)
{
    return DBScreenApp->OpenFileDialog(fileName, "SQD",
                                       "Pliki zestawów (SQD i SQB)|*.SQD;*.SQB|Pliki zestawów SQD|*.SQD|"
                                       "Pliki zestawów SQB|*.SQB|Wszystkie pliki|*.*");
}

void ExecuteQuerySetWindow(const QString &fileName, bool mayOpenOthers)
{
    for (QString next = fileName; !next.isEmpty();) {
        TSqdbExecutorPresenter query(next);
        TFDBCSQDBExecute window(query, mayOpenOthers);
        ShowDBChildModal(window, TFDBChild::dmClose);
        next = window.NextFile();
    }
}
