#include "EDBFind.h"

#include "framework/data/JDB.h"
#include "framework/grids/TEDBFind.h"

bool EDBFindAndCopyField(TDataSet *target, TDataSet *source, const QString &targetField, const QString &text,
                         const QString &searchField, const QString &sourceField)
{
    if (!EDBFindFind(source, searchField, text))
        return false;
    DataSetEditIfNeeded(target);
    target->FieldByName(targetField)->SetValue(source->FieldByName(sourceField)->Value());
    return true;
}
