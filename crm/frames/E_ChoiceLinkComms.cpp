#include "E_ChoiceLinkComms.h"

#include "C_ChoiceLinkComms.h"
#include "framework/data/RowKeys.h"
#include "framework/forms/EDateRange.h"
#include "framework/forms/StandardActions.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/forms/TFormView.h"

namespace {

/// What to look for stands above what was found, so a search is refined without turning a page.
class TEChoiceLinkComms : public TEOkCancelDlg, public IMainViewer
{
public:
    explicit TEChoiceLinkComms(TShellChoiceLinkComms &events);
    IDBGUIViewer *MainViewer() override { return FFound; }

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool CanAccept() override;

private:
    void ChooseDates();
    void Search();
    QString Outcome() const;

    TShellChoiceLinkComms &FEvents;
    TFGridList *const FFound = new TFGridList;
};

TEChoiceLinkComms::TEChoiceLinkComms(TShellChoiceLinkComms &events)
    : TEOkCancelDlg("Szukanie zdarzeń..."), FEvents(events)
{
    setObjectName("EChoiceLinkComms");
    FFound->SetShell(&events);
    FFound->SetCheckMarks(true);
    FFound->GL()->SetInactiveText("Podaj, czego szukasz, i naciśnij F9.");
    FFound->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setMinimumSize(fontMetrics().averageCharWidth() * 160, fontMetrics().lineSpacing() * 30);

    const auto byDate = [&events] { return events.ByDate; };
    TFormElement contractor = Input(events.Contractor, "Kontrahent:").As(ekLookup).Width(30);
    contractor.P.List = Lookups::Contractors();
    SetForm(Form{Input(events.Words, "Słowa:").Wide(), Row{contractor, Input(events.Number, "ID:").Width(8)},
                 Row{Input(events.From, "Data od:").Required().Enabled(byDate),
                     Input(events.To, "do:").Required().Enabled(byDate), Input(events.ByDate, "Aktywny filtr?"),
                     Button("Ustaw zakres dat", [this] { ChooseDates(); })},
                 Group{"Zdarzenia", Text([this] { return Outcome(); }), Control(FFound)}});
    View()->EnterMovesOn = false; // it searches

    AddSideButton(
        "Szukaj...", [this] { Search(); }, "edit-find")
        ->setShortcut(Qt::Key_F9);
    AddSideButton("&Nowe wyszukiwanie", [this] { View()->FocusFirst(); });
    new TActionCore(this, {.Key = "Alt+Backspace", .Execute = [this] { View()->FocusFirst(); }});
    StandardAction(this, gtEditorProperties);
}

/// Among the conditions Enter searches; in the list it ends the dialog.
void TEChoiceLinkComms::keyPressEvent(QKeyEvent *event)
{
    if (IsPlainEnter(*event) && !FFound->IsFocused())
        Search();
    else
        TEOkCancelDlg::keyPressEvent(event);
}

/// Whoever stands on the event that he was looking for may not think of ticking it.
bool TEChoiceLinkComms::CanAccept()
{
    if (FEvents.HasRecords() && FEvents.CheckedRows().isEmpty()) {
        if (!DBScreenApp->AskYesNo("Nie zaznaczono żadnego zdarzenia. Czy dodać podświetlone?\n\n" +
                                   FFound->RowName(FEvents.GetDataSet()->RecNo() - 1)))
            return false;
        FEvents.CheckCurrent();
    }
    return TEOkCancelDlg::CanAccept();
}

void TEChoiceLinkComms::ChooseDates()
{
    int kind = 0;
    if (EDateRangeExecute(windowTitle(), kind, FEvents.From, FEvents.To))
        FEvents.ByDate = true;
    View()->Refresh();
}

void TEChoiceLinkComms::Search()
{
    if (!View()->TakeOver())
        return;
    FEvents.Reopen();
    View()->Refresh();
    if (FEvents.HasRecords())
        FFound->GL()->setFocus();
}

QString TEChoiceLinkComms::Outcome() const
{
    if (FEvents.HasRecords())
        return QString("Wynik szukania - znaleziono pozycji:  %1").arg(FEvents.GetDataSet()->RecordCount());
    return FEvents.IsActive() ? "Wynik szukania: Nie znaleziono zdarzeń o podanych atrybutach." : "Wynik szukania:";
}

} // namespace

bool ExecuteChoiceLinkComms(const QString &excluded, const std::set<int> &kinds, QStringList &keys)
{
    TShellChoiceLinkComms events(excluded, kinds);
    if (!TEChoiceLinkComms(events).Execute())
        return false;
    keys = QVariant(CheckedKeysOf(events)).toStringList();
    return true;
}
