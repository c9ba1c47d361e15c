#pragma once

#include "C_CRMHome.h"
#include "crm/calendar/C_Terminy.h"
#include "framework/forms/TFChild.h"

class QLineEdit;
class TFRCRMSearch;
class TFRDoubleCalendar;
class TFRGridView;

/// The page on which the day begins: the user's tasks, what is late, and the terms of a day he picks. A phrase typed
/// above leads to the events that hold it.
class TFCRMHome : public TFChild, public IMainViewer
{
    Q_OBJECT
public:
    TFCRMHome();

    IDBGUIViewer *MainViewer() override;

protected:
    void InitView() override;
    void FocusView() override;
    void DoEdit() override;

private:
    QWidget *BuildHead();
    QWidget *BuildFigures();
    QWidget *BuildTasks();
    QWidget *BuildTerms();
    QWidget *BuildManager();
    void AddCommands();
    TFRGridView *MakeList(const QString &storedId, TClientDataSetBrowseShell &events, const QString &emptyText);

    void ShowDay();
    void ReadTasks();
    void ReadTerms();
    void ShowTermCounts();
    void ShowFigures();
    void SetTaskView(TTaskView view);

    /// The list that the commands are about: the one that has, or had last, the focus.
    TFRGridView *CurrentList() const;
    QString CurrentEvent() const;
    void OpenCurrent();
    void GoToCurrent();

    void ShowSearch();
    void ShowHome();

    TShellTaskToday FTasks;
    TShellTerminy FTerms;
    QStackedWidget *FPages;
    QLabel *FDate, *FDay;
    QWidget *FSearchBox;
    QLineEdit *FPhrase;
    TFRCRMSearch *FSearch = nullptr;
    QToolButton *FTaskView;
    QLabel *FTermsTitle;
    TFRGridView *FTaskList, *FTermList;
    TFRDoubleCalendar *FCalendar;
    enum TFigure { fgToDo, fgOverdue, fgToday, fgChosenDay, FigureCount };
    QLabel *FFigures[FigureCount], *FFigureNames[FigureCount];
    QHash<QDate, int> FTermCounts;
};
