#include "TEFilters.h"

#include "TFRFilters.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/TEOkCancelDlg.h"

namespace {

class TEFilters : public TEOkCancelDlg
{
public:
    explicit TEFilters(TFilterConteners &filters)
        : TEOkCancelDlg({}), FFrame(new TFRFilters), FFilters(filters), FBefore(filters.Filters)
    {
        setObjectName(QStringLiteral("TEFilters"));
        SetForm(Form{Control(FFrame)});
        connect(FFrame, &TFRFilters::AfterLoad, this, [this] { setWindowTitle(FFrame->GetCaption()); });
        connect(FFrame, &TFRFilters::Saved, this, [this] { FBefore = FFilters.Filters; });
        FFrame->SetContainer(&filters);
        FFrame->FocusList();
    }

protected:
    bool CanAccept() override { return FFrame->TakeOver(); }
    bool ApplyResult() override
    {
        FFrame->ApplyToContainer();
        return true;
    }
    /// Profiles may have been tried on meanwhile. What was saved stays.
    void CancelResult() override { FFilters.Filters.TakeState(FBefore); }

private:
    TFRFilters *const FFrame;
    TFilterConteners &FFilters;
    TFilterCollection FBefore;
};

/// For filters with questions of their own, which have steps before and after the conditions.
class TEFiltersWizard : public TEWizardPersist
{
public:
    explicit TEFiltersWizard(TFilterConteners &filters)
        : TEWizardPersist(QStringLiteral("TEFiltersWizard"), QStringLiteral("Selekcja danych (filtracja) ...")),
          FFilters(filters), FBefore(filters.Filters)
    {
        SetFinishCaption(QStringLiteral("&OK"));
        SetAnswers(filters.ExtraValues);
        const int before = qMax(0, filters.EditorPagePosition);
        BuildValuePages(0, before);
        if (filters.Filters.CountVisible() > 0)
            AddConditions();
        BuildValuePages(before, INT_MAX);
    }

protected:
    bool ApplyResult() override
    {
        if (FFrame)
            FFrame->ApplyToContainer();
        FFilters.ExtraValues = Answers;
        return true;
    }
    void CancelResult() override { FFilters.Filters.TakeState(FBefore); }
    void ActivePageShown(int) override
    {
        if (FFrame && FFrame->isVisibleTo(this))
            FFrame->FocusList();
    }

private:
    void AddConditions()
    {
        FFrame = new TFRFilters;
        connect(FFrame, &TFRFilters::Saved, this, [this] { FBefore = FFilters.Filters; });
        FFrame->SetContainer(&FFilters);
        AddPage({.Title = QStringLiteral("Filtr"), .Form = Form{Control(FFrame)}, .Next = [this] {
                     return FFrame->TakeOver();
                 }});
    }

    TFRFilters *FFrame = nullptr;
    TFilterConteners &FFilters;
    TFilterCollection FBefore;
};

} // namespace

bool TCustomFiltersEditor::Edit(TFilterConteners &filters)
{
    Q_EMIT filters.BeforeEditor();
    if (filters.ExtraValues.Count() > 0)
        return TEFiltersWizard(filters).Execute();
    return filters.Filters.CountVisible() == 0 || TEFilters(filters).Execute();
}
