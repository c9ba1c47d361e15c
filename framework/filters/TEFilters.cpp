#include "TEFilters.h"

#include "TFRFilters.h"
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
    /// Profiles may have been tried on meanwhile.
    void CancelResult() override { FFilters.Filters.TakeState(FBefore); }

private:
    TFRFilters *const FFrame;
    TFilterConteners &FFilters;
    const TFilterCollection FBefore;
};

} // namespace

bool TCustomFiltersEditor::Edit(TFilterConteners &filters)
{
    Q_EMIT filters.BeforeEditor();
    return filters.Filters.CountVisible() == 0 || TEFilters(filters).Execute();
}
