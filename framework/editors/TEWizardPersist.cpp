#include "TEWizardPersist.h"

#include "TFRGetValue.h"
#include "framework/forms/TParentAppForm.h"
#include "platform/data/TSQLConnection.h"
#include "platform/forms/Mnemonics.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TypedWork.h"
#include "platform/forms/WindowSize.h"

struct TEWizardPersist::TStep
{
    TWizardPage Page;
    TFormView *View = nullptr;
    TFRGetValue *Questions = nullptr;

    bool IsEnabled() const { return !Page.Enabled || Page.Enabled(); }
};

TEWizardPersist::TEWizardPersist(const QString &name, const QString &caption)
    : QDialog(WindowInUse()), FRoute(new QListWidget), FTitle(new QLabel), FSubTitle(new QLabel),
      FPages(new QStackedWidget)
{
    setObjectName(name);
    setWindowTitle(caption.trimmed()); // behind a space the program's name follows without a dash
    const int line = fontMetrics().height();

    // What was done and what is still to come; one moves by the buttons.
    FRoute->setFocusPolicy(Qt::NoFocus);
    FRoute->setSelectionMode(QAbstractItemView::NoSelection);
    FRoute->setFrameShape(QFrame::NoFrame);
    FRoute->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    QFont large = font();
    large.setPointSizeF(large.pointSizeF() * 1.25);
    large.setBold(true);
    FTitle->setFont(large);

    auto *const middle = new QVBoxLayout;
    middle->addWidget(FTitle);
    middle->addWidget(FSubTitle);
    middle->addWidget(FPages, 1);
    middle->setSpacing(line / 2);
    auto *const row = new QHBoxLayout;
    row->addWidget(FRoute);
    row->addLayout(middle, 1);
    row->setSpacing(line);
    FButtons = new QHBoxLayout;
    FButtons->setSpacing(line / 2);
    FButtons->addStretch();
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(line, line, line, line);
    column->setSpacing(line);
    column->addLayout(row, 1);
    column->addLayout(FButtons);

    FFirst = AddButton("Na &Początek", [this] { GoToPage(Neighbour(-1, 1)); });
    FLast = AddButton("Na &Koniec", [this] {
        for (int before = -1; before != CurrentPage() && LeadsOn();) {
            before = CurrentPage();
            GoNext();
        }
    });
    FBack = AddButton("< &Wróć", [this] { GoToPage(Neighbour(CurrentPage(), -1)); });
    FNext = AddButton("&Następny >", [this] { GoNext(); });
    FFinish = AddButton("&Zakończ", [this] { Finish(); });
    FCancel = AddButton("Anuluj", [this] { reject(); });
    // From the last field Tab leads on, and not to the start.
    for (QPushButton *const other : {FBack, FLast, FFirst})
        setTabOrder(FCancel, other);
    new QShortcut(QKeySequence("Ctrl+F10"), this, [this] { Onward()->click(); });
}

TEWizardPersist::~TEWizardPersist() = default;

QPushButton *TEWizardPersist::AddButton(const QString &caption, const std::function<void()> &action)
{
    auto *const button = new QPushButton(caption);
    LetEnterPress(button);
    button->setProperty(Signs::Answers, true);
    connect(button, &QPushButton::clicked, this, [action] { TApplication::Safely(action); });
    FButtons->addWidget(button);
    return button;
}

// Steps

namespace {

/// Tables give way before the page needs a scroll bar, also beside a text that wraps.
class TWizardPageView : public TFormView
{
public:
    using TFormView::TFormView;
    int heightForWidth(int width) const override { return layout() ? layout()->totalMinimumHeightForWidth(width) : -1; }
};

} // namespace

