#include "TEFilters.h"

#include "TFRFilters.h"
#include "framework/forms/TEOkCancelDlg.h"

namespace {

class TEFilters : public TEOkCancelDlg
{
public:
    explicit TEFilters(TFilterConteners &filters, const TFilterProfileTexts &texts = {})
        : TEOkCancelDlg({}), FFrame(new TFRFilters(texts)), FFilters(filters), FBefore(filters.Filters)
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

} // namespace

static bool Show(TFilterConteners &filters, const TFilterProfileTexts &texts = {})
{
    Q_EMIT filters.BeforeEditor();
    return filters.Filters.CountVisible() == 0 || TEFilters(filters, texts).Execute();
}

bool TCustomFiltersEditor::Edit(TFilterConteners &filters)
{
    return Show(filters);
}

bool ShowFilterWindow(TFilterConteners &filters)
{
    return Show(filters, {QStringLiteral("Zachowaj filtr"), QStringLiteral("Zachowaj jako wzorzec..."),
                          QStringLiteral("Pobierz filtry ze wzorca")});
}
