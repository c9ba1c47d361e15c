#pragma once

#include "framework/props/JClasses.h"
#include "platform/forms/TFormDialog.h"

/// A message or question: its kind gives picture and buttons. The first line of thought is the text; details stand
/// below it.
class TMessageDialog : public TFormDialog
{
public:
    TMessageDialog(const QString &text, const QString &detail, TMessageKind kind);

    TModalResult Ask() { return TModalResult(exec()); }
    /// Behind a button, for those who help.
    void SetTechnicalText(const QString &text);

protected:
    /// A letter answers without Alt: there is nothing to type here.
    void keyPressEvent(QKeyEvent *event) override;
};

/// Title of messages: that of the window they belong to, else the program's.
QString ScreenMessageCaption();
