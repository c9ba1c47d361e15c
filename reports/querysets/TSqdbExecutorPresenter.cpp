#include "TSqdbExecutorPresenter.h"

#include "TESQBParamsExecute.h"
#include "framework/data/JDB.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlScript.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TDBSortAgent.h"
#include "framework/props/IUser.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TParams.h"
#include "platform/forms/TApplication.h"

/// A name without a folder is looked for among the reports.
static bool IsAmongReports(const QString &fileName)
{
    const QString reports = QDir(QCoreApplication::applicationDirPath() + "/Reports").canonicalPath();
    const QString folder = QFileInfo(fileName).dir().canonicalPath();
    return !fileName.contains('/') || (!reports.isEmpty() && (folder + '/').startsWith(reports + '/'));
}

void TSqdbExecutorPresenter::CheckMayRun(const QString &fileName)
{
    if (User && !User->IsAdminModeActive() && !IsAmongReports(fileName))
        throw EError(QString("Plik %1 leży poza katalogiem raportów programu. Takie zestawienia otwiera tylko "
                             "administrator.")
                         .arg(fileName));
}

TSqdbExecutorPresenter::TSqdbExecutorPresenter(const QString &fileName)
{
    CheckMayRun(fileName);
    Definition.LoadFromFile(fileName);
    if (!HasRights(Definition.Properties.Rights))
        throw EError(QString("Nie masz uprawnień do danych, które pokazuje zestawienie \"%1\".")
                         .arg(QFileInfo(fileName).completeBaseName()));
    Definition.CollectParams();
    if (Definition.Properties.Title.isEmpty())
        Definition.Properties.Title = QFileInfo(fileName).completeBaseName();
    Rows.FieldDefs = Definition.FieldDefsCollection;
    for (const auto &column : Rows.FieldDefs)
        column->Optional = true; // the columns of a saved query may depend on its parameters
    Rows.SetReadOnly(true);
    Shell.SetupShell(&Rows);
    Shell.SetReadOnly(true);

    Filters.Filters = Definition.FilterConteners.Conditions();
    Filters.Title = GetTitle();
    Filters.Stored_IdStored = QString(GetTitle()).replace(' ', '_');
    Filters.SaveProfileAfterDlg = true;
    if (Definition.Properties.UseFilters && Filters.Filters.CountNonParam() > 0) {
        Shell.SetFilters(&Filters);
        Rows.SetOnFilterRecord([this](const TDataSet *row) { return Filters.Filters.AcceptRecord(*row); });
        Rows.SetFiltered(std::ranges::any_of(Filters.Filters, [](const auto &f) { return f->KindFilter == kfLocal; }));
    }
}

void TSqdbExecutorPresenter::SaveToFile(const QString &fileName)
{
    Definition.FilterConteners.TakeState(Filters.Filters);
    Definition.SaveToFile(fileName);
}

// ---- Questions

void TShellSQD::RunAgain()
{
    FAsked = false;
    CloseReopenKeepPosition();
}

/// Placeholders that stand for filters of the query are set in the filter editor.
bool TShellSQD::AskFilterParams()
{
    TSQBParams &placeholders = FDefinition.ParamsHash;
    if (!FiltersEditor || placeholders.CountFilterParams() == 0 || FFilters.Filters.CountParam() == 0)
        return true;
    QList<TBxParamPersist *> bound;
    for (const auto &param : placeholders)
        bound += param.get();
    TFilterConteners asked;
    asked.Filters = FFilters.Filters;
    asked.Title = FFilters.Title;
    asked.ParamsOnly = asked.HideProfileActions = true;
    asked.Filters.LoadFromParams(bound);
    if (!FiltersEditor->Edit(asked))
        return false;
    asked.Filters.StoreToParams(bound);
    FFilters.Filters.TakeState(asked.Filters);
    return true;
}

bool TShellSQD::AskParams()
{
    if (FAsked || !FDefinition.Properties.ShowParams)
        return true;
    FAsked = AskFilterParams() && ExecuteSQBParams(FDefinition.Params, FDefinition.ParamsHash);
    return FAsked;
}

// ---- The run

/// For a parameter that nobody has described: a day or an amount that is typed as everywhere else.
static QVariant Meant(const QVariant &typed)
{
    static const QRegularExpression amount("^-?(\\d{1,3}([ \\x{a0}]\\d{3})+(,\\d+)?|\\d+,\\d{2})$");
    const QString text = PlainText(typed).trimmed();
    if (const QDate day = QDate::fromString(text, "d.M.yyyy"); day.isValid())
        return day;
    const auto number = text.contains(amount) ? ParseNumber(text) : std::nullopt;
    return number ? QVariant::fromValue(*number) : typed;
}

