#include "TESQBParamsExecute.h"

#include "framework/data/TSQBPersist.h"

static TEditKind EditorOf(TFieldType type)
{
    switch (type) {
    case ftBoolean:
        return ekCheck;
    case ftSmallint:
    case ftInteger:
    case ftLargeint:
        return ekInteger;
    case ftFloat:
    case ftFMTBcd:
        return ekNumber;
    case ftDate:
        return ekDate;
    case ftTime:
        return ekTime;
    case ftDateTime:
    case ftTimeStamp:
        return ekDateTime;
    case ftMemo:
        return ekMemo;
    default:
        return ekText;
    }
}

TESQBParamsExecute::TESQBParamsExecute(TSQBParams &params, TSQBParams &placeholders)
    : TEOkCancelDlg("Parametry zapytania SQB")
{
    Form form{Text("Podaj parametry konieczne dla poprawnego zapytania SQB")};
    QSet<QString> asked;
    for (TSQBParams *const list : {&params, &placeholders}) {
        for (const auto &param : *list) {
            if (!param->FilterName.isEmpty() || asked.contains(param->Name.toLower()))
                continue;
            asked += param->Name.toLower();
            const QString label = param->DisplayLabel.isEmpty() ? param->Name : param->DisplayLabel;
            TFormElement field =
                Field({}, label.contains(':') ? label : label + ':').As(EditorOf(param->DataType())).Width(30);
            field.P.Get = [item = param.get()] { return item->ValueEditor(); };
            field.P.Set = [item = param.get()](const QVariant &value) { item->SetValue(value); };
            form.Children.push_back(field);
        }
    }
    SetForm(form);
}
