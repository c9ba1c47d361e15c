#include "F_ADPersistSimple.h"

#include <QTabBar>

#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "platform/forms/TApplication.h"
#include "reports/charts/TSeriesChart.h"

// A page

TSalesPage::TSalesPage(const TSalesSubject &subject, const QString &caption, TSalesFigures figures,
                       const QList<TSalesView> &views, bool hasChart)
    : FCaption(caption.trimmed()), FViews(views), FRows(subject, figures), FTabs(new QTabBar),
      FList(new TFRGridView("AD_" + FViews.first().Statement + QString::number(figures)))
{
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(FTabs, 0, Qt::AlignLeft);
    column->addWidget(FList, 2);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    FList->setMinimumHeight(fontMetrics().height() * 16);
    for (const TSalesView &view : FViews)
        FTabs->addTab(view.Caption);
    FTabs->setVisible(FViews.size() > 1);
    connect(FTabs, &QTabBar::currentChanged, this, [this] {
        FStale = true;
        if (isVisible())
            TApplication::Safely([this] { Read(); });
    });
    if (hasChart) {
        FChart = new TSeriesChart("Sprzedaż i zamówienia", "okres",
                                  {{.Field = "WartNetSprzed_Final", .Caption = "Sprzedaż netto", .AsBars = true},
                                   {.Field = "WartNetPierwotnaZM", .Caption = "Zamówienia netto"}});
        column->addWidget(FChart, 1);
    }
    FList->SetTitleVisible(true);
    FList->SetToolsVisible(true);
    FList->GL()->SetOption(dgExpandGroups, true);
    FList->OnLayoutChanged = [this] { FRows.ArrangeColumns(); };
    FList->SetShell(&FRows);
}

TSalesPage::~TSalesPage()
{
    FList->SetShell(nullptr);
}

void TSalesPage::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    TApplication::Safely([this] { Read(); });
}

void TSalesPage::Read()
{
    if (!FStale)
        return;
    const TSalesView &view = FViews[FTabs->currentIndex()];
    FRows.Show(view);
    FStale = false; // what could not be read is tried again
    FList->SetTitle(view.Caption.isEmpty() ? FCaption : FCaption + " - " + view.Caption);
    FList->GL()->SetGroups(view.Groups);
    FList->SetGroupByBox(view.GroupBox);
    if (FChart)
        FChart->Draw(*FRows.GetDataSet());
}

// The window

TFADPersistSimple::TFADPersistSimple(const QString &name, const QString &caption, const TSalesSubject &subject)
    : TFormDialog(caption), FSubject(subject)
{
    setObjectName(name);
    if (FSubject.Period == QDate::currentDate().year())
        FSubject.Period = 0;
}

/// Pages ask the window until they are gone.
TFADPersistSimple::~TFADPersistSimple()
{
    SetForm(Form{});
}

void TFADPersistSimple::ShowPages(const Pages &pages, const TFormElement &choices)
{
    SetForm(Form{Row{Control(Tools()), choices}, pages});
    AddButton("OK", mrOk);
    AddButton("Anuluj", mrCancel);
}

TFormElement TFADPersistSimple::PeriodChoice()
{
    constexpr int earlierYears = 20;
    const int thisYear = QDate::currentDate().year();
    TChoices periods{{0, "Aktualny rok"}, {-1, "Poprzedni i aktualny rok"}};
    for (int year = thisYear - 1; year >= thisYear - earlierYears; --year)
        periods += {year, QString("%1 r.").arg(year)};
    return Input(FSubject.Period, "Okres:").Choices(periods).OnChange([this] { SubjectChanged(); });
}

TFormElement TFADPersistSimple::StatementPage(const QString &caption, TSalesFigures figures,
                                              const QList<TSalesView> &views, bool hasChart)
{
    FPages += new TSalesPage(FSubject, caption, figures, views, hasChart);
    return Page(caption, Control(FPages.last()).Wide());
}

QList<TSalesView> TFADPersistSimple::SalesByPeriod()
{
    return {{"Tygodniowo", "select_sprzedaz_wg_tygodni", "datasprzed_Ty", {"datasprzed_Ms"}, true},
            {"Miesięcznie", "select_sprzedaz_wg_miesiecznie", "datasprzed_Ms", {"datasprzed_Kw"}, true},
            {"Kwartalnie", "select_sprzedaz_wg_kwartalnie", "datasprzed_Kw"},
            {"W dni tygodnia Pn,Wt,...", "select_sprzedaz_wg_dnityg", "datasprzed_DzienTy"}};
}

void TFADPersistSimple::SubjectChanged()
{
    for (TSalesPage *const page : std::as_const(FPages))
        page->Forget();
    if (TSalesPage *const page = PageInFront())
        page->Read();
}

TSalesPage *TFADPersistSimple::PageInFront() const
{
    const auto page =
        std::find_if(FPages.begin(), FPages.end(), [](const TSalesPage *one) { return one->isVisible(); });
    return page == FPages.end() ? nullptr : *page;
}

IDBGUIViewer *TFADPersistSimple::MainViewer()
{
    TSalesPage *const page = PageInFront();
    return page ? page->List() : nullptr;
}

QWidget *TFADPersistSimple::Tools()
{
    auto *const bar = new QToolBar;
    const auto print = [&](const char *text, const char *key, const char *icon, TPrintKind kind) {
        const auto execute = [this, kind] {
            if (TSalesPage *const page = PageInFront())
                page->List()->PrintDataSet(windowTitle() + " - " + page->List()->Title, kind);
            else
                PrintOther(kind);
        };
        const auto isEnabled = [this] {
            const TSalesPage *const page = PageInFront();
            return page ? page->List()->HasData() : CanPrintOther();
        };
        bar->addAction(new TActionCore(
            this,
            {.Caption = QString::fromUtf8(text), .Key = key, .Execute = execute, .Icon = icon, .Enabled = isEnabled}));
    };
    print("Drukuj ...", "Ctrl+P", "document-print", pkPrint);
    print("Podgląd wydruku", "Ctrl+Shift+P", "document-print-preview", pkPreview);
    bar->addAction(StandardAction(this, gtRefreshF5));
    return bar;
}
