#pragma once

#include <QScrollArea>

#include "framework/forms/TPersistForm.h"

class QHBoxLayout;
class QVBoxLayout;

/// A large button of a desk. With commands of its own it opens them as a menu.
struct TDeskButton
{
    TCommand Command;
    QList<TCommand> Menu = {};
};

/// Both desks begin the import of registered hours.
TDeskButton XpertisImportButton();

/// What a desk consists of: panels of buttons that are easily hit by somebody who stands. Arrow keys lead from one to
/// the next, Enter presses it.
class TDeskPanels : public QScrollArea
{
public:
    explicit TDeskPanels(TPersistForm &desk);

    /// In sight while the user may see one of its buttons; beside the one before when there is room.
    void AddPanel(const QString &caption, const QList<TDeskButton> &buttons);

protected:
    void showEvent(QShowEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QToolButton *NewButton(const TDeskButton &button);
    void Walk(QToolButton &from, int key);

    TPersistForm &FDesk;
    QVBoxLayout *FColumn;
    QHBoxLayout *FLine = nullptr;
    int FButtonsInLine = 0;
    QList<QToolButton *> FButtons;
};
