#pragma once

#include "crm/events/C_CommisionRegisters.h"
#include "crm/frames/C_EventRow.h"
#include "framework/data/TLocalFilterPersist.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/JPlaces.h"
#include "platform/data/TDataSource.h"

class QTabBar;
class QTabWidget;
struct TKindBrowser;

/// What one register of events has that others have not.
struct TRegisterLook
{
    QString Views = "Oglądasz zdarzenia ...";
    QString Mine = "Moje zdarzenia";
    QString List = "Lista";  // beside other presentations
    bool Subordinate = true; // tasks and other events below the current one
    bool Types = false;      // letters of the office and complaints can be shown alone
    bool Complaints = false; // leads to the document of a complaint
};

/// Base of the registers of events: a list of those that the user is linked to, by what he has to do with them, by
/// status and by kind, with everything that can be done with one. A register adds its kinds by its list.
class TFDBCCommisions : public TFDBChild, public IPlacesActor
{
    Q_OBJECT
public:
    TFDBCCommisions(const QString &name, int sysId, TShlComsPersist &list, const TRegisterLook &look = {});
    ~TFDBCCommisions() override;

    /// Which events are shown, of those in the register.
    void ApplyView(const TCommisionView &view);
    const TCommisionView &View() const { return FView; }
    void Notify(const QString &message, const QVariant &event, const QVariant &place) override;

protected:
    TShlComsPersist &List() const { return FList; }
    /// Beside the list's drawers and views.
    void AddToStrip(QWidget *widget);
    /// Shows the same events in another way, on a page behind the list. Commands and details are about the current
    /// event of the rows given, which are the list's own without any.
    void AddPresentation(const QString &caption, QWidget *page, TShlComsPersist *rows = nullptr);
    /// 0 is the list.
    int Presentation() const;
    /// The rows of the page in front.
    TShlComsPersist &PageRows() const;
    /// The rows whose current event commands are about.
    virtual TShlComsPersist &Current() const { return PageRows(); }
    /// Another page is in front now.
    virtual void PresentationChanged() {}

    void DoNew() override;
    void DoEdit() override;
    /// Companies know more about the customer than about what he wants.
    QString ExternalInfoKey() const override;

    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;
    void LoadStoredProps() override;
    void SaveStoredProps() override;

private:
    void BuildStrip();
    void AddDrawers(QMenu &menu);
    void AddTypes(QMenu &menu);
    void TurnPage();
    TEventRow CurrentEvent() const;
    void AddDetails();
    void AddEventCommands();
    void AddStatusCommands();
    void AddSpecialCommands();
    void ShowView();
    void ShowKind(const TKindBrowser &kind);
    void ArrangeColumns();
    void FormatSums();
    void ShowSums();
    void OpenComplaint();
    void SendSerialMail();
    void Receive(const TDropped &dropped);
    void ReceiveText(const QString &text);

    TShlComsPersist &FList;
    const TRegisterLook FLook;
    TCommisionView FView{.Role = TCommisionView::Performer};
    int FSumFormat = 0; // of TDCRM2::SumFormats
    QTabBar *const FDrawers;
    QWidget *const FStrip;
    QTabWidget *const FPages;
    QList<TShlComsPersist *> FPageRows;
    TDataSource FCurrentRows;
    QList<QAction *> FViewActions, FTypeActions;
    TLocalFilterPersist FKind;
    TEventReader *FReader;
};
