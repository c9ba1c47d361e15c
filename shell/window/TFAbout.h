#pragma once

#include "platform/forms/TFormDialog.h"

/// "O systemie...": which program this is, on what it runs, who else works with it.
class TFAbout : public TFormDialog
{
public:
    TFAbout();

private:
    void CopyVersion();
    void PrepareMail();
    static void SendReport();

    QString FWarning;
};
