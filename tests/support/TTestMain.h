#pragma once

#include "framework/forms/TParentAppForm.h"
#include "support/TTestUser.h"

/// A main window with nothing in it but the lists that a test opens.
struct TTestMain : TParentAppForm
{
    explicit TTestMain(TFormMerge *list = nullptr) : TParentAppForm("Main")
    {
        setCentralWidget(ChildHost());
        resize(1300, 800);
        TTestUser::TurnTo(*this);
        if (list)
            MergeChild(list);
    }
};
