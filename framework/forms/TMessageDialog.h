#pragma once

#include <QElapsedTimer>
#include <QTimer>

#include "framework/props/JClasses.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormDialog.h"

class QPlainTextEdit;

/// A message or question: its kind gives picture and buttons. The text stands out, details are below it.
class TMessageDialog : public TFormDialog
{
public:
    /// Milliseconds without a key after which somebody has read the question.
    static constexpr int TypingPause = 700;

    /// Behind a save that somebody ends by an offer: Alt+N is meant for that, and answers no question before it.
    static inline bool OfferFollows = false;
    /// A typed value that the next question is about, and that "Nie" gives up. It is named with what was typed before
    /// anybody had read that.
    static inline QString Subject;

    TMessageDialog(const QString &text, const QString &detail, TMessageKind kind);

    TModalResult Ask() { return TModalResult(exec()); }
    /// One more answer, which no text gives either.
    void AddAnswer(const QString &caption, int result) { AddButton(caption, result)->installEventFilter(this); }
    /// For those who help: comes in sight with the button "Szczegóły".
    void AddTechnicalText(const QString &text);
    void done(int result) override;

protected:
    /// A letter answers without Alt: there is nothing to type here. Not while somebody types on who hasn't seen it
    /// come.
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QPushButton *AnswerOf(const QKeyEvent &letter) const;
    /// Alt and the letter of a field, by somebody who types on there and hasn't seen the question: no answer, either.
    /// Who has paused answers so, unless he types on.
    bool IsTypedBelow(const QKeyEvent &key);
    /// Of what is typed for another window.
    void EndValue(const char *by = "; ");
    /// By a command's key, so nobody was typing a text; or he has answered it before.
    bool IsCalled() const { return property(Signs::Called).toBool(); }

    QElapsedTimer FPause;
    QTimer FAnswer; // by a letter
    QPushButton *FAnswered = nullptr;
    bool FHoldsText = false; // typed by somebody who means another window
    bool FIsTypedOn = false;
    bool FMayLead = false; // that letter, to its field
    QString FTyped;
    bool FTechnical = false;
    QPlainTextEdit *FTechnicalText;
    const QString FAsked; // without figures and names
    const QString FSubject;
};

/// What somebody should know who goes on typing: that waits, and goes to the window below once he has read it.
void ShowRemark(const QString &text, TMessageKind kind = mkInfo);

/// Title of messages: that of the window they belong to, else the program's.
QString ScreenMessageCaption();
