#include "F_Analiza_GNIAZDA_Stan.h"

#include <QMenu>
#include <QPushButton>

#include "C_NadzorProd.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormDialog.h"

namespace {

class TFAnaliza_GNIAZDA_Stan : public TFormDialog
{
public:
    explicit TFAnaliza_GNIAZDA_Stan(TCentreAnalysis page);
    ~TFAnaliza_GNIAZDA_Stan() override;

protected:
    void showEvent(QShowEvent *event) override;

private:
    enum TGrouping { gpNone, gpOrder, gpDepartment };

    void AddCommands();
    TFRGridView &Grid() const { return FPage == caState ? *FState : *FPeriod; }
    TClientDataSetBrowseShell &Rows();
    void PageShown();
    void Group();
    void TellGrouping();
    void ShowView();
    void Print(TPrintKind kind);

    int FPage, FGrouping = gpNone;
    QString FView = "";
    TShell_GniazdaStan FStateRows;
    TShell_GniazdaOkres FPeriodRows;
    TFRGridView *const FState = new TFRGridView("cds_GniazdaStan");
    TFRGridView *const FPeriod = new TFRGridView("cds_GniazdaOkres");
};

const QStringList CentrePages{"Aktualny stan gniazd z kart realizacji", "Gniazda w okresie"};

TFAnaliza_GNIAZDA_Stan::TFAnaliza_GNIAZDA_Stan(TCentreAnalysis page) : TFormDialog("Analiza - Stan gniazd"), FPage(page)
{
    setObjectName("FAnaliza_GNIAZDA_Stan");
    FState->SetShell(&FStateRows);
    FPeriod->SetShell(&FPeriodRows);
    for (TFRGridView *const grid : {FState, FPeriod}) {
        grid->SetCheckMarks(false);
        grid->setMinimumSize(fontMetrics().averageCharWidth() * 130, fontMetrics().height() * 18);
        grid->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        grid->GL()->SetEmptyText("Żadne gniazdo nie ma takich kart");
        grid->GL()->SetInactiveText("Odśwież (F5), aby wybrać, co pokazać");
    }
    const TChoices groupings{{gpNone, "Nie grupuj"},
                             {gpOrder, "Grupuj po podzleceniach"},
                             {gpDepartment, "Grupuj po podzleceniach i wydziałach"}};
    const TChoices views{{"", "wszystko"}, {"G", "gniazdami"}, {"P", "zleceniami"}};
    SetForm(Form{Pages{
        Page{CentrePages[caState], Input(FGrouping, "Grupuj ...").Choices(groupings).OnChange([this] { Group(); }),
             Column{Control(FState)}},
        Page{CentrePages[caPeriod], Input(FView, "Pokazuj:").Choices(views).OnChange([this] { ShowView(); }),
             Column{Control(FPeriod)}}}
                     .Current(FPage)
                     .OnChange([this] { PageShown(); })});
    connect(FState->GL(), &TGridList::GroupsChanged, this, [this] { TellGrouping(); });
    AddCommands();
    AddButton("Zamknij", mrCancel);
}

TFAnaliza_GNIAZDA_Stan::~TFAnaliza_GNIAZDA_Stan()
{
    delete FState; // before the rows that they show
    delete FPeriod;
}

void TFAnaliza_GNIAZDA_Stan::AddCommands()
{
    auto *const refresh = new TActionCore(this, {"F5  Odśwież", "F5", {}, [this] { Rows().Reopen(true); }});
    AddSideButton(
        "F5  Odśwież", [refresh] { refresh->trigger(); }, "view-refresh");
    AddSideButton(
        "Wydruk bieżącego widoku", [this] { Print(pkPrint); }, "document-print");
    AddSideButton(
        "Podgląd bieżącego widoku", [this] { Print(pkPreview); }, "document-print-preview");
    AddSideButton(
        "&Eksportuj dane ...", [this] { Grid().ExecuteGUI(gtExport); }, "document-export")
        ->setToolTip("do pliku Excel-a");
}

TClientDataSetBrowseShell &TFAnaliza_GNIAZDA_Stan::Rows()
{
    return FPage == caState ? static_cast<TClientDataSetBrowseShell &>(FStateRows) : FPeriodRows;
}

void TFAnaliza_GNIAZDA_Stan::showEvent(QShowEvent *event)
{
    TFormDialog::showEvent(event);
    Later(this, [this] { PageShown(); });
}

/// Asks what to show, the first time.
void TFAnaliza_GNIAZDA_Stan::PageShown()
{
    if (!isVisible())
        return;
    Rows().OpenIfClosed(true);
    TellGrouping();
}

static const QList<QStringList> Groups{{}, {"NrPodZlec"}, {"WydzialStatusNrPodZlec"}};

void TFAnaliza_GNIAZDA_Stan::Group()
{
    FState->GL()->SetGroups(Groups.value(FGrouping));
}

/// The user's layout has groups, too, and so has the list's menu.
void TFAnaliza_GNIAZDA_Stan::TellGrouping()
{
    FGrouping = int(Groups.indexOf(FState->GL()->Model()->Groups()));
    View()->Refresh();
}

void TFAnaliza_GNIAZDA_Stan::ShowView()
{
    if (std::exchange(FPeriodRows.ViewCode, FView) != FView)
        FPeriodRows.Reopen();
}

void TFAnaliza_GNIAZDA_Stan::Print(TPrintKind kind)
{
    Grid().PrintDataSet(CentrePages[FPage], kind);
}

} // namespace

void ShowAnaliza_GNIAZDA(TCentreAnalysis page)
{
    TFAnaliza_GNIAZDA_Stan(page).exec();
}
