#include "TESQBParamsExecute.h"

#include "framework/data/TSQBPersist.h"
#include "framework/forms/TEOkCancelDlg.h"

/// Parameters of one name, whichever way the query writes it: they are asked for once.
using TNamesakes = QList<TSQBParamPersist *>;

static QList<TNamesakes> InputParams(TSQBParams &params, TSQBParams &placeholders)
{
    QList<TNamesakes> all;
    for (TSQBParams *const list : {&params, &placeholders}) {
        for (const auto &param : *list) {
            const auto known = std::find_if(all.begin(), all.end(), [&](const TNamesakes &one) {
                return one.first()->Name.compare(param->Name, Qt::CaseInsensitive) == 0;
            });
            if (known != all.end())
                *known += param.get();
            else if (param->FilterName.isEmpty())
                all += TNamesakes{param.get()};
        }
    }
    return all;
}

static TFormElement QuestionFor(const TNamesakes &params)
{
    static const QHash<TFieldType, TEditKind> editors{
        {ftSmallint, ekInteger},  {ftInteger, ekInteger},    {ftLargeint, ekInteger}, {ftFloat, ekNumber},
        {ftCurrency, ekNumber},   {ftFMTBcd, ekNumber},      {ftDate, ekDate},        {ftTime, ekTime},
        {ftDateTime, ekDateTime}, {ftTimeStamp, ekDateTime}, {ftMemo, ekMemo},        {ftBoolean, ekCheck},
    };
    TSQBParamPersist *const param = params.first();
    QString label = param->DisplayLabel.isEmpty() ? param->Name : param->DisplayLabel;
    if (!label.contains(':'))
        label += ':';
    const bool isCheck = param->DataType() == ftBoolean;
    TFormElement field = Field({}, isCheck ? "Tak/Nie" : label).As(editors.value(param->DataType(), ekText)).Width(30);
    field.P.Get = [param] { return param->ValueEditor(); };
    field.P.Set = [params](const QVariant &value) {
        for (TSQBParamPersist *const one : params)
            one->SetValue(value);
    };
    if (!isCheck)
        return field;
    if (!param->ValueEditor().isValid())
        field.P.Set(false); // a box that nobody ticks says no
    return Row{field}.Caption(label);
}

bool ExecuteSQBParams(TSQBParams &params, TSQBParams &placeholders)
{
    TSQBParams values = params, texts = placeholders;
    Form questions{Text("Podaj parametry konieczne dla poprawnego zapytania SQB")};
    for (const TNamesakes &namesakes : InputParams(values, texts))
        questions.Children.push_back(QuestionFor(namesakes));
    if (questions.Children.size() == 1) // nothing but the heading
        return true;
    if (!TEOkCancelDlg("Parametry zapytania SQB", questions).Execute())
        return false;
    params = values;
    placeholders = texts;
    return true;
}
