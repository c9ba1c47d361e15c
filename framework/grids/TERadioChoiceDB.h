#pragma once

#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/TDataSource.h"

/// Lets the user choose a row of an open dataset: it is the current one afterwards.
class TERadioChoiceDB : public TEOkCancelDlg
{
public:
    /// Shows these fields (names with ";" between), or all.
    TERadioChoiceDB(const QString &caption, TDataSet *dataSet, const QString &fields);

private:
    TDataSource FSource;
};

bool ExecuteRadioChoiceDB(const QString &caption, TDataSet *dataSet, const QString &fields = {});
