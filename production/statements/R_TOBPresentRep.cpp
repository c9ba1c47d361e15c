#include "R_TOBPresentRep.h"

#include "C_PrintTOB.h"
#include "StatementSheet.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/CompanySettings.h"
#include "platform/data/EError.h"
#include "platform/reports/TReport.h"

TModule<TRTOBPresentRep> RTOBPresentRep{ssModules};

const TShellPrintStatement &TRTOBPresentRep::StatementShell() const
{
    const auto *const shell = qobject_cast<TShellPrintStatement *>(SourceShell);
    if (!shell)
        throw EError("To zestawienie drukuje się z dokumentacji zlecenia.");
    return *shell;
}

bool TRTOBPresentRep::OpenPresentData()
{
    const TShellPrintStatement &shell = StatementShell();
    OpenReportData("frxDBUniversalOne", shell.CallFor(shell.Statement.Table));
    if (!shell.Statement.Summary.Code.isEmpty())
        OpenReportData("frxDBUniversalTwo", shell.CallFor(shell.Statement.Summary));
    TZlecTIP order;
    order.SetZlecGUID(shell.CaseGUID);
    const bool isOfOne = shell.Statement.Arguments.back() != saCondition && !shell.CaseGUID.isEmpty();
    FOrder = isOfOne ? order.GetCaption() : shell.Heading();
    ExternalShell.TableName = "crm_commisions";
    ExternalShell.KeyValue = shell.CaseGUID;
    return true;
}

QString TRTOBPresentRep::Title() const
{
    const TStatement &statement = StatementShell().Statement;
    return QString(Scenario == statement.VariantId ? statement.VariantCaption : statement.Caption)
        .remove(u'_')
        .trimmed();
}

void TRTOBPresentRep::GetVariable(const QString &name, QVariant &value)
{
    TRPresentRepPersist::GetVariable(name, value);
    if (name.compare(u"V_FIRMA", Qt::CaseInsensitive) == 0)
        value = CompanyShortName();
    else if (name == u"V_FilterInfo")
        value = SourceShell->GetFilters()->Filters.HasActive() ? SourceShell->GetFilterCaption().simplified() : "";
    else if (name == u"V_Zlecenie")
        value = FOrder;
    else if (name == u"V_Zestawienie")
        value = Title();
}

void TRTOBPresentRep::DoBeforePrepareReport(TFRCollectorItem &item, TReport &report)
{
    QFile sheet(item.FileName);
    if (!sheet.open(QIODevice::ReadOnly))
        throw EError("Nie można odczytać szablonu " + item.FileName);
    const QByteArray laidOut = LayOutStatement(sheet.readAll(), StatementShell().Statement, Scenario.endsWith(u"mtx"));
    if (!laidOut.isEmpty())
        report.LoadFromText(laidOut);
    report.Title = Title();
}