/// An empty one has the value that its query wants instead.
TParams TShellSQD::Bound() const
{
    TParams params;
    for (const auto &param : FDefinition.Params)
        params.Set(param->Name, param->DisplayLabel.isEmpty() ? Meant(param->ValueEditor()) : param->ValueEditor());
    return params;
}

QHash<QString, TQueryCondition> &QueryConditions()
{
    static QHash<QString, TQueryCondition> conditions;
    return conditions;
}

static TSqlText WithConditions(const QString &sql, const TBxParams &placeholders)
{
    static const QRegularExpression named("\\{(\\w+) ([\\w.]+)\\}");
    TSqlText result;
    qsizetype done = 0;
    for (const QRegularExpressionMatch &match : named.globalMatch(sql)) {
        const TQueryCondition condition = QueryConditions().value(match.captured(1));
        if (!condition)
            throw EError(QString("Zestawienie powołuje się na nieznany warunek %1.").arg(match.captured()));
        result += SubstituteSQLParams(sql.mid(done, match.capturedStart() - done), placeholders);
        result += condition(match.captured(2));
        done = match.capturedEnd();
    }
    return result + SubstituteSQLParams(sql.mid(done), placeholders);
}

TSqlText TShellSQD::PrepareBaseSQL()
{
    Cancelled = !AskParams();
    if (Cancelled)
        return {};
    return WithConditions(FDefinition.Properties.SQL.join('\n'), FDefinition.ParamsHash).Bound(Bound());
}

void TShellSQD::Run(const QStringList &scripts)
{
    for (const QString &script : scripts)
        ExecuteSQLScript(*SqlWork->GetConnection(), script, FDefinition.ParamsHash, Bound());
}

/// What a query has summed up or counted is added up further, also when nobody has described its columns.
void TShellSQD::CreateExtraFields()
{
    TClientDataSetBrowseShell::CreateExtraFields();
    static const QRegularExpression adds("^(SUM|COUNT)\\s*\\((?!\\s*DISTINCT)[^`]*$",
                                         QRegularExpression::CaseInsensitiveOption);
    TClientDataSet &rows = *GetDataSet();
    if (FDefinition.Properties.SQL.join('\n').contains("ROLLUP", Qt::CaseInsensitive)) // it brings its own totals
        return;
    for (const TField *const column : QList<TField *>(rows.Fields()))
        if (const QString name = column->FieldName();
            name.contains(adds) && !TFieldDefsCollection::FindAggregateField(rows, name))
            CreateAggregateField(&rows, "SUM" + name, column->DisplayLabel(), "SUM(`" + name + "`)");
    rows.SetAggregatesActive(!rows.AggregateFields().isEmpty());
}

/// How columns look that nobody has described: money has its two places, whole quantities need none.
static void FormatAmounts(const TDataSet &rows)
{
    const auto hasParts = [&](const TField *field) {
        for (int row = 0; row < rows.RecordCount(); ++row)
            if (const auto amount = ToDecimal(rows.ValueAt(row, field)); amount && *amount != amount->Truncated(0))
                return true;
        return false;
    };
    for (TField *const field : rows.Fields()) {
        if ((field->DataType() == ftCurrency || field->DataType() == ftFMTBcd) && field->DisplayFormat().isEmpty())
            field->SetDisplayFormat(hasParts(field) ? "#,##0.00##" : "#,##0.######");
        if (TField *const sum = TFieldDefsCollection::FindAggregateField(rows, field->FieldName()))
            sum->SetDisplayFormat(field->DisplayFormat());
    }
}

void TShellSQD::OpenData()
{
    const auto cleanUp = qScopeGuard([this] { TApplication::Safely([this] { Run(FDefinition.FinalScripts()); }); });
    // The statements of saved queries may ask who is working.
    if (User)
        SqlWork->ExecSQL({"CALL _sessions_APP('SET.VAR', ?, '', '', '', '', '')", User->GetSessionGUID()});
    Run(FDefinition.InitScripts());
    TClientDataSetBrowseShell::OpenData();
    FormatAmounts(*GetDataSet());
    if (TDBSortAgent order(GetDataSet()); !FDefinition.IndexInfo.isEmpty() && order.GetSortText().isEmpty())
        order.ApplySortText(FDefinition.IndexInfo);
}
