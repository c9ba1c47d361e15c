#include "E_CrmTimeSheet.h"

#include <QPlainTextEdit>

#include "FR_StartEndDuration.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/EError.h"
#include "platform/forms/TFormValue.h"

namespace {

class TECrmTimeSheet : public TEOkCancelDlg
{
public:
    TECrmTimeSheet(const QString &topic, QVariantMap &entry) : TEOkCancelDlg("Czas pracy")
    {
        const auto isGiven = [](const QVariant &hours) {
            if (hours.value<TDecimal>().IsZero())
                throw EError("Podaj, ile trwała praca. Za dużo wpisane godziny odejmuje wpis z minusem.");
            if (hours.value<TDecimal>().Abs() > 24)
                throw EError("To godziny, a dzień ma ich 24. Minuty wpisz tak: „45 min.”.");
        };
        SetForm(Form{Text(topic).Heading(),
                     Row{HoursField("Time_Sheet", "Szac. czas zdarz.").Required().Check(isGiven),
                         Field("WorkDate", "Dzień pracy:").As(ekDate).Required()},
                     Field("jest", "Komentarz:").Lines(5).Width(60).Wide()},
                ValuesOf(entry));
        findChild<QPlainTextEdit *>()->selectAll(); // what is typed replaces it
    }
};

} // namespace

bool ExecuteCrmTimeSheet(const QString &topic, TTimeSheetEntry &entry)
{
    QVariantMap values{
        {"jest", entry.Comment}, {"Time_Sheet", QVariant::fromValue(entry.Hours)}, {"WorkDate", entry.WorkDate}};
    if (!TECrmTimeSheet(topic, values).Execute())
        return false;
    entry = {values["jest"].toString().replace(u'\'', u'"'), values["Time_Sheet"].value<TDecimal>(),
             values["WorkDate"].toDateTime()};
    return true;
}
