#pragma once

#include <QDialog>

#include "TFormView.h"
#include "TModalResult.h"

class QHBoxLayout;
class QPushButton;

/// A dialog made from a description, with its buttons below. It stands over the window that is in use.
///
/// Enter presses the first button, where several things are typed only behind the last of them. Escape presses the last
/// button, the only one that leaves the dialog without taking its values over. The dialog grows and shrinks with its
/// contents; one with an object name remembers the size its user gave it.
class TFormDialog : public QDialog
{
    Q_OBJECT
public:
    explicit TFormDialog(const QString &caption);

    void SetForm(const TFormElement &form, const TFormSource &source = {});
    TFormView *View() const { return FView; }
    QPushButton *AddButton(const QString &caption, int result);
    /// On the left, for what does not close the dialog.
    QPushButton *AddSideButton(const QString &caption, const std::function<void()> &action, const QString &icon = {});
    void AddSideMenu(const QString &caption, QMenu *menu, const QString &icon = {});
    void SetDefaultResult(int result);
    /// As if the default button were pressed.
    void Accept();

    /// Raises during a save.
    int exec() override;
    void reject() override { Leave(FLastResult); }
    void done(int result) override;

protected:
    bool event(QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void changeEvent(QEvent *event) override;
    /// Asked before the dialog closes with a button other than the last.
    virtual bool CanAccept() { return true; }
    /// Asked when it closes with the last button, and work is in it.
    virtual TModalResult AskToKeep();
    /// Enter was pressed behind the last field.
    virtual void AfterLastField() { Accept(); }

private:
    QPushButton *MakeButton(const QString &caption, const QString &icon);
    QPushButton *MakeSideButton(const QString &caption, const QString &icon);
    QPushButton *DefaultButton() const;
    void Leave(int result);
    QSize WantedSize() const;
    void FocusFirst();
    void FollowFont();

    TFormView *FView = nullptr;
    QHBoxLayout *FButtons;
    int FLastResult = mrCancel;
    QHash<int, QPushButton *> FResults;
    QPushButton *FUsual = nullptr; // what Enter presses in the fields
    QSize FFirstSize, FWanted;
};
