#pragma once

#include "C_SalesStatement.h"
#include "framework/forms/StandardActions.h"
#include "framework/forms/TPopupPresenterItems.h"
#include "platform/forms/TFormDialog.h"

class TFRGridView;
class TSeriesChart;

/// One page of an analysis centre: the rows of a statement, with a tab for each of its views, and a chart below them
/// when asked for. It reads what somebody looks at.
class TSalesPage : public QWidget
{
    Q_OBJECT
public:
    TSalesPage(const TSalesSubject &subject, const QString &caption, TSalesFigures figures,
               const QList<TSalesView> &views, bool hasChart = false);
    ~TSalesPage() override;

    /// The subject has changed: what is shown is read again before somebody looks at it.
    void Forget() { FStale = true; }
    void Read();
    TFRGridView *List() const { return FList; }

protected:
    void showEvent(QShowEvent *event) override;

private:
    const QString FCaption;
    const QList<TSalesView> FViews;
    TShlSalesStatement FRows;
    QTabBar *const FTabs;
    TFRGridView *const FList;
    TSeriesChart *FChart = nullptr;
    bool FStale = true;
};

/// Base of the analysis centres: pages about one contractor or goods item, in a year that the user chooses. Print,
/// preview and refresh are about the page in front.
class TFADPersistSimple : public TFormDialog, public IMainViewer
{
    Q_OBJECT
public:
    ~TFADPersistSimple() override;
    IDBGUIViewer *MainViewer() override;

protected:
    TFADPersistSimple(const QString &name, const QString &caption, const TSalesSubject &subject);

    void ShowPages(const Pages &pages, const TFormElement &choices = Row{});
    TFormElement PeriodChoice();
    TFormElement StatementPage(const QString &caption, TSalesFigures figures, const QList<TSalesView> &views,
                               bool hasChart = false);
    /// The views of the page that sums all by periods.
    static QList<TSalesView> SalesByPeriod();
    /// The user has chosen another year or role.
    void SubjectChanged();

    // Commands of a page that shows no statement
    virtual bool CanPrintOther() const { return false; }
    virtual void PrintOther(TPrintKind) {}

    TSalesSubject FSubject;

private:
    QWidget *Tools();
    TSalesPage *PageInFront() const;

    QList<TSalesPage *> FPages;
};
