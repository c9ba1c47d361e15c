#include "ChosenColumns.h"

TColumnDef ChosenFrom(TColumnDef column, const TLookupList &list)
{
    column.From(list.DataSet, list.Key, list.Shown);
    if (list.TextOf)
        column.OnGetText([list](TField *field, QString &text, bool display) {
            if (display)
                text = LookupText(list, field->Value());
        });
    return column;
}
