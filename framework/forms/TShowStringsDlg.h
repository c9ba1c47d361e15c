#pragma once

#include "platform/forms/TFormDialog.h"

class QTextBrowser;

/// A longer text to read, search with the eyes, copy and print.
class TShowStringsDlg : public TFormDialog
{
public:
    enum TTextKind { Plain, HTML };
    TShowStringsDlg(const QString &caption, const QString &text, TTextKind kind);

private:
    void Print();

    QTextBrowser *FText;
};
