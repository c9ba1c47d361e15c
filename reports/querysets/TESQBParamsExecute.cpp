#include "TESQBParamsExecute.h"

#include "framework/data/TSQBPersist.h"
#include "framework/forms/TEOkCancelDlg.h"

static TFormElement Typed(const TFormElement &field, TFieldType type)
{
    static const QHash<TFieldType, TEditKind> editors{
        {ftBoolean, ekCheck}, {ftSmallint, ekInteger},  {ftInteger, ekInteger},    {ftLargeint, ekInteger},
        {ftFloat, ekNumber},  {ftCurrency, ekNumber},   {ftFMTBcd, ekNumber},      {ftDate, ekDate},
        {ftTime, ekTime},     {ftDateTime, ekDateTime}, {ftTimeStamp, ekDateTime}, {ftMemo, ekMemo},
    };
    TFormElement typed = field;
    return typed.As(editors.value(type, ekText)).Width(30);
}

/// A name that stands in both lists is asked for once.
static Form QuestionsOf(TSQBParams &params, TSQBParams &placeholders)
{
    QList<TSQBParamPersist *> all;
    for (TSQBParams *const list : {&params, &placeholders}) {
        for (const auto &param : *list)
            all += param.get();
    }
    Form form{Text("Podaj parametry konieczne dla poprawnego zapytania SQB")};
    QSet<QString> asked;
    for (TSQBParamPersist *const param : std::as_const(all)) {
        const QString name = param->Name.toLower();
        if (!param->FilterName.isEmpty() || asked.contains(name))
            continue;
        asked += name;
        const bool isCheck = param->DataType() == ftBoolean;
        const QString label = param->DisplayLabel.isEmpty() ? param->Name : param->DisplayLabel;
        TFormElement field = Field({}, label.contains(':') ? label : label + ':');
        field.P.Get = [param] { return param->ValueEditor(); };
        field.P.Set = [all, name](const QVariant &value) {
            for (TSQBParamPersist *const one : all) {
                if (one->Name.toLower() == name)
                    one->SetValue(value);
            }
        };
        // A box that says what it means stands behind the question.
        form.Children.push_back(isCheck ? Row{Typed(field, ftBoolean)}.Caption(field.P.Caption)
                                        : Typed(field, param->DataType()));
        if (isCheck)
            form.Children.back().Children.front().P.Caption = "Tak/Nie";
    }
    return form;
}

bool ExecuteSQBParams(TSQBParams &params, TSQBParams &placeholders)
{
    TSQBParams values = params, texts = placeholders;
    const Form questions = QuestionsOf(values, texts);
    if (questions.Children.size() == 1) // nothing but the heading
        return true;
    if (!TEOkCancelDlg("Parametry zapytania SQB", questions).Execute())
        return false;
    params = values;
    placeholders = texts;
    return true;
}
