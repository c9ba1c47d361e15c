#pragma once

#include "framework/props/JClasses.h"
#include "platform/forms/TFormDialog.h"

class QProgressBar;
class TTurningPicture;

/// The one progress window: what goes on, how far it is, and a button to stop it. While it is there it alone takes
/// input, so that nothing else begins meanwhile.
class TFCOMProgress : public TFormDialog
{
public:
    TFCOMProgress();
    ~TFCOMProgress() override;

    void SetTitle(const QString &title);
    /// False when it said that already.
    bool SetDescription(const QString &text);
    void SetAnimation(TAnimationKind kind);
    void ShowBar(bool visible);
    void SetRange(int minimum, int maximum);
    void SetPosition(int position);
    int Position() const;
    /// The work looks from time to time whether the button was pressed.
    void SetCancelVisible(bool visible);
    /// A step of the work that can be stopped at once; without one the button is as it was before.
    void OfferCancel(const std::function<void()> &stop);

    /// The user pressed "&Anuluj". He can do so again once that is taken back for the next piece of work.
    bool Cancelled() const { return FCancelled; }
    void SetCancelled(bool cancelled);

    /// The window goes when the work ends, not before: closing it asks the work to stop.
    void done(int result) override;

private:
    QString FTitle, FDescription;
    TTurningPicture *FPicture;
    QProgressBar *FBar;
    bool FBarVisible = false;
    QPushButton *FCancel;
    bool FCancelVisible = false, FCancelled = false;
    std::function<void()> FStop;
};
