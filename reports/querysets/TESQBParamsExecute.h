#pragma once

#include "framework/forms/TEOkCancelDlg.h"

class TSQBParams;

/// What a saved query wants to know before it runs.
class TESQBParamsExecute : public TEOkCancelDlg
{
public:
    /// The parameters get their values only when the dialog ends with OK.
    TESQBParamsExecute(TSQBParams &params, TSQBParams &placeholders);
};
