#include "TRCallPresentRep.h"

#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"

TModule<TRCallPresentRep> RCallPresentRep;

void TRCallPresentRep::PresentList(const QString &scenario, TPersistentDataSetBrowseShell *shell, TPrintKind kind)
{
    PresentShell(scenario, shell, {}, {}, {}, TPresentMode(PrintKindToReportMode(kind)));
}

bool TRCallPresentRep::OpenPresentData()
{
    if (SourceShell)
        AddReportData("frxCALLSHELL", SourceShell->GetDataSet());
    for (int number = 1; number <= 10 && !Collector.Items.empty(); ++number) {
        const QString statement = Collector.Items.front().Params["CALL" + QString::number(number)];
        if (!statement.isEmpty())
            OpenReportData("frxCALLCDS" + QString::number(number), SectionStatement(statement));
    }
    return true;
}

/// How the list that is printed was sorted and filtered.
void TRCallPresentRep::GetVariable(const QString &name, QVariant &value)
{
    if (name == "V_Filtr")
        value = SourceShell && SourceShell->HasRecords()
                    ? ConcatWithSeparator(SourceShell->GetSortCaption(), SourceShell->GetFilterCaption(), "\n")
                    : QString();
    TRPresentRepPersist::GetVariable(name, value);
}
