#include "E_CrmTimeSheet.h"

#include "FR_StartEndDuration.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/EError.h"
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
    }
};

} // namespace

std::optional<TTimeSheetEntry> ExecuteCrmTimeSheet()
{
    QVariantMap entry{{"jest", "?"},
                      {"Time_Sheet", QVariant::fromValue(TDecimal::FromUnits(5, 1))},
                      {"WorkDate", QDateTime::currentDateTime()}};
    if (!TECrmTimeSheet(entry).Execute())
        return {};
    return TTimeSheetEntry{entry["jest"].toString().replace(u'\'', u'"'), entry["Time_Sheet"].value<TDecimal>(),
                           entry["WorkDate"].toDateTime()};
}
