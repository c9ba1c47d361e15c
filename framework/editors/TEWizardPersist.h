#pragma once

#include "framework/filters/TEditVariants.h"
#include "framework/props/TStoredContainer.h"
#include "platform/forms/TFormDialog.h"

class QListWidget;
class QStackedWidget;

/// One step of a wizard.
struct TWizardPage
{
    QString Title, SubTitle;
    TFormElement Form = TFormElement(feColumn);
    /// What the form's named fields stand in, if there are any.
    TFormSource Source = {};
    /// Asked whenever the way on is looked for: a step that does not apply is passed over.
    std::function<bool()> Enabled = {};
    std::function<void()> Enter = {};
    /// Before the next step, and before the end; false stays here.
    std::function<bool()> Next = {};
    /// Next does what can't be taken back. Whoever goes to the end stops here, and sees what it will be.
    bool Works = false;
};

/// Base of all wizards: leads through steps, and does its work after the last. Enter leads from field to field and from
/// cell to cell, and then to the next step.
///
///     class TENowyPracownik : public TEWizardPersist
///     {
///         TENowyPracownik() : TEWizardPersist("ENowyPracownik", "Nowy pracownik...")
///         {
///             AddPage({"Osoba", "Kto zaczyna pracę", Form{Input(FName, "Nazwisko:").Required()}});
///             AddPage({"Stanowisko", "Co będzie robić", Form{Input(FPlace, "Stanowisko:")}});
///         }
///         bool ApplyResult() override { return DPersons->Employ(FName, FPlace); }
///     };
///     TENowyPracownik().Execute();
class TEWizardPersist : public QDialog
{
    Q_OBJECT
public:
    TEWizardPersist(const QString &name, const QString &caption);
    ~TEWizardPersist() override;

    /// True when the user went to the end and the work was done.
    bool Execute();
    /// Without showing it: BeforeExecute and ApplyResult alone.
    bool Modal = true;

    /// Questions described as typed values; each of their pages becomes a step. Read the answers afterwards.
    void SetAnswers(const TEditVariants &values) { Answers = values; }
    void BuildValuePages();
    /// Only so many of them, from that one on.
    void BuildValuePages(int first, int count);
    TEditVariants Answers;

protected:
    void AddPage(const TWizardPage &page);

    /// Prepares the steps; false does not begin at all.
    virtual bool BeforeExecute() { return true; }
    /// Does the work. False, or an error, leaves the wizard on its last step with everything that was entered.
    virtual bool ApplyResult() { return true; }
    /// Given up, or not begun.
    virtual void CancelResult() {}
    virtual void ActivePageShown(int /*page*/) {}

    void SetFinishCaption(const QString &caption);
    int CurrentPage() const;
    void GoToPage(int page);

    void reject() override;
    void showEvent(QShowEvent *event) override;

private:
    struct TStep;

    QPushButton *AddButton(const QString &caption, const std::function<void()> &action);
    int Neighbour(int page, int direction) const;
    bool LeadsOn() const;
    bool Leave();
    bool Accepts(const std::function<bool()> &work);
    void GoNext();
    QPushButton *Onward() const;
    void LeaveByEnter();
    void Finish();
    void UpdateButtons();

    std::vector<std::unique_ptr<TStep>> FSteps;
    QListWidget *FRoute;
    QLabel *FTitle, *FSubTitle;
    QStackedWidget *FPages;
    QHBoxLayout *FButtons;
    QPushButton *FFirst, *FBack, *FNext, *FLast, *FFinish, *FCancel;
    bool FApplying = false;
};
