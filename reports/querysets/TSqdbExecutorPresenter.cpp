#include "TSqdbExecutorPresenter.h"

#include "TESQBParamsExecute.h"
#include "framework/data/SqlScript.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TParams.h"
#include "platform/forms/TApplication.h"

TSqdbExecutorPresenter::TSqdbExecutorPresenter(const QString &fileName)
{
    Definition.LoadFromFile(fileName);
    Rows.FieldDefs = Definition.FieldDefsCollection;
    Rows.SetReadOnly(true);
    Shell.SetupShell(&Rows);
    Shell.SetReadOnly(true);
}

/// An empty one has the value that its query wants instead.
TParams TShellSQD::Bound() const
{
    TParams params;
    for (const auto &param : FDefinition.Params)
        params.Set(param->Name, param->ValueEditor());
    return params;
}

TSqlText TShellSQD::PrepareBaseSQL()
{
    TSQBParams &params = FDefinition.Params, &placeholders = FDefinition.ParamsHash;
    const bool asks = FDefinition.Properties.ShowParams && params.CountInputParams() + placeholders.CountInputParams();
    if (asks && !TESQBParamsExecute(params, placeholders).Execute()) {
        Cancelled = true;
        return {};
    }
    return SubstituteSQLParams(FDefinition.Properties.SQL.join('\n'), placeholders).Bound(Bound());
}

void TShellSQD::Run(const QStringList &scripts)
{
    for (const QString &script : scripts)
        ExecuteSQLScript(*SqlWork->GetConnection(), script, FDefinition.ParamsHash, Bound());
}

void TShellSQD::OpenData()
{
    const auto cleanUp = qScopeGuard([this] {
        TApplication::Safely([this] { Run(FDefinition.FinalScripts()); });
        TApplication::Safely([this] { FDefinition.TempTables.DropTempTables(*SqlWork->GetConnection()); });
    });
    FDefinition.TempTables.CreateTempTables(*SqlWork->GetConnection(), FDefinition.ParamsHash, Bound());
    Run(FDefinition.InitScripts());
    TClientDataSetBrowseShell::OpenData();
}
