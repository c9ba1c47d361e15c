#include <QLabel>

#include "C_TOP.h"
#include "E_TimesWizards.h"
#include "FR_WizardRows.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TApplication.h"

namespace {

class TEPrzeliczZlecenieWizard : public TEWizardPersist
{
public:
    TEPrzeliczZlecenieWizard();

protected:
    bool BeforeExecute() override;
    bool ApplyResult() override;

private:
    bool CheckCentres() const;

    TFRWizardRows *const FCentres;
    TDecimal FPercent;
    QString FNumber;
    QDateTime FDate = QDateTime::currentDateTime();
    const TSessionTables FSessionTables{"t_pr_all_tops_h_gniazda", "t_top_rescale_of"};
};

TEPrzeliczZlecenieWizard::TEPrzeliczZlecenieWizard()
    : TEWizardPersist("EPrzeliczZlecenieWizard", "Przeszacuj godziny technologiczne na zleceniu"),
      FCentres(
          new TFRWizardRows("EPrzeliczZlecenie_Gniazda", "GUID",
                            {Col("Symbol", "Symbol", 10), Col("Nazwa", "Nazwa", 34), Money("Godziny", "Godziny").Sum()},
                            TFRWizardRows::TickedRows))
{
    AddPage({.Title = "Wybierz gniazda",
             .SubTitle = "Wybierz gniazda do zwiększenia/zmniejszenia puli godzin",
             .Form = Form{Control(FCentres)},
             .Next = [this] { return CheckCentres(); }});
    const auto isInRange = [](const QVariant &percent) {
        if (percent.value<TDecimal>().Abs() > 500)
            throw EError("Podaj procent od -500 do 500.");
    };
    AddPage({"Ustaw procent zwiększenia puli godzin",
             "Watość dodatnia zwiększa pulę godzin. Wartość ujemna zmniejsza pule godzin.",
             Form{Input(FPercent, "Zmień o (%): ").Width(12).Check(isInRange),
                  Input(FNumber, "Nr zmiany:").Width(20).MaxLength(64),
                  Row{Input(FDate, "Data zmiany:").Width(20).Required()},
                  Text([this] {
                      return QString(FPercent >= 0 ? "Zwiększasz pulę godzin." : "Zmniejszasz pulę godzin.");
                  }).Heading()}});
}

bool TEPrzeliczZlecenieWizard::BeforeExecute()
{
    FCentres->Read("SELECT t.* FROM t_pr_all_tops_h_gniazda t ORDER BY t.Symbol");
    if (!FCentres->Rows.HasRecords())
        DBScreenApp->ShowError("Brak danych - nie zakończono opracowywać technologii lub są stworzone KRZ.");
    return FCentres->Rows.HasRecords();
}

bool TEPrzeliczZlecenieWizard::CheckCentres() const
{
    const bool some = !FCentres->TickedKeys().isEmpty();
    if (!some)
        DBScreenApp->ShowError("Brak wybranych gniazd.");
    return some;
}

bool TEPrzeliczZlecenieWizard::ApplyResult()
{
    if (FPercent.Rounded(4).IsZero())
        throw EError("Podaj procent inny niż zero.");
    SaveTechnology(
        {"UPDATE t_pr_all_tops_h_gniazda SET Checked = GUID IN (" + TSqlText::List(FCentres->TickedKeys()) + ")",
         TSqlText("CALL pr_TOP_EDIT_Tools('WIZ.Change.Godziny.dla.Apply', '', '', ?, ?, ?, ?, '', '')",
                  FPercent.Rounded(4), User->GetUserGUID(), FNumber, FDate.toString("yyyy-MM-dd hh:mm"))});
    return true;
}

} // namespace

bool ExecutePrzeliczZlecenieWizard(const QString &guid)
{
    const auto end = qScopeGuard([] {
        TApplication::Safely([] {
            SqlWork->ExecSQL("CALL pr_TOP_EDIT_Tools('WIZ.Change.Godziny.dla.End', '', '', '', '', '', '', '', '')");
        });
    });
    SqlWork->ExecSQL(
        {"CALL pr_TOP_EDIT_Tools('WIZ.Change.Godziny.dla.Init.TOB', '', ?, '', '', '', '', '', '')", guid});
    return TEPrzeliczZlecenieWizard().Execute();
}
