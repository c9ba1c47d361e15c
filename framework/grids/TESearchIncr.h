#pragma once

#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/TDataSource.h"

class TSrchEdit;

/// Finds a row of a dataset by its first letters. The row found is the dataset's current one at once; "Anuluj" goes
/// back to where it was.
class TESearchIncr : public TEOkCancelDlg
{
public:
    /// By the field, or by the one the rows are sorted by.
    TESearchIncr(TDataSet *dataSet, const QString &fieldName, const QString &firstText);

protected:
    bool ApplyResult() override;
    void CancelResult() override;

private:
    TDataSource FSource;
    const QString FStart;
    TSrchEdit *FSearch;
};

bool ExecuteSearchIncr(TDataSet *dataSet, const QString &fieldName, const QString &firstText);
