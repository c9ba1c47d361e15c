#include "E_MultiCheckedDlg.h"

#include "framework/data/JDB.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/lists/TEDBChoice.h"
#include "platform/data/EachRow.h"

/// Older documents divide them by commas.
static QStringList ValuesInText(const QString &text)
{
    return text.split(QRegularExpression("[,;]"), Qt::SkipEmptyParts);
}

bool EditMultiChecked(const TFieldRef &list, TClientDataSet &dictionary, const QString &caption, QChar separator)
{
    for (TField *const column : dictionary.Fields())
        column->SetVisible(false);
    for (const auto &[name, label, width] : {std::tuple{"value", "Symbol", 14}, {"DisplayValue", "Opis", 60}}) {
        dictionary[name]->SetVisible(true);
        dictionary[name]->SetDisplayLabel(label);
        dictionary[name]->SetDisplayWidth(width);
    }
    TClientDataSetBrowseShell values;
    values.SetupShell(&dictionary, kmList, {}, "value");
    values.CheckFieldName = "checked";
    const QStringList chosen = ValuesInText(list->AsString());
    ForEachRow(dictionary, [&] { dictionary.MarkRow("checked", int(chosen.contains(values.KeyValueAsString()))); });
    values.First();
    if (!EDBChoiceExecuteChecked(caption, values))
        return false;
    QStringList ticked;
    for (const int row : values.CheckedRows())
        ticked += dictionary.ValueAt(row, dictionary["value"]).toString();
    list.Assign(ticked.join(separator));
    return true;
}
