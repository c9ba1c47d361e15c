#pragma once

#include <QElapsedTimer>

#include "framework/props/JClasses.h"
#include "platform/forms/TFormDialog.h"

class QPlainTextEdit;

/// A message or question: its kind gives picture and buttons. The text stands out, details are below it.
class TMessageDialog : public TFormDialog
{
public:
    TMessageDialog(const QString &text, const QString &detail, TMessageKind kind);

    TModalResult Ask() { return TModalResult(exec()); }
    /// For those who help: comes in sight with the button "Szczegóły".
    void AddTechnicalText(const QString &text);

protected:
    /// A letter answers without Alt: there is nothing to type here. Not while somebody types on who hasn't seen it come.
    void keyPressEvent(QKeyEvent *event) override;

private:
    QElapsedTimer FPause;
    bool FTechnical = false;
    QPlainTextEdit *FTechnicalText;
};

/// Title of messages: that of the window they belong to, else the program's.
QString ScreenMessageCaption();
