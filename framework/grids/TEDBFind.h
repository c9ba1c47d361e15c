#pragma once

#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/TDataSource.h"

class TGridList;
class TSrchEdit;

/// The older way to find a row by its first letters: only a field to type in, over the list that is searched, or with a
/// list of its own. The dataset follows what is typed, and stays there however the dialog ends.
class TEDBFind : public TEOkCancelDlg
{
public:
    /// By the field, or by the one the rows are sorted by.
    TEDBFind(TDataSet *dataSet, const QString &fieldName, const QString &firstText, bool compact);

protected:
    bool ApplyResult() override;

private:
    TFormElement ColumnChoice();
    void SearchBy(const TField &field);
    void MarkBlocked();

    TDataSource FSource;
    const QString FSortField;
    TGridList *FRows;
    TSrchEdit *FSearch;
    bool FWithList;
    int FPage = 0;
};

/// True when it ended with OK. Without a place it stands in the middle of the window in use.
bool EDBFindFind(TDataSet *dataSet, const QString &fieldName, const QString &firstText,
                 std::optional<QPoint> place = {}, bool compact = false);
/// The search of a list by typed letters, in the dialog that the company prefers. The place is that of the older one.
bool FindOrSearch(TDataSet *dataSet, const QString &fieldName, const QString &firstText,
                  std::optional<QPoint> place = {});