void TEWizardPersist::AddPage(const TWizardPage &page)
{
    auto step = std::make_unique<TStep>();
    step->Page = page;
    step->View = new TWizardPageView(page.Form, nullptr, page.Source);
    connect(step->View, &TFormView::Changed, this, &TEWizardPersist::UpdateButtons);
    step->View->EnterMovesOn = true;
    connect(step->View, &TFormView::Finished, this, &TEWizardPersist::LeaveByEnter);
    auto *const area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(step->View);
    area->setSizeAdjustPolicy(QAbstractScrollArea::AdjustToContents);
    FPages->addWidget(area);
    FRoute->addItem(page.Title);
    // As wide as its longest title in bold, whichever steps apply: the pages stay where they are.
    QFont bold = FRoute->font();
    bold.setBold(true);
    const QFontMetrics metrics(bold);
    FRoute->setFixedWidth(qMax(FRoute->minimumWidth(), metrics.horizontalAdvance(page.Title) + metrics.height()));
    FSteps.push_back(std::move(step));
}

void TEWizardPersist::BuildValuePages()
{
    BuildValuePages(0, INT_MAX);
}

void TEWizardPersist::BuildValuePages(int first, int count)
{
    int page = -1;
    for (const auto &item : Answers) {
        if (item->VarEditItemType != eitPage || ++page < first || page - first >= count)
            continue;
        auto *const questions = new TFRGetValue;
        questions->setObjectName("FRGetValue" + QString::number(FSteps.size()));
        questions->SetValues(Answers, item->PageName());
        AddPage({.Title = item->VarLabel.isEmpty() ? item->PageName() : item->VarLabel,
                 .Form = Form{Control(questions)},
                 .Next = [this, questions] { return questions->WriteBack(Answers); }});
    }
}

void TEWizardPersist::SetFinishCaption(const QString &caption)
{
    FFinish->setText(caption);
}

int TEWizardPersist::CurrentPage() const
{
    return FPages->currentIndex();
}

/// Without doing anything that a later step couldn't undo.
bool TEWizardPersist::LeadsOn() const
{
    return !FSteps[CurrentPage()]->Page.Works && Neighbour(CurrentPage(), 1) >= 0;
}

/// The next step that applies, or -1.
int TEWizardPersist::Neighbour(int page, int direction) const
{
    for (page += direction; page >= 0 && page < int(FSteps.size()); page += direction)
        if (FSteps[page]->IsEnabled())
            return page;
    return -1;
}

void TEWizardPersist::GoToPage(int page)
{
    if (page < 0)
        return;
    const bool came = !FTitle->text().isEmpty() && page != CurrentPage();
    FPages->setCurrentIndex(page);
    TApplication::ContentsChanged(); // the second press of a double click is for none of the new page's buttons
    const TStep &step = *FSteps[page];
    FTitle->setText(step.Page.Title);
    FSubTitle->setText(step.Page.SubTitle);
    FSubTitle->setVisible(!step.Page.SubTitle.isEmpty());
    if (step.Page.Enter)
        step.Page.Enter();
    step.View->Refresh();
    step.View->HoldTyping(false); // he may have been refused there before
    const bool asks = step.View->FocusFirst();
    ActivePageShown(page);
    UpdateButtons();
    // The page that tells what was done: nobody can cancel that.
    FCancel->setHidden(came && Neighbour(page, -1) < 0 && Neighbour(page, 1) < 0);
    if (!asks)
        Onward()->setFocus(); // Enter goes on
}

bool TEWizardPersist::Leave()
{
    const TStep &step = *FSteps[CurrentPage()];
    if (!step.View->TakeOver() || !EndSearches(*step.View))
        return false;
    ShowAllRowsIn(*this);
    return !step.Page.Next || Accepts(step.Page.Next);
}

/// What is refused leads back to its field, on whichever step that stands.
bool TEWizardPersist::Accepts(const std::function<bool()> &work)
{
    const auto view = [this] { return FSteps[CurrentPage()]->View; };
    const auto asks = [](const EError &refusal, const TStep &step) {
        return !refusal.Rows && step.IsEnabled() && step.View->ControlOf(refusal.Field);
    };
    view()->HoldTyping(true);
    try {
        if (!work())
            return false;
    } catch (const EError &refusal) {
        const auto before = std::ranges::find_if(FSteps, [&](const auto &step) { return asks(refusal, *step); });
        if (before != FSteps.end() && !asks(refusal, *FSteps[CurrentPage()]))
            GoToPage(int(before - FSteps.begin()));
        view()->LeadTo(refusal);
        throw;
    }
    view()->HoldTyping(false);
    return true;
}

