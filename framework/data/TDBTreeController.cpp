#include "TDBTreeController.h"

#include "framework/props/Values.h"
#include "platform/data/TDataSet.h"

void TDBTreeController::BeforeInsert()
{
    FParentID = FCopiedValues = QVariant();
    const bool isFirst = FDataSet.IsEmpty();
    const TDataSet *const from = isFirst ? SourceDataSet : &FDataSet;
    if (!from || from->IsEmpty())
        return;
    FParentID = from->FieldValues(isFirst || FInsertAsChild ? IDField : ParentIDField);
    if (!CopyingFields.isEmpty())
        FCopiedValues = from->FieldValues(CopyingFields);
}

void TDBTreeController::NewRecord()
{
    if (ID_is_AutoUniqueString)
        FDataSet[IDField]->SetValue(NewGUIDString());
    FDataSet[ParentIDField]->SetValue(FParentID);
    if (FCopiedValues.isValid())
        FDataSet.SetFieldValues(CopyingFields, FCopiedValues);
}

void TDBTreeController::AddNode(bool asChild)
{
    const QScopedValueRollback child(FInsertAsChild, asChild);
    FDataSet.Insert();
    if (AutoPostAfterAppend)
        FDataSet.Post();
}
