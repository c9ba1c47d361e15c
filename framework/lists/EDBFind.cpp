#include "EDBFind.h"

#include "framework/data/JDB.h"
#include "framework/grids/TESearchIncr.h"

bool EDBFindAndCopyField(TDataSet *target, TDataSet *source, const QString &targetField, const QString &text,
                         const QString &searchField, const QString &sourceField)
{
    if (!ExecuteSearchIncr(source, searchField, text))
        return false;
    DataSetEditIfNeeded(target);
    target->FieldByName(targetField)->SetValue(source->FieldByName(sourceField)->Value());
    return true;
}
