#include "E_EditRecord.h"

#include "C_Slowniki.h"
#include "platform/data/TDataSet.h"

TEEditRecord::TEEditRecord(TShlSlownik &dictionary)
    : TEData(QStringLiteral("EEditRecord%1").arg(dictionary.Dictionary().SysId)), FDictionary(dictionary)
{
    SetSysId(dictionary.Dictionary().SysId);
    resize(minimumSizeHint()); // as large as its few fields need
}

/// As its column is described.
static TFormElement FieldOf(const TFieldDefsItem &column, const TField &field)
{
    TFormElement element = Field(column.FieldName, QString(column.DisplayLabel).replace(u'|', u' ') + u':');
    element.Hint(column.Descr).As(column.EditorOptions.EditorProps);
    if (const TChoices choices = column.EditorOptions.Choices(field); !choices.isEmpty())
        element.Choices(choices);
    if (column.Required)
        element.Required();
    return element;
}

void TEEditRecord::Describe(TEditorPages &pages)
{
    const TDictionary &dictionary = FDictionary.Dictionary();
    if (dictionary.Fields) {
        pages.Page("  &1 Dane ogólne  ", dictionary.Fields(*this));
        return;
    }
    Form fields{};
    for (const auto &column : dictionary.Columns)
        if (const TField *const field = DataSet()->FindField(column->FieldName);
            field && column->CanBeSeen() && !column->ReadOnly && !field->AutoIncrement())
            fields.Children.push_back(FieldOf(*column, *field));
    pages.Page("  &1 Dane ogólne  ", fields);
}
