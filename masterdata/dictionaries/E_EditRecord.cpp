#include "E_EditRecord.h"

#include "C_Slowniki.h"
#include "framework/forms/IAppTree.h"
#include "platform/data/TDataSet.h"

TEEditRecord::TEEditRecord(TShlSlownik &dictionary)
    : TEData(QString("EEditRecord%1").arg(dictionary.Dictionary().SysId)), FDictionary(dictionary)
{
    SetSysId(dictionary.Dictionary().SysId);
    resize(minimumSizeHint()); // as large as its few fields need
}

void TEEditRecord::SetCaption(const QString &text)
{
    FCaption = text;
    UpdateCaption();
}

void TEEditRecord::UpdateCaption()
{
    TEData::UpdateCaption();
    if (AppTree && !FCaption.isEmpty())
        setWindowTitle(FCaption + windowTitle().mid(AppTree->GetCaption(GetSysId()).size()));
}

TFormElement TEEditRecord::FieldOf(const QString &name) const
{
    const TFieldDefsItem &column = *FDictionary.Dictionary().Columns.FindFieldDef(name);
    const bool checked = column.EditorOptions.EditorProps == ekCheck; // its caption stands behind the box
    TFormElement element =
        Field(column.FieldName, QString(column.DisplayLabel).replace(u'|', u' ') + (checked ? "" : ":"));
    element.Hint(column.Descr).As(column.EditorOptions.EditorProps);
    if (const TChoices choices = column.EditorOptions.Choices(*DataSet()->FieldByName(name)); !choices.isEmpty())
        element.Choices(choices);
    if (column.Required)
        element.Required();
    if (DataSet()->FieldByName(name)->DataType() == ftMemo)
        element.Lines(3);
    return element;
}

TFormElement TEEditRecord::Fields()
{
    const TDictionary &dictionary = FDictionary.Dictionary();
    if (dictionary.Fields)
        return dictionary.Fields(*this);
    Form fields{};
    for (const auto &column : dictionary.Columns)
        if (const TField *const field = DataSet()->FindField(column->FieldName);
            field && column->CanBeSeen() && !column->ReadOnly && !field->AutoIncrement())
            fields.Children.push_back(FieldOf(column->FieldName));
    if (fields.Children.size() == 1)
        fields.Children.front().Wide();
    return fields;
}

void TEEditRecord::Describe(TEditorPages &pages)
{
    pages.Page("  &1 Dane ogólne  ", Fields());
}