void TEWizardPersist::GoNext()
{
    if (!Leave())
        return;
    // What was answered here may have made this step the last.
    const int next = Neighbour(CurrentPage(), 1);
    next < 0 ? UpdateButtons() : GoToPage(next);
}

QPushButton *TEWizardPersist::Onward() const
{
    return FNext->isHidden() ? FFinish : FNext;
}

/// Whoever has typed the last figure of a table presses Enter once more.
void TEWizardPersist::LeaveByEnter()
{
    QPushButton *const button = Onward();
    const auto *const table = qobject_cast<const TDBGridMT *>(focusWidget());
    const bool isTyped = table && table->editTriggers() && table->currentIndex().flags().testFlag(Qt::ItemIsEditable);
    isTyped ? button->setFocus() : button->click();
}

void TEWizardPersist::UpdateButtons()
{
    const int page = CurrentPage();
    const bool first = Neighbour(page, -1) < 0, last = Neighbour(page, 1) < 0;
    const int steps =
        int(std::count_if(FSteps.begin(), FSteps.end(), [](const auto &step) { return step->IsEnabled(); }));
    FBack->setVisible(!first);
    FNext->setVisible(!last);
    FFinish->setVisible(last);
    // Far ways deserve short cuts.
    FFirst->setVisible(steps > 3 && !first);
    FLast->setVisible(steps > 3 && LeadsOn());
    (last ? FFinish : FNext)->setDefault(true);
    FRoute->setVisible(steps > 1);
    for (int i = 0; i < FRoute->count(); ++i) {
        QListWidgetItem *const item = FRoute->item(i);
        QFont font = FRoute->font();
        font.setBold(i == page);
        item->setFont(font);
        item->setHidden(!FSteps[i]->IsEnabled());
    }
}

// The whole way

bool TEWizardPersist::Execute()
{
    bool done = BeforeExecute();
    if (done && Modal)
        TSaveScope::CheckMayAsk(windowTitle());
    if (done)
        done = Modal ? exec() == Accepted : ApplyResult();
    if (!done)
        CancelResult();
    return done;
}

void TEWizardPersist::Finish()
{
    if (FApplying || !Leave())
        return;
    FApplying = true;
    const auto after = qScopeGuard([this] { FApplying = false; });
    if (!Accepts([this] { return ApplyResult(); }))
        return;
    StoreWindowSize(this);
    accept();
}

void TEWizardPersist::reject()
{
    if (FApplying)
        return;
    if (FCancel->isVisible() && HoldsWork(*this, true)) {
        const TModalResult answer = AskToKeepWork();
        if (answer == mrYes)
            Onward()->click(); // to the step that saves it
        if (answer == mrCancel)
            SelectText(focusWidget()); // Escape was meant for a slip there
        if (answer != mrNo)
            return;
    }
    StoreWindowSize(this);
    QDialog::reject();
}

void TEWizardPersist::showEvent(QShowEvent *event)
{
    if (!event->spontaneous()) {
        TParentAppForm::OfferEverywhere(*this);
        GoToPage(Neighbour(-1, 1));
        AssignMnemonics(this);
        // Room for the largest page, as far as the screen has it.
        QSize largest;
        for (const auto &step : FSteps)
            largest = largest.expandedTo(step->View->minimumSizeHint());
        const QSize around = minimumSizeHint() - FPages->minimumSizeHint();
        adjustSize();
        const QSize needed = size().expandedTo(largest + around).boundedTo(LargestSize(this));
        resize(needed);
        RestoreWindowSize(this);
        resize(size().expandedTo(needed)); // it may have had fewer steps then
    }
    QDialog::showEvent(event);
}
