#include "E_CrmTimeSheet.h"

#include "FR_StartEndDuration.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/EError.h"
#include "platform/forms/Mnemonics.h"
#include "platform/forms/TFormValue.h"

namespace {

class TECrmTimeSheet : public TEOkCancelDlg
{
public:
    explicit TECrmTimeSheet(QVariantMap &entry) : TEOkCancelDlg("Czas pracy")
    {
        const auto isPositive = [](const QVariant &hours) {
            if (hours.value<TDecimal>() <= 0)
                throw EError("Czas pracy musi być większy od zera.");
        };
        SetForm(Form{Row{HoursField("Time_Sheet", "Szac. czas zdarz.").Required().Check(isPositive),
                         Field("WorkDate", "Dzień pracy:").As(ekDate).Required()},
                     Field("jest", "Komentarz:").Lines(5).Width(60).Wide()},
                ValuesOf(entry));
        LetEnterLead(*this);
    }
};

} // namespace

bool ExecuteCrmTimeSheet(TTimeSheetEntry &entry)
{
    QVariantMap values{
        {"jest", entry.Comment}, {"Time_Sheet", QVariant::fromValue(entry.Hours)}, {"WorkDate", entry.WorkDate}};
    if (!TECrmTimeSheet(values).Execute())
        return false;
    entry = {values["jest"].toString().replace(u'\'', u'"'), values["Time_Sheet"].value<TDecimal>(),
             values["WorkDate"].toDateTime()};
    return true;
}
