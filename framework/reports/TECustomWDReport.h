#pragma once

#include "framework/forms/TEOkCancelDlg.h"

class TColumnList;

/// How a list is to be printed: its page, what is counted and summed, its look.
class TECustomWDReport : public TEOkCancelDlg
{
public:
    explicit TECustomWDReport(TColumnList &list);
};
